// The action of the M1918A2: the slide with its hammer and pin, the bolt that it locks, and what sets how
// fast it runs.
#pragma once

#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/winding_part.h"

class barSlide;
class barTrigger;

// Lies around the piston of the slide. The bipod, as long as that is on, keeps it from coming off.
class barGasTube : public WindingPart {
public:
    FIELD(float, bipodStop, kShare);  // as a share of its straight way forward

    // How far it is drawn forward on that.
    float getDrawnPercent() const;
};

// Each touch turns it to the next of its three openings.
class barGasRegulator : public DetailFixed {
public:
    enum State { small, medium, large };

    FIELD(Vec3, MidAngle);
    FIELD(std::vector<float>, strokes, kShare);    // how strongly each drives the slide,
    FIELD(std::vector<float>, slowPaces, kShare);  // and how much of its speed that keeps in slow fire
    FIELD(const Clip*, soundToggle);

    float stroke() const { return strokes[static_cast<size_t>(state)]; }
    float slowPace() const { return slowPaces[static_cast<size_t>(state)]; }
    void check(const Complaint& report) override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(medium); }
};

// A weight behind the slide. A shot throws it back, and on its return it lets the sear go: so it paces slow
// fire.
class barBuffer : public DetailFixed {
public:
    barBuffer() { needs({"moveBoundsObj"}); }

    FIELD(float, throwSpeed, kAbove0);  // units for each second
    FIELD(float, returnSpeed, kAbove0);
    FIELD(const Clip*, soundActuatorHit);

    void FireActuator() { isActuatorOnFire = true; }
    bool isHome() const { return !isActuatorOnFire && standsAt(moveBoundsObj); }

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    bool isActuatorOnFire = false;
};

// Draws the slide back as long as the hammer's pin joins the two, and the closing slide takes it along.
// Without the pin it stays where it is left, and comes out of its track at the rear.
class barCharger : public WindingPart {
public:
    FIELD(barSlide*, slide);
    PART(DetailController*, pinHammer, "hammerPin");
    FIELD(Object*, charger2slidePusher);  // riding on the handle: where the closed slide stands
    FIELD(Object*, slide2chargerPusher);  // riding on the slide: where the handle stands at rest
    FIELD(const Clip*, soundForward);
    FIELD(const Clip*, soundBack);

    bool isDrawing() const;
    bool isForward() const { return AttachedPhase == seated && travelled() < 0.05f; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    // The slide brings it back with it.
    bool isTakenAlong() const;
};

// It holds hammer and link on the slide, and passes only through one hole in the receiver. As soon as a
// finger holds it the slide comes to where it does.
class barPinHammer : public WorkingPin {
public:
    enum Phase { seated };

    FIELD(barSlide*, slide);
    PART(barCharger*, charger, "chargingHandle");
    FIELD(DetailController*, hammer);
    FIELD(float, removeHammerPinPos, kShare);  // where the slide stands then, as a share of its travel

    bool isAtHole() const;
    bool isOnItsWay() const { return AttachedPhase == seated && travelled() > 0.01f; }
    // Whether it needs the slide to stay at the hole.
    bool holdsSlide() const;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// It fires as it comes home, and leaves the receiver at its front.
class barSlide : public OpenBolt {
public:
    enum Phase { leaving = inNotch + 1 };

    FIELD(Object*, AttachedBounds1);  // from home forward out of the receiver
    FIELD(barGasRegulator*, gasRegulator);
    PART(barCharger*, charger, "chargingHandle");
    FIELD(barBuffer*, buffer);
    PART(barTrigger*, fireControl, "trigger");
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    RULE(Question, drawnHome, toBeSaid);  // let go it goes where hammer and recoil spring are put into it
    // What must hold for it to leave the weapon, or to go back in.
    RULE(Condition, canLeave);

    const DetailController* movesAfter() const override { return charger; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    bool isLed() const override;
    void endRecoil() override;
};

// The slide takes it along by a link, which first draws the lock at its rear down out of the receiver.
class barBolt : public WindingPart {
public:
    FIELD(barSlide*, slide);
    PART(DetailController*, pinHammer, "hammerPin");
    FIELD(Curve, curveOnSlide, kShare);       // how far it is back, by how far the slide is,
    FIELD(Curve, curveLeverOnSlide, kShare);  // and how far its lock is down
    PART(DetailController*, leverObj, "boltLock");
    FIELD(DetailController*, linkObj);
    FIELD(Object*, linkLookTo);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool isLinked() const;
};
