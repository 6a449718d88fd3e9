// The bipod of the M1918A2: a mount on the barrel, which the flash hider keeps there, and its two legs.
#pragma once

#include "core/mechanisms/fire_control/selector.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/machineguns/bar1918a2/action.h"

// The flash hider clamps it: it turns a little as that is unscrewed, and slides home only before it.
class barBipodRoot : public RailPart {
public:
    FIELD(MuzzleDevice*, muzzle);
    FIELD(Vec3, detachAngle);  // without the flash hider; clamped it stands between `fromAngle` and `toAngle`

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { turned = fromAngle; }
    void afterOnUpdate() override;

private:
    Vec3 turned{0};
};

// Open it is spread, at `fromAngle`, but on the side on which the weapon lies it stands straight. It folds
// back under the barrel, by itself as soon as the flash hider is off. It is then no more than a handle of its
// mount.
class barBipod : public Selector {
public:
    enum State { open, folded };

    barBipod() { needs({"moveBoundsObj"}); }  // a short way out of its seat, before it turns

    FIELD(bool, isLeft, false);
    FIELD(Vec3, tableAngle);  // straight
    FIELD(DetailController*, muzzle);
    FIELD(DetailController*, mount);
    FIELD(barGasTube*, gasTube);
    FIELD(Curve, curveOnGasTube);        // how far it folds, by how far the gas tube is drawn towards it
    FIELD(DetailController*, screwObj);  // it locks the leg, and backs out while that turns
    FIELD(const Clip*, soundUnscrew);
    FIELD(const Clip*, soundScrew);

    void onAllDetach() override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    bool isHeldOpen() const { return !off(muzzle)() && !off(mount)(); }
    void chooseRests();
    void moveScrew(bool isOut);
    void settle();

    Vec3 openAngle{0};
    Vec3 closedAngle{0};
};
