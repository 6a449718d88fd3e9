// What every `HammerPistol` has to pass, beside the common test. In its <key>_test.cpp:
//   INSTANTIATE_TEST_SUITE_P(cz75, MovingBarrelTest, testing::Values(&cz75Hints));
#pragma once

#include "testing/weapon_test.h"
#include "weapons/common/moving_barrel_pistol.h"

class MovingBarrelTest : public WeaponTest {
protected:
    HammerPistol& pistol() { return static_cast<HammerPistol&>(*game); }
};

// ... and those whose slide stop is also the pin that keeps the slide on.
class SlideOnPinTest : public MovingBarrelTest {
protected:
    // It stays held, some way out.
    void drawPin();
};
