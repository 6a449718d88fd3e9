
#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/an94/game.h"

WEAPON_TEST(
    an94,
    {
        .weapon = "an94",
        .reload = "magazine to attached; boltCarrier to attached 100%",
        .capacity = 30,
        .automatic = "selector to automatic",
        .quickShots = 2,
        .safe = "safety to on",
        .attempts =
            {
                {"the safety without the grip", GameStartMode::detaching,
                 "magazine to detached; gripLock to open; grip to detached", "safety to on",
                 "grip must be in"},
                {"the cover off with its lever closed", GameStartMode::firing, "", "cover to detached",
                 "coverLock must not be 'locked'"},
                {"the firing device out under the cover", GameStartMode::firing,
                 "magazine to detached; coverLock to open", "firingDevice to detached", "cover must be off"},
                {"the firing device out on safe", GameStartMode::firing,
                 "magazine to detached; safety to on; coverLock to open; cover to detached",
                 "firingDevice to detached", "safety must be 'off'"},
                {"the firing device out with a cartridge at the feed position", GameStartMode::detaching,
                 "magazine to detached; coverLock to open; cover to detached", "firingDevice to detached",
                 "nextCartridge must be 'gone'"},
                {"the rod out of the open butt", GameStartMode::firing, "", "cleaningRodFront to detached",
                 "stock must be 'folded'"},
                {"the grip off on single fire", GameStartMode::firing,
                 "magazine to detached; selector to single; gripLock to open", "grip to detached",
                 "selector must be 'automatic'"},
                {"the firing device out before the cleaning rod", GameStartMode::detaching,
                 "magazine to detached; boltCarrier to attached 100%; boltCarrier to attached 100%",
                 "coverLock to open; cover to detached; firingDevice to detached", Attempt::penalised},
            },
    });

namespace {

class An94 : public WeaponTest {
protected:
    an94GameCtrl& rifle() { return static_cast<an94GameCtrl&>(*game); }
    void load(const std::string& place) {
        ASSERT_EQ(finger->play("selector to " + place + "; boltCarrier to attached 100%"), "");
    }
};

INSTANTIATE_TEST_SUITE_P(an94, An94, testing::Values(&an94Hints));

}  // namespace

TEST_P(An94, FiresAsManyRoundsForOnePullAsTheSelectorSays) {
    expectRoundsForOnePull({{"single", 1}, {"burst", 2}, {"automatic", 30}},
                           [this](const std::string& place) { load(place); });
}

TEST_P(An94, TheSecondShotComesBeforeTheRecoilIsOver) {
    for (const int steps : {60, 4}) {
        start(GameStartMode::firing);
        load("burst");
        EXPECT_EQ(pullTrigger(steps), 2);
        EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 1800, 1) << "pulled for " << steps;
    }
}

TEST_P(An94, LetGoBetweenTheTwoShotsItComesHomeAndIsReady) {
    for (const int steps : {3, 8, 13, 18}) {
        SCOPED_TRACE(steps);
        start(GameStartMode::firing);
        load("burst");
        game->ToggleTimeScale();
        game->ToggleTimeScale();
        const int fired = pullTrigger(steps);
        finger->wait(200);
        EXPECT_FALSE(rifle().firingDeviceObj->isOnFire());
        EXPECT_EQ(pullTrigger(300), 2) << "after " << fired;
        EXPECT_TRUE(finger->grab(*rifle().slideObj));
        finger->letGo();
    }
}

TEST_P(An94, TheRecoilTakesTheTriggerAlongButDoesNotPullIt) {
    start(GameStartMode::firing);
    load("automatic");
    game->ToggleTimeScale();
    holdTrigger();
    finger->wait(1);
    finger->letGo();
    float taken = 0;
    for (int i = 0; i < 200; ++i) {
        finger->wait();
        if (rifle().firingDeviceObj->getRecoil() > 0.8f)
            taken = std::max(taken, rifle().triggerObj->triggeredPercent);
    }
    EXPECT_GT(taken, 0.2f);
    EXPECT_EQ(rifle().triggerObj->triggeredPercent, 0);
    EXPECT_EQ(rifle().BulletFiredObj->FireCount, 1);
}

TEST_P(An94, ABurstWithOneRoundLeftDoesNotLockIt) {
    start(GameStartMode::firing);
    load("burst");
    rifle().magObj->MagazineBulletsObj->Reload(0);
    EXPECT_EQ(pullTrigger(60), 1);
    refill();
    ASSERT_EQ(finger->play(hints().reload), "");
    EXPECT_EQ(pullTrigger(60), 2);
}

// One in the chamber, one at the feed position, one in the magazine.
TEST_P(An94, TheNextCartridgeBlocksTheCarrierUntilTheMagazineIsOut) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor);
    EXPECT_EQ(rifle().nextCartridgeObj->standing(), an94BulletEmmiter::fed);
    EXPECT_EQ(rifle().magObj->count(), 1);
    ASSERT_EQ(finger->play("magazine to detached; boltCarrier to attached 100%"), "");
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "the second one is chambered";
    EXPECT_EQ(rifle().nextCartridgeObj->standing(), an94BulletEmmiter::empty);
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::emmited);
    EXPECT_EQ(game->progress_step, 2);
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(An94, ACartridgeOnItsWayIsNeitherLostNorGained) {
    const auto countAll = [&] {
        return rifle().magObj->count() + (rifle().nextCartridgeObj->standing() != an94BulletEmmiter::empty) +
               (rifle().BulletEmmiterObj->state != BulletEmmiter::emmited);
    };
    std::string mistake;
    for (const char* drawn : {"60%", "75%", "85%", "100%"}) {
        SCOPED_TRACE(drawn);
        start(GameStartMode::firing);
        const std::string moves = std::string("drawn: boltCarrier to attached ") + drawn + " held";
        ASSERT_EQ(finger->bring(TutorClip::parse(*scene, moves, mistake).moves.front()), mistake);
        EXPECT_EQ(countAll(), 30);
        ASSERT_EQ(finger->play("magazine to detached"), "");
        EXPECT_EQ(countAll(), 30);
        ASSERT_EQ(finger->play("boltCarrier to attached 0%; magazine to attached"), "");
        EXPECT_EQ(countAll(), 30);
    }
}

