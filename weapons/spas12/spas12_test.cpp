#include "core/game/tutorial_animation_controller.h"
#include "testing/aside.h"
#include "testing/obedient_finger.h"
#include "weapons/common/tube_test.h"
#include "weapons/spas12/game.h"

WEAPON_TEST(spas12, {
                        .weapon = "spas12",
                        .refill = nullptr,
                        .reload = "carrierLatch to lowered; tubePort loaded 8 times; safetyAuto to open; "
                                  "action to attached 100%; safetyAuto to locked",
                        .capacity = 8,  // one has left its chamber before
                        .safe = "safety to on",
                        .opens = "carrierLatch to lowered",
                        .attempts =
                            {
                                {"the cap before the shells are out", GameStartMode::detaching, "",
                                 "cap to detached", Attempt::penalised},
                                {"the barrel under its cap", GameStartMode::firing, "", "barrel to detached",
                                 "cap must be off"},
                                {"the cap onto the bare tube", GameStartMode::attaching, "",
                                 "cap to attached", "barrel must be in"},
                                {"a bolt without its carrier", GameStartMode::attaching, "",
                                 "bolt to attached", "boltCarrier must be in"},
                                {"the action before the bolt", GameStartMode::attaching,
                                 "boltCarrier to attached; pistonRod to attached", "action to attached",
                                 "bolt must be in"},
                            },
                    });

namespace {

class Spas12 : public TubeTest {
protected:
    spas12GameCtrl& gun() { return static_cast<spas12GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(spas12, TubeTest, testing::Values(&spas12Hints));
INSTANTIATE_TEST_SUITE_P(spas12, Spas12, testing::Values(&spas12Hints));

}  // namespace

TEST_P(Spas12, IsFiredEmptyAsAPump) {
    start(GameStartMode::firing);
    EXPECT_NE(game->refusalOf(*gun().pistonObj), "") << "it is drawn by its handle";
    ASSERT_EQ(finger->play("handGuard to on"), "");
    EXPECT_EQ(game->refusalOf(*gun().pistonObj), "");
    const int loaded = rounds();
    for (int left = loaded; left > 0; --left) {
        ASSERT_EQ(pullTrigger(30), 1) << left;
        ASSERT_TRUE(gun().pistonObj->isOnFirePosition()) << "no gas drives it";
        ASSERT_EQ(finger->play("action to attached 100%"), "");
        finger->wait(60);
    }
    EXPECT_EQ(pullTrigger(30), 0);
    EXPECT_FALSE(gun().pistonObj->isOnFirePosition()) << "its latch holds it open after the last one";
    ASSERT_EQ(finger->play("carrierLatch to lowered"), "");
    finger->wait(60);
    EXPECT_TRUE(gun().pistonObj->isOnFirePosition());
}

TEST_P(Spas12, APumpIsWorkedFromAnywhereOnItsForeEnd) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("handGuard to on"), "");
    ASSERT_EQ(pullTrigger(30), 1);
    spas12HandGuard& foreEnd = *gun().handGuardObj;
    const Box box = solidBounds(*foreEnd.object);
    for (const float share : {0.1f, 0.3f, 0.5f, 0.7f, 0.9f}) {
        const auto draw = [&]() -> std::string {
            finger->grabAt(foreEnd, {glm::mix(box.min.x, box.max.x, share), box.max.y, box.centre().z});
            finger->drag({-0.9f, 0, 0});
            return gun().pistonObj->getOpenPercent() > 0.9f ? "" : "it stays closed";
        };
        EXPECT_EQ(tryAside(draw), "") << share;
    }
}

TEST_P(Spas12, WhoDrawsItsForeEndBackMakesItAPump) {
    start(GameStartMode::firing);
    spas12HandGuard& foreEnd = *gun().handGuardObj;
    finger->grabAt(foreEnd, solidBounds(*foreEnd.object).centre());
    finger->drag({-0.9f, 0, 0});
    EXPECT_TRUE(foreEnd.isPump());
}

TEST_P(Spas12, TheAutomaticSafetyHoldsAClosedCockedActionUntilItIsTurned) {
    start(GameStartMode::firing);
    const int loaded = rounds();
    finger->play("action to attached 100%");
    EXPECT_EQ(rounds(), loaded);
    ASSERT_EQ(finger->play("safetyAuto to open"), "");
    EXPECT_EQ(pullTrigger(30), 0) << "it cuts off the trigger";
    ASSERT_EQ(finger->play("action to attached 100%"), "");
    EXPECT_EQ(rounds(), loaded - 1);
}

TEST_P(Spas12, WithTheCutOffHeldTheTubeKeepsItsShells) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("safetyAuto to open"), "");
    const int inTube = tube().ammo_size;
    Trigger& cutOff = *gun().cutOffBtnObj;
    cutOff.onTouchDown(cutOff.getPivot(), cutOff.getPivot(), 2);
    ASSERT_EQ(finger->play("action to attached 100%"), "");
    EXPECT_EQ(tube().ammo_size, inTube);
    EXPECT_EQ(cartridge().state, BulletEmmiter::emmited);
    cutOff.onTouchUp();
}

