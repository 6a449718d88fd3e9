// The grenade of a launcher: it goes in at the muzzle until it latches, flies only from its seat, and lies
// ready again after it has burst.
#pragma once

#include "core/firing/fire_shaker.h"
#include "core/firing/flame_emmiter.h"
#include "core/firing/primer.h"
#include "core/mechanisms/takedown/latched_part.h"

// Its seat and its ways ride on the launcher. Until it has burst nothing can catch it.
class Grenade : public LatchedPart, public Primer {
public:
    FIELD(Object*, FlightBounds);            // from its seat to where it bursts
    FIELD(float, flightSpeed, 15, kAbove0);  // units for each second
    FIELD(bool, isSlowed, false);            // in slow motion
    FIELD(Vec3, spunAngle, 0.0f);            // how far it has turned when it gets there
    // A hand draws a seated one out. Else it comes out only when the launcher's button, a `ReleaseButton`,
    // unlatches it.
    FIELD(bool, comesOutByHand, false);
    FIELD(bool, isLoadedAtStart, false);  // of games with shots
    FIELD(FireShaker*, ShakerObj);
    FIELD(float, kick, 5, kFrom0);  // as against a shot of the weapon
    FIELD(FlameEmmiter*, LaunchFlameObj);
    FIELD(FlameEmmiter*, ExploseFlameObj);
    FIELD(Object*, Warhead, nullptr);  // what of it bursts, where that is not its pivot
    // Lets it go, where that is a launcher's own,
    PART(DetailController*, launcherTrigger, "launcherTrigger", nullptr);

    // Whether a pull on its trigger is meant for the launcher.
    Condition isTriggersOwn;

    int FireCount = 0;  // launches since the game began

    // False unless it is seated.
    bool tryFire();
    void takeBlow() override { tryFire(); }
    bool isFlying() const { return way().current().number == flying; }

    void onAllAttach() override;
    void onAllDetach() override;
    void physicsUpdate() override;

protected:
    static constexpr int flying = unlatched + 1;  // counts as loose

    void describe(Legs& legs) override;
    void onCheckState() override;
    // What else a launch sets in motion.
    virtual void onLaunched() {}
    // It bursts.
    bool hasArrived() const { return way().isAtRearStop(); }
    // It has burst, and lies ready again.
    virtual void onBurst() {}

private:
    void burst();
};
