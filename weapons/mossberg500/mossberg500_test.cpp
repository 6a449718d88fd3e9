/*
 * Plays the Mossberg 500 with scripted finger moves and checks what its parts and shells do in
 * answer. The hints table describes the weapon once, and both the shared tube tests and the tests
 * written here are run with it. A test begins by starting a game mode, plays its moves and then
 * reads the state of the parts through `gun()`. A move that succeeds gives back an empty string,
 * so the text of a refusal shows up in the failed assertion. Shells are counted before and after,
 * because a feeding fault would show as one lost or doubled.
 */
#include "core/game/tutorial_animation_controller.h"
#include "testing/obedient_finger.h"
#include "weapons/common/tube_test.h"
#include "weapons/mossberg500/game.h"

// An attempt gives its title, the game mode, the moves that lead up to it, the move that is tried,
// and what must come of it: either the text of the refusal or a penalty. The pump's stroke in
// `reload` is part of loading, since the five shells put into the tube don't reach the chamber by
// themselves.
WEAPON_TEST(mossberg500, {
                             .weapon = "mossberg500",
                             .refill = nullptr,
                             .reload = "tubePort loaded 5 times; pump to attached 100%; pump to attached 0%",
                             .between = "pump to attached 100%; pump to attached 0%",
                             .capacity = 5,
                             .safe = "safety to on",
                             .attempts =
                                 {
                                     {"the barrel before the shells are out", GameStartMode::detaching,
                                      "pump to attached 100%",
                                      "barrelScrew to pressed held; barrel to detached", Attempt::penalised},
                                     {"a shot before the shells are out", GameStartMode::detaching,
                                      "pump to attached 100%; pump to attached 0%", "trigger to pulled",
                                      Attempt::penalised},
                                     {"unscrewing the barrel of a locked bolt", GameStartMode::firing, "",
                                      "barrelScrew to pressed", "the bolt must be unlocked"},
                                     {"the trigger housing with its pin in", GameStartMode::firing, "",
                                      "triggerHousing to detached", "housingPin must be off"},
                                     {"the pump past the barrel", GameStartMode::firing, "",
                                      "pump to onRails", "barrel must be off"},
                                     {"the elevator under the bolt", GameStartMode::firing, "",
                                      "elevator to detached", "bolt must be off"},
                                 },
                             .undone = {{2, "liftedShell loaded 1 times"}},
                         });

namespace {

class Mossberg500 : public TubeTest {
protected:
    // The cast isn't checked at run time. It holds because this fixture is instantiated with
    // `mossberg500Hints` alone, which names this weapon.
    mossberg500GameCtrl& gun() { return static_cast<mossberg500GameCtrl&>(*game); }
};

// GoogleTest doesn't hand the tests of a base fixture down to a derived one, so each of the two
// suites has to be instantiated by itself.
INSTANTIATE_TEST_SUITE_P(mossberg500, TubeTest, testing::Values(&mossberg500Hints));
INSTANTIATE_TEST_SUITE_P(mossberg500, Mossberg500, testing::Values(&mossberg500Hints));

}  // namespace

TEST_P(Mossberg500, OneFingerEmptiesItWhenItIsClosedCockedAndLoaded) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    int inIt = rounds();
    for (; inIt > 0; --inIt) {
        // A cocked hammer is what keeps the pump locked here. With a free one the next move would
        // open the action without the release, and the check for the lock would mean nothing.
        ASSERT_NE(gun().hammerObj->CockedState, SearedHammer::free);
        // The result is dropped on purpose: this stroke is expected to fail, and the next line
        // looks at the pump itself.
        finger->play("pump to attached 100%");
        EXPECT_TRUE(gun().slideObj->isOnFirePosition()) << "it is locked";
        // The release stays held while the pump goes back, and one such stroke must take exactly
        // one round out. With three rounds in it, the first pass has to leave two.
        ASSERT_EQ(finger->play("actionLock to pressed held; pump to attached 100%"), "") << inIt;
        EXPECT_EQ(rounds(), inIt - 1);
        ASSERT_EQ(finger->play("pump to attached 0%"), "");
    }
    // The rounds have to leave by the pump alone; a shot would lower the count as well and hide a
    // fault in the ejection.
    EXPECT_EQ(shots(), 0);
}

