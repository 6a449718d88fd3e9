/*
 * Describes the pistol in a table of hints, runs that through the shared moving-barrel suites, and
 * adds two tests for its lever and its caught slide. A test starts the game in one mode, lets the
 * finger play moves written as text, and then reads parts and progress. An empty answer from play
 * means that the moves went through, so a refusal is checked as a non-empty one.
 */
#include "weapons/BerettaM9/game.h"
#include "weapons/common/moving_barrel_test.h"

// An attempt gives its title, the start mode, the moves that lead up to it, the move tried and the
// outcome expected. Where the leading moves are empty, it is tried straight from the start.
WEAPON_TEST(BerettaM9,
            {
                .weapon = "BerettaM9",
                .slideStop = "slideStop",
                .capacity = 15,
                .safe = "safety to on",
                .attempts =
                    {
                        {"the slide with its lever closed", GameStartMode::firing, "", "slide to detached",
                         "slideLock must be 'open'"},
                        {"closing the lever before the slide is home", GameStartMode::attaching,
                         "barrel to attached; recoil to attached; slide to attached; slide to onRails 40%",
                         "slideLock to locked", "slide is in its way"},
                        {"the barrel under its spring", GameStartMode::firing,
                         "slideLock to open; slide to detached", "barrel to detached", "recoil must be off"},
                        {"the spring before the barrel", GameStartMode::attaching, "", "recoil to attached",
                         "barrel must be in"},
                        {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                         "slide to attached 100%", Attempt::penalised},
                    },
            });

namespace {

// Tests written for a base fixture don't run for a derived one, so the shared suites are
// instantiated one by one below.
class BerettaM9 : public MovingBarrelTest {};

INSTANTIATE_TEST_SUITE_P(BerettaM9, BerettaM9, testing::Values(&BerettaM9Hints));
INSTANTIATE_TEST_SUITE_P(BerettaM9, MovingBarrelTest, testing::Values(&BerettaM9Hints));
INSTANTIATE_TEST_SUITE_P(BerettaM9, LoadedBarrelTest, testing::Values(&BerettaM9Hints));
INSTANTIATE_TEST_SUITE_P(BerettaM9, DecockingTest, testing::Values(&BerettaM9Hints));

}  // namespace

TEST_P(BerettaM9, ALeverClosedTooEarlyKeepsTheSlideOut) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("barrel to attached; recoil to attached; slideLock to locked"), "");
    // The lever closed without a slide earns nothing: progress stays at 1 until the slide is home
    // and the lever closed behind it, which makes 2.
    EXPECT_EQ(game->progress_step, 1);
    EXPECT_NE(finger->play("slide to attached"), "");
    finger->letGoOfAll();
    EXPECT_EQ(pistol().slideObj->AttachedPhase, RailSlide::onRails);
    EXPECT_EQ(game->progress_step, 1);
    ASSERT_EQ(finger->play("slideLock to open; slide to attached; slideLock to locked"), "");
    EXPECT_EQ(game->progress_step, 2);
    ASSERT_EQ(finger->play("magazine to attached"), "");
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(BerettaM9, ASlideCaughtOpenIsShownHomeBeforeItComesOff) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; slide to attached 100%; magazine to attached; "
                           "slide to attached 100%; slide to attached 100%; magazine to detached"),
              "");
    finger->letGoOfAll();
    finger->wait(60);
    // If the slide weren't caught open here, a hint on it would prove nothing.
    ASSERT_TRUE(pistol().slideObj->isCaughtOpen());
    EXPECT_TRUE(game->tutor_animation->isHinted(*pistol().slideObj));
}
