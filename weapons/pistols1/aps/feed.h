// The cartridges lie in two columns, and come up from them in turn.
#pragma once

#include "weapons/pistols1/blowback/feed.h"

class APS_magazin : public BlowbackMagazine {
public:
    void reloadBullets(int count) override;
};

class APS_BulletEmmiter : public BlowbackEmmiter {
public:
    FIELD(Object*, OddMagazinBounds2);  // where the top cartridge of either column waits
    FIELD(Object*, EvenMagazinBounds2);

    void OnMagazin() override;
};
