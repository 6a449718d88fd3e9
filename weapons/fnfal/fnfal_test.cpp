/*
 * Checks the FN FAL game through the scripted finger. The table supplies commands for the common
 * suite and the moves that must be refused, and the same hints also feed the shared hammer tests.
 * The fixture's own tests follow the links between parts: the carrier handing its touch to the
 * charging handle, the gas plug and the piston, and the lower receiver that opens and shuts around
 * them.
 */
#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/common/guarded_hammer_test.h"
#include "weapons/fnfal/game.h"

// The same refusal, "the bolt carrier is drawn back", is expected from two places: the takedown
// lever's rule when opening, and the lower's stopsWhen when shutting. The text has to match the
// condition in the controller.
WEAPON_TEST(fnfal, {
                       .weapon = "fnfal",
                       .reload = "magazine to attached; chargingHandle to inSlot 100%",
                       .capacity = 20,
                       .automatic = "selector to automatic",
                       .safe = "selector to safe",
                       .attempts =
                           {
                               {"the cover off a closed receiver", GameStartMode::detaching, "",
                                "cover to detached", "lower must not be 'closed'"},
                               {"breaking it open with the bolt drawn back", GameStartMode::firing, "",
                                "chargingHandle to inSlot 100% held; takedownLever to open",
                                "the bolt carrier is drawn back"},
                               {"shutting it on a drawn bolt", GameStartMode::firing,
                                "takedownLever to open; boltCarrier to attached 50%", "lower to closed",
                                "the bolt carrier is drawn back"},
                               {"shutting it on a cover that is half on", GameStartMode::firing,
                                "takedownLever to open", "cover to attached 40% held; lower to closed",
                                "the cover is half on"},
                               {"the carrier in without its bolt", GameStartMode::attaching, "",
                                "boltCarrier to attached", "bolt must be in"},
                               {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                                "", "chargingHandle to inSlot 100%", Attempt::penalised},
                           },
                   });

namespace {

class Fnfal : public WeaponTest {
protected:
    // The cast is unchecked and relies on the suite being instantiated with fnfalHints alone.
    fnfalGameCtrl& rifle() { return static_cast<fnfalGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(fnfal, Fnfal, testing::Values(&fnfalHints));
INSTANTIATE_TEST_SUITE_P(fnfal, GuardedHammer, testing::Values(&fnfalHints));

}  // namespace

TEST_P(Fnfal, AHandOnTheCarrierHasTheChargingHandle) {
    start(GameStartMode::firing);
    // The grab may report failure just because the touch has already moved on to the handle, so
    // either outcome is accepted here and the next lines decide.
    ASSERT_TRUE(finger->grab(*rifle().slideObj) || rifle().handlerObj->touchedDown);
    EXPECT_TRUE(rifle().handlerObj->touchedDown);
    EXPECT_FALSE(rifle().slideObj->touchedDown);
}

TEST_P(Fnfal, AShotBlowsOutAnUnlockedPlugAndMovesNothing) {
    start(GameStartMode::firing);
    // Left on its rail, the plug is in the phase in which fnfalPiston::Fire() blows it off instead
    // of driving the piston.
    ASSERT_EQ(finger->play("chargingHandle to inSlot 100%; gasPlug to onRail held"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_TRUE(off(rifle().gasPortObj)()) << whereParts();
    // With no gas stroke the action has not cycled, so the handle must be worked by hand before
    // the next shot.
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "the case stays in the chamber";
    ASSERT_EQ(finger->play("gasPlug to attached; chargingHandle to inSlot 100%"), "");
    EXPECT_EQ(pullTrigger(20), 1);
    finger->wait(60);
    // Nobody touches the handle between these two shots: the second one proves that the piston
    // drives the action again.
    EXPECT_EQ(pullTrigger(20), 1) << "it cycles again";
}

TEST_P(Fnfal, WhoPullsTheTriggerOfAnOpenRifleSwingsNothing) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("takedownLever to open"), "");
    finger->letGoOfAll();
    finger->wait(60);
    for (int pull = 0; pull < 3; ++pull) {
        // The result is left unchecked, because the trigger is barred while the rifle is open.
        // What counts is that the drag after it doesn't swing the lower.
        finger->grabAt(*rifle().triggerObj, solidBounds(*rifle().triggerObj->object).centre());
        finger->drag({0.3f, 0, 0});
        finger->letGo();
        finger->wait(60);
        EXPECT_TRUE(is(rifle().lowerObj, fnfalLower::open)());
    }
}

TEST_P(Fnfal, ACarrierLetGoAtTheRearOfTheReceiverGoesHome) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("bolt to attached; boltCarrier to attached 70%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    // Here the carrier came from outside the receiver; below, the same 70% starts from its home,
    // and the spring of an open receiver acts only under 0.2, so it stays.
    EXPECT_LT(rifle().slideObj->getOpenPercent(), 0.01f);
    // Drawn back again it stays: who looks in needs no third hand.
    ASSERT_EQ(finger->play("boltCarrier to attached 70%"), "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_GT(rifle().slideObj->getOpenPercent(), 0.5f);
}

// The piston that has sprung out goes in with it.
TEST_P(Fnfal, GhostsPutBackAGasPlugTakenOffTooEarly) {
    start(GameStartMode::tutorial_detach);
    ASSERT_EQ(finger->play("gasPlug to detached"), "");
    finger->letGoOfAll();
    finger->wait(60);
    // The plug is a late step of the takedown, so the first ghost has to put it back before the
    // tutorial goes on with the magazine.
    EXPECT_EQ(game->tutor_animation->shown().front()->part, rifle().gasPortObj);
}
