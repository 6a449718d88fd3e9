/*
 * Plays the automatic rifle's game through a simulated finger and checks how it reacts. The hint
 * table describes moves as text for the shared weapon tests; the cases below it cover what is
 * special to this gun. A case starts a mode, plays moves, where an empty result means nothing was
 * refused, and then reads the parts through gun(). Springs and parts that move by themselves need
 * updates, so most cases let go and wait before they look at where something rests.
 */
#include "testing/obedient_finger.h"
#include "testing/weapon_test.h"
#include "weapons/bar1918a2/game.h"

// An attempt gives the starting mode, the moves that prepare it, the move under test and the
// refusal expected for it. The refusals follow from the conditions in game.cpp, so a change to a
// rule there must be matched here. `Attempt::penalised` expects a penalty in place of a message.
WEAPON_TEST(bar1918a2,
            {
                .weapon = "bar1918a2",
                .reload = "magazine to attached; chargingHandle to attached 100%",
                .capacity = 20,
                .shotsPerPull = 20,
                .automatic = "selector to fast",
                .safe = "selector to safe",
                .attempts =
                    {
                        {"the bipod off with the flash hider on", GameStartMode::firing, "",
                         "bipod to detached", "flashHider must be off"},
                        {"the trigger housing off with the magazine in", GameStartMode::firing,
                         "housingPin to detached", "triggerHousing to detached", "magazine must be off"},
                        {"the gas tube off over the bipod", GameStartMode::firing, "gasTubePin to detached",
                         "gasTube to detached", "bipod must be off"},
                        {"the charging handle off with the hammer pinned", GameStartMode::firing, "",
                         "chargingHandle to detached", "hammerPin must be off"},
                        {"the slide out with the hammer on it", GameStartMode::firing,
                         "magazine to detached; housingPin to detached; triggerHousing to detached; "
                         "flashHider to detached; bipod to detached; gasTubePin to detached; "
                         "gasTube to detached; recoilSpring to detached",
                         "slide to detached", "hammer must be off"},
                        {"cocking it before the magazine is out", GameStartMode::detaching, "",
                         "chargingHandle to attached 100%", Attempt::penalised},
                        {"the bipod off before the magazine", GameStartMode::detaching, "",
                         "flashHider to detached; bipod to detached", Attempt::penalised},
                    },
                .undone = {{.steps = 4,
                            .moves = "hammerPin to detached; chargingHandle to detached",
                            .told = "First fit: Charging handle"}},
            });

namespace {

// The cast is unchecked: the fixture may only be instantiated with hints that start a
// bar1918a2GameCtrl.
class Bar1918a2 : public WeaponTest {
protected:
    bar1918a2GameCtrl& gun() { return static_cast<bar1918a2GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(bar1918a2, Bar1918a2, testing::Values(&bar1918a2Hints));

}  // namespace

// With a margin of 50 the two rates pass in 500 to 600 and 330 to 430. The ranges do not overlap,
// so a selector without effect fails one of the two cases.
TEST_P(Bar1918a2, FiresFastOrSlowAndStopsWhenLetGo) {
    const struct {
        const char* selector;
        float rate;
    } cases[] = {{"selector to fast", 550}, {"selector to slow", 380}};
    for (const auto& [selector, rate] : cases) {
        SCOPED_TRACE(selector);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(std::string("chargingHandle to attached 100%; ") + selector), "");
        const int shots = pullTrigger(60);
        // Four to eleven shots leave rounds in the magazine of 20, so it is the released trigger
        // that ends the burst, and the slide must then be back on the sear, ready to fire again.
        EXPECT_GT(shots, 3);
        EXPECT_LT(shots, 12);
        EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, rate, 50);
        EXPECT_EQ(gun().slideObj->AttachedPhase, barSlide::onSear);
    }
}

TEST_P(Bar1918a2, WhatLiesAroundOrOnTheSlideIsTakenBeforeIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; housingPin to detached; triggerHousing to detached; "
                           "flashHider to detached; bipod to detached; gasTubePin to detached"),
              "");
    const Vec3 tube = gun().gasTubeObj->object->position();
    const Vec3 front = gun().gasRegulatorObj->object->position();
    // Touches halfway between the tube and the gas regulator, where either could be meant; the
    // tube has to win.
    EXPECT_TRUE(finger->grabAt(*gun().gasTubeObj, (tube + front) / 2.0f));
    finger->letGoOfAll();

    ASSERT_EQ(finger->play("gasTube to detached"), "");
    const Vec3 rear = gun().boltObj->linkLookTo->position();
    const Vec3 ahead = gun().slideObj->object->position() - rear;
    for (const float nearer : {0.0f, 0.02f, 0.04f, 0.05f}) {
        SCOPED_TRACE(nearer);
        // The factor 1.6 puts the point past the slide's own position by 60% of its distance from
        // the bolt's link. `nearer` then shifts it by up to 0.05 along z, so a touch slightly
        // beside the spring must still take the spring and not the slide.
        EXPECT_TRUE(finger->grabAt(*gun().recoilObj, rear + ahead * 1.6f - Vec3(0, 0, nearer)));
        finger->letGoOfAll();
    }

    ASSERT_EQ(finger->play("recoilSpring to detached; hammerPin to detached; "
                           "chargingHandle to detached"),
              "");
    const Vec3 hammer = gun().hammerObj->object->position();
    for (const float nearer : {0.0f, 0.03f, 0.05f}) {
        SCOPED_TRACE(nearer);
        EXPECT_TRUE(finger->grabAt(*gun().hammerObj, hammer - Vec3(0, 0, nearer)));
        finger->letGoOfAll();
    }
}

