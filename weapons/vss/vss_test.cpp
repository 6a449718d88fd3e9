#include "testing/weapon_test.h"
#include "weapons/vss/game.h"

WEAPON_TEST(vss, {
                     .weapon = "vss",
                     .reload = "magazine to attached; boltCarrier to attached 100%",
                     .capacity = 10,
                     .automatic = "fireButton to automatic",
                     .safe = "selector to safe",
                     .attempts =
                         {
                             {"the cover off under the sight", GameStartMode::firing, "", "cover to detached",
                              "opticalSight must be off"},
                             {"the handguard off behind the silencer", GameStartMode::firing, "",
                              "handguard to detached", "silencer must be off"},
                             {"the carrier out under the sight", GameStartMode::firing,
                              "opticalSight to detached; cover to detached; recoilSpring to detached; "
                              "fireSpring to detached; striker to detached; opticalSight to attached",
                              "boltCarrier to detached", "opticalSight must be off"},
                             {"the cover on over a drawn carrier", GameStartMode::firing,
                              "opticalSight to detached; cover to detached; recoilSpring to detached; "
                              "boltCarrier to attached 100%",
                              "cover to attached", "the carrier is drawn back"},
                             {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                              "boltCarrier to attached 100%; trigger to pulled", Attempt::penalised},
                             {"the sight off before the magazine", GameStartMode::detaching, "",
                              "opticalSight to detached", Attempt::penalised},
                         },
                     .undone = {{.steps = 1,
                                 .moves = "boltCarrier to attached 100%; selector to safe",
                                 .told = "First turn: Safety"}},
                 });

namespace {

class Vss : public WeaponTest {
protected:
    VSSGameController& rifle() { return static_cast<VSSGameController&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(vss, Vss, testing::Values(&vssHints));

}  // namespace

TEST_P(Vss, FiresAsManyRoundsForOnePullAsTheSelectorSays) {
    expectRoundsForOnePull({{"single", 1}, {"automatic", 10}}, [this](const std::string& place) {
        ASSERT_EQ(finger->play("boltCarrier to attached 100%; fireButton to " + place), "");
    });

    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    pullTrigger(40);
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 700, 50);
}

TEST_P(Vss, WithTheTriggerHeldAfterASingleShotTheButtonOnlyClicks) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; fireButton to single"), "");
    holdTrigger();
    finger->wait(30);
    ASSERT_EQ(shots(), 1);
    finger->play("trigger to pulled held; fireButton to automatic");
    finger->wait(60);
    EXPECT_EQ(shots(), 1);
    EXPECT_EQ(rifle().selectorObj->state, FireSelector::single);
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_EQ(finger->play("fireButton to automatic"), "");
}

TEST_P(Vss, AShotBlowsOffOnlyASilencerThatIsTurnedFree) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_TRUE(in(rifle().silencerObj)());
    unscrew("silencer");
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_TRUE(off(rifle().silencerObj)()) << whereParts();
    expectAllInReach();
}

TEST_P(Vss, ACarrierLoweredIntoTheReceiverPushesTheSafetyDown) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("stock to attached; gasTube to attached; handguard to attached; bolt to attached"),
              "");
    ASSERT_EQ(finger->play("selector to safe; boltCarrier to attached 0%"), "") << whereParts();
    EXPECT_EQ(rifle().safetyObj->state, FireSelector::automatic);
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(Vss, WithoutItsSpringTheStrikerDrivesTheCarrierHomeUnlessItIsCocked) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("opticalSight to detached; cover to detached; recoilSpring to detached"), "");
    const auto drawAndLetGo = [&](const char* how) {
        EXPECT_EQ(finger->play(how), "");
        finger->letGoOfAll();
        finger->wait(60);
        return rifle().slideObj->getOpenPercent();
    };
    EXPECT_LT(drawAndLetGo("boltCarrier to attached 40% held"), 0.01f);
    EXPECT_GT(drawAndLetGo("boltCarrier to attached 100% held"), 0.95f);
    ASSERT_EQ(finger->play("boltCarrier to attached 0%"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, LiftedCarrier::inside) << "it has gone through the striker";
}
