#include "testing/weapon_test.h"
#include "weapons/pps43/game.h"

WEAPON_TEST(pps43, {
                       .weapon = "pps43",
                       .reload = "magazine to attached; bolt to onSear",
                       .capacity = 35,
                       .shotsPerPull = 35,
                       .safe = "safety to on",
                       .attempts =
                           {
                               {"lifting the bolt out of the closed receiver", GameStartMode::firing, "",
                                "bolt to detached", "lower must not be in"},
                               {"the spring out with the bolt on it", GameStartMode::firing, "lower to open",
                                "recoilSpring to detached", "bolt must be off"},
                               {"the spring out of the closed receiver", GameStartMode::attaching,
                                "recoilSpring to attached; lower to closed", "recoilSpring to detached",
                                "lower must not be in"},
                               {"cocking the bolt before the magazine is out", GameStartMode::detaching, "",
                                "bolt to onSear", Attempt::penalised},
                           },
                   });

namespace {

class Pps43 : public WeaponTest {
protected:
    pps43GameCtrl& gun() { return static_cast<pps43GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(pps43, Pps43, testing::Values(&pps43Hints));

}  // namespace

TEST_P(Pps43, FiresFromTheSearOnlyAndStopsOnItWhenLetGo) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear"), "");
    const int first = pullTrigger(30);
    EXPECT_GT(first, 3);
    EXPECT_LT(first, 8);
    EXPECT_EQ(gun().boltObj->AttachedPhase, LiftedBolt::onSear);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 700, 80);
    ASSERT_EQ(finger->play("safety to on"), "");
    EXPECT_EQ(pullTrigger(30), 0) << "on safe";
    ASSERT_EQ(finger->play("safety to off; lower to open; lower to closed"), "");
    EXPECT_NE(gun().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "an open receiver feeds nothing";
}

TEST_P(Pps43, ABoltLedHomeByHandChambersWithoutAShot) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*gun().boltObj));
    finger->drag({-0.3f, 0, 0});
    finger->drag({0.5f, 0, 0});
    finger->letGo();
    finger->wait(30);
    EXPECT_EQ(gun().BulletFiredObj->FireCount, 0);
}

TEST_P(Pps43, ABoltLetGoHalfWayOutDoesNotHangInTheAir) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; lower to open; bolt to lifting 50%"), "");
    finger->wait(60);
    EXPECT_EQ(gun().boltObj->AttachedPhase, LiftedBolt::loose);
}