TEST_P(Bar1918a2, TheLooseSlideIsTakenAnywhereAlongItsLength) {
    start(GameStartMode::attaching);
    const Vec3 rear = gun().boltObj->linkLookTo->position();
    const Vec3 middle = gun().slideObj->object->position();
    // glm::mix does not clamp: 0.3 lies between the two points, 1 would be the slide's own
    // position, and 3.0 lies twice the whole distance beyond it.
    for (const float along : {0.3f, 1.1f, 1.5f, 1.9f, 3.0f}) {
        SCOPED_TRACE(along);
        EXPECT_TRUE(finger->grabAt(*gun().slideObj, glm::mix(rear, middle, along)));
        finger->letGoOfAll();
    }
}

TEST_P(Bar1918a2, ALooseSlideIsTakenBeforeWhatItLiesOn) {
    start(GameStartMode::attaching);
    const Vec3 middle = gun().slideObj->object->position();
    for (const float along : {-0.4f, -0.25f, -0.1f}) {
        SCOPED_TRACE(along);
        const Vec3 place = middle + Vec3(along, 0, 0);
        // The tube is put 0.3 below the very point that is touched, so both parts compete for each
        // touch and the slide has to be preferred.
        gun().gasTubeObj->object->setPosition(place - Vec3(0, 0.3f, 0));
        EXPECT_TRUE(finger->grabAt(*gun().slideObj, place));
        finger->letGoOfAll();
    }
}

TEST_P(Bar1918a2, TheBufferPacesSlowFireInSlowMotion) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("chargingHandle to attached 100%; selector to slow"), "");
    // barTrigger lets the buffer hold up slow fire only while `timeScaleLevel` is not 0, so
    // without this toggle the wait counted below would not come from the buffer.
    game->ToggleTimeScale();
    EXPECT_GT(pullTrigger(200), 2);
    int caught = 0;
    holdTrigger();
    for (int step = 0; step < 100; ++step) {
        finger->wait();
        // Counts the steps in which the slide sits on the sear while the buffer is still on its
        // way, the state in which `isSearHeld` is true for slow fire. More than five are asked
        // for, so a slide that is caught for a moment only does not pass.
        caught += gun().slideObj->AttachedPhase == barSlide::onSear && !gun().bufferObj->isHome();
    }
    EXPECT_GT(caught, 5) << "steps in which it waits on the sear";
}

// No recoil spring is in here. The slide comes forward because `drawnHome` holds while the trigger
// housing and the hammer are both off; the hammer and its pin can then be fitted without another
// move of the slide.
TEST_P(Bar1918a2, ASlidePushedToItsStopComesForwardToWhereTheHammerIsShown) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play("bolt to attached; slide to attached 100%"), "");
    finger->wait(60);
    EXPECT_TRUE(gun().slideObj->isOnFirePosition());
    EXPECT_EQ(finger->play("chargingHandle to attached; hammer to attached; hammerPin to attached"), "");
}

TEST_P(Bar1918a2, AHandleStaysWhereItIsLeftUntilTheHammerPinIsTaken) {
    for (const char* place : {"chargingHandle to attached 50%", "chargingHandle to 1 50%"}) {
        SCOPED_TRACE(place);
        start(GameStartMode::attaching);
        ASSERT_EQ(
            finger->play(std::string("bolt to attached; slide to attached; hammer to attached; ") + place),
            "");
        finger->letGoOfAll();
        finger->wait(60);
        // Makes sure the handle did not creep home during the wait; otherwise the last check would
        // pass without the pin having done anything.
        ASSERT_FALSE(gun().chargerObj->isForward());
        EXPECT_EQ(finger->play("hammerPin to attached"), "");
        EXPECT_TRUE(gun().chargerObj->isForward());
    }
}