TEST_P(An94, AFiringDeviceCarriedOverTheTableTakesNoCartridges) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; coverLock to open; cover to detached; firingDevice to "
                           "detached; magazine to attached"),
              "");
    ASSERT_TRUE(finger->grab(*rifle().firingDeviceObj));
    for (const float x : {-1.0f, 2.0f, -2.0f, 1.0f}) {
        finger->drag({x, 0, 0});
        EXPECT_EQ(rifle().magObj->count(), 30);
    }
}

// A hand seldom pulls quite straight, and lets go too early.
TEST_P(An94, RodAndBufferComeOutByOneCarelessPull) {
    start(GameStartMode::detaching);
    ASSERT_EQ(
        finger->play("magazine to detached; boltCarrier to attached 100%; boltCarrier to attached 100%; "
                     "stock to folded; cleaningRodFront to detached"),
        "");
    const auto pull = [&](DetailDetachable& part, Vec3 way, int steps) {
        finger->wait(30);
        ASSERT_TRUE(finger->grab(part));
        for (int i = 0; i < steps; ++i)
            finger->drag(way);
        finger->letGo();
        finger->wait(60);
        EXPECT_EQ(part.AttachedPhase, DetailDetachable::loose) << part.object->name;
    };
    pull(*rifle().ramrod2Obj, {-0.03f, 0, -0.01f}, 40);
    ASSERT_EQ(finger->play("coverLock to open; cover to detached; firingDevice to detached"), "");
    pull(*rifle().bufferObj, {-0.02f, 0, 0.012f}, 12);
}

TEST_P(An94, ATutorialHasItsSelectorSetBeforeTheFiringDeviceIsPushedForward) {
    start(GameStartMode::tutorial_detach);
    const auto clips = game->tutor_animation->detachingClips();
    for (size_t i = 0; i < 3; ++i)
        ASSERT_EQ(finger->play(clips[i]), "");
    ASSERT_EQ(finger->play("selector to single; coverLock to open; cover to detached"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(game->tutor_animation->isHinted(*rifle().searPlateObj)) << whereParts();
}

TEST_P(An94, AShotThrowsOffAHalfFittedBrakeAndTheStripCanBeFinished) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; coverLock to open"), "");
    unscrew("muzzleBrake");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    EXPECT_EQ(rifle().dtkObj->AttachedPhase, MuzzleDevice::loose);
    EXPECT_FALSE(rifle().dtkObj->isFlying());
    EXPECT_EQ(rifle().coverObj->AttachedPhase, HingedPart::lifted) << "it was not locked";
    ASSERT_EQ(finger->play("selector to automatic; magazine to detached; cover to detached; "
                           "firingDevice to detached; muzzleBrake to attached"),
              "");
}

TEST_P(An94, ItsButtFoldsOnlyOnTheUpperSide) {
    start(GameStartMode::firing);
    const Object& butt = *rifle().stockObj->object;
    finger->wait();
    EXPECT_EQ(butt.layer(), Layer::touchable);
    game->FlipRootDetail();
    finger->wait();
    EXPECT_EQ(butt.layer(), Layer::untouchable);
}

TEST_P(An94, AHandOnTheSolidStockDoesNotReachTheCleaningKitInIt) {
    start(GameStartMode::firing);
    finger->wait();
    EXPECT_TRUE(finger->grabAt(*rifle().stockObj, solidBounds(*rifle().caseObj->object).centre()));
}

TEST_P(An94, WhoPressesTheHatchInTheButtTakesTheKitAndWhoFoldsByItTheStock) {
    const auto grabHatch = [&] {
        start(GameStartMode::firing);
        finger->wait();
        const Box kit = solidBounds(*rifle().caseObj->object);
        ASSERT_TRUE(finger->grabAt(*rifle().caseObj, {kit.min.x, kit.max.y, kit.centre().z}));
    };
    grabHatch();
    finger->wait(60);
    finger->letGo();
    finger->wait(60);
    EXPECT_FALSE(in(rifle().caseObj)());
    grabHatch();
    finger->drag({1, 0, 0});
    EXPECT_FALSE(in(rifle().stockObj)());
    EXPECT_TRUE(in(rifle().caseObj)());
}

TEST_P(An94, AShotUnderTheOpenLockThrowsTheCoverUpAndThatLockShutsWithoutIt) {
    start(GameStartMode::firing);
    load("single");
    ASSERT_EQ(finger->play("coverLock to open"), "");
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(rifle().coverObj->AttachedPhase, HingedPart::lifted);
    EXPECT_LT(rifle().coverObj->way().progress(), 0.01f);
    ASSERT_EQ(finger->play("cover to detached; coverLock to locked; coverLock to open; cover to attached"),
              "")
        << whereParts();
}
