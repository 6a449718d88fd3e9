// What takes cartridges to the chamber and out of it again. Here: what a shot drives back and the recoil
// spring brings forward again, the slide of a pistol or the bolt carrier of a rifle.
#pragma once

#include "core/firing/fire_shaker.h"
#include "core/parts/detail_detachable.h"

// What a shot sets in motion: a slide, or a gas piston or recoiling barrel that drives it.
class ShotDriven {
public:
    virtual ~ShotDriven() = default;
    virtual void Fire() = 0;
};

// It takes a cartridge along from the magazine, and the case out of the chamber.
class Breech : public ShotDriven {
public:
    // Whether it is on its travel in the weapon.
    virtual bool isInside() const = 0;
    // Whether it works together with the other parts.
    virtual bool isWorking() const = 0;
    // How far it is open: 0 closed, 1 at its rear stop or off its travel.
    virtual float getOpenPercent() const = 0;
    bool isOnFirePosition() const { return getOpenPercent() < 0.02f; }
    // Whether a shot is driving it back.
    virtual bool isDriven() const = 0;
    virtual DetailController& part() = 0;
    // Whether a spring closes it when it is let go.
    virtual bool isSprung() const { return true; }
    // Whether it waits open for the trigger, with the chamber empty.
    virtual bool waitsOpen() const { return false; }
};

// Phase 0 is its travel in the weapon; a weapon adds the way out to the table.
class Slide : public DetailDetachable, public Breech {
public:
    FIELD(Object*, AttachedBounds);             // from closed to the rear stop
    FIELD(Object*, OnSlideStopPoint, nullptr);  // where a slide stop holds it open
    FIELD(float, recoilSpeed, kFrom0);          // units for each second, in each pass
    FIELD(float, springSpeed, kAbove0);         // of the recoil spring when it is fully pressed,
    FIELD(float, homeSpeed, 0.0f, kFrom0);  // and with the slide closed; half of that when it is not given
    // So much of its travel, as a share of the whole, turns free a bolt that rides in it.
    FIELD(float, unlockingTravel, 0.1f, kSomeShare);
    PART(FireShaker*, fireShakerObj, "weapon");
    FIELD(const Clip*, soundForward);
    FIELD(const Clip*, soundBack);

    bool isFireback = false;  // driven back by a shot
    Condition drivenBack() const {
        return {[this] { return isFireback; }, "a shot drives it"};
    }
    bool isHeldOpen = false;  // a slide stop stands in its way

    // How strongly a shot drives it back, as a share of `recoilSpeed`: so much gas the regulator lets
    // through.
    RULE(std::function<float()>, gas, [] { return 1.0f; });

    // What else must hold for it to work together with the other parts: the weapon is closed around it;
    RULE(Question, worksWhen);
    // What must hold for the recoil spring to drive it shut: that is in.
    RULE(Question, sprungWhen);

    void Fire() override;
    bool isInside() const override { return foundIn() == 0; }
    float getOpenPercent() const override;
    // How far the bolt in it is turned free: 0 locked, 1 free.
    float getUnlockedPercent() const { return clamp01(getOpenPercent() / unlockingTravel); }
    // In the weapon, or out of that.
    bool isDriven() const override { return isFireback || isFlying(); }
    DetailController& part() override { return *this; }
    bool isCaughtOpen() const override { return isHeldOpen; }
    bool isBehindSlideStop() const;
    // Push it shut by that share of its travel.
    virtual void PushByForwardAssist(float share);
    bool isWorking() const override { return isInside() && worksWhen(); }
    bool isSprung() const override { return isWorking() && sprungWhen(); }

protected:
    void describe(Legs& legs) override;
    // A leg of that number on its travel, driven by shots and by the recoil spring.
    Leg& travelLeg(Legs& legs, int number);
    void afterOnAllAttach() override { isFireback = isHeldOpen = false; }
    void afterOnAllDetach() override { isFireback = isHeldOpen = false; }
    void afterOnUpdate() override;
    // A shot has driven it as far back as it goes.
    virtual void endRecoil();
    // Nothing has stopped it there: it comes to rest on the way out, at that fraction of another leg.
    void overrun(int leg, float fraction);
};
