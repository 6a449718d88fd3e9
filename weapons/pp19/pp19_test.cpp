#include "core/game/tutorial_animation_controller.h"
#include "core/input/camera_controller.h"
#include "testing/weapon_test.h"
#include "weapons/pp19/game.h"

WEAPON_TEST(pp19, {
                      .weapon = "pp19",
                      .reload = "magazine to attached; boltCarrier to attached 100%",
                      .capacity = 64,
                      .automatic = "selector to automatic",
                      .safe = "selector to safe",
                      .attempts =
                          {
                              {"opening the cover under the sight", GameStartMode::firing,
                               "opticalSight to attached", "cover to lifted", "opticalSight must be off"},
                              {"the silencer over the muzzle device", GameStartMode::firing, "",
                               "silencer to attached", "muzzleBrake must be off"},
                              {"folding the stock against the table", GameStartMode::firing, "",
                               "strutStock to folded", "the weapon must be turned over"},
                              {"the muzzle device off before the chamber is clear", GameStartMode::detaching,
                               "", "muzzleBrake to detached", Attempt::penalised},
                              {"the selector on safe over a cocked hammer", GameStartMode::attaching,
                               "handguard to attached; boltCarrier to attached 0%; recoilSpring to attached; "
                               "cover to attached",
                               "selector to safe", Attempt::penalised},
                          },
                  });

namespace {

class Pp19 : public WeaponTest {
protected:
    pp19GameCtrl& gun() { return static_cast<pp19GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(pp19, Pp19, testing::Values(&pp19Hints));

}  // namespace

TEST_P(Pp19, WhatIsLetGoHalfWayOffFallsBesideTheGunAndGoesOnAgain) {
    const struct {
        const char* part;
        const char* before;
        const char* halfWay;
    } cases[] = {
        {"magazine", "", "magazine to unlatched 60%"},
        {"magazine", "", "magazine to hanging 40%"},
        {"cover", "", "cover to lifted"},
        {"recoilSpring", "cover to detached", "recoilSpring to comingOut 40%"},
        {"boltCarrier", "selector to automatic; cover to detached; recoilSpring to detached",
         "boltCarrier to comingOut 40%"},
        {"handguard", "", "handguard to unlatched 60%"},
    };
    for (const auto& [name, before, halfWay] : cases) {
        SCOPED_TRACE(halfWay);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(before), "");
        ASSERT_EQ(finger->play(std::string(halfWay) + " held"), "");
        finger->letGoOfAll();
        finger->wait(120);
        auto& part = *scene->find(name)->get<DetailController>();
        EXPECT_TRUE(part.isOff()) << whereParts();
        expectAllInReach();
        EXPECT_EQ(finger->play(std::string(name) + " to attached 0%"), "");
    }
}

TEST_P(Pp19, TheSpringGoesInBehindACarrierThatAShotHasOpenedAndDrivesItHome) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; cover to detached; recoilSpring to detached"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(gun().pp19SliderObj->AttachedPhase, LiftedCarrier::inside);
    EXPECT_GT(gun().pp19SliderObj->getOpenPercent(), 0.95f);
    ASSERT_EQ(finger->play("recoilSpring to attached"), "");
    EXPECT_TRUE(gun().pp19SliderObj->isOnFirePosition());
}

TEST_P(Pp19, UnderTheTelescopeTheCoverOpensOnlyALittle) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("opticalSight to attached"), "");
    DetailController& cover = *gun().pp19RecieverCloserObj;
    const float shut = cover.object->localEuler().y;
    ASSERT_TRUE(finger->grab(cover));
    finger->drag({0, 0, 0.5f});
    EXPECT_NEAR(shut - cover.object->localEuler().y, 4, 0.5f);
}

TEST_P(Pp19, TheViewStaysAsItIsWhenTheTelescopeIsPutOn) {
    start(GameStartMode::firing);
    const Object& eye = *game->cameraCtrl->Camera;
    const Vec3 before = eye.position();
    ASSERT_EQ(finger->play("opticalSight to attached"), "");
    finger->wait(180);
    EXPECT_LT(glm::distance(eye.position(), before), 0.01f);
}

TEST_P(Pp19, FiresNearlySevenHundredRoundsAMinute) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    pullTrigger(60);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 680, 50);
}

TEST_P(Pp19, AShotWhileItIsTakenApartSpoilsOnlyTheStepThatItWasFiredIn) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("selector to automatic; boltCarrier to attached 100%; magazine to detached"), "");
    ASSERT_EQ(game->progress_step, 1);
    pullTrigger(30);
    ASSERT_EQ(gun().BulletFiredObj->FireCount, 1);
    pullTrigger(30);
    EXPECT_EQ(game->progress_step, 2);
    ASSERT_EQ(finger->play("muzzleBrake to detached"), "");
    EXPECT_EQ(game->progress_step, 3);
}

TEST_P(Pp19, OnSafeTheCarrierOpensTooLittleToFeed) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*gun().pp19SliderObj));
    finger->drag({-0.5f, 0, 0});
    EXPECT_FLOAT_EQ(gun().pp19SliderObj->getOpenPercent(), gun().pp19SliderObj->safeStop);
    finger->letGo();
    finger->wait(20);
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::emmited);
}
