/*
 * Plays this rifle by hand scripts and looks at what its own parts do: the piston without a
 * regulator, the handle on either side, the spring behind a drawn carrier, and a carrier with no
 * stock to stop it. The hints also enter the rifle in shared suites for the hammer and the
 * carrier. Most scripts open the rifle in the same order, pin, lower receiver, stock, spring,
 * because the rules of the game refuse another one.
 */
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/root_detail.h"
#include "testing/aside.h"
#include "testing/ghost_track.h"
#include "testing/weapon_test.h"
#include "weapons/common/carrier_group_test.h"
#include "weapons/common/guarded_hammer_test.h"
#include "weapons/scar/game.h"

// The last entry, undone, covers a dead end. After two steps of assembly the carrier and the
// spring go in while the charging handle is still missing; the handle needs the spring off, so the
// game has to name the spring as the part to remove first.
WEAPON_TEST(scar, {
                      .weapon = "scar",
                      .slideStop = "boltCatch",
                      .capacity = 30,
                      .automatic = "selector to automatic",
                      .safe = "selector to safe",
                      .stopsByHand = true,
                      .attempts =
                          {
                              {"the lower receiver with its pin in", GameStartMode::detaching, "",
                               "lower to detached", "takeDownPin must not be in"},
                              {"the stock under a fitted lower receiver", GameStartMode::firing, "",
                               "stockRoot to detached", "lower must be off"},
                              {"the recoil spring before the carrier", GameStartMode::attaching, "",
                               "recoilSpring to attached", "boltCarrier must be 'attached'"},
                              {"the recoil spring through the stock", GameStartMode::firing,
                               "takeDownPin to open; lower to detached; stockRoot to detached; "
                               "recoilSpring to detached; stockRoot to attached",
                               "recoilSpring to attached", "stockRoot must be off"},
                              {"the gas system before the bolt", GameStartMode::detaching, "",
                               "regulator to detached; gasPiston to detached", Attempt::penalised},
                          },
                      .undone = {{.steps = 2,
                                  .moves = "boltCarrier to attached 100%; recoilSpring to attached",
                                  .isAttaching = true,
                                  .told = "First remove: Recoil spring"}},
                  });