TEST_P(Mossberg500, WhoClosesItAfterTheLastShellIsToldToPressItsRelease) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(followGhosts(*game, *finger, 0), "");
    // Closing the emptied weapon locks the pump again, so the next thing to do is no longer the
    // pump itself but its release, and the hint has to change over to that.
    ASSERT_EQ(finger->play("pump to attached 0%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(game->tutor_animation->isHinted(*gun().actionLockObj));
    EXPECT_EQ(followGhosts(*game, *finger, 1), "");
}

TEST_P(Mossberg500, WhoTurnsThePumpBackTooEarlyIsLedOn) {
    start(GameStartMode::tutorial_detach);
    // The pump comes forward to 17% and goes back before it is closed. That stroke finishes no
    // step, so progress must still be 0 while a hint goes on showing what to do.
    const char* moves = "pump to attached 100% held; pump to attached 17% held; pump to attached 100%";
    ASSERT_EQ(finger->play(moves), "");
    finger->letGoOfAll();
    finger->wait(120);
    ASSERT_EQ(game->progress_step, 0);
    EXPECT_FALSE(game->tutor_animation->shown().empty());
}

TEST_P(Mossberg500, AChamberedShellStaysOnTheBoltWhileTheBarrelComesOff) {
    start(GameStartMode::firing);
    // Drawing the pump back to 30% unlocks the bolt, without which the barrel's screw refuses to
    // be pressed. It is also short enough to leave the shell where it is.
    ASSERT_EQ(finger->play(hints().load + "; actionLock to pressed held; pump to attached 30%"), "");
    ASSERT_EQ(finger->play("barrelScrew to pressed held; barrel to detached"), "") << whereParts();
    EXPECT_EQ(cartridge().state, BulletEmmiter::zatvor);
}

TEST_P(Mossberg500, ALockedBoltLetsTheBarrelsScrewOnlyGiveALittle) {
    start(GameStartMode::firing);
    const Legs& screw = gun().barrelScrewObj->way();
    ASSERT_TRUE(finger->grab(*gun().barrelScrewObj));
    finger->wait(60);
    // The finger pulls all the time, yet the screw must come to rest at about a tenth of its way.
    // Let go, it has to return to exactly 0, so that no part of a refused move remains.
    EXPECT_NEAR(screw.progress(), 0.1f, 0.01f);
    finger->letGo();
    finger->wait(30);
    EXPECT_EQ(screw.progress(), 0);
}

TEST_P(Mossberg500, TheHousingsPinCantBeGraspedFromTheOtherSide) {
    start(GameStartMode::firing);
    EXPECT_NE(gun().pinObj->object->layer(), Layer::untouchable);
    game->FlipRootDetail();
    // The layer is read after a short wait, which gives the pin time to take notice of the turned
    // weapon.
    finger->wait(2);
    EXPECT_EQ(gun().pinObj->object->layer(), Layer::untouchable);
}

TEST_P(Mossberg500, PumpAndBoltMeetTheBoltSlideThatIsPutIn) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("elevator to attached; bolt to attached; pump to attached"), "");
    // The bolt slide is grabbed and not dragged: taking it in hand must be enough to bring the
    // pump and the bolt to the marks where it meets them.
    ASSERT_TRUE(finger->grab(*gun().boltSlideObj));
    finger->wait(60);
    EXPECT_TRUE(gun().slideObj->isAtMark());
    EXPECT_TRUE(gun().boltObj->isAtMark());
}

TEST_P(Mossberg500, AnElevatorLetGoHalfWaySwingsUpByItself) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("elevator to lifted"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(gun().elevatorObj->AttachedPhase, HingedPart::closed);
}

