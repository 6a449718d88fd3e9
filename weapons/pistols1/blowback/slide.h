// The slide: pulled back and let go it feeds, chambers, extracts and cocks; with the guard open it comes off.
#pragma once

#include "core/firing/fire_shaker.h"
#include "core/parts/part_of.h"
#include "core/parts/stateful_part.h"

class BlowbackGame;

// Its bounds form one chain from front to rear, and then forward again along the lifted path. Its x axis
// points to the muzzle, its z axis to the sights.
class BlowbackSlide : public PartOf<BlowbackGame, StatefulPart> {
public:
    enum State {
        detached,
        predetached,         // lifted at the rear, on its way forward off the barrel
        preattached_rotate,  // tilting at the rear of the rails
        preattached_move,    // behind the slide stop's zone; only with the guard open
        attached_zaderzka,   // in the slide stop's zone
        attached             // normal travel
    };

    FIELD(Object*, attachedBlockedBounds);   // closed in battery
    FIELD(Object*, attachedBounds);          // to the slide stop's position
    FIELD(Object*, attachedZaderzkaBounds);  // to the rearmost position
    FIELD(Object*, preAttachedBounds);       // to the point where it can be lifted
    FIELD(Object*, preDetachedBounds);       // lifted, to where it leaves the barrel with the spring on it
    FIELD(Object*, detachedBounds);
    FIELD(Object*, VozvratPoint);              // bears on the recoil spring
    FIELD(Object*, WithSpringDetachPoint);     // the zones for putting it back
    FIELD(Object*, WithoutSpringDetachPoint);  // ... and where it comes off without the spring
    FIELD(Object*, BulletPos);                 // the breech face
    FIELD(Vec3, middleAngle);                  // beyond it a tilted slide tips over by itself
    FIELD(float, recoilSpeed, 8);              // units for each second: thrown back by a shot,
    FIELD(float, springSpeed, 4);              // and drawn forward by the spring
    FIELD(float, flyOffImpulse, 0.5f);         // of the spring that throws a lifted slide off
    FIELD(const Clip*, soundRelease);
    FIELD(const Clip*, soundVzvod);
    FIELD(const Clip*, soundConnect);
    FIELD(const Clip*, soundDisconnect);
    FIELD(FireShaker*, shakerObj);

    bool stayOnZaderjka = false;  // rests at the slide stop's position
    bool isFireBack = false;      // driven back by a shot
    bool onFirePosition = false;  // closed in battery

    void onStart() override;
    void onAllDetach() override;
    void onAllAttach() override;
    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;
    void onUpdate() override;

    // A shot drives a closed slide back.
    void Fire();

protected:
    void describe(Legs& legs) override;
    void beforeCheck() override;

    virtual void onLeaveBattery() {}
    virtual void onCloseBattery() {}
    virtual bool canGoOn() const { return true; }
    // In every pass of a recoil: whether it ends here.
    virtual void endRecoil();

    bool hasSpring() const;
    void stopRecoil();
    void returnCartridge();

    Vec3 preattachAngle{0};  // the least tilt

private:
    static constexpr int closed = attached + 1;  // a leg of its own that counts as attached

    void restOnSlideStop();
    void moveCartridge();
};
