#include "core/game/tutorial_animation_controller.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/pp91kedr/game.h"

WEAPON_TEST(pp91kedr, {
                          .weapon = "pp91kedr",
                          .reload = "magazine to attached; bolt to attached 100%",
                          .capacity = 30,
                          .automatic = "selector to automatic",
                          .safe = "selector to safe",
                          .attempts =
                              {
                                  {"drawing the selector out under the cover", GameStartMode::firing, "",
                                   "selector to detached", "cover must be off"},
                                  {"the trigger group past its pin", GameStartMode::firing,
                                   "cover to detached; recoilSpring to detached; bolt to "
                                   "detached",
                                   "triggerGroup to detached", "selector must be off"},
                                  {"opening the cover under the folded stock", GameStartMode::firing,
                                   "stock to folded", "cover to unlatched", "stock must be in"},
                                  {"clearing the chamber before the magazine is out",
                                   GameStartMode::detaching, "", "bolt to attached 100%", Attempt::penalised},
                              },
                      });

namespace {

class Pp91kedr : public WeaponTest {
protected:
    pp91kedr_GameCtrl& gun() { return static_cast<pp91kedr_GameCtrl&>(*game); }
    // Bring parts to places, and keep hold of those that are held.
    void bring(const std::string& moves) {
        std::string mistake;
        for (const ClipMove& move : TutorClip::parse(*scene, "moves: " + moves, mistake).moves)
            ASSERT_EQ(finger->bring(move), "") << moves;
        ASSERT_EQ(mistake, "");
    }
};

INSTANTIATE_TEST_SUITE_P(pp91kedr, Pp91kedr, testing::Values(&pp91kedrHints));

}  // namespace

TEST_P(Pp91kedr, FiresByTheSelectorThatWasItsPin) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached"), "");
    const auto& tutorial = *game->tutor_animation;
    for (const auto& clips : {tutorial.detachingClips(), tutorial.attachingClips()}) {
        for (const TutorClip& clip : clips)
            ASSERT_EQ(finger->play(clip), "");
    }
    ASSERT_EQ(finger->play("bolt to attached 100%; selector to single"), "");
    EXPECT_EQ(pullTrigger(60), 1);
    ASSERT_EQ(finger->play("selector to automatic"), "");
    EXPECT_GT(pullTrigger(30), 3);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 1000, 100);
}

TEST_P(Pp91kedr, AMagazinePulledFromAHalfFedRoundTakesItAlong) {
    start(GameStartMode::firing);
    const int before = rounds();
    game->TimeScale = 0.1f;
    bring("bolt to attached 100% held");
    finger->letGoOfAll();
    for (int i = 0; i < 60 && gun().BulletEmmiterObj->state != BulletEmmiter::magazin; ++i)
        finger->wait();
    game->TimeScale = 0;  // the bolt stands still with the round before it
    ASSERT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::magazin);
    EXPECT_EQ(rounds(), before);
    bring("magazine to detached");
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::emmited);
    EXPECT_EQ(rounds(), before);
}

TEST_P(Pp91kedr, ItsButtonLetsTheFoldedStockGo) {
    start(GameStartMode::firing);
    finger->wait(2);
    EXPECT_EQ(gun().stockButtonObj->object->layer(), Layer::untouchable) << "it is unfolded";
    ASSERT_EQ(finger->play("stock to folded"), "");
    finger->wait(30);
    EXPECT_EQ(gun().stockObj->object->layer(), Layer::untouchable);
    ASSERT_EQ(finger->play("stockButton to pressed; stock to unfolded"), "") << whereParts();
    finger->wait(30);
    EXPECT_EQ(gun().stockButtonObj->state, ReleaseButton::out);
}

TEST_P(Pp91kedr, TheSlideStopKeepsTheBoltOpenOrShut) {
    start(GameStartMode::firing);
    const auto openedBy = [&](const std::string& moves) {
        bring(moves);
        const float open = gun().slideObj->getOpenPercent();
        finger->letGoOfAll();
        finger->wait(20);
        return open;
    };
    const float safeStop = gun().slideObj->safeStop;
    EXPECT_NEAR(openedBy("selector to safe; bolt to attached 100% held"), safeStop, 1e-4f);
    EXPECT_NEAR(openedBy("selector to automatic; bolt to attached 100% held"), 1, 1e-4f);
    pullTrigger(400);
    EXPECT_TRUE(gun().slideObj->standsAt(gun().slideObj->OnSlideStopPoint)) << "after the last round";
    openedBy("magazine to detached; bolt to attached 100% held");
    EXPECT_TRUE(gun().slideObj->isOnFirePosition());
    EXPECT_NEAR(openedBy("magazine to attached; bolt to attached 100% held"), safeStop, 1e-4f)
        << "an empty one lifts it before the closed bolt";
    EXPECT_NEAR(openedBy("magazine to detached; bolt to attached 100% held"), 1, 1e-4f);
}

TEST_P(Pp91kedr, ABoltHalfWayInIsPushedHomeByTheCover) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play(game->tutor_animation->attachingClips()[0]), "");
    bring("bolt to lifting 60% held; cover to unlatched");
    EXPECT_EQ(gun().slideObj->AttachedPhase, LiftedSlide::inside);
    EXPECT_GT(game->attachStepSequence[2], 0) << "which counts as putting it in";
}

// On safe the selector lifts the bolt stop, which then keeps the bolt from going home.
TEST_P(Pp91kedr, ABoltPutInOnSafeIsLedHome) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(followGhosts(*game, *finger, 0), "");
    ASSERT_EQ(finger->play("selector to safe"), "");
    EXPECT_EQ(followGhostsToTheEnd(*game, *finger), "") << whereParts();
}

TEST_P(Pp91kedr, ARecoilSpringLetGoHalfLiftedFallsBack) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("cover to detached"), "");
    bring("recoilSpring to lifted 50% held");
    ASSERT_FALSE(in(gun().recoilObj)());
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(in(gun().recoilObj)());
}
