// What no other rifle has like the M1 Garand: the clip that goes in with its cartridges, what its follower
// moves, the rod that carries the bolt, and the guard that locks its trigger housing.
#pragma once

#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/rail_part.h"

// A catch holds it open, past which a hand can lead it; and so does a clip on its way.
class m1garandRod : public LiftedSlide {
public:
    FIELD(float, openStop, kShare);     // where they hold it, as a share of its travel
    FIELD(const Clip*, soundCaught);    // by the catch
    FIELD(const Clip*, soundUncaught);  // a hand leads it past that

    RULE(Condition, caughtWhen, never);
    RULE(Condition, clipPassesWhen, never);
    RULE(Question, isCleared, never);  // it takes no cartridge home

    // So far open that a clip can pass.
    bool isOpen() const;
    bool isSprung() const override { return LiftedSlide::isSprung() && !isNearlyCaught(); }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    // Let go just before its catch it goes on to that.
    bool isNearlyCaught() const;

    bool isCaught = false;
};

// The rod turns it free and takes it along. Without that it stays where it is left, and comes out in front.
class m1garandBolt : public DetailDetachable {
public:
    enum Phase { inside, comingOut };

    FIELD(m1garandRod*, operatingRod);
    FIELD(Object*, AttachedBounds);  // from closed to its rear end,
    FIELD(Object*, OffBounds);       // and from closed out of the receiver
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    bool isBack() const;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// It is pushed in from above until it is caught. Once it is empty, or its latch is pressed, the open action
// throws it out. A second later there is a full one.
class m1garandClip : public DetailDetachable, public CartridgeSource {
public:
    enum Phase { seated, passing };

    FIELD(Object*, AttachedBounds);  // from its seat up to where it leaves the receiver
    PART(CartridgeSet*, BulletsObj, "cartridges");
    FIELD(FeedingEmmiter*, cartridge);
    PART(m1garandRod*, slide, "operatingRod");
    FIELD(MagazineCatch*, clipLatch);
    FIELD(int, loadedToFire, 7, kFrom0);  // when a game with shots begins
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundReload);

    bool isFull() const { return BulletsObj->isFull(); }

    const CartridgeSource* supply() const override { return this; }
    bool isInPlace() const override { return AttachedPhase == seated; }
    int count() const override { return BulletsObj->ammo_size; }
    void take() override { BulletsObj->RemoveOne(); }
    void giveBack() override { BulletsObj->AddOne(); }
    bool isTopOnLeft() const override { return BulletsObj->isTopOnLeft(); }
    CartridgeSet* stack() override { return BulletsObj; }

    void onGameStart() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    float secondsOut = 0;
};

// The recoil spring lifts it under the cartridges.
class m1garandFollower : public DetailDetachable {
public:
    enum Phase { inside, comingOut };

    FIELD(Object*, AttachedBounds);  // from under a full clip to under an empty one,
    FIELD(Object*, OffBounds);       // and from where it hangs without its spring down out of the receiver
    PART(m1garandClip*, clip, "ammoClip");
    FIELD(DetailDetachable*, recoilGuide);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    // How far it is up, from 0 to 1.
    float height() const { return AttachedPhase == inside ? up : 0; }

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { up = wanted(); }
    void afterOnUpdate() override;

private:
    static constexpr float kHanging = 0.6f;  // without its spring it is right under the receiver

    float wanted() const;

    float up = 0;
};

// It turns as the follower rises, from `fromAngle` to `toAngle`.
class m1garandRider : public RailPart {
public:
    FIELD(m1garandFollower*, follower);

protected:
    void afterOnUpdate() override;
};

// Swung open it lets the housing go, and draws it out. Who takes hold of it then has the housing.
class m1garandGuard : public LockLever {
public:
    FIELD(LatchedPart*, triggerHousing);

    RULE(Condition, freesHousing, toBeSaid);

    DetailController* handsOnTo() const override { return in(triggerHousing)() ? nullptr : triggerHousing; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
