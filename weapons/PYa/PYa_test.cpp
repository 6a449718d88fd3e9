/*
 * Tests the pistol through the shared moving-barrel suites and one for slides held by a pin, and
 * then covers its slide stop, its hammer and what the tutorial shows. The finger plays moves or
 * drags parts directly, while followGhosts and GhostTrack look at the moves that the tutorial
 * demonstrates. Parts are looked up in the scene by name, so those names have to match the model.
 */
#include "core/game/tutorial_animation_controller.h"
#include "testing/ghost_track.h"
#include "testing/obedient_finger.h"
#include "weapons/PYa/game.h"
#include "weapons/common/moving_barrel_test.h"

// Putting the barrel in first is possible but penalised, and the next attempt shows why: the
// spring is then refused until the barrel is off again. The undone case puts the magazine back
// after two steps and expects the player to be told to remove it.
WEAPON_TEST(PYa, {
                     .weapon = "PYa",
                     .slideStop = "slideStop",
                     .capacity = 18,
                     .safe = "safety to safe",
                     .attempts =
                         {
                             {"the slide with its pin in", GameStartMode::firing, "", "slide to detached",
                              "slideStop must be off"},
                             {"the spring under the barrel", GameStartMode::firing,
                              "slideStop to detached; slide to detached", "recoil to detached",
                              "barrel must be off"},
                             {"the barrel before the spring", GameStartMode::attaching, "",
                              "barrel to attached", Attempt::penalised},
                             {"the spring after that", GameStartMode::attaching, "barrel to attached",
                              "recoil to attached", "barrel must be off"},
                             {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                              "slide to attached 100%", Attempt::penalised},
                         },
                     .undone = {{.steps = 2,
                                 .moves = "magazine to attached; slide to attached 100%; "
                                          "slide to attached 100%",
                                 .told = "First remove: Magazine"}},
                 });

namespace {

class PYa : public MovingBarrelTest {};

INSTANTIATE_TEST_SUITE_P(PYa, PYa, testing::Values(&PYaHints));
INSTANTIATE_TEST_SUITE_P(PYa, MovingBarrelTest, testing::Values(&PYaHints));
INSTANTIATE_TEST_SUITE_P(PYa, LoadedBarrelTest, testing::Values(&PYaHints));
INSTANTIATE_TEST_SUITE_P(PYa, SlideOnPinTest, testing::Values(&PYaHints));

}  // namespace

TEST_P(PYa, IsWonWhenThePinSeatsLast) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("recoil to attached; barrel to attached; slide to attached; magazine to attached"),
              "");
    // With the magazine in but the pin still out the game must stay open; the slide stop, seated
    // last, decides it.
    EXPECT_NE(game->gameState, GameController::win);
    ASSERT_EQ(finger->play("slideStop to lowered"), "");
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(PYa, ItsSlideStopWorksItselfOutWhereverItIsHeld) {
    for (const char* place : {"slideStop", "slideStopButton"}) {
        // The first round ends with the slide stop out, so each place needs a fresh start.
        start(GameStartMode::firing);
        auto& slideStop = *scene->find("slideStop")->get<DetailController>();
        finger->grabAt(slideStop, solidBounds(*scene->find(place)).centre());
        // No drag follows the grab: holding on is enough to bring the stop out.
        finger->wait(60);
        EXPECT_TRUE(slideStop.isOff()) << place;
    }
}

// It does for as long as a finger presses on the axle.
TEST_P(PYa, ItsSlideStopStaysInAfterAMereClickOnTheAxle) {
    start(GameStartMode::firing);
    finger->grabAt(*scene->find("slideStop")->get<DetailController>(),
                   solidBounds(*scene->find("slideStopButton")).centre());
    // The press is short, 4 against the 60 that brings the stop out in the test before. The slide
    // is then drawn and let go, and the stop must still be lowered after that.
    finger->wait(4);
    finger->letGoOfAll();
    DetailController& slide = *scene->find("slide")->get<DetailController>();
    ASSERT_TRUE(finger->grab(slide));
    finger->drag({-1, 0, 0});
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_EQ(scene->find("slideStop")->get<DetailController>()->way().current().name, "lowered");
}

TEST_P(PYa, AHammerDrawnStraightBackStaysCocked) {
    start(GameStartMode::firing);
    DetailController& hammer = *scene->find("hammer")->get<DetailController>();
    ASSERT_TRUE(finger->grab(hammer));
    // The finger goes in a straight line, without following the turn of the hammer, and that must
    // be enough to cock it.
    finger->drag({0.45f, 0, 0});
    finger->letGo();
    finger->wait(30);
    EXPECT_EQ(hammer.way().current().name, "cocked");
}

TEST_P(PYa, TheTutorialAsksForNoHammerThatATriggerHasLetFall) {
    start(GameStartMode::tutorial_detach);
    // The first two steps are done just as the ghosts show them, so the taps begin from the
    // tutorial's own state.
    for (int step = 0; step < 2; ++step)
        ASSERT_EQ(followGhosts(*game, *finger, step), "");
    // A failed ASSERT leaves only this lambda and not the test, and it needs a function that
    // returns nothing.
    const auto tap = [&](const char* part) {
        ASSERT_TRUE(finger->grab(*scene->find(part)->get<DetailController>()));
        finger->wait(4);
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_FALSE(game->tutor_animation->isHinted(*scene->find("hammer")->get<DetailController>()));
    };
    tap("hammer");
    ASSERT_EQ(finger->play("trigger to pulled; trigger to released"), "");
    // The hint is looked for after each tap, so one that comes back late is noticed as well.
    for (int taps = 0; taps < 4; ++taps)
        tap("slide");
}

TEST_P(PYa, AGhostDrawsTheSlideAllTheWayThoughThatIsCaughtOpen) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; slide to attached 100%; magazine to attached; "
                           "slide to attached 100%; slide to attached 100%; magazine to detached"),
              "");
    finger->letGoOfAll();
    finger->wait(60);
    const DetailController& slide = *scene->find("slide")->get<DetailController>();
    // The ghost is only of interest with the slide caught open; from a closed slide it would start
    // at home anyway.
    ASSERT_TRUE(slide.isCaughtOpen());
    const GhostTrack::Way shown = GhostTrack(*game).firstWay();
    ASSERT_EQ(shown.part, &slide);
    const Object* path = slide.way().current().path();
    // The share runs from 0 with the slide home to 1 fully drawn. The ghost must begin below 0.1
    // although the real slide stands open, and end beyond 0.95.
    EXPECT_LT(DetailController::shareOfPath(path, shown.poses.front().place), 0.1f);
    EXPECT_GT(DetailController::shareOfPath(path, shown.poses.back().place), 0.95f) << "it looks pushed home";
}
