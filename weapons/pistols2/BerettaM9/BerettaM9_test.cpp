/*
 * Describes the Beretta M9 to the shared weapon tests and checks what is special to it: the
 * decocking safety, the long trigger pull, a round left in the barrel and the take-down lever.
 * Each test starts a game in the mode it needs, plays moves by name through the finger and reads
 * the parts through pistol(). An empty answer from play() means that the moves worked, so tests
 * compare it with "" before they go on.
 */
#include "testing/weapon_test.h"
#include "weapons/pistols2/BerettaM9/game.h"

WEAPON_TEST(BerettaM9,
            {
                .weapon = "BerettaM9",
                .trigger = "trigger",
                .magazine = "magazine",
                .refill = "ammoBox",
                .load = "slide to attached 100%",
                .reload = "magazine to attached",
                .slideStop = "slideStop",
                .capacity = 15,
                .shotsPerPull = 1,
                .safe = "safety to on",
                .attempts =
                    {
                        {"the slide with its lever closed", GameStartMode::firing, "", "slide to detached",
                         Attempt::refused},
                        {"the barrel under its spring", GameStartMode::firing,
                         "slideLock to open; slide to detached", "barrel to detached", Attempt::refused},
                        {"the spring before the barrel", GameStartMode::attaching, "", "recoil to attached",
                         Attempt::refused},
                        {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                         "slide to attached 100%", Attempt::penalised},
                    },
            });

namespace {

class BerettaM9 : public WeaponTest {
protected:
    // The cast holds because these tests are run with BerettaM9Hints alone, which name this
    // weapon.
    BerettaM9_GameCtrl& pistol() { return static_cast<BerettaM9_GameCtrl&>(*game); }
    int shots() { return pistol().BulletFiredObj->FireCount; }
};

INSTANTIATE_TEST_SUITE_P(BerettaM9, BerettaM9, testing::Values(&BerettaM9Hints));

}  // namespace

TEST_P(BerettaM9, TheSafetyLetsTheHammerDownAndALongPullFiresAgain) {
    for (const int slowness : {0, 1, 2}) {
        SCOPED_TRACE("slow motion " + std::to_string(slowness));
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(hints().load), "");
        // Each round starts a new game and toggles the time scale 0, 1 or 2 times, so the
        // decocking is also tried at other speeds.
        for (int i = 0; i < slowness; ++i)
            game->ToggleTimeScale();
        ASSERT_EQ(pistol().hammerObj->CockedState, DoubleActionHammer::onSear);
        ASSERT_EQ(finger->play("safety to on"), "");
        finger->wait(60);
        EXPECT_TRUE(pistol().hammerObj->isDown());
        EXPECT_EQ(pullTrigger(60), 0) << "it fires with the safety on";
        ASSERT_EQ(finger->play("safety to off"), "");
        // The hammer is down at this point, so this shot proves both that the long pull cocks it
        // and that decocking left the round in the chamber.
        EXPECT_EQ(pullTrigger(60), 1);
    }
}

TEST_P(BerettaM9, AClosingSlideLetsTheHammerDownWhileItIsSafe) {
    start(GameStartMode::firing);
    // With the safety on, the sear does not catch the hammer that the slide has pushed back, so it
    // ends down instead of cocked, and without a shot.
    ASSERT_EQ(finger->play("safety to on; slide to attached 100%"), "");
    finger->wait(60);
    EXPECT_TRUE(pistol().hammerObj->isDown());
    EXPECT_EQ(shots(), 0);
}

TEST_P(BerettaM9, AHammerLetDownByHandDoesNotFire) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    // One hand holds the hammer while the other pulls the trigger.
    DoubleActionHammer& hammer = *pistol().hammerObj;
    // The hammer gets a touch index of its own, 2, so that it can be held at the same time as the
    // trigger.
    hammer.onTouchDown(hammer.getPivot(), hammer.getPivot(), 2);
    holdTrigger();
    // Lowers the hammer by one degree at a time until it is within 3 of its rest: with a rest of
    // 0, one at 3.4 goes to 2.4 and the loop ends. The hand then lets go while the trigger is
    // still held.
    while (hammer.object->localEuler().y > hammer.fromAngle.y + 3) {
        hammer.object->setLocalEuler(hammer.object->localEuler() - Vec3(0, 1, 0));
        finger->wait();
    }
    hammer.onTouchUp();
    finger->wait(30);
    EXPECT_TRUE(hammer.isDown());
    EXPECT_EQ(shots(), 0);
    finger->letGo();
    finger->wait(30);
    EXPECT_EQ(pullTrigger(20), 1) << "a long pull cocks it again";
}

TEST_P(BerettaM9, ARoundStaysInTheBarrelOfASlideThatIsOff) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("magazine to detached; slideLock to open; slide to detached"), "");
    EXPECT_GT(game->penalty, 0);
    const FeedingEmmiter& round = *pistol().BulletEmmiterObj;
    const auto placeInBarrel = [&] {
        const Object& barrel = *pistol().barrelObj->object;
        // Gives the round's place in the barrel's own frame, so it stays the same however the
        // slide is carried. With an unturned barrel at (2, 0, 0) and a round at (2.5, 0, 0) it is
        // (0.5, 0, 0).
        return glm::inverse(barrel.rotation()) * (round.object->position() - barrel.position());
    };
    const Vec3 before = placeInBarrel();
    for (const float x : {-0.5f, 0.5f, 0.0f}) {
        finger->carry(*pistol().slideObj, game->rootDetail->object->position() + Vec3(x, 0, 0));
        finger->wait(10);
        EXPECT_EQ(round.state, BulletEmmiter::zatvor);
        EXPECT_LT(glm::distance(placeInBarrel(), before), 1e-3f);
    }
    finger->letGoOfAll();
    finger->wait(60);
    ASSERT_EQ(finger->play("recoil to detached; barrel to detached"), "");
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(BerettaM9, ALeverClosedTooEarlyKeepsTheSlideOut) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("barrel to attached; recoil to attached; slideLock to locked"), "");
    EXPECT_EQ(game->progress_step, 1);
    // Here a message is what the test wants: the closed lever must refuse the slide. The step
    // count stays at 1 until the lever is opened, the slide pushed home and the lever locked
    // again.
    EXPECT_NE(finger->play("slide to attached"), "");
    finger->letGoOfAll();
    EXPECT_EQ(pistol().slideObj->AttachedPhase, RailSlide::onRails);
    EXPECT_EQ(game->progress_step, 1);
    ASSERT_EQ(finger->play("slideLock to open; slide to attached; slideLock to locked"), "");
    EXPECT_EQ(game->progress_step, 2);
    ASSERT_EQ(finger->play("magazine to attached"), "");
    EXPECT_EQ(game->gameState, GameController::win);
}
