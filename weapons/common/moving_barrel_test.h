// What every `HammerPistol` has to pass, beside the common test. In its <key>_test.cpp:
//   INSTANTIATE_TEST_SUITE_P(cz75, MovingBarrelTest, testing::Values(&cz75Hints));
#pragma once

#include "core/game/tutorial_animation_controller.h"
#include "core/parts/root_detail.h"
#include "testing/weapon_test.h"
#include "weapons/common/moving_barrel_pistol.h"

class MovingBarrelTest : public WeaponTest {
protected:
    // The cast is unchecked, so these suites may be instantiated only for weapons whose game is a
    // `HammerPistol`.
    HammerPistol& pistol() { return static_cast<HammerPistol&>(*game); }
};

// Pistols with such a barrel, also one whose trigger doesn't cock.
class LoadedBarrelTest : public MovingBarrelTest {};

// Pistols whose safety lets the hammer down.
class DecockingTest : public MovingBarrelTest {};

// Pistols whose slide stop is also the pin that keeps the slide on.
class SlideOnPinTest : public MovingBarrelTest {
protected:
    // It stays held, some way out.
    void drawPin();
};

// A weapon's test instantiates only the suites that fit it. GoogleTest would otherwise report each
// of the rest as a failure wherever this header is included.
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(MovingBarrelTest);
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(LoadedBarrelTest);
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(DecockingTest);
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(SlideOnPinTest);

// The hammer starts off the sear, so the one shot has to come from the trigger raising and
// dropping it. The slide driven back by that shot then leaves it cocked.
TEST_P(MovingBarrelTest, ALongPullFiresTheFirstShot) {
    start(GameStartMode::detaching);
    ASSERT_NE(pistol().hammerObj->CockedState, DoubleActionHammer::onSear);
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(pistol().hammerObj->CockedState, DoubleActionHammer::onSear) << "the slide has cocked it";
}

TEST_P(MovingBarrelTest, AHammerLetDownByHandDoesNotFire) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    // One hand holds the hammer while the other pulls the trigger.
    DoubleActionHammer& hammer = *pistol().hammerObj;
    // The touch goes straight to the hammer, since `finger` is needed for the trigger.
    hammer.onTouchDown(hammer.getPivot(), hammer.getPivot(), 2);
    holdTrigger();
    // It is led down one degree a frame to within 3 of its rest: from 40 above that, 37 steps if
    // nothing else moves it. Let go any higher, it would fall with some force.
    while (hammer.object->localEuler().y > hammer.fromAngle.y + 3) {
        hammer.object->setLocalEuler(hammer.object->localEuler() - Vec3(0, 1, 0));
        finger->wait();
    }
    hammer.onTouchUp();
    finger->wait(30);
    EXPECT_TRUE(hammer.isDown());
    // The trigger is still held here, so it isn't a released trigger that prevents the shot.
    EXPECT_EQ(shots(), 0);
    finger->letGo();
    finger->wait(30);
    EXPECT_EQ(pullTrigger(20), 1) << "a long pull cocks it again";
}

TEST_P(MovingBarrelTest, AGhostOfTheSlideLeavesThatOfTheBarrelBehindAsThePartsDo) {
    start(GameStartMode::tutorial_detach);
    // With the first clip done, the tutorial goes on to show the next step, whose ghosts are
    // measured below.
    ASSERT_EQ(finger->play(game->tutor_animation->detachingClips()[0]), "");
    finger->letGoOfAll();
    finger->wait(60);
    const Object& barrel = *pistol().barrelObj->object;
    const Vec3 before = barrel.position();
    float most = 0;
    // The ghost repeats its move, so its farthest distance from the barrel's place is kept over
    // 240 frames. It is looked up anew in each, as no pointer to it is relied on from one frame to
    // the next.
    for (int i = 0; i < 240; ++i) {
        finger->wait();
        const Object* ghost = scene->find(barrel.name + ".ghost");
        ASSERT_TRUE(ghost);
        most = std::max(most, glm::distance(ghost->position(), before));
    }
    // Now the real slide is drawn fully back and held, and the real barrel must have moved as far
    // as its ghost did. That `most` is above 0 rules out that the two agree only because neither
    // moved.
    ASSERT_EQ(finger->play(pistol().slideObj->object->name + " to attached 100% held"), "");
    EXPECT_GT(most, 0);
    EXPECT_NEAR(most, glm::distance(barrel.position(), before), 0.01f);
}

