/*
 * Plays the AUG with a simulated finger and checks what its rules allow. A table of hints gives
 * the loading script, the capacity and some forbidden attempts, and the tests after it start the
 * game in a chosen mode, play scripts of the form "part to state" and let time pass before they
 * look at shots, rounds and phases. An empty string from play() means that the whole script went
 * through, so setups are asserted against "". Parts are called by the names that game.h gives
 * them, such as "hammerGroup" for usmObj.
 */
#include "core/game/gui_controller.h"
#include "engine/ui/text.h"
#include "testing/weapon_test.h"
#include "weapons/aug/game.h"

// Each attempt gives a title, a mode, a script to prepare, the step that is tried, and the refusal
// expected. The preparation clears away the other obstacles, so that one rule is left to answer:
// the receiver's lock needs the handle in its notch and the barrel off, so the handle is put there
// first and "barrel must be off" remains. The last attempt expects a penalty in place of a
// refusal.
WEAPON_TEST(
    aug, {
             .weapon = "aug",
             .reload = "magazine to attached; chargingHandle to inSlot 100%",
             .capacity = 30,
             .shotsPerPull = 30,
             .safe = "safety to on",
             .attempts =
                 {
                     {"the receiver off with the barrel in", GameStartMode::detaching,
                      "magazine to detached; chargingHandle to inSlot 100%; chargingHandle to inNotch 100%",
                      "receiverLock to pressed", "barrel must be off"},
                     {"the butt plate off with its latch in", GameStartMode::firing, "", "butt to detached",
                      "buttLatch must not be in"},
                     {"the hammer group out with the hammer down", GameStartMode::firing,
                      "buttLatch to detached; butt to detached", "hammerGroup to detached",
                      "hammer must not be 'down'"},
                     {"the receiver on without the bolt carrier", GameStartMode::attaching, "",
                      "receiver to attached", "boltCarrier must not be off"},
                     {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                      "chargingHandle to inSlot 100%", Attempt::penalised},
                 },
         });

namespace {

class Aug : public WeaponTest {
protected:
    // The cast is unchecked, so it holds only as long as the hints given to this fixture start an
    // augGameCtrl.
    augGameCtrl& rifle() { return static_cast<augGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(aug, Aug, testing::Values(&augHints));

}  // namespace

// Shots are counted up over one start: two half pulls give 1 and then 2, and the full pull fires
// the 28 that are left of 30. Here 0.5 is a trigger pulled half and 0 one pulled fully. It all
// runs again with slow motion toggled once and twice, as the count must not hang on the pace of
// time.
TEST_P(Aug, ThePullAloneDecidesBetweenOneShotAndMany) {
    for (const int slowness : {0, 1, 2}) {
        SCOPED_TRACE("slow motion " + std::to_string(slowness));
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(hints().load), "");
        for (int i = 0; i < slowness; ++i)
            game->ToggleTimeScale();
        for (const int expected : {1, 2}) {
            finger->turn(*rifle().triggerObj, 0.5f);
            finger->wait(240);
            EXPECT_EQ(shots(), expected) << "pulled half";
            finger->letGoOfAll();
            finger->wait(20);
        }
        finger->turn(*rifle().triggerObj, 0);
        finger->wait(3000);
        EXPECT_EQ(shots(), hints().capacity) << "pulled fully";
        // Accepts 650 to 750. The slowed passes check the count alone.
        if (slowness == 0) {
            EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 700, 50);
        }
    }
}

// Nothing holds the butt plate, nor the hammer group behind it.
TEST_P(Aug, AShotThrowsOutWhatTheLatchLetsGo) {
    start(GameStartMode::firing);
    // A round is chambered first. With the latch out the butt is no longer pinned, so
    // augSlide::endRecoil() goes on past its early return and pushes out the butt and the hammer
    // group.
    ASSERT_EQ(finger->play(hints().load + "; buttLatch to detached"), "");
    finger->turn(*rifle().triggerObj, 0.5f);
    finger->wait(120);
    finger->letGoOfAll();
    EXPECT_EQ(shots(), 1);
    EXPECT_EQ(rifle().buttObj->AttachedPhase, DetailDetachable::loose);
    EXPECT_EQ(rifle().usmObj->AttachedPhase, LatchedPart::unlatched);
    expectAllInReach();
    // The order is forced: the butt goes on only with the hammer group in, and the latch only with
    // the butt in.
    ASSERT_EQ(
        finger->play("hammerGroup to attached; butt to attached; buttLatch to attached; " + hints().load), "")
        << whereParts();
    EXPECT_GT(pullTrigger(20), 0);
    EXPECT_EQ(rifle().field_strip_state, GameController::all_attached) << whereParts();
}

