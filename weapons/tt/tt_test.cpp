#include "weapons/common/moving_barrel_test.h"
#include "weapons/tt/game.h"
#include "weapons/tt/spring_tip.h"

WEAPON_TEST(
    tt, {
            .weapon = "tt",
            .slideStop = "slideStop",
            .capacity = 8,
            .attempts =
                {
                    {"the trigger with the hammer at half cock", GameStartMode::detaching, "",
                     "trigger to pulled", "the hammer is at half cock"},
                    {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                     "hammer to cocked; slide to attached 100%", Attempt::penalised},
                    {"taking the magazine out after a shot", GameStartMode::detaching,
                     "hammer to cocked; trigger to pulled", "magazine to detached", Attempt::penalised},
                    {"the magazine in before the slide stop is locked", GameStartMode::attaching,
                     "housing to attached; barrel to attached; bushing to attached; recoil to attached; "
                     "slide to attached; slideStop to lowered",
                     "magazine to attached", Attempt::penalised, "first slideStopClip"},
                    {"the slide stop with its clip closed", GameStartMode::firing, "",
                     "slideStop to detached", "slideStopClip must be 'open'"},
                    {"the slide with its stop in", GameStartMode::firing, "", "slide to detached",
                     "slideStop must be off"},
                    {"the bushing without the barrel", GameStartMode::attaching, "", "bushing to attached",
                     "barrel must not be off"},
                    {"locking the bushing over the spring", GameStartMode::attaching,
                     "barrel to attached; recoil to attached", "bushing to attached", "recoil must be off"},
                    {"the slide without the barrel", GameStartMode::attaching, "housing to attached",
                     "slide to attached", "barrel must be in"},
                    {"the slide without the housing", GameStartMode::attaching, "barrel to attached",
                     "slide to attached", "housing must be in"},
                    {"the hammer without its housing", GameStartMode::attaching, "", "hammer to cocked",
                     "housing must be in"},
                },
        });

INSTANTIATE_TEST_SUITE_P(tt, LoadedBarrelTest, testing::Values(&ttHints));

class TTTest : public MovingBarrelTest {
protected:
    // How far it can be drawn back.
    float drawnSlide() {
        finger->play("slide to attached 100% held");
        const float open = pistol().slideObj->getOpenPercent();
        finger->letGoOfAll();
        finger->wait(60);
        return open;
    }
};
INSTANTIATE_TEST_SUITE_P(tt, TTTest, testing::Values(&ttHints));

TEST_P(TTTest, AHammerLetDownByHandDoesNotFire) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_EQ(finger->play("trigger to pulled held; hammer to down"), "");
    finger->letGoOfAll();
    EXPECT_TRUE(pistol().hammerObj->isDown());
    EXPECT_EQ(shots(), 0);
    EXPECT_EQ(pullTrigger(30), 0) << "it fires with the hammer down";
    ASSERT_EQ(finger->play("hammer to cocked"), "");
    EXPECT_EQ(pullTrigger(30), 1);
}

TEST_P(TTTest, OnlyAHammerOffHalfCockAndTheSlideStopLetTheSlideBack) {
    constexpr float kPlay = 0.05f;
    start(GameStartMode::firing);
    EXPECT_LT(drawnSlide(), kPlay) << "the hammer is at half cock";
    ASSERT_EQ(finger->play("hammer to cocked"), "");
    EXPECT_GT(drawnSlide(), 0.5f);
    ASSERT_EQ(finger->play("slideStopClip to open; slideStop to detached"), "");
    EXPECT_LT(drawnSlide(), kPlay) << "nothing holds the barrel's link";
}

TEST_P(TTTest, WhoCocksItByTheSlideIsNotShownToDrawThatAgain) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("hammer to cocked"), "");
    ASSERT_EQ(pullTrigger(30), 0) << "no round is in the chamber";
    finger->wait(60);
    const auto isShown = [&](const DetailController* part) {
        return std::ranges::count(game->tutor_animation->shown(), part, &ClipMove::part) > 0;
    };
    ASSERT_TRUE(isShown(pistol().hammerObj)) << "that is down";
    bool isSlideShown = false;
    finger->afterEachStep = [&] { isSlideShown |= isShown(pistol().slideObj); };
    ASSERT_EQ(finger->play("slide to attached 100%"), "");
    finger->wait(60);
    EXPECT_FALSE(isSlideShown);
    EXPECT_EQ(pullTrigger(30), 1);
}

TEST_P(TTTest, WhoPushesTheSlideOffIsToldToTurnThePistolOverForWhatHoldsIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached"), "");
    ASSERT_TRUE(finger->grab(*pistol().slideObj));
    finger->drag({-0.4f, 0, 0});
    finger->letGo();
    finger->wait(60);
    const DetailController& clip = *scene->find("slideStopClip")->get<DetailController>();
    EXPECT_TRUE(game->tutor_animation->isHinted(clip));
    EXPECT_TRUE(game->tutor_animation->asksToTurn()) << "it is on the other side";
    game->FlipRootDetail();
    finger->wait(60);
    EXPECT_TRUE(game->tutor_animation->isHinted(clip));
    EXPECT_FALSE(game->tutor_animation->asksToTurn());
}

TEST_P(TTTest, AnEmptyMagazineHoldsTheSlideOpen) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("hammer to cocked; slide to attached 100%; slide to attached 100%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(pistol().slideObj->isBehindSlideStop());
}

TEST_P(TTTest, TheCatchLetsTheMagazineOut) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*pistol().magObj->magLockObj));
    finger->wait(5);
    EXPECT_FALSE(pistol().magObj->isLatched());
    finger->letGo();
    EXPECT_EQ(finger->play("magazine to attached"), "");
}

TEST_P(TTTest, WithoutItsBushingTheSpringCanBeSqueezedUntilItSlipsAway) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; slideStopClip to open; slideStop to detached; "
                           "slide to detached; bushing to detached"),
              "");
    DetailController& tip = *scene->find("springTip")->get<DetailController>();
    ASSERT_TRUE(finger->grab(tip));
    const Vec3 in = normalised(DetailController::alongPath(tip.moveBoundsObj));
    finger->drag(in * 0.3f);
    EXPECT_GT(tip.travelled(), 0.2f);
    finger->drag(in * 0.7f);
    EXPECT_FALSE(tip.touchedDown);
    finger->wait(60);
    EXPECT_LT(tip.travelled(), 0.01f);
}

TEST_P(TTTest, TheGhostOfItsSpringEndsBehindTheBushing) {
    constexpr float kThere = 0.02f;
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play("housing to attached; barrel to attached; bushing to attached"), "");
    const Object* tip = scene->find("springTip");
    const Object* held = tip->get<ttSpringTip>()->pusher;
    const Legs& guide = pistol().recoilObj->way();
    int seen = 0;
    for (int i = 0; i < 240; ++i) {
        finger->wait(1);
        const Object* ghost = scene->find("recoil.ghost");
        if (!ghost || !ghost->isActive()) continue;
        if (glm::distance(ghost->position(), guide.spot(guide.all().front(), 0).position) > kThere) continue;
        ++seen;
        ASSERT_LT(glm::distance(scene->find("springTip.ghost")->position(), held->position()), 2 * kThere);
    }
    EXPECT_GT(seen, 0);
}