TEST_P(Spas12, AShellInItsWindowFallsOntoTheCarrierWhenTheActionIsDrawnFullyBack) {
    start(GameStartMode::firing);
    tube().Reload(0);
    cartridge().Unload();
    ASSERT_EQ(finger->play("safetyAuto to open; action to attached 100%"), "");
    LooseCartridge& shell = *lying(false);
    ASSERT_EQ(finger->bring({&shell, shell.wayInto(lifter())}), "");
    finger->wait(60);
    EXPECT_EQ(lifter().state, ShellLifter::arriving) << "it waits in the window";
    EXPECT_FALSE(gun().pistonObj->isOnFirePosition());
    ASSERT_EQ(finger->play("action to attached 100%"), "");
    finger->wait(60);
    EXPECT_TRUE(gun().pistonObj->isOnFirePosition());
    EXPECT_EQ(cartridge().state, BulletEmmiter::zatvor);
}

TEST_P(Spas12, AFullTubeKeepsItsCapOn) {
    start(GameStartMode::firing);
    EXPECT_NE(finger->play("cap to detached"), "");
    gun().magBulletsObj->Reload(5);
    EXPECT_EQ(finger->play("cap to detached"), "");
}

TEST_P(Spas12, ShoulderPieceAndHookKeepOutOfEachOthersWay) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("stock to folded; shoulderPiece to folded"), "");
    EXPECT_NE(finger->play("hook to detached"), "") << "it lies flat on the stock";
    ASSERT_EQ(finger->play("shoulderPiece to unfolded; hook to onRail 30%"), "");
    EXPECT_NE(finger->play("shoulderPiece to folded"), "") << "the hook is out";
    ASSERT_EQ(finger->play("stock to unfolded; shoulderPiece to folded; stock to folded"), "");
    EXPECT_EQ(gun().stockButtObj->state, FoldingStock::unfolded) << "the hook has pushed it up";
}

TEST_P(Spas12, APistonRodLetGoShortOfItsSeatSlidesIn) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("pistonRod to onRail 30%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(gun().pistonRodObj->AttachedPhase, TurnedPart::locked);
}

TEST_P(Spas12, TheTutorialLeadsTheChargingHandleBackWithTheAction) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("safetyAuto to open"), "");
    const Object& handle = *scene->find("chargingHandle");
    float furthest = 0;
    for (int step = 0; step < 300; ++step) {
        finger->wait();
        if (const Object* ghost = scene->find("chargingHandle.ghost"))
            furthest = std::max(furthest, glm::distance(ghost->position(), handle.position()));
    }
    EXPECT_GT(furthest * scene->scale, 90) << "millimetres";
}

TEST_P(Spas12, WithoutItsCapTheTubeGivesNoShellAndTheActionStaysOpen) {
    start(GameStartMode::firing);
    gun().magBulletsObj->Reload(3);
    ASSERT_EQ(finger->play("cap to detached; safetyAuto to open; action to attached 100%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(tube().ammo_size, 3);
    EXPECT_FALSE(gun().pistonObj->isOnFirePosition());
}

TEST_P(Spas12, OnSafeItCanBeUnloaded) {
    start(GameStartMode::firing);
    const int loaded = rounds();
    ASSERT_EQ(finger->play("safety to on; action to attached 100%"), "");
    EXPECT_EQ(rounds(), loaded - 1);
}

TEST_P(Spas12, AnEmptyReceiverTakesNoShell) {
    start(GameStartMode::firing);
    gun().magBulletsObj->Reload(3);
    ASSERT_EQ(finger->play("cap to detached; safetyAuto to open; barrel to detached"), "");
    EXPECT_NE(pushOneIn(), "");
}

TEST_P(Spas12, TheTutorialLeadsNoBoltBackToWhereItDoesNotStay) {
    start(GameStartMode::tutorial_detach);
    for (int step = 0; step < 2; ++step)
        ASSERT_EQ(followGhosts(*game, *finger, step), "");
    for (const char* odd : {"carrierLatch to lowered", "safetyAuto to locked"}) {
        ASSERT_EQ(finger->play(odd), "");
        finger->letGoOfAll();
        finger->wait(30);
    }
    EXPECT_EQ(followGhosts(*game, *finger, 2), "");
}

TEST_P(Spas12, WhoHasEmptiedItOnSafeIsNotToldToUnlockTheAction) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("safety to on; action to attached 100%; action to attached 100%"), "");
    finger->wait(60);
    EXPECT_EQ(TutorClip::told(game->tutor_animation->shown()), "cap to detached");
}
