#include "testing/rounds.h"
#include "testing/weapon_test.h"
#include "weapons/sig516/game.h"

WEAPON_TEST(sig516, {
                        .weapon = "sig516",
                        .slideStop = "boltCatch",
                        .capacity = 30,
                        .automatic = "selector to automatic",
                        .safe = "selector to safe",
                        .attempts =
                            {
                                {"drawing out the piston behind its plug", GameStartMode::firing, "",
                                 "gasPiston to detached", "gasPlug must be off"},
                                {"the gas plug over a piston that stands out", GameStartMode::firing,
                                 "gasPlug to detached; gasPiston to comingOut 40%", "gasPlug to attached",
                                 "gasPiston must not be 'comingOut'"},
                                {"the piston past the silencer", GameStartMode::firing,
                                 "flashHider to detached; silencer to attached; gasPlug to detached",
                                 "gasPiston to detached", "silencer must be off"},
                                {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                                 "", "chargingHandle to attached 100%", Attempt::penalised},
                            },
                    });

namespace {

class Sig516 : public WeaponTest {
protected:
    sig516GameCtrl& rifle() { return static_cast<sig516GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(sig516, Sig516, testing::Values(&sig516Hints));

}  // namespace

TEST_P(Sig516, TheGasPlugChoosesWhetherAShotWorksTheAction) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; gasPlug to shut"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "the case stays in the chamber";
    EXPECT_EQ(pullTrigger(20), 0);
    ASSERT_EQ(finger->play("gasPlug to attached; chargingHandle to attached 100%"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    ASSERT_EQ(finger->play("selector to automatic"), "");
    EXPECT_GT(pullTrigger(60), 10);
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 850, 80);
}

TEST_P(Sig516, ATapTurnsTheGasPlugAndALongTouchDrawsIt) {
    start(GameStartMode::firing);
    const auto touch = [this](int steps) {
        ASSERT_TRUE(finger->grab(*rifle().gasKeyObj));
        finger->wait(steps);
        finger->letGo();
        finger->wait(30);
    };
    for (const int phase : {GasPlug::shut, GasPlug::open, GasPlug::shut}) {
        touch(12);
        EXPECT_EQ(rifle().gasKeyObj->AttachedPhase, phase);
    }
    touch(60);
    EXPECT_EQ(rifle().gasKeyObj->AttachedPhase, GasPlug::comingOut);
}

TEST_P(Sig516, AShotBlowsOutWhatIsNotInItsSeat) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; gasPlug to comingOut"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().gasKeyObj->AttachedPhase, DetailDetachable::loose);
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition());

    ASSERT_EQ(finger->play("chargingHandle to attached 100%; gasPiston to comingOut 70%"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().pistonObj->AttachedPhase, DetailDetachable::loose);
}

TEST_P(Sig516, ASilencerThatIsNotScrewedOnStaysUntilTheNextShot) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; flashHider to detached; silencer to attached; "
                                          "silencer to unscrewed 10%"),
              "");
    finger->letGoOfAll();
    finger->wait(60);
    ASSERT_EQ(rifle().silencerObj->AttachedPhase, MuzzleDevice::unscrewed);
    EXPECT_EQ(pullTrigger(2), 1);
    EXPECT_EQ(rifle().BulletFiredObj->FlameEmmiterObj->flashType, FlameEmmiter::Silencer);
    EXPECT_EQ(rifle().silencerObj->AttachedPhase, DetailDetachable::loose);
}

TEST_P(Sig516, TheSightsFoldDownAndStandUpAgain) {
    start(GameStartMode::firing);
    for (const FoldingSight* sight : {rifle().sightFrontObj, rifle().sightRearObj}) {
        ASSERT_EQ(finger->play(sight->object->name + " to folded"), "");
        EXPECT_EQ(sight->object->localEuler(), sight->toAngle);
        ASSERT_EQ(finger->play(sight->object->name + " to up"), "");
        EXPECT_EQ(sight->object->localEuler(), sight->fromAngle);
    }
}

TEST_P(Sig516, WithTheTriggerHeldTheSelectorMakesItFireNoFurther) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; selector to single"), "");
    ASSERT_TRUE(finger->restOn(*rifle().triggerObj));
    finger->wait(20);
    ASSERT_EQ(finger->play("selector to automatic"), "");
    finger->wait(30);
    EXPECT_EQ(countShots(*scene), 1);
    finger->letGoOfAll();
    finger->wait(20);
    EXPECT_GT(pullTrigger(30), 3);
}
