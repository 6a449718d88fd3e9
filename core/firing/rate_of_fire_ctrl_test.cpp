/*
 * Steps a small scene and checks when the rate is shown and how it is capped. The last shot is
 * kept in statics, so it outlives one Display and meets the next.
 */
#include "core/firing/rate_of_fire_ctrl.h"

#include <gtest/gtest.h>

#include "catalogue/prefs_controller.h"
#include "engine/scene/scene.h"

namespace {

struct Display {
    Scene scene;
    RateOfFireCtrl* control = scene.create("rateOfFire")->add<RateOfFireCtrl>();
    Text* number = scene.create("number")->add<Text>();

    Display() {
        control->objContainer = number->object;
        control->txtRateOfFire = number;
        // Runs sceneStart, which already uses objContainer, so both fields are set before.
        scene.step();
    }
    bool isShownAfter(int steps) {
        while (steps--)
            scene.step();
        return number->object->activeSelf();
    }
};

TEST(RateOfFire, ShowsForTwoSecondsAfterAShot) {
    PrefsController::showRateOfFire = true;
    Display display;
    EXPECT_FALSE(display.isShownAfter(1));
    RateOfFireCtrl::OnFire(display.scene.time(), 2400);
    EXPECT_TRUE(display.isShownAfter(1));
    EXPECT_EQ(display.number->text, "1849");
    // 1 + 117 steps are just under the 120 of two seconds; three more go past them.
    EXPECT_TRUE(display.isShownAfter(117));
    EXPECT_FALSE(display.isShownAfter(3));

    RateOfFireCtrl::OnFire(display.scene.time(), 600);
    EXPECT_TRUE(display.isShownAfter(1));
    EXPECT_EQ(display.number->text, "600");
    EXPECT_FALSE(Display().isShownAfter(1)) << "a shot of the scene before";

    RateOfFireCtrl::OnFire(display.scene.time(), 600);
    PrefsController::showRateOfFire = false;
    EXPECT_FALSE(display.isShownAfter(1));
    // The setting is shared by all tests of the program, so it is put back.
    PrefsController::showRateOfFire = true;
}

}  // namespace
