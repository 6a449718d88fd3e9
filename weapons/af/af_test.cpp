/*
 * Checks the rifle against its table of hints and then the parts that hold one another: bolt and
 * catch, stripper clips, cover and spring, barrel and locks, rings and trigger guard. Most of it
 * is played as text through the finger, while catchBolt uses raw drags to leave the bolt open on
 * its catch, which filling from clips depends on. A wait comes before many of the checks, because
 * a part that isn't held would be moved by its spring in that time.
 */
#include "testing/weapon_test.h"
#include "weapons/af/game.h"

// Opening the lever of the cover early costs nothing, while drawing the cleaning rod before the
// chamber is clear is penalised: both work, but only one counts as a mistake. The undone cases go
// a number of steps into the game and then play moves out of turn; in the last one the bolt is
// refused and the player is told about the lever.
WEAPON_TEST(af,
            {
                .weapon = "af",
                .reload = "magazine to attached; bolt to attached 100%",
                .capacity = 25,
                .automatic = "selector to automatic",
                .safe = "safety to on",
                .opens = "bolt to attached 100% held",
                .attempts =
                    {
                        {"the cover under its lever", GameStartMode::detaching, "", "cover to detached",
                         "coverLever must not be 'locked'"},
                        {"the trigger guard with its screw in", GameStartMode::detaching,
                         "magazine to detached", "triggerGuard to detached", "guardScrew must be off"},
                        {"a ring before the cleaning rod", GameStartMode::detaching, "",
                         "frontRing to detached", "cleaningRod must be off"},
                        {"the locks onto a barrel that is not on its stop", GameStartMode::attaching,
                         "barrel to attached 0%", "rightLock to attached", "the barrel must be on its stop"},
                        {"the rear ring before the barrel has its cover", GameStartMode::attaching, "",
                         "rearRing to attached", "barrelCover must be in"},
                        {"a clip over a closed bolt", GameStartMode::firing, "", "stripperClip to seated",
                         "the bolt must be open"},
                        {"the lever of the cover first", GameStartMode::detaching, "coverLever to open",
                         "magazine to detached; bolt to attached 100%; cleaningRod to detached",
                         Attempt::costsNothing},
                        {"the cleaning rod before the chamber is clear", GameStartMode::detaching,
                         "magazine to detached", "cleaningRod to detached", Attempt::penalised},
                    },
                .undone = {{5, "bolt to attached"},
                           {5, "bolt to attached; stock to attached; barrelCover to attached 0%"},
                           {5, "lockCover to detached; rightLock to detached; leftLock to attached"},
                           {
                               .steps = 3,
                               .moves = "bolt to detached",
                               .isRefused = true,
                               .told = "Turn the lever",
                           }},
            });

namespace {

class Af : public WeaponTest {
protected:
    // The cast is unchecked and relies on the suite being instantiated with afHints alone.
    afGameCtrl& rifle() { return static_cast<afGameCtrl&>(*game); }
    // Draw the bolt back, push it up against its catch, and let it go.
    void catchBolt() {
        // Fails the running test by an EXPECT if the bolt isn't caught, but lets that test go on.
        CoveredSlide& bolt = *rifle().slideObj;
        // A path starts at its object and ends at the first child, so the difference gives both
        // direction and length of the travel.
        const auto along = [](const Object* path) { return path->child(0)->position() - path->position(); };
        ASSERT_TRUE(finger->grab(bolt));
        // A fifth more than the whole travel makes sure that the bolt is at the very rear, where
        // it can be lifted. Both drags must happen in one grip, or the spring would take it
        // forward in between.
        finger->drag(along(bolt.AttachedBounds) * 1.2f);
        finger->drag(along(bolt.LiftBounds.front()) * 0.3f);
        finger->letGoOfAll();
        // Time for the spring to close the bolt, if the catch had missed it.
        finger->wait(60);
        EXPECT_TRUE(rifle().slideObj->isHeldOpen) << whereParts();
    }
};

INSTANTIATE_TEST_SUITE_P(af, Af, testing::Values(&afHints));

}  // namespace

TEST_P(Af, IsFilledAgainFromItsClipsByOneFinger) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to attached 100%"), "");
    EXPECT_EQ(pullTrigger(400), 25);
    finger->letGoOfAll();
    // After the last of the 25 shots the bolt is home again, and a clip is refused over a closed
    // bolt. That is why it has to be caught before the clips go in.
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition()) << "the empty magazine doesn't keep it open";
    catchBolt();
    for (const char* moves : {"stripperClip to seated; stripperClip pushed 5 times; stripperClip to detached",
                              "stripperClip2 to seated; stripperClip2 pushed 5 times; stripperClip2 to "
                              "detached"})
        ASSERT_EQ(finger->play(moves), "");
    // Two clips with five pushes each make 10, and the same 10 must come out again below although
    // the trigger is held as long as for 25.
    EXPECT_EQ(rounds(), 10);
    EXPECT_EQ(rifle().clip1Obj->ammo_size, 5) << "it lies ready again";
    ASSERT_EQ(finger->play("bolt to attached 100%"), "");
    EXPECT_EQ(pullTrigger(400), 10);
}

