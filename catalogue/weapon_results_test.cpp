/*
 * Checks how times become points and medals, and which best times are kept and stored. Points are
 * the gold time divided by the time taken, times 1000, cut to a whole number, and the medal is
 * judged from the points. The later tests store times with trySetResult, load them again with
 * startOn, and count on there being no best time at the start.
 */
#include "catalogue/user_fixture.h"

class ResultsTest : public UserTest {};

// For the ak 14 s is the gold time, so 7 s gives 14 / 7 * 1000 = 2000. At 0.5 s the result is
// 14000, not 28000: less than a second counts as a whole one, while 0 earns nothing. Fractions are
// dropped, so 18 s gives 777, one short of silver.
TEST_F(ResultsTest, PointsAndMedalsAtTheLimits) {
    const struct {
        Prefs::CurrentWeapon weapon;
        Prefs::ResultType mode;
        float time;
        int points;
        Prefs::MedalType medal;
    } cases[] = {
        // The limits are 14, 18 and 22 s, and 1000, 778 and 636 points.
        {Prefs::ak, Prefs::assembling, 0, 0, Prefs::no_medal},
        {Prefs::ak, Prefs::assembling, 0.5f, 14000, Prefs::gold},
        {Prefs::ak, Prefs::assembling, 7, 2000, Prefs::gold},
        {Prefs::ak, Prefs::assembling, 14, 1000, Prefs::gold},
        {Prefs::ak, Prefs::assembling, 14.001f, 999, Prefs::silver},
        {Prefs::ak, Prefs::assembling, 17.99f, 778, Prefs::silver},
        {Prefs::ak, Prefs::assembling, 18, 777, Prefs::bronze},
        {Prefs::ak, Prefs::assembling, 22, 636, Prefs::bronze},
        {Prefs::ak, Prefs::assembling, 22.5f, 622, Prefs::no_medal},
        // 937.5 points for silver, rounded to 938.
        {Prefs::oc14, Prefs::disassembling, 16, 937, Prefs::bronze},
        {Prefs::oc14, Prefs::disassembling, 15.99f, 938, Prefs::silver},
        {Prefs::coltsaa, Prefs::assembling, 3, 666, Prefs::bronze},
        {Prefs::coltsaa, Prefs::assembling, 4, 500, Prefs::bronze},
        {Prefs::pm, Prefs::disassembling_assembling, 13, 1000, Prefs::gold},
        {Prefs::pm, Prefs::disassembling_assembling, 17.1f, 760, Prefs::no_medal},
    };
    for (const auto& [weapon, mode, time, points, medal] : cases) {
        const Prefs::WeaponPrefs& entry = Prefs::GetCurrWeaponPrefs(weapon);
        EXPECT_EQ(entry.calcPtResult(time, mode), points) << entry.gunName << " " << time;
        // Takes the points from the table, so that a wrong calcPtResult does not fail the medal as
        // well.
        EXPECT_EQ(entry.calcMedalResult(points, mode), medal) << entry.gunName << " " << time;
    }
}

TEST_F(ResultsTest, OnlyABetterTimeIsANewBest) {
    Prefs::WeaponPrefs& ak = Prefs::GetCurrWeaponPrefs(Prefs::ak);
    const struct {
        float time;
        bool isNew;
        float best;
    } cases[] = {{0, false, 0},       {-1, false, 0},        {NAN, false, 0},
                 {0.0004f, false, 0}, {300, true, 300},      {14, true, 14},
                 {14, false, 14},     {14.0004f, false, 14}, {13.0625f, true, 13.063f}};
    for (const auto& [time, isNew, best] : cases) {
        EXPECT_EQ(ak.trySetResult(time, Prefs::disassembling), isNew) << time;
        EXPECT_EQ(ak.result.disassembling, best) << time;
    }
}

TEST_F(ResultsTest, BestTimesSurviveARestart) {
    EXPECT_TRUE(Prefs::GetCurrWeaponPrefs(Prefs::pm).trySetResult(6.5f, Prefs::assembling));
    EXPECT_TRUE(Prefs::GetCurrWeaponPrefs(Prefs::pm).trySetResult(8, Prefs::disassembling));
    EXPECT_TRUE(Prefs::GetCurrWeaponPrefs(Prefs::pm).trySetResult(12.345f, Prefs::disassembling_assembling));
    EXPECT_TRUE(Prefs::GetCurrWeaponPrefs(Prefs::ak).trySetResult(14, Prefs::assembling));

    startOn("home");
    const Prefs::WeaponPrefs& pm = Prefs::GetCurrWeaponPrefs(Prefs::pm);
    EXPECT_EQ(pm.result.assembling, 6.5f);
    EXPECT_EQ(pm.result.disassembling, 8);
    EXPECT_EQ(pm.result.disassembling_assembling, 12.345f);
    EXPECT_EQ(pm.medalResult.disassembling_assembling, Prefs::gold);
    EXPECT_TRUE(pm.isAllGold);
    EXPECT_FALSE(Prefs::GetCurrWeaponPrefs(Prefs::ak).isAllGold);
    // In whole points, 7 / 6.5 gives 1076, 8 / 8 gives 1000 and 13 / 12.345 gives 1053; the ak
    // adds 1000.
    EXPECT_EQ(Prefs::OverallPts, 1076 + 1000 + 1053 + 1000);
}

TEST_F(ResultsTest, BetterTimeThatAnotherWindowStoredStays) {
    Prefs::WeaponPrefs& pm = Prefs::GetCurrWeaponPrefs(Prefs::pm);
    EXPECT_TRUE(pm.trySetResult(30, Prefs::assembling));
    Store(folder / "home").setFloat("pm.assembling", 5);
    // 20 s beats the 30 s in memory but not the 5 s in the store, so the store has to be read
    // again before comparing.
    EXPECT_FALSE(pm.trySetResult(20, Prefs::assembling));
    EXPECT_EQ(pm.result.assembling, 5);
    EXPECT_EQ(preferences().getFloat("pm.assembling"), 5);
}

TEST_F(ResultsTest, StoreThatIsLostOrDamagedCostsNoNewBestTime) {
    openPreferences(folder / "fresh");
    EXPECT_TRUE(Prefs::GetCurrWeaponPrefs(Prefs::pm).trySetResult(9, Prefs::assembling));
    EXPECT_EQ(preferences().getFloat("pm.assembling"), 9);

    preferences().setFloat("pm.assembling", -3);
    startOn("fresh");
    Prefs::WeaponPrefs& pm = Prefs::GetCurrWeaponPrefs(Prefs::pm);
    // A stored time below zero counts as none: it earns no points, and 9 s is a new best once
    // more.
    EXPECT_EQ(pm.ptResult.assembling, 0);
    EXPECT_TRUE(pm.trySetResult(9, Prefs::assembling));
}
