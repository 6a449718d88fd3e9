/*
 * Plays the weapon with the test finger, which takes moves written as text and answers with what
 * stopped them. The hints give the shared tests their moves and the refusals to expect. The tests
 * below them read the running game through rifle(), mostly to see how stock and sight keep each
 * other from moving, as SR3MGameController::describeStock lays down.
 */
#include <algorithm>

#include "testing/weapon_test.h"
#include "weapons/sr3m/game.h"

// The last value of an attempt is the refusal expected, or Attempt::penalised where the move is
// possible but counts as a mistake. The sight comes off before the stock is folded, so that the
// table is what refuses it.
WEAPON_TEST(sr3m, {
                      .weapon = "sr3m",
                      .reload = "magazine to attached; boltCarrier to attached 100%",
                      .capacity = 30,
                      .automatic = "fireButton to automatic",
                      .safe = "selector to safe",
                      .attempts =
                          {
                              {"the cover off under the sight", GameStartMode::firing, "",
                               "cover to detached", "opticalSight must be off"},
                              {"folding the stock against the table", GameStartMode::firing,
                               "opticalSight to detached", "strutStock to folded",
                               "the weapon must be turned over"},
                              {"the cover off before the chamber is clear", GameStartMode::detaching,
                               "magazine to detached", "cover to detached", Attempt::penalised},
                          },
                  });

namespace {

class Sr3m : public WeaponTest {
protected:
    // The cast is not checked at run time. It holds because the suite is run with sr3mHints alone.
    SR3MGameController& rifle() { return static_cast<SR3MGameController&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(sr3m, Sr3m, testing::Values(&sr3mHints));

}  // namespace

TEST_P(Sr3m, FiresAsManyRoundsForOnePullAsTheSelectorSays) {
    expectRoundsForOnePull({{"single", 1}, {"automatic", 30}}, [this](const std::string& place) {
        ASSERT_EQ(finger->play("boltCarrier to attached 100%; fireButton to " + place), "");
    });

    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    pullTrigger(60);
    EXPECT_NEAR(rifle().BulletFiredObj->AverageRateOfFire, 900, 50);
}

TEST_P(Sr3m, TheStockFoldsOnlyTurnedOverAndWithoutTheSight) {
    start(GameStartMode::firing);
    // Turned over first, or the table would refuse the stock and the sight would not be put to the
    // test.
    game->FlipRootDetail();
    EXPECT_NE(finger->play("strutStock to folded"), "") << "the sight is in its way";
    ASSERT_EQ(finger->play("opticalSight to detached; strutStock to folded"), "");
    EXPECT_NE(finger->play("opticalSight to attached"), "") << "the stock lies over its rail";
    game->FlipRootDetail();
    finger->wait(2);
    EXPECT_EQ(rifle().stock2Obj->object->layer(), Layer::untouchable) << "the weapon lies on it";
}

TEST_P(Sr3m, TwoHandsLeadNeitherTheStockNorTheSightThroughTheOther) {
    start(GameStartMode::firing);
    game->FlipRootDetail();
    finger->wait(40);
    // Half folded, the stock is no longer in its unfolded phase, and the sight needs that phase to
    // go from clamped to onRail.
    EXPECT_NE(finger->play("strutStock to swinging 50% held; opticalSight to onRail"), "");
    finger->letGoOfAll();
    finger->wait(60);

    const SideFoldingStock& stock = *rifle().stock2Obj;
    float farthest = 0;
    // Watches during the moves, since a stock that swung too far and came back would look right at
    // the end.
    const Finger::LookingOn watching(*finger, [&] {
        if (rifle().psoObj->AttachedPhase == ClampedSight::onRail && stock.AttachedPhase == stock.swinging)
            farthest = std::max(farthest, stock.object->localEuler().z);
    });
    finger->play("opticalSight to onRail 80% held; strutStock to swinging 50%");
    // If the two never move together, farthest stays 0 and the check fails, unless the limit
    // itself lies within 1 of zero.
    EXPECT_NEAR(farthest, rifle().besideDrawnSightAngle.z, 1);
}

TEST_P(Sr3m, TheFrontGripFoldsAndComesOffWithTheHandguard) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("frontGrip to folded; frontGrip to spread"), "");
    ASSERT_EQ(finger->play("handguard to detached; handguard to attached"), "") << "the silencer is on";
    ASSERT_EQ(finger->play("frontGrip to folded"), "");
}