// Finds the point of the stroke that releases a shell by turning back at different places. Turning
// at 50% or 40% must feed nothing and turning at 10% must feed one shell, so the interrupter opens
// somewhere between 40% and 10%.
TEST_P(Mossberg500, AStrokeThatTurnsBackBeforeTheInterrupterOpensFeedsNothing) {
    start(GameStartMode::firing);
    const int all = countShells();
    ASSERT_EQ(finger->play("pump to attached 100%"), "");
    ASSERT_EQ(lifter().state, ShellLifter::resting);
    // The shell on the elevator goes half way up to the chamber, and back onto it.
    ASSERT_EQ(finger->play("pump to attached 50%"), "");
    EXPECT_EQ(cartridge().state, BulletEmmiter::magazin);
    // A shell between the elevator and the chamber must be counted once, neither missing from both
    // places nor present in both.
    EXPECT_EQ(countShells(), all) << "with one on its way up";
    ASSERT_EQ(finger->play("pump to attached 100%"), "");
    EXPECT_EQ(lifter().state, ShellLifter::resting);
    EXPECT_EQ(countShells(), all);
    // Taken off there it is not followed by another one.
    ASSERT_EQ(finger->bring({&lifter(), ShellLifter::empty, -1, true}), "");
    layDown();
    ASSERT_EQ(lifter().state, ShellLifter::empty);
    // Taken after the elevator was emptied, so that a change in this number can only come from a
    // shell that leaves the tube during the strokes below.
    const int inTube = tube().ammo_size;
    ASSERT_EQ(finger->play("pump to attached 40%; pump to attached 100%"), "");
    EXPECT_EQ(tube().ammo_size, inTube);
    ASSERT_EQ(finger->play("pump to attached 10%; pump to attached 100%"), "");
    EXPECT_EQ(tube().ammo_size, inTube - 1);
}

TEST_P(Mossberg500, WithoutABarrelTheHammerThrowsOutALiveShell) {
    start(GameStartMode::firing);
    const int all = countShells();
    // The barrel can come off only with the bolt unlocked, hence the stroke to 30%. Closing the
    // pump afterwards brings the live shell forward with no barrel before it.
    ASSERT_EQ(
        finger->play(hints().load + "; actionLock to pressed held; pump to attached 30%; "
                                    "barrelScrew to pressed held; barrel to detached; pump to attached 0%"),
        "");
    // The hammer falls but no shot may be counted. The shell leaves the weapon and still has to be
    // found by the count.
    EXPECT_EQ(pullTrigger(30), 0);
    EXPECT_EQ(cartridge().state, BulletEmmiter::emmited);
    EXPECT_EQ(countShells(), all);
}

TEST_P(Mossberg500, AShellOnTheElevatorFallsOutWithTheBolt) {
    start(GameStartMode::firing);
    const int all = countShells();
    // The shell has to stay on the elevator through all of this, although the parts around it are
    // taken away one after another. The bolt goes last, as it is the part whose removal must drop
    // the shell.
    ASSERT_EQ(finger->play("pump to attached 100%; housingPin to detached; triggerHousing to detached; "
                           "cartridgeStop to detached; interrupter to detached; barrelScrew to pressed held; "
                           "barrel to detached; boltSlide to detached"),
              "");
    ASSERT_EQ(lifter().state, ShellLifter::resting);
    ASSERT_EQ(finger->play("bolt to detached"), "");
    EXPECT_EQ(lifter().state, ShellLifter::empty);
    EXPECT_EQ(countShells(), all);
}

TEST_P(Mossberg500, AHammerPushedBackALittleIsCaughtAndOnlyLetDown) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_EQ(pullTrigger(30), 1);
    // After the shot the hammer is down. A stroke of 12% pushes it back just far enough for its
    // first catch and not to full cock, so the next pull lets it down without firing.
    ASSERT_EQ(finger->play("pump to attached 12%; pump to attached 0%"), "");
    EXPECT_EQ(gun().hammerObj->CockedState, SearedHammer::onSafeCock);
    EXPECT_EQ(pullTrigger(30), 0);
    EXPECT_EQ(gun().hammerObj->CockedState, SearedHammer::free);
    // With the hammer free again the pump must open without its release, the opposite of the
    // cocked weapon above.
    EXPECT_EQ(finger->play("pump to attached 100%"), "") << "nothing locks it";
}
