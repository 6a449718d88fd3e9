#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/ppk/game.h"

WEAPON_TEST(ppk,
            {
                .weapon = "ppk",
                .reload = "magazine to attached; slide to attached 100%",
                .capacity = 7,
                .safe = "safety to safe",
                .attempts =
                    {
                        {"lifting the slide with the guard closed", GameStartMode::firing, "",
                         "slide to tipping", "guard must be 'opened'"},
                        {"the recoil spring under the slide", GameStartMode::firing, "", "recoil to detached",
                         "slide must be off"},
                        {"the recoil spring after the slide", GameStartMode::attaching,
                         "guard to opened; slide to attached", "recoil to attached", "slide must be off"},
                        {"the slide without its spring", GameStartMode::attaching, "guard to opened",
                         "slide to attached; slide to detached; recoil to attached; slide to attached",
                         Attempt::costsNothing},
                        {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                         "slide to attached 100%", Attempt::penalised},
                        {"the magazine before the slide", GameStartMode::attaching, "",
                         "magazine to attached", Attempt::penalised},
                    },
                .undone = {{.steps = 2,
                            .moves = "magazine to attached; slide to attached 100%; slide to attached 100%; "
                                     "magazine to detached",
                            .told = "First draw back: Slide"}},
            });

class Ppk : public WeaponTest {
protected:
    PPKGameCtrl& pistol() { return static_cast<PPKGameCtrl&>(*game); }
};
INSTANTIATE_TEST_SUITE_P(ppk, Ppk, testing::Values(&ppkHints));

TEST_P(Ppk, AShotWithTheGuardOpenThrowsTheSlideOffItsRails) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; guard to opened"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    EXPECT_EQ(pistol().slideObj->AttachedPhase, TippingSlide::tipping);
    EXPECT_FALSE(pistol().slideObj->isFireback);
    ASSERT_EQ(finger->play("slide to attached 0%; guard to closed"), "");
    EXPECT_EQ(pullTrigger(20), 1) << "it has loaded the next cartridge";
}

TEST_P(Ppk, TheGuardMayBeOpenBeforeTheMagazineIsOut) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("guard to opened; magazine to detached; slide to attached 100%"), "");
    EXPECT_EQ(game->progress_step, 2);
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(Ppk, WhoDrawsTheSlideWithoutLiftingItIsNotToldToCloseTheGuardAgain) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; slide to attached 100%; guard to opened"), "");
    for (int i = 0; i < 4; ++i) {
        ASSERT_EQ(finger->play("slide to attached 100%"), "");
        finger->wait(90);
        const std::vector<const ClipMove*> shown = game->tutor_animation->shown();
        ASSERT_FALSE(shown.empty());
        EXPECT_EQ(shown.front()->part, pistol().slideObj);
    }
}

TEST_P(Ppk, TheHammerStopsShortOfTheFiringPinUnlessTheTriggerIsPulled) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    const DoubleActionHammer& hammer = *pistol().hammerObj;
    ASSERT_EQ(finger->play("safety to safe"), "");
    finger->wait(30);
    EXPECT_TRUE(hammer.isDown());
    EXPECT_FALSE(hammer.isOnFiringPin());
    EXPECT_EQ(shots(), 0) << "it is let down";
    ASSERT_EQ(finger->play("safety to single"), "");
    EXPECT_EQ(pullTrigger(20), 1) << "a long pull draws it";
}

TEST_P(Ppk, TheGuardRestsOnATippedSlideAndClosesUnderIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("guard to opened; slide to tipping 30%; guard to closed"), "");
    finger->wait(60);
    const TriggerGuard& guard = *pistol().triggerGuardObj;
    EXPECT_NEAR(guard.object->localEuler().y, guard.onSlideAngle.y, 0.1f);
    ASSERT_EQ(finger->play("slide to attached"), "");
    finger->wait(60);
    EXPECT_NEAR(guard.object->localEuler().y, guard.toAngle.y, 0.1f);
}

TEST_P(Ppk, AGuardThatSwingsPushesADrawnSlideForward) {
    start(GameStartMode::firing);
    std::string mistake;
    const TutorClip clip = TutorClip::parse(*scene, "drawn: slide to attached 100% held", mistake);
    ASSERT_EQ(finger->bring(clip.moves.front()), "");
    TriggerGuard& guard = *pistol().triggerGuardObj;
    guard.onTouchDown(guard.getPivot(), guard.getPivot(), 2);  // by the other hand
    for (const auto& [lowered, open] : {std::pair{0.0f, 1.0f}, {0.5f, 0.92f}, {1.0f, 0.84f}}) {
        guard.object->setLocalEuler(glm::mix(guard.toAngle, guard.onSlideAngle, lowered));
        finger->wait(2);
        EXPECT_NEAR(pistol().slideObj->getOpenPercent(), open, 0.01f);
    }
}
