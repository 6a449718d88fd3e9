/*
 * Checks the list of weapons as it is after a start of the program: order, heroes, pictures, and
 * the ids of boards and achievements. Both tests go through the map that the program itself uses,
 * so a new weapon is covered without a change here.
 */
#include <gmock/gmock.h>

#include <set>

#include "catalogue/user_fixture.h"

class CatalogueTest : public UserTest {};

TEST_F(CatalogueTest, EveryWeaponHasItsPlace) {
    std::map<int, std::string> joined;
    std::set<std::string> heroes;
    for (const auto& [weapon, entry] : Prefs::WeaponsPrefs) {
        joined[entry.gameReleaseOrder] = entry.gunName;
        if (entry.isHero) heroes.insert(entry.gunName);
        EXPECT_TRUE(Prefs::pictureOf(entry.weaponType)) << entry.gunName;
    }
    EXPECT_THAT(heroes, testing::IsSupersetOf({"PPSh41", "dp27", "mosin", "nagant", "pps43", "svt40", "tt"}));
    // Two weapons with the same number share one entry, which makes this map the smaller one.
    ASSERT_EQ(joined.size(), Prefs::WeaponsPrefs.size()) << "two have joined at once";
    EXPECT_EQ(joined.begin()->first, 1);
    // Different whole numbers from 1 up to their own count leave no gap.
    EXPECT_EQ(joined.rbegin()->first, static_cast<int>(joined.size()));
    EXPECT_EQ(joined[1], "ak");
    EXPECT_EQ(Prefs::WeaponsPrefs.begin()->second.gunName, "rpg7");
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
            // Empty names stay out, as they would count as equal and not fit the pattern below.
            if (isRanked) ids.push_back(board);
        }
        ids.push_back(own.allGoldAchieveId);
    }
    // The set drops repeated ids, so one that is used twice makes it smaller than the list.
    EXPECT_EQ(std::set(ids.begin(), ids.end()).size(), ids.size());
    EXPECT_THAT(ids, testing::Each(testing::MatchesRegex("ArmourerTrainer-[A-Za-z0-9_-]{2}")));
}
