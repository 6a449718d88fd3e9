#include "core/game/tutorial_animation_controller.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/uzi/game.h"

WEAPON_TEST(uzi, {
                     .weapon = "uzi",
                     .reload = "magazine to attached; chargingHandle to forward 100%",
                     .capacity = 32,
                     .shotsPerPull = 32,
                     .automatic = "selector to automatic",
                     .safe = "selector to safe",
                     .attempts =
                         {
                             {"lifting the bolt out under the cover", GameStartMode::firing, "",
                              "bolt to detached", "cover must be off"},
                             {"the barrel out with its nut on", GameStartMode::firing, "",
                              "barrel to detached", "barrelNut must not be in"},
                             {"the grip off with its pin in", GameStartMode::firing, "magazine to detached",
                              "lower to detached", "lowerPin must not be in"},
                             {"the spring in under the cover", GameStartMode::firing,
                              "cover to detached; bolt to detached; recoilSpring to detached; "
                              "cover to attached",
                              "recoilSpring to attached", "cover must be off"},
                             {"drawing back a bolt that no sear holds", GameStartMode::detaching,
                              "magazine to detached; lowerPin to detached; lower to detached",
                              "chargingHandle to forward 100%", Attempt::costsNothing},
                             {"cocking the bolt before the magazine is out", GameStartMode::detaching, "",
                              "chargingHandle to forward 100%", Attempt::penalised},
                         },
                 });

namespace {

class Uzi : public WeaponTest {
protected:
    uziGameCtrl& gun() { return static_cast<uziGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(uzi, Uzi, testing::Values(&uziHints));

}  // namespace

TEST_P(Uzi, FiresOneShotForEachPullOnSingle) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("chargingHandle to forward 100%"), "");
    const int burst = pullTrigger(60);
    EXPECT_GT(burst, 5);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 600, 60);
    ASSERT_EQ(finger->play("selector to single"), "");
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(gun().slideObj->AttachedPhase, uziSlide::onSear);
    ASSERT_EQ(finger->play("selector to safe"), "");
    EXPECT_EQ(pullTrigger(60), 0);
    ASSERT_EQ(finger->play("selector to single"), "");
    const int before = gun().BulletFiredObj->FireCount;
    for (const float letBack : {0.0f, 0.6f, 0.0f}) {
        finger->turn(*gun().triggerObj, letBack);
        finger->wait(30);
        EXPECT_EQ(gun().BulletFiredObj->FireCount, before + 1) << "let back half-way it stays disconnected";
    }
}

TEST_P(Uzi, ItsSelectorGoesOnAtAClickAndAllTheWayInOneDrag) {
    start(GameStartMode::firing);
    for (const int next : {FireSelector::single, FireSelector::safe, FireSelector::single}) {
        ASSERT_TRUE(finger->grab(*gun().selectorObj));
        finger->letGo();
        finger->wait(30);
        EXPECT_EQ(gun().selectorObj->state, next);
    }
    ASSERT_EQ(finger->play("selector to safe"), "");
    ASSERT_TRUE(finger->grab(*gun().selectorObj));
    finger->drag(DetailController::alongPath(gun().selectorObj->moveBoundsObj) * 1.5f);
    finger->letGo();
    EXPECT_EQ(gun().selectorObj->state, FireSelector::automatic);
}

TEST_P(Uzi, ABoltThatTheLeverLeadsHomeDoesNotFire) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*gun().chargeLeverObj));
    finger->drag({0.3f, 0, 0});
    EXPECT_GT(gun().slideObj->getOpenPercent(), 0.6f);
    finger->drag({-0.5f, 0, 0});
    finger->letGo();
    finger->wait(30);
    EXPECT_EQ(gun().BulletFiredObj->FireCount, 0);
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::zatvor);
}

TEST_P(Uzi, ShovesALooseBarrelOutInPlaceOfAShot) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("barrelNut to detached; chargingHandle to forward 100%"), "");
    EXPECT_EQ(pullTrigger(30), 0);
    EXPECT_EQ(gun().barrelObj->AttachedPhase, ScrewedBarrel::unseated);
    ASSERT_EQ(finger->play("barrel to attached; barrelNut to attached; chargingHandle to forward 100%"), "");
    EXPECT_GT(pullTrigger(30), 0);
}

TEST_P(Uzi, TheGripComesOffWithoutItsMagazineAndPin) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; lowerPin to detached"), "");
    EXPECT_EQ(finger->play("lower to detached"), "") << whereParts();
    EXPECT_EQ(finger->play("lower to attached; lowerPin to attached; magazine to attached"), "");
}

TEST_P(Uzi, ABoltThatWasPutInTooEarlyIsLedOffItsSearAndOutAgain) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play(game->tutor_animation->attachingClips()[0]), "");
    ASSERT_EQ(finger->play("bolt to onSear"), "");
    EXPECT_EQ(followGhostsToTheEnd(*game, *finger), "") << whereParts();
}
