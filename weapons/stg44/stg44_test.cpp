/*
 * Plays the StG 44 with a scripted hand and checks how its parts behave. A table of hints comes
 * first, with moves that must be refused or penalised; the tests after it start a game in a given
 * mode, send moves as text to the finger, pull the trigger, and read phases and positions from the
 * parts. The answer of play() is mostly asserted, so a move that goes wrong ends its test before
 * shots are counted on a rifle in the wrong state.
 */
#include "testing/weapon_test.h"
#include "weapons/stg44/game.h"

#include <algorithm>

// An attempt reads in order: its name, the mode it starts in, the moves that prepare it, the move
// that is tried, and the answer expected. That answer is either the words of a refusal or
// Attempt::penalised.
WEAPON_TEST(
    stg44,
    {
        .weapon = "stg44",
        .reload = "magazine to attached; boltCarrier to attached 100%",
        .capacity = 30,
        .automatic = "selector to automatic",
        .safe = "safety to on",
        .attempts =
            {
                {"the stock off with its pin in", GameStartMode::detaching, "", "stock to detached",
                 "stockPin must not be in"},
                {"swinging the grip down with the stock on", GameStartMode::detaching, "stockPin to detached",
                 "lower to open", "stock must be off"},
                {"the carrier in without its bolt", GameStartMode::attaching, "", "boltCarrier to attached",
                 Attempt::penalised},
                {"the spring in before the carrier", GameStartMode::attaching, "", "recoilSpring to attached",
                 Attempt::penalised},
                {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                 "boltCarrier to attached 100%", Attempt::penalised},
            },
        .undone = {{.steps = 5, .moves = "lower to closed", .told = "First open: Grip with trigger housing"}},
    });

namespace {

// The cast in rifle() is unchecked, so this fixture must be used only with hints whose weapon is
// built as a stg44GameCtrl.
class Stg44 : public WeaponTest {
protected:
    stg44GameCtrl& rifle() { return static_cast<stg44GameCtrl&>(*game); }
};

// One value means that each TEST_P of the suite runs once, with these hints as its parameter.
INSTANTIATE_TEST_SUITE_P(stg44, Stg44, testing::Values(&stg44Hints));

}  // namespace

TEST_P(Stg44, FiresItsRate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    EXPECT_GT(pullTrigger(60), 5) << "a game begins with the selector on automatic";
    // The average needs a burst behind it, so it is read after the long pull; it may lie between
    // 510 and 590.
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 550, 40);
}

TEST_P(Stg44, FiresAsManyRoundsForOnePullAsTheSelectorSays) {
    // On automatic one pull empties the whole magazine, so the 30 here must follow the capacity in
    // the hints.
    expectRoundsForOnePull({{"single", 1}, {"automatic", 30}}, [this](const std::string& place) {
        ASSERT_EQ(finger->play("boltCarrier to attached 100%; selector to " + place), "");
    });
}

// Without the plug of the gas tube a shot only unlocks the bolt: that strikes nothing, and loads nothing.
TEST_P(Stg44, WithoutItsGasPlugItFiresOnce) {
    start(GameStartMode::firing);
    // The stock pin is drawn on purpose: a carrier that came back would knock the stock loose, so
    // a stock that is still seated proves that nothing struck it.
    ASSERT_EQ(finger->play("boltCarrier to attached 100%; gasPlug to detached; stockPin to detached"), "");
    EXPECT_EQ(pullTrigger(120), 1);
    EXPECT_EQ(rifle().stockObj->AttachedPhase, DrawnStock::seated);
    EXPECT_TRUE(rifle().slideObj->isOnFirePosition());
    EXPECT_EQ(rifle().BulletEmmiterObj->state, BulletEmmiter::zatvor) << "the case stays in the chamber";
    EXPECT_EQ(pullTrigger(20), 0);

    // Drawing the carrier by hand does what the gas did not: it clears the fired case and loads,
    // so the burst works again.
    ASSERT_EQ(finger->play("gasPlug to attached; stockPin to attached; boltCarrier to attached 100%"), "")
        << whereParts();
    EXPECT_GT(pullTrigger(60), 5);
}

TEST_P(Stg44, AShotKnocksOffALooseStockAndTheNextThrowsOutTheCarrier) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; stockPin to detached"), "");
    // The selector begins on automatic, so a single round means that the action stopped by itself.
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_EQ(rifle().stockObj->AttachedPhase, DrawnStock::loose);
    EXPECT_FALSE(off(rifle().slideObj)());
    // The carrier is closed by hand for the second shot, with the stock still loose behind it.
    ASSERT_EQ(finger->play("boltCarrier to attached 0%"), "");
    EXPECT_EQ(pullTrigger(120), 1);
    EXPECT_EQ(rifle().slideObj->AttachedPhase, DetailDetachable::loose);
    expectAllInReach();
    ASSERT_EQ(finger->play("boltCarrier to attached 0%; recoilSpring to attached; stock to attached; "
                           "stockPin to attached; " +
                           hints().load),
              "")
        << whereParts();
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(rifle().field_strip_state, GameController::all_attached) << whereParts();
}

TEST_P(Stg44, TheBoltStandsStillUntilItIsOutOfItsLock) {
    start(GameStartMode::firing);
    const ThrownCarrier& carrier = *rifle().slideObj;
    const Object& bolt = *rifle().boltObj->object;
    const Vec3 locked = bolt.position();
    // This runs from the start of the carrier's path to its end, so a drag of 0.05 of it is 5% of
    // the opening, and ten of them ask for half.
    const Vec3 travel = carrier.AttachedBounds->child(0)->position() - carrier.AttachedBounds->position();
    ASSERT_TRUE(finger->grab(*rifle().slideObj));
    for (int step = 0; step < 10; ++step) {
        finger->drag(travel * 0.05f);
        // The bolt lags by the unlocking travel. If that were 0.1, a carrier at 0.08 would leave
        // the bolt at 0, and one at 0.5 would have drawn it 0.4 of the path.
        const float drawn = std::max(0.0f, carrier.getOpenPercent() - carrier.unlockingTravel);
        EXPECT_NEAR(glm::distance(locked, bolt.position()) / glm::length(travel), drawn, 0.015f) << step;
    }
    // Without this the loop would also pass for a carrier that never moved, since both sides would
    // stay 0.
    EXPECT_GT(carrier.getOpenPercent(), 0.3f);
}

TEST_P(Stg44, AnOpenBoltBlocksTheTrigger) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("boltCarrier to attached 60% held; trigger to pulled held"), "");
    EXPECT_LT(rifle().triggerObj->triggeredPercent, 0.5f);
    EXPECT_FALSE(rifle().triggerObj->isHammerReleased());
}

TEST_P(Stg44, InTheOpenGripNoCarrierMovesTheHammer) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("stockPin to detached; stock to detached; lower to open"), "");
    // The pose is taken after the grip is open, so that only what the carrier does can change it.
    const Vec3 pose = rifle().hammerObj->object->localEuler();
    ASSERT_EQ(finger->play("boltCarrier to attached 100%"), "");
    EXPECT_EQ(rifle().hammerObj->object->localEuler(), pose);
    ASSERT_EQ(finger->play("lower to closed"), "");
    finger->wait(10);
    EXPECT_GT(rifle().hammerObj->CockedState, SearedHammer::free) << "it meets the carrier again";
}
