// What is the MG 42's own: the bolt carrier and the buffer that stops it, the barrel that goes back with the
// locked bolt, the slide that cocks it, the feed tray, and the mount of the bipod.
#pragma once

#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/action/roller_bolt.h"
#include "core/mechanisms/feeding/feed_cover.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/turned_part.h"

// Turned out of its lock and let go, it is thrown off by the recoil spring.
class mg42Buffer : public TurnedPart {
public:
    FIELD(DetailDetachable*, recoilSpring);

    void onTouchUp() override;
};

// Only the locked buffer stops it: a shot throws both out of the receiver.
class mg42Slide : public RearBolt {
public:
    FIELD(mg42Buffer*, buffer);

    // A shot or its spring drives it, and no hand.
    bool isRunning() const;

protected:
    void endRecoil() override;
    // Nothing locks it: the cartridge is thrown out.
    void misfire() override { cartridge->FallOut(); }
};

// In its jacket it goes back with the bolt that is locked to it, until that unlocks, and springs home. The
// open door holds its rear end beside the jacket, and there it comes out.
class mg42Barrel : public DetailDetachable {
public:
    enum Phase { seated, comingOut };

    FIELD(Object*, RecoilBounds);        // its recoil
    FIELD(Object*, AttachedBounds);      // from its seat out of the jacket
    FIELD(Vec3, DetachAngle);            // off the weapon; `toAngle` is its pose in the open door
    FIELD(float, returnSpeed, kAbove0);  // after a shot, in units for each second
    FIELD(mg42Slide*, boltCarrier);
    FIELD(RollerBolt*, bolt);
    FIELD(LockLever*, barrelDoor);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);
    FIELD(const Clip*, soundUnlock);  // it is home again

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { isLocked = false; }
    void afterOnUpdate() override;

private:
    bool isLocked = false;  // to the bolt
};

// Lifted far enough it stays open. A hand that holds the hinge's pin finds it where that slides freely.
class mg42FeedTray : public FeedTray {
public:
    FIELD(WorkingPin*, coverPin);
    FIELD(Vec3, RemovePinAngle);
    FIELD(float, fallsBeyond, kShare);  // that share of its turn, where 1 is closed

    // Put on, it may be shut at once: for the pin it comes up again.
    bool isAsGoodAsOn(int leg) const override {
        return leg == lifted && AttachedPhase == closed && coverPin->isOff();
    }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool isAtPin() const { return coverPin->touchedDown && !cover->isOff(); }
};

// It draws the bolt carrier back. With that out of the weapon it goes on to the rear and is turned off its
// rail.
class mg42CockingSlide : public DetailDetachable {
public:
    enum Phase { inSlot, comingOff };

    FIELD(Object*, AttachedBounds);     // from its place at rest to the rear end of its slot
    FIELD(Object*, PreAttachedBounds);  // from there off its rail
    FIELD(mg42Slide*, boltCarrier);
    FIELD(Object*, handlePusher);  // riding on the carrier: where the handle stands at rest
    PART(DetailController*, handleObj, "cockingGrip");  // turned out while it is used
    FIELD(const Clip*, soundHandleGet);
    FIELD(const Clip*, soundHandleRelease);  // it has turned back
    FIELD(const Clip*, soundForward);
    FIELD(const Clip*, soundBack);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    RULE(Condition, canLeave, toBeSaid);

    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;
    const DetailController* movesBefore() const override { return boltCarrier; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// It is clamped under the jacket, at the muzzle or behind.
class mg42BipodsRoot : public DetailDetachable {
public:
    enum Phase { inFront, atRear };

    FIELD(Object*, AttachedFBounds);  // from its place to where it comes off
    FIELD(Object*, AttachedRBounds);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
};
