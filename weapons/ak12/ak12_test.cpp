
#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/ak12/game.h"

WEAPON_TEST(ak12, {
                      .weapon = "ak12",
                      .reload = "magazine to attached; boltCarrier to attached 100%",
                      .capacity = 30,
                      .automatic = "selector to automatic",
                      .safe = "selector to safe",
                      .stopsByHand = true,
                      .attempts =
                          {
                              {"the cover off with its lever closed", GameStartMode::firing, "",
                               "cover to detached", "coverLock must be 'open'"},
                              {"the cleaning kit through the butt pad", GameStartMode::firing, "",
                               "cleaningKit to detached", "the butt pad must be clear of it"},
                              {"the butt pad up over a half-drawn cleaning kit", GameStartMode::firing,
                               "buttPad to lowered 0%; cleaningKit to attached 30%", "buttPad to attached",
                               "the cleaning kit must be home or out"},
                              {"folding the stock against the table", GameStartMode::firing, "",
                               "stockTube to folded", "the weapon must be turned over"},
                              {"the gas tube open before the spring is out", GameStartMode::detaching, "",
                               "gasTubeCap to detached", Attempt::penalised},
                          },
                  });

namespace {

class Ak12 : public WeaponTest {
protected:
    ak12GameCtrl& rifle() { return static_cast<ak12GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(ak12, Ak12, testing::Values(&ak12Hints));

}  // namespace

TEST_P(Ak12, FiresAsManyRoundsForOnePullAsTheSelectorSays) {
    expectRoundsForOnePull(
        {{"single", 1}, {"burst", 2}, {"automatic", 30}}, [this](const std::string& place) {
            ASSERT_EQ(finger->play("selector to " + place + "; boltCarrier to attached 100%"), "");
        });
}

TEST_P(Ak12, ABurstThatIsBrokenOffBeginsAnew) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("selector to burst; boltCarrier to attached 100%"), "");
    game->ToggleTimeScale();
    EXPECT_EQ(pullTrigger(5), 1);
    finger->wait(60);
    EXPECT_EQ(pullTrigger(120), 2);
}

TEST_P(Ak12, ABurstWithOneRoundLeftDoesNotLockIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("selector to burst; boltCarrier to attached 100%"), "");
    rifle().magObj->MagazineBulletsObj->Reload(0);
    EXPECT_EQ(pullTrigger(120), 1);
    refill();
    ASSERT_EQ(finger->play(hints().reload), "");
    EXPECT_EQ(pullTrigger(120), 2);
}

TEST_P(Ak12, OnlyAClosedGasTubeWorksTheAction) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    unscrew("gasTubeCap");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    EXPECT_TRUE(rifle().BulletEmmiterObj->isFired) << "the case is still in the chamber";
    EXPECT_EQ(rifle().gasTubeCapObj->AttachedPhase, ak12GasTubeCap::loose) << "the shot throws the cap off";
    ASSERT_EQ(finger->play("gasTubeCap to attached; boltCarrier to attached 100%"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Ak12, AShotThrowsOffAHalfFittedBrakeAndTheStripCanBeFinished) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("selector to single; boltCarrier to attached 100%"), "");
    unscrew("muzzleBrake");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().BulletFiredObj->FlameEmmiterObj->flashType, FlameEmmiter::Muzzle);
    finger->wait(60);
    EXPECT_EQ(rifle().DTKObj->AttachedPhase, MuzzleDevice::loose);
    EXPECT_FALSE(rifle().DTKObj->isFlying());
    for (const TutorClip& clip : game->tutor_animation->detachingClips()) {
        if (clip.name != "ak12_dis2") {
            ASSERT_EQ(finger->play(clip), "");
        }
    }
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(Ak12, OpeningTheButtPadLastAlsoCompletesTheStep) {
    start(GameStartMode::detaching);
    const auto clips = game->tutor_animation->detachingClips();
    ASSERT_EQ(finger->play(clips[0]), "");
    ASSERT_EQ(finger->play(clips[1]), "");
    ASSERT_EQ(finger->play("buttPad to lowered 0%; cleaningKit to detached; buttPad to attached 25%; "
                           "gripKit to detached; muzzleBrake to detached"),
              "");
    EXPECT_EQ(game->progress_step, 2);
    ASSERT_EQ(finger->play("buttPad to lowered 0%"), "");
    EXPECT_EQ(game->progress_step, 3);
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(Ak12, AQuickHandSlidesTheSightAlongItsRailAndPullsItOffAcrossThat) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("collimator to attached"), "");
    RailSight& sight = *rifle().opticsObj;
    for (const Vec3 way : {Vec3(0.2f, 0, 0), Vec3(-0.1f, 0, 0), Vec3(0, 0, 0.2f)}) {
        const float before = sight.object->position().x;
        ASSERT_TRUE(finger->grab(sight));
        finger->drag(way);
        EXPECT_EQ(sight.isOn(), way.x != 0) << "drawn by " << way.x;
        if (sight.isOn()) {
            EXPECT_NEAR(sight.object->position().x, before + way.x, 0.05f);
        }
        finger->letGo();
    }
}

