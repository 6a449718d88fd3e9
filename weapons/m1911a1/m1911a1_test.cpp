/*
 * Plays the M1911A1 with a scripted finger and checks what the game allows, refuses, penalises and
 * says. A table of data feeds the tests shared with other weapons, and the fixture below adds
 * cases that depend on this gun's plug, bushing and safety. Each case starts the game in one mode,
 * plays moves written as "part to place", and lets go and waits where springs have to settle
 * before it looks at the result. play() answers with what stopped the finger, so a refusal can be
 * checked by its words.
 */
#include <gmock/gmock.h>

#include "core/game/gui_controller.h"
#include "engine/ui/text.h"
#include "weapons/common/moving_barrel_test.h"
#include "weapons/m1911a1/game.h"

// A row of attempts holds its name, the starting mode, the moves that lead up to it, the move
// tried and the answer expected. The leading moves clear other obstacles away, so that the named
// one answers: for the guide under the plug, bushing, stop and slide are dealt with first and the
// plug alone still holds it. The last row expects a penalty in place of a refusal.
WEAPON_TEST(m1911a1, {
                         .weapon = "m1911a1",
                         .slideStop = "slideStop",
                         .capacity = 7,
                         .safe = "safety to safe",
                         .attempts =
                             {
                                 {"the plug under its bushing", GameStartMode::firing, "", "plug to detached",
                                  "bushing must not be in"},
                                 {"the slide stop under the spring's pressure", GameStartMode::firing, "",
                                  "slideStop to detached", "the slide must stand at its mark"},
                                 {"the slide with its stop in", GameStartMode::firing, "bushing to released",
                                  "slide to detached", "slideStop must be off"},
                                 {"the spring's guide under the plug", GameStartMode::firing,
                                  "bushing to released; slideStop to detached; slide to detached",
                                  "recoil to detached", "plug must be off"},
                                 {"the bushing before the barrel", GameStartMode::attaching, "",
                                  "bushing to released", "barrel must be in"},
                                 {"the guide without its spring", GameStartMode::attaching,
                                  "barrel to attached", "recoil to attached", "spring must be in"},
                                 {"the slide without its barrel", GameStartMode::attaching, "",
                                  "slide to attached", "barrel must be in"},
                                 {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                                  "", "slide to attached 100%", Attempt::penalised},
                             },
                         .undone = {{4, "slideStop to lowered; slide to attached 100%"}},
                     });

INSTANTIATE_TEST_SUITE_P(m1911a1, LoadedBarrelTest, testing::Values(&m1911a1Hints));

class M1911A1 : public MovingBarrelTest {
protected:
    // The cast is unchecked. It holds because this suite is instantiated with the M1911A1 alone;
    // another weapon added there would make it undefined behaviour.
    m1911GameCtrl& game1911() { return static_cast<m1911GameCtrl&>(*game); }
};
INSTANTIATE_TEST_SUITE_P(m1911a1, M1911A1, testing::Values(&m1911a1Hints));