TEST_P(Af, FiresItsRate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to attached 100%"), "");
    pullTrigger(60);
    // Anything from 560 to 640 will do.
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 600, 40);
}

TEST_P(Af, WithItsCoverOffTheBoltStaysWhereItIsLeft) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("coverLever to open; cover to detached; bolt to attached 60%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    // With the cover off nothing presses the spring, so the bolt stays between 55% and 65% even
    // after the wait; putting the cover back is enough to send it home.
    EXPECT_NEAR(rifle().slideObj->getOpenPercent(), 0.6f, 0.05f);
    ASSERT_EQ(finger->play("cover to attached"), "") << whereParts();
    finger->wait(60);
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition()) << "the cover presses its spring again";
}

TEST_P(Af, TheBarrelComesOutOnlyAfterTheBoltHasBeenForward) {
    start(GameStartMode::detaching);
    ASSERT_EQ(
        finger->play("magazine to detached; bolt to attached 100%; cleaningRod to detached; coverLever to "
                     "open; cover to detached; recoilSpring to detached; bolt to detached; frontRing to "
                     "detached; rearRing to detached; barrelCover to detached; guardScrew to detached; "
                     "triggerGuard to detached; stock to detached; lockCover to detached; rightLock to "
                     "detached"),
        "");
    // The moves name only the right lock, so the left one must have gone along with it. The second
    // pair of brackets asks the condition for its value now.
    EXPECT_TRUE(off(rifle().slideLockLObj)()) << "the two leave together";
    EXPECT_NE(finger->play("barrel to detached"), "");
    finger->letGoOfAll();
    // The bolt goes back in and fully forward before the barrel is drawn to the end of its travel.
    // Only then can the barrel return by itself and come out, which it refused to do two lines
    // earlier.
    ASSERT_EQ(finger->play("bolt to attached 0%; barrel to attached 100%"), "") << whereParts();
    finger->wait(60);
    EXPECT_LT(rifle().barrelObj->travelled(), 0.01f) << "with the bolt closed no stop holds it back";
    ASSERT_EQ(finger->play("barrel to detached; bolt to detached"), "") << whereParts();
    // Putting the bolt back in belongs to the proper way and must not be counted as a mistake.
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(Af, AnXRaySeesThroughTheNearLock) {
    start(GameStartMode::firing);
    const auto isFaint = [&](const DetailController* lock) {
        return lock->object->get<ModelView>()->material == game->transparentMaterial2;
    };
    game->ToggleTransparent();
    finger->wait(2);
    EXPECT_TRUE(isFaint(rifle().slideLockRObj));
    EXPECT_FALSE(isFaint(rifle().slideLockLObj));
    // Turning the gun over swaps the near and the far side, so the faint material has to move from
    // the right lock to the left one.
    game->FlipRootDetail();
    finger->wait(2);
    EXPECT_FALSE(isFaint(rifle().slideLockRObj));
    EXPECT_TRUE(isFaint(rifle().slideLockLObj));
}

TEST_P(Af, AClipInItsGuideStopsTheBolt) {
    start(GameStartMode::firing);
    catchBolt();
    ASSERT_EQ(finger->play("stripperClip to seated"), "");
    // A touch on the catch releases the bolt, yet the clip keeps it more than 80% open. Once the
    // clip is out the bolt runs home without a second touch.
    ASSERT_TRUE(finger->grab(*rifle().slideStopObj));
    finger->wait(10);
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_GT(rifle().slideObj->getOpenPercent(), 0.8f);
    ASSERT_EQ(finger->play("stripperClip to detached"), "");
    finger->wait(30);
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition()) << "its catch had let it go already";
}

TEST_P(Af, ACoverHalfOffTheBarrelStaysUnderTheRearRing) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; cleaningRod to detached; frontRing to detached; "
                           "rearRing to detached"),
              "");
    catchBolt();
    // The cover is held at 45% until the ring is on, so it can't move away before the ring is
    // there to keep it.
    ASSERT_EQ(finger->play("barrelCover to attached 45% held; rearRing to attached"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(rifle().barrelCoverObj->standsAt(rifle().barrelCoverObj->AttachedBounds)) << whereParts();
}

TEST_P(Af, TheSafetyGoesOffWithTheTriggerGuard) {
    start(GameStartMode::firing);
    // The safety is switched on first, as otherwise finding it off at the end would say nothing
    // about the trigger guard.
    ASSERT_EQ(finger->play("safety to on; magazine to detached; guardScrew to detached; "
                           "triggerGuard to detached"),
              "");
    EXPECT_TRUE(is(rifle().safetyObj, SafetyLever::off)());
}
