/*
 * Checks the pistol's slide, slide stop, safety and magazine by playing moves with a simulated
 * finger. The hint table feeds the shared weapon tests, and the cases below add to those of
 * MovingBarrelTest, whose pistol() gives access to the parts. The slide either runs home once it
 * is let go or is kept open by the safety, so most cases let go, wait and then look at where it
 * stands.
 */
#include "core/game/tutorial_animation_controller.h"
#include "weapons/bhp/game.h"
#include "weapons/common/moving_barrel_test.h"

// In the moves, `held` leaves the hand on the slide, so the next move is tried with the slide
// still drawn back. The last field is a refusal, or tells whether the move is penalised or costs
// nothing.
WEAPON_TEST(bhp, {
                     .weapon = "bhp",
                     .slideStop = "slideStop",
                     .capacity = 13,
                     .safe = "safety to safe",
                     .attempts =
                         {
                             {"the slide with its pin in", GameStartMode::firing, "", "slide to detached",
                              "slideStop must be off"},
                             {"the pin under a closed slide", GameStartMode::firing, "",
                              "slideStop to detached", "the slide must stand at its mark"},
                             {"the slide stop without the safety", GameStartMode::firing,
                              "slide to attached 97% held", "slideStop to detached",
                              "the safety must hold the slide"},
                             {"the slide with the safety on", GameStartMode::firing,
                              "slide to notched; slideStop to detached", "slide to detached",
                              "safety must not be 'safe'"},
                             {"the slide without its barrel", GameStartMode::attaching, "",
                              "slide to attached", "barrel must be in"},
                             {"the slide stop into a closed slide", GameStartMode::attaching,
                              "barrel to attached; recoil to attached; slide to attached",
                              "slideStop to lowered", "the slide must be drawn back"},
                             {"the magazine on safe", GameStartMode::attaching,
                              "barrel to attached; recoil to attached; slide to notched; slideStop to "
                              "lowered; safety to single; safety to safe",
                              "magazine to attached", Attempt::costsNothing},
                             {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                              "slide to attached 100%", Attempt::penalised},
                         },
                 });

class Bhp : public MovingBarrelTest {};
INSTANTIATE_TEST_SUITE_P(bhp, Bhp, testing::Values(&bhpHints));

// One hand keeps the slide fully back while the other lowers the stop, so the safety is never used
// to hold it. Progress is read after both hands are off, which shows that the finished steps do
// not depend on a held slide.
TEST_P(Bhp, TwoHandsPutItTogetherWithoutTheSafety) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("barrel to attached; recoil to attached; slide to attached 100% held; "
                           "slideStop to lowered"),
              "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(game->progress_step, 2);
    ASSERT_EQ(finger->play("magazine to attached"), "");
    EXPECT_EQ(game->penalty, 0);
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(Bhp, ASlideDrawnALittleAskewLoads) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*pistol().slideObj));
    // Sixty drags add up to 1.2 back and 0.06 up, a slope of one in twenty. Such a drift must not
    // set the safety, which would keep the slide open and leave nothing to fire.
    for (int i = 0; i < 60; ++i)
        finger->drag({0.02f, 0, 0.001f});
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition());
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Bhp, DoesNotFireWithoutItsMagazine) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; magazine to detached"), "");
    EXPECT_EQ(pullTrigger(20), 0);
    // Nothing is loaded again in between: the shot after this comes from what was readied before
    // the magazine was taken out.
    ASSERT_EQ(finger->play("magazine to attached"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Bhp, TheSafetyHoldsTheSlideOpenUntilItIsOff) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("slide to notched"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(pistol().slideObj->isBehindSlideStop());
    // Taking the safety off is all that is done here; the slide must run forward by itself and be
    // ready to fire.
    ASSERT_EQ(finger->play("safety to single"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition());
    EXPECT_EQ(pullTrigger(20), 1);
}

// The hammer passes its half-cock notch on the way back.
TEST_P(Bhp, TheTriggerStaysPulledThroughAShot) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    game->ToggleTimeScale();
    holdTrigger();
    float least = 1;
    float mostOpen = 0;
    for (int step = 0; step < 60; ++step) {
        finger->wait();
        // The pull is measured only from the first shot on, since before that the trigger is still
        // on its way back. `least` starts at 1 and would pass without a shot, so `mostOpen` has to
        // show that the slide really went back.
        if (shots() > 0) least = std::min(least, pistol().triggerObj->triggeredPercent);
        mostOpen = std::max(mostOpen, pistol().slideObj->getOpenPercent());
    }
    EXPECT_GT(mostOpen, 0.9f);
    EXPECT_GT(least, 0.95f);
}

TEST_P(Bhp, OnlyWhoDrawsItsSlideAndThenPushesUpSetsTheSafety) {
    struct Case {
        std::vector<Vec3> ways;
        bool isCaught;
    };
    // The first case moves back and up in one drag and must leave the safety alone. The second
    // draws the slide 0.6 back and only then pushes 0.15 up, which sets it. It is the order of the
    // two movements that counts.
    const std::vector<Case> cases = {{{{0.9f, 0, 0.1f}}, false}, {{{0.6f, 0, 0}, {0, 0, 0.15f}}, true}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.isCaught);
        start(GameStartMode::firing);
        ASSERT_TRUE(finger->grab(*pistol().slideObj));
        for (const Vec3 way : c.ways)
            finger->drag(way);
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(is(scene->find("safety")->get<DetailController>(), FireSelector::safe)(), c.isCaught);
    }
}
