#include <gmock/gmock.h>

#include <set>

#include "catalogue/user_fixture.h"

using testing::ElementsAre;

class CatalogueTest : public UserTest {};

TEST_F(CatalogueTest, TotalsAreRight) {
    std::map<Prefs::WeaponType, int> categories;
    std::map<int, int> allGoldPoints;
    std::map<int, std::string> joined;
    std::set<std::string> heroes;
    for (const auto& [weapon, entry] : Prefs::WeaponsPrefs) {
        ++categories[entry.weaponType];
        ++allGoldPoints[entry.allGoldAchievePoints];
        joined[entry.gameReleaseOrder] = entry.gunName;
        if (entry.isHero) heroes.insert(entry.gunName);
    }
    EXPECT_THAT(categories, ElementsAre(std::pair(Prefs::ar, 18), std::pair(Prefs::smg, 14),
                                        std::pair(Prefs::mg, 5), std::pair(Prefs::rifle, 14),
                                        std::pair(Prefs::pistol, 18), std::pair(Prefs::revolver, 4),
                                        std::pair(Prefs::shotgun, 4), std::pair(Prefs::launcher, 1)));
    for (const auto& [category, count] : categories)
        EXPECT_TRUE(Prefs::pictureOf(category)) << category;
    EXPECT_THAT(allGoldPoints, ElementsAre(std::pair(100, 37), std::pair(150, 22), std::pair(200, 9),
                                           std::pair(250, 5), std::pair(300, 3), std::pair(500, 2)));
    EXPECT_THAT(heroes, ElementsAre("PPSh41", "dp27", "mosin", "nagant", "pps43", "svt40", "tt"));

    ASSERT_EQ(joined.size(), 78u);
    EXPECT_EQ(joined[1], "ak");
    EXPECT_EQ(joined[78], "pp2000");
    ASSERT_EQ(Prefs::WeaponsPrefs.size(), 78u);
    EXPECT_EQ(Prefs::WeaponsPrefs.begin()->second.gunName, "rpg7");
    EXPECT_EQ(Prefs::WeaponsPrefs.rbegin()->second.gunName, "coltsaa");
    EXPECT_EQ(Prefs::WeaponsPrefs.rbegin()->first, 77);
}

TEST_F(CatalogueTest, ServiceNamesAreAllDifferent) {
    const Prefs::AchieveIds& general = Prefs::GooglePlayAchieveIds;
    std::vector<std::string> ids{general.OverallPointsId, general.JamedM4A1, general.is100Launches,
                                 general.isAds,           general.isMarket,  general.isShared,
                                 general.aks74Gold};
    for (const auto& [weapon, entry] : Prefs::WeaponsPrefs) {
        const Prefs::ScoreIDs& own = entry.GooglePlayIDs;
        const bool isRanked = entry.gameReleaseOrder <= 65;
        for (const std::string& board : {own.assemblingID, own.disassemblingID, own.dis_assID}) {
            EXPECT_EQ(board.empty(), !isRanked) << entry.gunName;
            if (isRanked) ids.push_back(board);
        }
        ids.push_back(own.allGoldAchieveId);
    }
    EXPECT_EQ(ids.size(), 280u);
    EXPECT_EQ(std::set(ids.begin(), ids.end()).size(), ids.size());
    EXPECT_THAT(ids, testing::Each(testing::MatchesRegex("ArmourerTrainer-[A-Za-z0-9_-]{2}")));
}