TEST_P(Bar1918a2, ARecoilSpringLetGoOnItsWayIsPushedOut) {
    start(GameStartMode::attaching);
    ASSERT_EQ(
        finger->play("bolt to attached; slide to attached; chargingHandle to attached; hammer to attached; "
                     "hammerPin to attached; recoilSpring to attached; recoilSpring to 1 30%"),
        "");
    finger->letGoOfAll();
    finger->wait(60);
    // Left at 30% of that leg the spring must not stay half in: it ends loose, can be fitted
    // again, and the detour costs no penalty.
    EXPECT_EQ(gun().recoilObj->AttachedPhase, WindingPart::loose);
    EXPECT_EQ(finger->play("recoilSpring to attached; triggerHousing to attached"), "");
    EXPECT_EQ(gun().getPenalty(), 0);
}

// The folded rest lies between `toAngle` and `fromAngle`, and `fromAngle` is fully folded. A
// smaller y here therefore means a leg that is folded less.
TEST_P(Bar1918a2, ItsLegsFoldAsFarAsTheGasTubeLetsThem) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("leftLeg to folded"), "");
    finger->letGoOfAll();
    finger->wait(90);
    const float home = gun().bipodL->object->localEuler().y;
    EXPECT_LT(home, gun().bipodL->fromAngle.y);
    ASSERT_TRUE(finger->grab(*gun().bipodL));
    finger->drag({0, 0, 0.3f});
    EXPECT_FLOAT_EQ(gun().bipodL->object->localEuler().y, home) << "a hand pushes it no further";
    finger->letGoOfAll();
    finger->wait(60);
    ASSERT_EQ(finger->play("magazine to detached; gasTubePin to detached; gasTube to 1 40%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    // Drawn 40% towards the leg, the gas tube takes room from it, so its rest moves further away
    // from `fromAngle` than it was with the tube home.
    EXPECT_LT(gun().bipodL->object->localEuler().y, home);
    ASSERT_EQ(finger->play("flashHider to detached"), "");
    // With the flash hider off `isOnWeapon()` is false and the gas tube no longer counts. The leg
    // folds by itself, so it needs these updates to reach `fromAngle`.
    finger->wait(90);
    EXPECT_FLOAT_EQ(gun().bipodL->object->localEuler().y, gun().bipodL->fromAngle.y);
}

// Covers the `passTo` rule in describeOrder(), which needs the hammer and the gas tube pin off and
// the tube still on. That is why so much is taken off first.
TEST_P(Bar1918a2, TheFreeGasTubeIsDrawnOffWithTheSlide) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; housingPin to detached; triggerHousing to detached; "
                           "flashHider to detached; bipod to detached; gasTubePin to detached; "
                           "hammerPin to detached; chargingHandle to detached; hammer to detached"),
              "");
    ASSERT_TRUE(finger->grab(*gun().slideObj));
    const Object* travel = gun().slideObj->AttachedBounds;
    // Normalised, the drag is one unit long whatever the length of the travel. The hand has to end
    // up on the tube while the slide stays inside.
    finger->drag(glm::normalize(travel->position() - travel->child(0)->position()));
    EXPECT_TRUE(gun().gasTubeObj->touchedDown);
    EXPECT_GT(gun().gasTubeObj->AttachedPhase, 0);
    EXPECT_TRUE(gun().slideObj->isInside());
}

TEST_P(Bar1918a2, AHandleLetGoOverItsPlaceIsHome) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("bolt to attached; slide to attached 0%"), "");
    barCharger& handle = *gun().chargerObj;
    ASSERT_TRUE(finger->grab(handle));
    finger->carry(handle, handle.AttachedBounds.front()->position());
    finger->letGo();
    finger->wait(60);
    EXPECT_TRUE(handle.isForward());
}

// The step "cocked" asks for the trigger housing to be in. With it out, drawing the handle back
// must neither end the game nor leave the tutorial without a move that can be followed.
TEST_P(Bar1918a2, ASlideThatNothingHoldsIsNotCocked) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("magazine to detached; housingPin to detached; triggerHousing to detached"), "");
    ASSERT_EQ(finger->play("chargingHandle to attached 100%"), "");
    EXPECT_EQ(game->gameState, GameController::playing);
    EXPECT_EQ(followGhosts(*game, *finger, 1), "");
}

TEST_P(Bar1918a2, AGasTubeLetGoRightAtItsPlaceIsIn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("flashHider to detached; bipod to detached; gasTubePin to detached"), "");
    ASSERT_TRUE(finger->grab(*gun().gasTubeObj));
    finger->drag({-0.04f, 0, 0});
    // Proves that the drag really moved the tube out of its seat, so the return to phase 0 is the
    // work of the `kNearlyIn` rule in describeOrder().
    EXPECT_GT(gun().gasTubeObj->AttachedPhase, 0);
    finger->letGo();
    finger->wait(30);
    EXPECT_EQ(gun().gasTubeObj->AttachedPhase, 0);
}