TEST_P(LoadedBarrelTest, ARoundStaysInTheBarrelOfASlideThatIsOff) {
    start(GameStartMode::detaching);
    const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
    ASSERT_EQ(finger->play(clips[0]), "");
    size_t next = 2;  // the chamber is not cleared
    // `next` keeps its value after the loop, so that the remaining clips can be played from there
    // once the slide has been carried about.
    for (; next < clips.size() && !off(pistol().slideObj)(); ++next)
        ASSERT_EQ(finger->play(clips[next]), "");
    // Skipping the step that clears the chamber has to cost something.
    EXPECT_GT(game->penalty, 0);
    const FeedingEmmiter& round = *pistol().BulletEmmiterObj;
    // Measured in the barrel's own axes, the round's place doesn't change when slide and barrel
    // are carried or turned together, only when it slips in the barrel.
    const auto placeInBarrel = [&] {
        const Object& barrel = *pistol().barrelObj->object;
        return glm::inverse(barrel.rotation()) * (round.object->position() - barrel.position());
    };
    const Vec3 before = placeInBarrel();
    const Vec3 aside = pistol().slideObj->object->position();
    ASSERT_TRUE(finger->grab(*pistol().slideObj));
    const Vec3 fromFrame = aside - game->rootDetail->object->position();
    // The height is dropped, so the slide is carried level, straight away from the frame. It must
    // not lie exactly above the frame, or there would be no direction to normalize.
    const Vec3 away = glm::normalize(Vec3(fromFrame.x, 0, fromFrame.z));
    // Out, farther out and partly back, so that the round is checked after moves in both
    // directions.
    for (const float far : {0.4f, 0.8f, 0.6f}) {  // near its rails it would go on again
        finger->carry(*pistol().slideObj, aside + far * away);
        finger->wait(10);
        EXPECT_EQ(round.state, BulletEmmiter::zatvor);
        EXPECT_LT(glm::distance(placeInBarrel(), before), 1e-3f);
    }
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(off(pistol().slideObj)()) << "it lies where it was let go";
    for (; next < clips.size(); ++next)
        ASSERT_EQ(finger->play(clips[next]), "");
    EXPECT_EQ(game->gameState, GameController::win);
    EXPECT_EQ(round.state, BulletEmmiter::emmited) << "it falls out when barrel and slide come apart";
}

TEST_P(DecockingTest, TheSafetyLetsTheHammerDownAndALongPullFiresAgain) {
    // The time scale is toggled not at all, once and twice, each in a fresh game, since the
    // hammer's fall and the safety's turn must work out alike at each speed.
    for (const int slowness : {0, 1, 2}) {
        SCOPED_TRACE("slow motion " + std::to_string(slowness));
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(hints().load), "");
        for (int i = 0; i < slowness; ++i)
            game->ToggleTimeScale();
        ASSERT_EQ(pistol().hammerObj->CockedState, DoubleActionHammer::onSear);
        ASSERT_EQ(finger->play("safety to on"), "");
        finger->wait(60);
        EXPECT_TRUE(pistol().hammerObj->isDown());
        const auto& firingPin = *scene->find("firingPin")->get<DetailController>();
        // Above 0 the falling hammer would have driven the pin forwards, though the safety is on.
        EXPECT_EQ(firingPin.getInCurrentBoundsPercentPosition(), 0) << "it lies on the primer";
        EXPECT_EQ(pullTrigger(60), 0) << "it fires with the safety on";
        ASSERT_EQ(finger->play("safety to off"), "");
        // The shot now shows that the round was still there, and that a long pull raises the
        // hammer which the safety had let down.
        EXPECT_EQ(pullTrigger(60), 1);
    }
}

TEST_P(DecockingTest, AClosingSlideLetsTheHammerDownWhileItIsSafe) {
    start(GameStartMode::firing);
    // Drawing the slide would cock the hammer, but the safety is lifting the sear, so nothing
    // catches it and it comes down with the closing slide without firing.
    ASSERT_EQ(finger->play("safety to on; slide to attached 100%"), "");
    finger->wait(60);
    EXPECT_TRUE(pistol().hammerObj->isDown());
    EXPECT_EQ(shots(), 0);
}

