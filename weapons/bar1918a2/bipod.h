// The bipod of the M1918A2: a mount on the barrel, which the flash hider keeps there, and its two legs.
#pragma once

#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/bar1918a2/action.h"

// The flash hider clamps it: it turns a little as that is unscrewed, and slides home only before it.
class barBipodRoot : public RailPart {
public:
    PART(MuzzleDevice*, muzzle, "flashHider");
    FIELD(Vec3, detachAngle);  // without the flash hider; clamped it stands between `fromAngle` and `toAngle`

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { turned = fromAngle; }
    void afterOnUpdate() override;

private:
    Vec3 turned{0};
};

// It folds back under the barrel, by itself as soon as the flash hider is off.
class barBipod : public FoldingLeg {
public:
    barBipod() { needs({"moveBoundsObj"}); }  // a short way out of its seat, before it turns

    PART(DetailController*, muzzle, "flashHider");
    FIELD(barGasTube*, gasTube);
    FIELD(Curve, curveOnGasTube, kShare);  // how far it folds, by how far the gas tube is drawn towards it
    PART(DetailController*, screwObj, "rightScrew");  // it locks the leg, and backs out while that turns
    FIELD(const Clip*, soundUnscrew);
    FIELD(const Clip*, soundScrew);

protected:
    void afterOnAllAttach() override;
    void afterOnUpdate() override;
    bool slides() const override { return false; }
    bool isOnWeapon() const override { return FoldingLeg::isOnWeapon() && !muzzle->isOff(); }
    void chooseRests() override;

private:
    void moveScrew(bool isOut);
    void settle();

    bool isUnscrewed = false;
};
