// The grenade of the RPG-7: it is pushed in and turned, flies as a rocket, and leaves its case behind. A tail
// is screwed on it, and a cap covers its fuze, held by a key on a chain.
#pragma once

#include "core/mechanisms/feeding/grenade.h"
#include "core/mechanisms/takedown/rail_part.h"

// Drawn out it can't be put back. Only a new grenade has another one.
class rpg7pg7key : public DetailDetachable {
public:
    enum Phase { inside };

    FIELD(Object*, AttachedBounds);    // from its seat to where it comes out
    FIELD(float, pullSpeed, kAbove0);  // units for each second
    FIELD(DetailController*, cap);
    FIELD(std::vector<Object*>, chainsObj);  // the links that hang on it
    FIELD(const Clip*, soundOut);

    void lateUpdate() override;
    void onAllDetach() override { onAllAttach(); }

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override;
    void afterOnUpdate() override;

private:
    std::vector<Vec3> joints;  // of its chain, and the end of that
    float linkLength = 0;
    Vec3 ring{0};  // where it hangs on the key
    Quat turnOnWay = kNoRotation;
};

// What is left of the powder's case: nobody sees it until a launch. It rides out of the tube with the
// grenade, and drops there.
class rpg7pg7shellFired : public DetailDetachable {
public:
    enum Phase { inside };

    FIELD(Object*, AttachedBounds);  // from the grenade's tail to the muzzle
    FIELD(Vec3, swirl);              // with which it tumbles on from there, in radians for each second
    PART(DetailController*, grenade, "grenade");

    void tryFire();
    void Respawn();
    void onAllDetach() override { Respawn(); }
    void onAllAttach() override { Respawn(); }
    void onGameStart() override {}
    const DetailController* movesAfter() const override { return grenade; }

protected:
    void describe(Legs& legs) override;
    void onDetach() override;

private:
    void tumble();
};

class rpg7pg7 : public Grenade {
public:
    enum Phase { turning = flying + 1 };  // in the tube, but its stud isn't yet in its notch

    FIELD(Object*, StudMeetsTube);                 // so far it goes in until it is turned
    FIELD(std::vector<DetailController*>, wings);  // each from `fromAngle`, folded, to `toAngle`
    FIELD(Curve, curveWing, kShare);               // how far they are spread, by how far it has flown
    FIELD(float, flashAt, kShare);                 // so far it leaves the tube,
    FIELD(float, rocketAt, kShare);                // and there its rocket begins to burn
    FIELD(float, muzzleKick, 3, kFrom0);           // what the tube feels of that, as `kick`
    FIELD(FlameEmmiter*, muzzleFlashObj);
    FIELD(FlameEmmiter*, rocketFlashObj);
    FIELD(FlameEmmiter*, craterFlashObj);  // only an uncovered fuze does that
    FIELD(ParticleSystem*, trailSmoke);
    FIELD(ParticleSystem*, rocketFire);
    FIELD(WorkingPin*, tail);
    PART(Object*, shellObj, "case");  // the case with its powder
    FIELD(DetailDetachable*, cap);
    FIELD(rpg7pg7key*, key);
    FIELD(rpg7pg7shellFired*, firedCaseObj);
    FIELD(const Clip*, soundReload);
    FIELD(const Clip*, soundCantIn);  // it is in, but has to be turned

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    void afterOnAllAttach() override { makeNew(); }
    void afterOnAllDetach() override { makeNew(); }
    void onLaunched() override;
    void onBurst() override;

private:
    enum Flight { inTube, thrown, onRocket };

    void makeNew();

    Vec3 rolled{0};  // how it lies in the tube
    Flight flyState = inTube;
};