TEST_P(M1911A1, APlugPushedHomeLocksAgain) {
    start(GameStartMode::detaching);
    const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
    // Three clips take the gun as far as the released plug: magazine out, chamber cleared, plug
    // released.
    for (size_t i = 0; i < 3; ++i)
        ASSERT_EQ(finger->play(clips[i]), "");
    finger->letGoOfAll();
    ASSERT_EQ(finger->play("plug to attached"), "");
    finger->letGoOfAll();
    finger->wait(60);
    // The finger moved the plug and never the bushing, so this shows that the locking plug took
    // the bushing back with it.
    EXPECT_TRUE(in(game1911().barrelBushingObj)());
    EXPECT_EQ(finger->play("slide to attached 100%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition()) << "the spring is back";
    // Stripping resumes at index 2, not 3, since pushing the plug home has undone the third step.
    // Going back this way must cost nothing.
    for (size_t i = 2; i < clips.size(); ++i)
        ASSERT_EQ(finger->play(clips[i]), "");
    EXPECT_EQ(game->penalty, 0);
    EXPECT_EQ(game->gameState, GameController::win);
}

// The plug goes in before the slide here, which is possible because a slide that is off doesn't
// count as open. Its step is fulfilled later, once the slide stop is in as well.
TEST_P(M1911A1, APlugLockedTooEarlyCostsAPenaltyOnly) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("barrel to attached; bushing to released; spring to attached; recoil to attached; "
                           "plug to attached; slide to attached; slideStop to lowered; magazine to attached"),
              "");
    EXPECT_GT(game->penalty, 0);
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(M1911A1, TheSafetyGoesOnOverACockedHammerOnly) {
    start(GameStartMode::firing);
    // The game starts with the hammer off the sear, where the safety is stopped at its single
    // angle.
    EXPECT_NE(finger->play("safety to safe"), "");
    finger->letGoOfAll();
    EXPECT_EQ(pullTrigger(20), 0) << "it doesn't fire from half cock";
    // Loading leaves the hammer on the sear, which makes room for the safety.
    ASSERT_EQ(finger->play(hints().load + "; safety to safe"), "");
    EXPECT_EQ(pullTrigger(20), 0);
    finger->play("slide to attached 100%");
    finger->letGoOfAll();
    EXPECT_EQ(pistol().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "the slide still opens";
    ASSERT_EQ(finger->play("safety to single"), "");
    // The same pull fires with the safety back at single, so the zero before it was the safety's
    // doing.
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(M1911A1, TheSafetyKeepsTheSlideOnAndIsPushedDownByIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; bushing to released; slideStop to detached"), "");
    FireSelector& safety = *game1911().safetyObj;
    // Sets the phase directly, without a finger. Loading, bushing and slide stop are already dealt
    // with, so the safety is what is left to hold the slide.
    safety.way().take(FireSelector::safe);
    EXPECT_THAT(finger->play("slide to detached"), testing::HasSubstr("safety must be 'single'"));
    safety.way().take(FireSelector::single);
    // The safety is put on while the slide is away, and nothing in the script moves it back. It
    // stands at single afterwards because the returning slide pushed it there.
    ASSERT_EQ(finger->play("slide to detached; safety to safe; slide to attached"), "");
    EXPECT_TRUE(is(&safety, FireSelector::single)());
}

TEST_P(M1911A1, TheTextSpeaksOfWhatTheGhostsShow) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; slide to attached 100%; bushing to released"), "");
    finger->letGoOfAll();
    finger->wait(60);
    // Kept as a string of its own, to be compared after the text on screen has changed and come
    // back.
    const std::string told = game->guiCtrl->txtTutorHelp->text;
    DetailController& stop = *pistol().slideStopObj;
    ASSERT_TRUE(game->tutor_animation->isHinted(stop));
    // Without its spring it stays there, and the stop can't come out.
    ASSERT_EQ(finger->play("slide to attached 100%"), "");
    EXPECT_NE(finger->play("slideStop to detached"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_NE(game->guiCtrl->txtTutorHelp->text, told);
    // The hand has to close the slide: with the plug released its spring no longer acts. Back at
    // its mark, the stop can come out again, and text and ghost must agree on that.
    ASSERT_EQ(finger->play("slide to attached 0%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    ASSERT_TRUE(game->tutor_animation->isHinted(stop));
    EXPECT_EQ(game->guiCtrl->txtTutorHelp->text, told);
}

TEST_P(M1911A1, NoGhostLeadsTheHammerOffItsSear) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; hammer to cocked"), "");
    // The text is read after each of eight grabs, so a hint about the hammer that turns up after
    // just some of them is caught too.
    for (int i = 0; i < 8; ++i) {
        ASSERT_TRUE(finger->grab(*pistol().slideObj));
        finger->wait(30);
        finger->letGoOfAll();
        finger->wait(70);
        EXPECT_THAT(game->guiCtrl->txtTutorHelp->text, testing::Not(testing::HasSubstr("Hammer")));
    }
}
