#include "testing/weapon_test.h"
#include "weapons/aks74u/game.h"

WEAPON_TEST(aks74u, {
                        .weapon = "aks74u",
                        .reload = "magazine to attached; boltCarrier to attached 100%",
                        .capacity = 30,
                        .automatic = "selector to automatic",
                        .safe = "selector to safe",
                        .stopsByHand = true,
                        .attempts =
                            {
                                {"the magazine after the booster", GameStartMode::detaching,
                                 "booster to detached", "magazine to detached", Attempt::penalised},
                                {"opening the cover under the sight", GameStartMode::firing,
                                 "opticalSight to attached", "cover to lifted", "opticalSight must be off"},
                                {"the silencer over the booster", GameStartMode::firing, "",
                                 "silencer to attached", "booster must be off"},
                                {"folding the stock against the table", GameStartMode::firing, "",
                                 "strutStock to folded", "the weapon must be turned over"},
                                {"the booster off before the chamber is clear", GameStartMode::detaching, "",
                                 "booster to detached", Attempt::penalised},
                            },
                    });

namespace {

class Aks74u : public WeaponTest {
protected:
    aks74uGameCtrl& rifle() { return static_cast<aks74uGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(aks74u, Aks74u, testing::Values(&aks74uHints));

}  // namespace

TEST_P(Aks74u, TheStockFoldsOnlyTurnedOverAndWithoutTheSight) {
    start(GameStartMode::firing);
    game->FlipRootDetail();
    ASSERT_EQ(finger->play("strutStock to folded"), "");
    EXPECT_NE(finger->play("opticalSight to attached"), "") << "the stock lies over its rail";
    game->FlipRootDetail();
    finger->wait(2);
    EXPECT_EQ(rifle().ButtstockObj->object->layer(), Layer::untouchable) << "the rifle lies on it";
    game->FlipRootDetail();
    ASSERT_EQ(finger->play("strutStock to unfolded; opticalSight to attached"), "");
    EXPECT_NE(finger->play("strutStock to folded"), "");
    finger->wait(60);
    EXPECT_EQ(rifle().ButtstockObj->AttachedPhase, SideFoldingStock::unfolded) << "let go it swings open";
}

TEST_P(Aks74u, WithItsSilencerItIsWholeToo) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("booster to detached"), "");
    EXPECT_EQ(game->field_strip_state, GameController::medium);
    ASSERT_EQ(finger->play("silencer to attached"), "");
    EXPECT_EQ(game->field_strip_state, GameController::all_attached);
}

TEST_P(Aks74u, TheCoverShutsOnlyOverTheSeatedSpring) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cover to lifted; recoilSpring to detached"), "");
    EXPECT_NE(finger->play("cover to attached"), "");
    ASSERT_EQ(finger->play("recoilSpring to attached; cover to attached"), "");
    EXPECT_NE(finger->play("recoilSpring to detached"), "") << "the cover holds it";
}

TEST_P(Aks74u, TheRateReducerSlowsItsFire) {
    const auto rate = [&](bool isSlowed) {
        start(GameStartMode::firing);
        if (!isSlowed) rifle().HammerObj->rateReducer = nullptr;
        EXPECT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
        pullTrigger(60);
        return rifle().BulletFiredObj->AverageRateOfFire;
    };
    const float slowed = rate(true);
    EXPECT_NEAR(slowed, 700, 50);
    EXPECT_GT(rate(false), slowed + 30);
}
