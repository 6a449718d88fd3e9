#include "core/game/tutorial_animation_controller.h"
#include "core/parts/loose_parts.h"
#include "engine/scene/footprint.h"
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/gsh18/game.h"

WEAPON_TEST(
    gsh18, {
               .weapon = "gsh18",
               .slideStop = "slideStop",
               .capacity = 18,
               .attempts =
                   {
                       {"the slide with its pin in", GameStartMode::firing, "", "slide to detached",
                        "slideStop must be off"},
                       {"the slide with a cocked striker", GameStartMode::firing,
                        "slide to attached 100%; slideStop to detached", "slide to detached",
                        "the striker must not be cocked"},
                       {"the bolt behind a barrel that is home", GameStartMode::firing,
                        "slideStop to detached; slide to detached; recoil to detached; firingPin to detached",
                        "bolt to detached", "barrel must not be in"},
                       {"the barrel before the bolt", GameStartMode::firing,
                        "slideStop to detached; slide to detached; recoil to detached; firingPin to detached",
                        "barrel to detached", "bolt must be off"},
                       {"the striker without its bolt", GameStartMode::attaching, "", "firingPin to attached",
                        "the bolt must be locked"},
                       {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                        "slide to attached 100%; slide to attached 100%", "magazine to detached",
                        Attempt::penalised},
                   },
               .undone = {{.steps = 3,
                           .moves = "magazine to attached; slide to attached 100%; magazine to detached"}},
           });

namespace {

class GSh18 : public WeaponTest {
protected:
    gsh18GameCtrl& pistol() { return static_cast<gsh18GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(gsh18, GSh18, testing::Values(&gsh18Hints));

}  // namespace

TEST_P(GSh18, APullBeforeTheSlideWasDrawnBackDoesNothing) {
    start(GameStartMode::detaching);
    const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
    ASSERT_EQ(finger->play(clips[0]), "");
    EXPECT_EQ(pullTrigger(20), 0);
    EXPECT_EQ(game->progress_step, 1);
    ASSERT_EQ(finger->play(clips[1]), "");
    EXPECT_EQ(game->progress_step, 2);
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(GSh18, IsClearedAlsoWithItsSlideStopOut) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("magazine to detached; slideStop to detached; slide to attached 100%; trigger to "
                           "pulled; slide to detached"),
              "");
    EXPECT_EQ(game->progress_step, 3);
    EXPECT_EQ(game->penalty, 0);
}

// The magazine has to come out of a loaded pistol, and still holds a cartridge for that.
TEST_P(GSh18, GhostsLoadAChamberThatWasClearedTooEarly) {
    for (const char* moves : {"slide to attached 100% held; slideStop to raised",
                              "magazine to unlatched; slide to attached 100%"}) {
        SCOPED_TRACE(moves);
        start(GameStartMode::tutorial_detach);
        ASSERT_EQ(finger->play(moves), "");
        finger->letGoOfAll();
        finger->wait(60);
        ASSERT_EQ(pistol().BulletEmmiterObj->state, BulletEmmiter::emmited);
        EXPECT_EQ(followGhostsToTheEnd(*game, *finger), "");
    }
}

TEST_P(GSh18, ABoltPutInBeforeTheBarrelIsShownAllTheWayOut) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play("bolt to attached; bolt to comingOut"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(TutorClip::told(game->tutor_animation->shown()), "bolt to detached");
}

TEST_P(GSh18, ARoundInTheBarrelKeepsTheBoltIn) {
    start(GameStartMode::detaching);
    const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
    ASSERT_EQ(finger->play(clips[0]), "");
    ASSERT_EQ(finger->play(clips[2]), "");
    ASSERT_EQ(finger->play(clips[3]), "");
    ASSERT_EQ(finger->play("barrel to ahead"), "");
    EXPECT_EQ(pistol().BulletEmmiterObj->state, BulletEmmiter::zatvor);
    EXPECT_NE(finger->play("bolt to detached"), "");
    finger->letGoOfAll();
    // It has to go on again to be cleared.
    ASSERT_EQ(
        finger->play("barrel to attached; firingPin to attached; recoil to attached; slide to attached; "
                     "slideStop to lowered; slide to attached 100%"),
        "");
    EXPECT_EQ(pistol().BulletEmmiterObj->state, BulletEmmiter::emmited);
    ASSERT_EQ(finger->play("trigger to pulled"), "");
    finger->letGoOfAll();
    for (const size_t clip : {2, 3, 4})
        ASSERT_EQ(finger->play(clips[clip]), "");
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(GSh18, TheBarrelMayBePushedForwardBeforeTheStrikerIsOut) {
    start(GameStartMode::detaching);
    const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
    for (const size_t clip : {0, 1, 2})
        ASSERT_EQ(finger->play(clips[clip]), "");
    ASSERT_EQ(finger->play("recoil to detached; barrel to ahead; firingPin to detached"), "");
    EXPECT_EQ(game->progress_step, 4);
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(GSh18, APinThatTheSlideHasBeenPushedOverComesOutUnderIt) {
    start(GameStartMode::attaching);
    finger->wait(60);
    Object& pin = *pistol().firepinObj->object;
    Object& slide = *pistol().slideObj->object;
    ASSERT_TRUE(finger->grab(*pistol().magObj));
    finger->letGo();
    finger->wait(75);  // the game has looked round once
    pin.setPosition(pin.position() + solidBounds(slide).centre() - solidBounds(pin).centre());
    slide.setPosition(slide.position() + kUp * 0.1f);
    finger->wait(120);
    EXPECT_GT(Footprint(pin).gapTo(Footprint(slide)), -0.03f);
}

TEST_P(GSh18, PulledTheWrongWayTheSpringLeavesALooseSlideWhereItLies) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; slide to attached 95%; trigger to pulled; "
                           "slideStop to detached; slide to detached"),
              "");
    const Vec3 lies = pistol().slideObj->object->position();
    ASSERT_TRUE(finger->grab(*pistol().recoilObj));
    finger->drag({-0.8f, 0, 0.8f});
    finger->letGo();
    finger->wait(30);
    EXPECT_LT(glm::distance(pistol().slideObj->object->position(), lies), 0.05f);
}
