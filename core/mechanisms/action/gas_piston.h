// A short-stroke gas system: the gas of a shot drives a piston back, and that throws the slide, directly or
// through rods. A plug may close its channel in front.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/parts/detail_detachable.h"

class GasPlug;

// The weapon's cartridge names it as what a shot drives: `drivenObj: gasPiston`.
class GasPiston : public DetailDetachable, public ShotDriven {
public:
    enum Phase { inside, comingOut };  // on its stroke, on its way out

    FIELD(Object*, AttachedBounds);              // from its rest to where it has thrown the slide
    FIELD(Object*, PreAttachedBounds, nullptr);  // from its rest off the weapon, if it doesn't stay on that
    FIELD(bool, leavesBehind, false);            // it is drawn on backwards, from the end of its stroke
    PART(Slide*, slide, "boltCarrier");
    FIELD(Object*, slidePusher);     // where the closed slide stands, riding on the piston
    FIELD(GasPlug*, plug, nullptr);  // without one it can't come out by hand
    // What it pushes, and that the slide: a rod, or several in a row. Without them it strikes nothing, and a
    // shot throws an uncovered one out.
    FIELD(std::vector<DetailDetachable*>, rod, std::vector<DetailDetachable*>());
    // With nothing before it, by that share of its way off the weapon.
    FIELD(float, springsOut, 0.0f, kShare);
    FIELD(const Clip*, soundIn, nullptr);
    FIELD(const Clip*, soundOut, nullptr);

    bool isOnFire = false;  // driven back by a shot

    // Whether the gas gets to it: the tube around it is on.
    RULE(Question, getsGas);
    // When it can come out of a weapon that has no plug.
    RULE(Question, isUncovered, never);

    void Fire() override;
    void onAllDetach() override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { isOnFire = false; }
    void afterOnAllDetach() override { isOnFire = false; }
    void onCheckState() override;
    void afterOnUpdate() override;

private:
    void takeGas();
    // A bullet is in the barrel yet whose gas will throw the slide.
    bool isAboutToFire() const;
    bool isLinked() const;
};

// It rests against the piston, or against another rod that this pushes.
class GasRod : public DetailDetachable {
public:
    enum Phase { seated, comingOut };

    FIELD(Object*, AttachedBounds);  // from its rest to where it is pushed back
    // From either end of that off the weapon, at `toAngle`. At the rear it is lifted first.
    FIELD(Object*, PreAttachedBounds);
    PART(DetailDetachable*, piston, "gasPiston");
    FIELD(Object*, rodPusher);  // where the resting rod stands, riding on the piston
    // Let go on its way off it slides back so fast, in units for each second; 0 where it stays.
    FIELD(float, homeSpeed, 0.0f, kFrom0);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// Each touch turns it from one of its settings to the other, if it has two. Held longer, it works itself out
// of its seat; then it can be drawn out of its channel, and the piston after it.
class GasPlug : public DetailDetachable {
public:
    enum Phase { open, shut, comingOut };

    FIELD(Object*, AttachedBounds);     // out of its seat
    FIELD(Object*, PreAttachedBounds);  // from there off the weapon
    // It lets the gas through at `fromAngle`, and comes out at `toAngle`.
    FIELD(Vec3, shutAngle, kNoAngle);
    PART(GasPiston*, piston, "gasPiston");
    // Let go on its way off it screws itself back in so fast, in units for each second; 0 where it stays.
    FIELD(float, homeSpeed, 0.0f, kFrom0);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);
    FIELD(const Clip*, soundChange, nullptr);

    // A shot's gas presses on it. What is not in its seat is blown out, and lets the gas escape.
    void onShot();

protected:
    void describe(Legs& legs) override;
};
