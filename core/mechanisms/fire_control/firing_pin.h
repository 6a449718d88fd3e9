// A firing pin that the hammer strikes: it runs forward, and fires a live cartridge in the chamber.
#pragma once

#include "core/firing/bullet_emmiter.h"

class FiringPin : public DetailController {
public:
    FiringPin() { needs({"moveBoundsObj"}); }  // from its rest to the primer

    FIELD(BulletEmmiter*, BulletEmmiterObj);
    FIELD(const Clip*, soundFire);
    FIELD(float, strikeSpeed, 1);  // units for each second
    FIELD(float, returnSpeed, 0.5f);

    void onUpdate() override;
    void Fire();

protected:
    // The shot drives the slide back.
    virtual void onShot() = 0;

    bool onFire = false;  // running forward
};