TEST_P(Ak12, TheButtPadIsClosedAtEachOfItsHeights) {
    for (const char* height : {"12%", "37%"}) {
        start(GameStartMode::tutorial_attach);
        for (const TutorClip& clip : game->tutor_animation->attachingClips()) {
            if (clip.name != "ak12_ass5") {
                ASSERT_EQ(finger->play(clip), "");
                continue;
            }
            ASSERT_EQ(
                finger->play("muzzleBrake to attached; gripKit to attached; cleaningKit to attached 0%; "
                             "buttPad to attached " +
                             std::string(height)),
                "");
        }
        finger->wait(30);
        EXPECT_EQ(game->gameState, GameController::win) << height;
    }
}

TEST_P(Ak12, TheLeverMovesTheStockAndAnyOtherPlaceFoldsIt) {
    start(GameStartMode::firing);
    game->FlipRootDetail();
    finger->wait(2);
    finger->grab(*rifle().stockPlasticObj);
    finger->wait(2);
    EXPECT_TRUE(rifle().stockObj->touchedDown);
    finger->letGo();
    const float before = rifle().stockPlasticObj->travelled();
    finger->grab(*rifle().stockLeverObj);
    finger->drag(rifle().stockPlasticObj->object->parent()->rotation() * Vec3(0.2f, 0, 0));
    finger->letGo();
    finger->wait(60);
    EXPECT_GT(rifle().stockPlasticObj->travelled(), before + 0.3f);
    ASSERT_EQ(finger->play("stockTube to folded"), "");
}

TEST_P(Ak12, AStockLetGoOnItsWayGoesOnToWhereItHasClearlyBeenSwung) {
    struct {
        SideFoldingStock::Phase from;
        float share;  // of its turn, where it is let go
        SideFoldingStock::Phase wanted;
    } const cases[] = {
        {SideFoldingStock::unfolded, 0.2f, SideFoldingStock::unfolded},
        {SideFoldingStock::unfolded, 0.3f, SideFoldingStock::folded},
        {SideFoldingStock::folded, 0.8f, SideFoldingStock::folded},
        {SideFoldingStock::folded, 0.7f, SideFoldingStock::unfolded},
    };
    start(GameStartMode::firing);
    game->FlipRootDetail();
    SideFoldingStock& stock = *rifle().stockObj;
    for (const auto& [from, share, wanted] : cases) {
        stock.way().take(from);
        stock.way().take(SideFoldingStock::swinging);
        stock.setFromToAnglePercentRotation(2, share);
        finger->wait(60);
        EXPECT_EQ(stock.AttachedPhase, wanted) << "let go at " << share;
    }
}