namespace {

class Scar : public WeaponTest {
protected:
    // The suite runs with this rifle's hints alone, so the game is of this type.
    ScarGameCtrl& rifle() { return static_cast<ScarGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(scar, Scar, testing::Values(&scarHints));
// The next two lines run suites from the common headers with this rifle's hints; a change to the
// hints reaches them as well.
INSTANTIATE_TEST_SUITE_P(scar, GuardedHammer, testing::Values(&scarHints));
INSTANTIATE_TEST_SUITE_P(scar, CarrierWithWindows, testing::Values(&scarHints));

}  // namespace

TEST_P(Scar, WithoutItsRegulatorTheNextShotMovesNothing) {
    start(GameStartMode::firing);
    // The regulator leaves before loading, so the piston is seated but unsecured when the first
    // shot falls.
    ASSERT_EQ(finger->play("regulator to detached; " + hints().load), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().pistonObj->AttachedPhase, scarPiston::comingOut)
        << "the returning carrier knocks it out";
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor);
    // The first shot still cycles the carrier, so a fresh round lies in the chamber although the
    // piston has been knocked out.
    EXPECT_FALSE(rifle().BulletEmmiterObj->isFired);
    // This round fires as well, but the piston is out of its seat and Fire() returns before it
    // reaches the carrier.
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_TRUE(rifle().BulletEmmiterObj->isFired) << "the case stays in the chamber";
    // The piston goes in before the regulator that closes it in, and drawing the carrier by hand
    // clears the spent case.
    ASSERT_EQ(finger->play("gasPiston to attached; regulator to attached; boltCarrier to attached 70%"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    ASSERT_EQ(finger->play("selector to automatic"), "");
    EXPECT_GT(pullTrigger(60), 7);
    // The rate has to lie between 550 and 670, which shows that the refitted gas system cycles as
    // usual.
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 610, 60);
}

TEST_P(Scar, TheBoltClosesWhenItsCatchLeavesWithTheLowerReceiver) {
    start(GameStartMode::firing);
    // An empty magazine makes the catch hold the drawn carrier, and the check below makes sure
    // that it is held even after the magazine has gone.
    rifle().magObj->stack()->Reload(0);
    ASSERT_EQ(finger->play("boltCarrier to attached 100%; magazine to detached"), "");
    ASSERT_FALSE(rifle().slideObj->isOnFirePosition());
    ASSERT_EQ(finger->play("takeDownPin to open; lower to detached"), "");
    // Leaves the spring time to drive the carrier home once the catch is gone.
    finger->wait(60);
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition());
}

TEST_P(Scar, TheHandleFitsTheSideThatShows) {
    start(GameStartMode::firing);
    const std::string out =
        "magazine to detached; takeDownPin to open; lower to detached; stockRoot to detached; "
        "recoilSpring to detached; boltCarrier to attached 100%; chargingHandle to detached";
    ASSERT_EQ(finger->play(out), "");
    // Flips only a rifle that isn't turned over yet, as the call toggles.
    if (!rifle().rootDetail->isFlipped) game->FlipRootDetail();
    // The handle picks its side in its update while it is off, so some frames must pass before it
    // goes on.
    finger->wait(60);
    ASSERT_EQ(finger->play("chargingHandle to attached"), "");
    ASSERT_TRUE(rifle().rootDetail->isFlipped);
    // The rifle is upside down, so a handle on the side that shows lies higher than the carrier.
    EXPECT_GT(solidBounds(*rifle().slideHandlerObj->object).centre().y,
              rifle().slideObj->object->position().y);
    ASSERT_EQ(
        finger->play("boltCarrier to attached 50%; boltCarrier to attached 100%; chargingHandle to detached"),
        "");
    // Had the handle been on the first side, the rifle would have had to be turned back to reach
    // it.
    EXPECT_TRUE(rifle().rootDetail->isFlipped) << "it comes out on the same side";
}

TEST_P(Scar, AHandThatHasDrawnTheHandleOutCarriesItAcrossItsSlot) {
    start(GameStartMode::firing);
    const std::string out =
        "magazine to detached; takeDownPin to open; lower to detached; stockRoot to detached; "
        "recoilSpring to detached; boltCarrier to attached 100%";
    ASSERT_EQ(finger->play(out), "");
    ASSERT_TRUE(finger->grab(*rifle().slideHandlerObj));
    // Draws the handle 0.4 out to one side. The second drag of 0.8 back takes it through the slot
    // to 0.4 on the other side, and it must not snap in on the way.
    finger->drag({0, 0, 0.4f});
    ASSERT_EQ(rifle().slideHandlerObj->AttachedPhase, DetailDetachable::loose);
    finger->drag({0, 0, -0.8f});
    EXPECT_EQ(rifle().slideHandlerObj->AttachedPhase, DetailDetachable::loose);
}

// A lower receiver goes on without a stock, and then nothing stops the carrier.
TEST_P(Scar, AShotWithoutStockThrowsTheCarrierOut) {
    start(GameStartMode::firing);
    // The handle comes out while the carrier is drawn, and the carrier is closed before the spring
    // goes in, so the spring latches without being pressed.
    const std::string bare =
        "takeDownPin to open; lower to detached; stockRoot to detached; boltCarrier to attached 100%; "
        "chargingHandle to detached; lower to attached; takeDownPin to closed; boltCarrier to attached 0%; "
        "recoilSpring to attached";
    ASSERT_EQ(finger->play(bare), "");
    // Loads with a pull of 70%, short of the 80% at which a carrier without a stock behind it
    // pushes the spring out.
    ASSERT_EQ(finger->play("boltCarrier to attached 70%; boltCarrier to attached 0%"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, DetailDetachable::loose);
    // On its way out the carrier passes that 80% and takes the spring along.
    EXPECT_EQ(rifle().recoilObj->AttachedPhase, DetailDetachable::loose);
    finger->wait(60);
    expectAllInReach();
}

TEST_P(Scar, ARecoilSpringPutInBehindADrawnCarrierDrivesItHome) {
    start(GameStartMode::attaching);
    const auto clips = game->tutor_animation->attachingClips();
    // The first two steps, gas system and bolt, are played just as the tutorial shows them.
    for (const int step : {0, 1})
        ASSERT_EQ(finger->play(clips[step]), "");
    // Stands in for the third clip: the carrier is drawn back before the spring goes in behind it,
    // so the spring has to drive it home and not be pushed out.
    ASSERT_EQ(finger->play("boltCarrier to attached 100%; chargingHandle to attached; "
                           "recoilSpring to attached"),
              "");
    // A hand still on the carrier would hold it back against the spring.
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition());
    // Goes on from index 3, since the step at index 2 has been done by hand above.
    for (size_t i = 3; i < clips.size(); ++i)
        ASSERT_EQ(finger->play(clips[i]), "");
    EXPECT_EQ(game->gameState, GameController::win);
    // The other order must cost nothing, so both the win and a penalty of 0 are checked.
    EXPECT_EQ(game->penalty, 0);
}