TEST_P(DecockingTest, OffTheFrameTheSafetyHoldsNothingBack) {
    start(GameStartMode::detaching);
    const std::vector<TutorClip> clips = game->tutor_animation->detachingClips();
    ASSERT_EQ(finger->play("safety to on"), "");
    for (size_t next = 0; next < clips.size() && !off(pistol().slideObj)(); ++next)
        ASSERT_EQ(finger->play(clips[next]), "");
    // The safety is still on, but with the slide off the frame `keepOnLever` ignores it: the
    // hammer stays cocked when turned by hand, and the trigger drops it again.
    ASSERT_EQ(finger->turn(*pistol().hammerObj, 1), "");
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(pistol().hammerObj->CockedState, DoubleActionHammer::onSear);
    pullTrigger(20);
    EXPECT_TRUE(pistol().hammerObj->isDown());
}

// Defined outside its class in a header, it has to be inline so that several test files can
// include it.
inline void SlideOnPinTest::drawPin() {
    SlideStop& pin = *pistol().slideStopObj;
    ASSERT_TRUE(finger->grab(pin));
    // Holding the pin is enough: the slide is drawn to its mark and the pin starts to come out,
    // which must happen within 60 frames.
    for (int steps = 0; steps < 60 && pin.AttachedPhase != SlideStop::comingOut; ++steps)
        finger->wait();
    ASSERT_EQ(pin.AttachedPhase, SlideStop::comingOut);
}

TEST_P(SlideOnPinTest, APinLetGoHalfWaySeatsAgain) {
    start(GameStartMode::firing);
    drawPin();
    // The slide stands at its mark only because the hand on the pin drew it there; let go, both
    // must return, and loading must work as before.
    EXPECT_TRUE(pistol().slideObj->isAtMark());
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(pistol().slideStopObj->AttachedPhase, SlideStop::seated);
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition());
    EXPECT_EQ(finger->play(hints().load), "");
}

TEST_P(SlideOnPinTest, AShotWhileThePinComesOutLeavesTheSlideFree) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    drawPin();
    // Fired directly, without the trigger, so that the shot falls just while `keepOnPin` bars the
    // slide.
    pistol().BulletEmmiterObj->Fire();
    finger->wait(60);
    // The slide must not be left in its recoil, or it could not be moved by hand below.
    EXPECT_FALSE(pistol().slideObj->isFireback);
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(finger->play("slide to onRails 0%; slide to attached"), "");
}

TEST_P(SlideOnPinTest, TheSafetyLocksTheCockedHammerAndTheSlide) {
    start(GameStartMode::firing);
    // The safety is turned on after loading, so the hammer is already cocked when it is locked.
    // The same round must then fire once the safety is off.
    ASSERT_EQ(finger->play(hints().load + "; safety to safe; slide to attached 100%"), "");
    EXPECT_EQ(pistol().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "the slide still opens";
    EXPECT_EQ(pullTrigger(20), 0);
    ASSERT_EQ(finger->play("safety to single"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(SlideOnPinTest, ASafetyTurnedOnWithTheSlideOffLetsThatGoOnAgain) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("slideStop to detached; slide to detached; safety to safe"), "");
    // Going on, the slide itself turns the safety back to single, as `keepOnPin` arranges; without
    // that it would be stopped short of the pin's mark.
    ASSERT_EQ(finger->play("slide to attached; slideStop to lowered; safety to single; " + hints().load), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(SlideOnPinTest, LoweringTheSlideStopDoesNotPushItOut) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("slide to attached 100%; slide to attached 100%"), "");
    ASSERT_TRUE(pistol().slideStopObj->isRaised()) << "the magazine is empty";
    ASSERT_TRUE(finger->grab(*pistol().slideStopObj));
    // The stop is pulled down and stays held for as long as `drawPin` allows a pin to start coming
    // out, yet here it has to remain seated.
    finger->drag({0, 0, -0.3f});
    finger->wait(60);
    EXPECT_EQ(pistol().slideStopObj->AttachedPhase, SlideStop::seated);
}