TEST_P(Aug, TheHammerGroupComesOutAfterAPullWithTheReceiverOff) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; barrelLock to pressed; barrel to detached; "
                           "chargingHandle to inNotch 100%; receiverLock to pressed; receiver to detached"),
              "")
        << whereParts();
    // No shot, since the hammer strikes only with the receiver on and the barrel in. The pull must
    // not leave the hammer in the state that keeps its group from being unlatched.
    EXPECT_EQ(pullTrigger(20), 0);
    EXPECT_EQ(finger->play("buttLatch to detached; butt to detached; hammerGroup to detached"), "")
        << whereParts();
}

TEST_P(Aug, ItsPressedLockTurnsTheBarrelFreeAndThenNothingFires) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; barrelLock to pressed"), "");
    finger->wait(60);
    EXPECT_EQ(rifle().barrelObj->AttachedPhase, LuggedPart::unlatched);
    // The barrel is still there but no longer counts as in, which is enough to stop the hammer
    // from striking.
    EXPECT_EQ(pullTrigger(20), 0);
    ASSERT_EQ(finger->play("barrel to attached; " + hints().load), "");
    EXPECT_GT(pullTrigger(20), 0);
}

TEST_P(Aug, TheBarrelTakesALiveRoundAlong) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; magazine to detached"), "");
    // Counted with the magazine gone but before the barrel goes, so that a round lost with the
    // barrel would show up below.
    const int before = rounds();
    ASSERT_EQ(finger->play("barrelLock to pressed; barrel to detached"), "");
    finger->wait(60);
    // The distance from round to barrel tells whether the two move together. It has to stay the
    // same within 0.01 while the carrier is drawn, or the round was pulled out of the chamber.
    const auto gap = [&] {
        return glm::distance(rifle().BulletEmmiterObj->object->position(),
                             rifle().barrelObj->object->position());
    };
    const float inBarrel = gap();
    EXPECT_LT(inBarrel, 1.1f);
    EXPECT_EQ(pullTrigger(20), 0);
    ASSERT_EQ(finger->play("chargingHandle to inSlot 100%"), "");
    finger->wait(30);
    EXPECT_NEAR(gap(), inBarrel, 0.01f);
    EXPECT_EQ(rounds(), before) << "the bolt has nothing to draw out";
    ASSERT_EQ(finger->play("barrel to attached"), "");
    // Exactly one: the round that came back with the barrel, as no magazine is in to feed another.
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(Aug, AHandThatGoesNotQuiteStraightTakesTheHandleIntoItsNotch) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*rifle().reloaderObj));
    // Back along the slot, then across towards the notch with a slip of 0.005 the other way. The
    // notch has to forgive that much.
    finger->drag({0.4f, 0, 0});
    finger->drag({-0.005f, 0, 0.15f});
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_EQ(rifle().reloaderObj->state, ChargingHandle::inNotch);
}

TEST_P(Aug, AssemblingBeginsWithTheHandleLockedBack) {
    start(GameStartMode::attaching);
    finger->wait(60);
    EXPECT_EQ(rifle().reloaderObj->state, ChargingHandle::inNotch);
    // The carrier needs only to be on its rails, here at 10%, before the receiver goes on. From
    // then on the handle reaches it and holds it open, until it is led out of the notch to 0%.
    ASSERT_EQ(finger->play("hammerGroup to attached; butt to attached; buttLatch to attached; "
                           "boltCarrier to onRails 10%; receiver to attached"),
              "")
        << whereParts();
    finger->wait(60);
    EXPECT_GT(rifle().slideObj->getOpenPercent(), 0.9f) << "the handle holds it back";
    ASSERT_EQ(finger->play("chargingHandle to inSlot 0%"), "") << whereParts();
    finger->wait(60);
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition()) << whereParts();
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(Aug, TheTextSpeaksOfTheHandleLeftInItsNotchThoughTheBarrelIsInBefore) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play("hammerGroup to attached; butt to attached; buttLatch to attached; "
                           "boltCarrier to onRails 10%; receiver to attached"),
              "")
        << whereParts();
    finger->letGoOfAll();
    finger->wait(30);
    // The two texts are compared with each other and not with a fixed wording. Putting the barrel
    // in must not move the advice on while the handle still waits in its notch.
    const std::string told = game->guiCtrl->txtTutorHelp->text;
    ASSERT_EQ(finger->play("barrel to attached"), "") << whereParts();
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_EQ(game->guiCtrl->txtTutorHelp->text, told);
}

TEST_P(Aug, AShortPressFiresOneRound) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_TRUE(finger->grab(*rifle().triggerObj));
    // Long enough for one shot. The wait after letting go would bring a second one to light.
    finger->wait(12);
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(shots(), 1);
}

TEST_P(Aug, AClickOnItsLockFreesTheBarrel) {
    start(GameStartMode::firing);
    // The result of grab() is not asserted here, because the lock doesn't keep the finger.
    finger->grab(*rifle().barrelLockObj);  // which passes it on at once
    finger->wait(4);
    finger->letGo();
    finger->wait(30);
    EXPECT_FALSE(in(rifle().barrelObj)());
}
