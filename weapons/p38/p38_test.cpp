/*
 * Runs this pistol through the shared suites for moving barrels, loaded barrels and decocking,
 * then through tests of its own. Those cover what the lever, the locking block and the ejector do
 * to the slide. They play steps and check either the answer, which is empty on success, or the
 * state in which the parts come to rest.
 */
#include "testing/obedient_finger.h"
#include "weapons/common/moving_barrel_test.h"
#include "weapons/p38/game.h"

// The attempts prepare all but one condition, so the answer names the one that is left. Opening
// the slide's lever, for example, leaves the magazine as the only reason why the slide can't come
// off.
WEAPON_TEST(p38,
            {
                .weapon = "p38",
                .slideStop = "slideStop",
                .capacity = 8,
                .safe = "safety to on",
                .attempts =
                    {
                        {"the slide with its lever closed", GameStartMode::firing, "", "slide to detached",
                         "slideLock must be 'open'"},
                        {"the slide with the magazine in", GameStartMode::firing, "slideLock to open",
                         "slide to detached", "magazine must not be in"},
                        {"the safety with the slide held open", GameStartMode::detaching,
                         "slide to attached 100%; slide to attached 100%", "safety to on",
                         "the slide must be closed"},
                        {"cocking it on safe", GameStartMode::firing, "safety to on", "hammer to cocked",
                         "turned to 224"},
                        {"the barrel in its lock", GameStartMode::firing,
                         "magazine to detached; slideLock to open; slide to detached", "barrel to detached",
                         "lockingBlock must be 'open'"},
                        {"the slide over a barrel that isn't locked", GameStartMode::attaching,
                         "barrel to attached", "slide to attached 0%", "lockingBlock must not be 'open'"},
                        {"closing the lever before the slide is on", GameStartMode::attaching,
                         "barrel to attached; lockingBlock to locked", "slideLock to locked",
                         Attempt::penalised},
                        {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                         "slide to attached 100%", Attempt::penalised},
                    },
            });

INSTANTIATE_TEST_SUITE_P(p38, MovingBarrelTest, testing::Values(&p38Hints));
INSTANTIATE_TEST_SUITE_P(p38, LoadedBarrelTest, testing::Values(&p38Hints));
INSTANTIATE_TEST_SUITE_P(p38, DecockingTest, testing::Values(&p38Hints));

// A fixture of its own keeps the tests below from running for other pistols that share
// MovingBarrelTest.
class P38 : public MovingBarrelTest {};
INSTANTIATE_TEST_SUITE_P(p38, P38, testing::Values(&p38Hints));

TEST_P(P38, AShotCarriesTheSlidePastAnOpenLever) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; slideLock to open"), "");
    // With no hand on it the slide must stay in place though its lever is open. This shows that
    // the shot below, and not a spring, is what moves it.
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(in(pistol().slideObj)()) << "nothing else pushes it";
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    // The shot leaves the slide on its rails, not off the weapon, so pushing it home and locking
    // the lever is enough to fire again.
    EXPECT_EQ(pistol().slideObj->AttachedPhase, RailSlide::onRails);
    ASSERT_EQ(finger->play("slide to attached; slideLock to locked"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(P38, AMagazineThatClicksInAsTheSlideIsTakenOffEndsNoLesson) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play("barrel to attached"), "");
    // Both moves are expected to stop short: the open block stops the slide, and the slide in turn
    // keeps the magazine from latching.
    EXPECT_NE(finger->play("slide to attached"), "") << "the barrel isn't locked";
    EXPECT_NE(finger->play("magazine to attached"), "") << "the slide holds the ejector down";
    // Taking the slide away frees the ejector, and the waiting magazine clicks in by itself. The
    // user didn't put it in out of turn, so the lesson must still be playable to its end.
    ASSERT_EQ(finger->play("slide to detached"), "");
    EXPECT_TRUE(in(pistol().magObj)());
    EXPECT_EQ(followGhostsToTheEnd(*game, *finger), "");
}

TEST_P(P38, AMagazineThatAHandLetsInTooEarlyEndsTheLessonWhateverElseIsHeld) {
    start(GameStartMode::tutorial_attach);
    // One finger rests on the weapon throughout, to show that another hold doesn't excuse the
    // early magazine.
    ASSERT_TRUE(finger->restOn(*pistol().rootDetail));
    // Half way along the unlatched leg is enough: the magazine goes in from there during the wait,
    // and the game is over.
    ASSERT_EQ(finger->play("magazine to unlatched 50%"), "");
    finger->wait(60);
    EXPECT_EQ(game->gameState, GameController::game_over);
}

TEST_P(P38, ASlideThatStrikesTheRaisedEjectorGoesHomeAgain) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("slideLock to open"), "");
    // Here the refusal comes part of the way along the rails, not at the start, so the slide is
    // left standing against the ejector and has to find its way back.
    EXPECT_NE(finger->play("slide to detached"), "") << "the magazine holds the ejector up";
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(finger->play("slide to attached; slideLock to locked"), "");
}
