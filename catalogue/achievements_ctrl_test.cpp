/*
 * Checks that achievements are unlocked once, survive a new start, add their points and are listed
 * in order. Each test begins with the menu's flag cleared, so that a set flag comes from the test
 * itself.
 */
#include <gmock/gmock.h>

#include "catalogue/user_fixture.h"

class AchievementsTest : public UserTest {
protected:
    void SetUp() override {
        UserTest::SetUp();
        MainMenuState::canShowAchieveMessege = false;
    }

    // One second in each mode is fast enough for gold with the weapons used here.
    void winGold(Prefs::CurrentWeapon weapon) {
        for (const auto mode : Prefs::kResultTypes)
            Prefs::GetCurrWeaponPrefs(weapon).trySetResult(1, mode);
    }
};

TEST_F(AchievementsTest, GeneralOneIsUnlockedOnceAndForAll) {
    EXPECT_TRUE(AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isAds));
    EXPECT_TRUE(MainMenuState::canShowAchieveMessege);
    EXPECT_FALSE(AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isAds));
    // Starting again on the same device has to bring the state back from the preferences.
    startOn("home");
    EXPECT_TRUE(AchievementsCtrl::getAchieve(AchievementsCtrl::isAds).isUnlocked);
    EXPECT_FALSE(AchievementsCtrl::getAchieve(AchievementsCtrl::isMarket).isUnlocked);
    EXPECT_EQ(AchievementsCtrl::getUnlockedPoints(), 100);
}

TEST_F(AchievementsTest, GoldInAllModesUnlocksTheWeaponsOwn) {
    EXPECT_FALSE(AchievementsCtrl::CheckGoldAchieves());
    winGold(Prefs::pm);
    winGold(Prefs::dp27);
    // The points count as soon as the gold is won, before the achievements are unlocked below.
    EXPECT_EQ(AchievementsCtrl::getUnlockedPoints(), 100 + 500);
    EXPECT_TRUE(AchievementsCtrl::CheckGoldAchieves());
    EXPECT_TRUE(MainMenuState::canShowAchieveMessege);
    EXPECT_FALSE(AchievementsCtrl::CheckGoldAchieves());
    EXPECT_EQ(preferences().getInt("isAllGold_pm"), 1);
    EXPECT_EQ(preferences().getInt("isAllGold_dp27"), 1);
}

TEST_F(AchievementsTest, ListShowsTheWeaponsOwnThenTheGeneralOnes) {
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::JamedM4A1);
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isMarket);  // on a device that knows the page
    const std::string list = AchievementsCtrl::getUnlockedRichText();
    std::vector<std::string> paragraphs;
    // Each paragraph ends with two line feeds, so the loop leaves no rest behind; to + 2 steps
    // over them.
    for (size_t from = 0, to; (to = list.find("\n\n", from)) != std::string::npos; from = to + 2)
        paragraphs.push_back(list.substr(from, to - from));
    const size_t weapons = Prefs::WeaponsPrefs.size();
    // Four of the five general ones: isShared is locked and has no page set here, while isMarket
    // shows because it is unlocked.
    ASSERT_EQ(paragraphs.size(), weapons + 4);
    EXPECT_EQ(paragraphs[0],
              "<i><color=#888888>RPG-7: gold in all three modes</color> <color=#dddddd>○</color></i> ");
    EXPECT_EQ(paragraphs[weapons],
              "<color=orange> <b>Fire the M4A1 until it jams</b> </color> "
              "<color=yellow>+100 pts</color> ");
    // In the order of kGeneral, with isShared left out.
    const char* general[] = {"Fire the M4A1", "Start the game 100 times", "Open a tip",
                             "Visit the store page"};
    for (size_t i = 0; i < std::size(general); ++i)
        EXPECT_THAT(paragraphs[weapons + i], testing::HasSubstr(general[i]));
}
