/*
 * Checks what sets this pistol apart: the slide locked on safe, the rate of its bursts, the
 * trigger that hangs in the guard and the slide that tips off its rails. The hints feed the shared
 * weapon tests, and each test here starts a game of its own and plays it by finger.
 */
#include "testing/weapon_test.h"
#include "weapons/aps/game.h"

WEAPON_TEST(aps, {
                     .weapon = "aps",
                     .slideStop = "slideStop",
                     .capacity = 20,
                     .automatic = "safety to automatic",
                     .safe = "safety to safe",
                     .attempts =
                         {
                             {"opening the guard under a hammer that is down", GameStartMode::firing,
                              "safety to single", "guard to opened", "hammer must be 'cocked'"},
                             {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                              "safety to single; slide to attached 100%", Attempt::penalised},
                         },
                     .undone = {{3, "slide to attached; slide to detached; guard to closed"}},
                 });

class ApsTest : public WeaponTest {
protected:
    APSGameController& pistol() { return static_cast<APSGameController&>(*game); }
};
INSTANTIATE_TEST_SUITE_P(aps, ApsTest, testing::Values(&apsHints));

TEST_P(ApsTest, OnSafeItsSlideIsLocked) {
    start(GameStartMode::detaching);
    ASSERT_TRUE(finger->grab(*pistol().slideObj));
    finger->drag({1, 0, 0});
    // The game starts on safe, so even a drag of a whole unit must leave the slide where it was.
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition());
}

TEST_P(ApsTest, TheRetarderLetsItFire720RoundsAMinute) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; " + hints().automatic), "");
    holdTrigger();
    // Read once the trigger is held, so earlier shots do not count. 720 a minute is 12 a second:
    // 11 to 13 pass, and a magazine of 20 cannot run dry meanwhile.
    const int before = shots();
    finger->wait(60);
    EXPECT_NEAR(shots() - before, 12, 1);
}

TEST_P(ApsTest, WithTheGuardOpenTheTriggerHangsOutOfItsPlace) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load + "; guard to opened"), "");
    // The bar on the trigger refuses the hand; closing the guard must put the trigger back in
    // working order.
    EXPECT_FALSE(finger->grab(*pistol().triggerObj));
    ASSERT_EQ(finger->play("guard to closed"), "");
    EXPECT_EQ(pullTrigger(20), 1);
}

TEST_P(ApsTest, ASlideLetGoHalfWayUpFallsBackOntoItsRails) {
    start(GameStartMode::firing);
    // Drawing the slide cocks the hammer, without which the guard would not open.
    ASSERT_EQ(finger->play("safety to single; slide to attached 100%; guard to opened; slide to tipping 20%"),
              "");
    finger->wait(60);
    EXPECT_TRUE(pistol().slideObj->isOnFirePosition());
}
