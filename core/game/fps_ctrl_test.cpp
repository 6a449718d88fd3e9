#include "core/game/fps_ctrl.h"

#include <gtest/gtest.h>

#include "catalogue/prefs_controller.h"
#include "engine/scene/scene.h"

namespace {

TEST(FrameRate, WholeNumbersUpToSixtyAreShown) {
    PrefsController::showFPS = true;
    Scene scene;
    Object* object = scene.create("textFPS");
    const Text* text = object->add<Text>();
    auto* display = object->add<FPSCtrl>();
    scene.step();
    const std::pair<float, const char*> cases[] = {{0.5f, "1"},   {30.2f, "31"}, {45, "46"},
                                                   {58.9f, "59"}, {59.9f, "60"}, {72, "60"}};
    for (const auto& [rate, shown] : cases) {
        FPSCtrl::FPS = rate;
        display->physicsUpdate();
        EXPECT_EQ(text->text, shown) << rate;
    }
    PrefsController::showFPS = false;
}

TEST(FrameRate, FollowsAJumpByFourASecond) {
    FPSCtrl::FPS = 60;
    for (int frame = 0; frame < 7 * 30; ++frame)
        FPSCtrl::addFrame(1 / 30.0f);
    EXPECT_NEAR(FPSCtrl::FPS, 32, 0.01f);
    for (int frame = 0; frame < 30; ++frame)
        FPSCtrl::addFrame(1 / 30.0f);
    EXPECT_NEAR(FPSCtrl::FPS, 30, 0.01f);
}

}  // namespace
