#include <gmock/gmock.h>

#include <fstream>

#include "catalogue/user_fixture.h"
#include "engine/base/settings.h"
#include "engine/ui/markup.h"

using testing::HasSubstr;

class AchievementsTest : public UserTest {
protected:
    void SetUp() override {
        UserTest::SetUp();
        MainMenuState::canShowAchieveMessege = false;
    }

    void winGold(Prefs::CurrentWeapon weapon) {
        for (const auto mode : Prefs::kResultTypes)
            Prefs::GetCurrWeaponPrefs(weapon).trySetResult(1, mode);
    }
};

TEST_F(AchievementsTest, GeneralOneIsUnlockedOnceAndForAll) {
    EXPECT_TRUE(AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isAds));
    EXPECT_TRUE(MainMenuState::canShowAchieveMessege);
    EXPECT_FALSE(AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isAds));
    startOn("home");
    EXPECT_TRUE(AchievementsCtrl::getAchieve(AchievementsCtrl::isAds).isUnlocked);
    EXPECT_FALSE(AchievementsCtrl::getAchieve(AchievementsCtrl::isMarket).isUnlocked);
    EXPECT_EQ(AchievementsCtrl::getUnlockedPoints(), 100);
}

TEST_F(AchievementsTest, GoldInAllModesUnlocksTheWeaponsOwn) {
    EXPECT_FALSE(AchievementsCtrl::CheckGoldAchieves());
    winGold(Prefs::pm);
    winGold(Prefs::dp27);
    EXPECT_EQ(AchievementsCtrl::getUnlockedPoints(), 100 + 500);
    EXPECT_TRUE(AchievementsCtrl::CheckGoldAchieves());
    EXPECT_TRUE(MainMenuState::canShowAchieveMessege);
    EXPECT_FALSE(AchievementsCtrl::CheckGoldAchieves());
    EXPECT_EQ(preferences().getInt("isAllGold_pm"), 1);
    EXPECT_EQ(preferences().getInt("isAllGold_dp27"), 1);
}

TEST_F(AchievementsTest, WhatCanBeReachedNextIsToldWithHowFarTheUserIs) {
    Prefs::currentWeapon = Prefs::pm;
    Prefs::runCounter = 18;  // the menu has counted the first one twice
    Prefs::GetCurrWeaponPrefs().trySetResult(1, Prefs::assembling);
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::JamedM4A1);
    EXPECT_EQ(readMarkup(AchievementsCtrl::getNextRichText()).plain,
              "Makarov PM: gold in all three modes\u00a0\u00a01/3\n \n"
              "Start the game 100 times\u00a0\u00a017/100\n \n"
              "Open a tip")
        << "there is no page to visit";
    EXPECT_EQ(AchievementsCtrl::getProgressText(), "1/81");
    Prefs::runCounter = 0;
}

TEST_F(AchievementsTest, ListBeginsWithWhatIsReached) {
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::JamedM4A1);
    const std::string list = AchievementsCtrl::getUnlockedRichText();
    std::vector<std::string> paragraphs;
    for (size_t from = 0, to; (to = list.find("\n\n", from)) != std::string::npos; from = to + 2)
        paragraphs.push_back(list.substr(from, to - from));
    ASSERT_EQ(paragraphs.size(), 81u);
    EXPECT_EQ(paragraphs[1],
              "<i><color=#888888>RPG-7: gold in all three modes</color> <color=#dddddd>○</color></i> ");
    EXPECT_EQ(paragraphs[0],
              "<color=orange> <b>Fire the M4A1 until it jams</b> </color> "
              "<color=yellow>+100 pts</color> ");
    EXPECT_THAT(paragraphs[80], HasSubstr("Open a tip"));
}

TEST_F(AchievementsTest, VisitsCountOnlyWithAPageToVisit) {
    const auto listed = [](const char* what) {
        return AchievementsCtrl::getUnlockedRichText().find(what) != std::string::npos;
    };
    EXPECT_FALSE(listed("Visit the store page") || listed("Visit the community page"));
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isMarket);
    EXPECT_TRUE(listed("Visit the store page")) << "reached on another device";
    EXPECT_EQ(AchievementsCtrl::getProgressText(), "1/82");

    ::setenv("ARMOURER_HOME", folder.c_str(), 1);
    std::ofstream(folder / "settings.yaml") << "communityPage: https://a.example/\n";
    readSettings();
    EXPECT_TRUE(listed("Visit the community page"));
    EXPECT_EQ(AchievementsCtrl::getProgressText(), "1/83");
    ::unsetenv("ARMOURER_HOME");
    readSettings();
}
