// What no other rifle has like the SCAR: the lower receiver, a recoil spring that the carrier pushes out, a
// handle for either side, a piston that the carrier takes along, and the cheek rest.
#pragma once

#include "core/mechanisms/action/bolt_handle.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/latched_part.h"

// Slides a little forward in its seat, tips down as soon as it is pulled that way, and leaves forwards.
class scarLower : public DetailDetachable {
public:
    enum Phase { seated, tipping, slidingOff };

    FIELD(Object*, AttachedBounds);     // in its seat
    FIELD(Object*, PreAttachedBounds);  // from there to where it is tipped, at `toAngle`
    FIELD(Object*, PreDetachedBounds);  // and off
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};

// Seated in the receiver's rear. Without the stock a carrier that is drawn back pushes it out; one that stood
// there already when it was put in goes home.
class scarRecoil : public LatchedPart {
public:
    FIELD(Slide*, boltCarrier);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool isPressed() const;

    bool drivesHome = false;  // the carrier, which has not left the rear since the spring was put in
};

// It fits the carrier on the side that shows when it is put in, and stays there.
class scarSlideHandler : public BoltHandle {
public:
    FIELD(Object*, otherBounds);  // out of the carrier on its other side, where it stands at `otherAngle`
    FIELD(Vec3, otherAngle);

protected:
    void afterOnStart() override;
    void afterOnAllAttach() override { choose(false); }
    void afterOnUpdate() override;

private:
    void choose(bool isOther);

    Object* bounds[2] = {};
    Vec3 angles[2] = {};
};

// The gas throws the carrier back, and that takes the piston along. Without the regulator in front of it, the
// returning carrier knocks it out of its seat; then the next shot moves nothing.
class scarPiston : public DetailDetachable, public ShotDriven {
public:
    enum Phase { seated, comingOut };

    FIELD(Object*, AttachedBounds);     // from its seat as far as it goes with the carrier
    FIELD(Object*, PreAttachedBounds);  // from its seat off the weapon
    PART(Slide*, slide, "boltCarrier");
    FIELD(DetailDetachable*, regulator);
    FIELD(float, knockedOut, kShare);  // so far on its way off, as a share of that
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    void Fire() override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { goesAlong = false; }
    void afterOnAllDetach() override { goesAlong = false; }
    void afterOnUpdate() override;

private:
    float getStroke() const;

    bool goesAlong = false;  // since a shot, until the carrier has closed
};

class scarStockCheek : public Selector {
public:
    enum State { low, raised, high };

    FIELD(Vec3, midAngle);

protected:
    void describe(Legs& legs) override {
        restAt(legs, {{low, "low", &fromAngle}, {raised, "raised", &midAngle}, {high, "high", &toAngle}});
    }
};
