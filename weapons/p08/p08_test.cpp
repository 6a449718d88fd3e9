/*
 * Plays the pistol through scripted finger movements and checks what the mechanism answers. The
 * hints describe the weapon and its forbidden moves, and the fixture runs the tests below with
 * them. A test starts a game mode, plays a text of steps and then reads part states or counts
 * shots. An empty answer from play() means that every step succeeded; otherwise it holds the
 * reason for the refusal.
 */
#include "core/firing/bullet_shell.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "testing/weapon_test.h"
#include "weapons/p08/game.h"

// Each attempt gives a title, a start mode, the steps that must succeed first, the step to try and
// the answer it must get. For the barrel, the lever is opened first, so that only the side plate
// is left to refuse. Attempt::penalised stands where the move is possible but counts as a mistake.
WEAPON_TEST(p08, {
                     .weapon = "p08",
                     .reload = "magazine to attached; toggle to attached 100%",
                     .capacity = 8,
                     .safe = "safety to on",
                     .attempts =
                         {
                             {"the side plate under its lever", GameStartMode::firing, "",
                              "cover to detached", "takedownLever must be 'open'"},
                             {"the barrel past the side plate", GameStartMode::firing,
                              "takedownLever to open", "barrel to detached", "cover must be off"},
                             {"the toggle's pin with the barrel on", GameStartMode::firing, "",
                              "togglePin to detached", "barrel must be off"},
                             {"the barrel without its toggle", GameStartMode::attaching, "",
                              "barrel to attached", "toggle must be in"},
                             {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                              "toggle to attached 100%", Attempt::penalised},
                         },
                 });

namespace {

class P08 : public WeaponTest {
protected:
    // The cast isn't checked at run time. It holds because the suite is instantiated with the p08
    // hints alone.
    P08GameCtrl& pistol() { return static_cast<P08GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(p08, P08, testing::Values(&p08Hints));

}  // namespace

// No step loads or cocks anything before the pull, so the one shot proves the state in which
// stripping begins.
TEST_P(P08, BeginsCockedAndLoaded) {
    start(GameStartMode::detaching);
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(P08, AnEmptyMagazineHoldsTheToggleOpen) {
    start(GameStartMode::detaching);
    // All fingers let go and time passes before the reading, so it shows where springs and catch
    // leave the toggle, not where a hand held it.
    const auto isOpen = [&] {
        finger->letGoOfAll();
        finger->wait(60);
        return pistol().toggleObj->getOpenPercent() > 0.5f;
    };
    ASSERT_EQ(finger->play("toggle to attached 100%"), "");
    EXPECT_FALSE(isOpen()) << "it has fed the last cartridge";
    // The first pull fed the last cartridge, so the toggle closed on it. This second pull finds
    // nothing to feed and the catch takes hold.
    ASSERT_EQ(finger->play("toggle to attached 100%"), "");
    EXPECT_TRUE(isOpen());
    finger->play("toggle to attached 100%");
    EXPECT_TRUE(isOpen()) << "the follower still lifts the catch";
    // With the magazine gone nothing lifts the catch, but it lets go only once the toggle is drawn
    // a little past it, hence the further pull.
    ASSERT_EQ(finger->play("magazine to detached; toggle to attached 100%"), "");
    EXPECT_FALSE(isOpen());
}

// The user goes on at once, and never rests.
TEST_P(P08, ACartridgeThatRollsUnderTheTextComesOutThoughAHandIsBusy) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; toggle to attached 100%"), "");
    finger->wait(30);
    Object* thrownOut = nullptr;
    // Looks for the cartridge just thrown out: active, moved by physics and not itself a
    // detachable part. If several match, the last one in the scene's order is taken.
    for (const auto& object : scene->objects()) {
        const auto* body =
            object->isActive() && object->get<BulletShell>() ? object->get<RigidBody>() : nullptr;
        if (body && !body->isKinematic() && !object->get<DetailDetachable>()) thrownOut = object.get();
    }
    ASSERT_TRUE(thrownOut);
    const Camera& eye = *scene->findOne<Camera>();
    const Ray look = eye.rayThrough(Vec2(0.5f, 0.95f) * input().screen);
    // Puts the cartridge where the sight line through the lower part of the screen, 0.95 of its
    // height, meets the plane through the origin at height 0.
    thrownOut->setPosition(look.at(Plane({0, -1, 0}, Vec3(0)).distanceAlong(look)));
    // The hand keeps hold of the magazine during the whole wait, so the cartridge has to come up
    // from 0.95 to above 0.85 without the user letting go.
    ASSERT_TRUE(finger->grab(*pistol().magObj));
    finger->wait(180);
    EXPECT_LT(eye.toViewport(thrownOut->position()).y, 0.85f);
}

// The round stays in the chamber while barrel and pin come off, and changes state only when the
// toggle itself is drawn out.
TEST_P(P08, TheToggleTakesAChamberedRoundOut) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("magazine to detached; takedownLever to open; cover to detached; "
                           "barrel to detached; togglePin to detached"),
              "");
    EXPECT_EQ(game->BulletEmmiterObj->state, BulletEmmiter::zatvor);
    ASSERT_EQ(finger->play("toggle to detached"), "");
    EXPECT_EQ(game->BulletEmmiterObj->state, BulletEmmiter::emmited);
}

// The open lever no longer keeps the plate on, so the shot throws it off and leaves the barrel on
// its last path. Putting barrel, plate and lever back in that order must give a pistol that loads
// and fires again.
TEST_P(P08, AShotWithTheLeverOpenBlowsTheSidePlateOff) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("toggle to attached 100%; takedownLever to open"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(120);
    EXPECT_TRUE(off(pistol().coverObj)());
    EXPECT_EQ(pistol().barrelObj->AttachedPhase, pistol().barrelObj->lastPath());
    ASSERT_EQ(finger->play("barrel to attached; cover to attached; takedownLever to locked"), "");
    finger->wait(60);
    EXPECT_EQ(finger->play(hints().load), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(P08, WithoutItsSpringTheStrikerStaysWhereItIs) {
    start(GameStartMode::firing);
    // The stop goes back in without the spring behind it, and everything else is rebuilt and
    // loaded, so the missing spring is the only difference from a working pistol.
    ASSERT_EQ(finger->play("takedownLever to open; cover to detached; barrel to detached; togglePin to "
                           "detached; toggle to detached; strikerStop to detached; strikerSpring to "
                           "detached; strikerStop to attached; toggle to attached; togglePin to attached; "
                           "barrel to attached; cover to attached; takedownLever to locked; " +
                           hints().load),
              "")
        << whereParts();
    // Read before the pull: no shot alone could also mean a striker that moved too weakly, so its
    // position must stay within 0.01 as well.
    const float cocked = pistol().strikerObj->getAttachedPercent();
    EXPECT_EQ(pullTrigger(60), 0);
    EXPECT_NEAR(pistol().strikerObj->getAttachedPercent(), cocked, 0.01f);
}

TEST_P(P08, TheStrikerOutOfABarrelThatIsOffDoesNotFire) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("toggle to attached 100%; takedownLever to open; cover to detached"), "");
    EXPECT_EQ(pullTrigger(20), 0) << "nothing joins trigger and sear";
    // Still cocked, so the pull failed for want of a connection and not because the striker was
    // down.
    EXPECT_TRUE(pistol().strikerObj->isCocked);
}
