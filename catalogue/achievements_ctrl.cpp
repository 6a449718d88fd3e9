/*
 * Holds the achievements in two maps, one by general type and one by weapon, and keeps each one's
 * state in the preferences. Init fills both maps and has to run before the rest, since at() throws
 * for an entry that isn't there. Both UnlockAchieve go through Achievement::Unlock, whose answer
 * tells whether it was new, so that the menu is told only once.
 */
#include "catalogue/achievements_ctrl.h"

#include "catalogue/game_start.h"
#include "catalogue/i18n_controller.h"
#include "catalogue/score_sync_ctrl.h"
#include "engine/base/settings.h"
#include "engine/store/store.h"

namespace {

constexpr int kGeneralPoints = 100;

// In the order of the list.
const struct General {
    AchievementsCtrl::AchieveTypes type;
    const char* key;
    // A reference, so that Init, run again in another language, takes the text as it is then.
    const std::string& description;
    const char* page = nullptr;  // the setting that names the page one has to visit for it
} kGeneral[] = {
    {AchievementsCtrl::JamedM4A1, "JamedM4A1", i18nController::achieveJamedM4A1},
    {AchievementsCtrl::is100Launches, "is100Launches", i18nController::achieve100Launches},
    {AchievementsCtrl::isAds, "isAds", i18nController::achieveIsAds},
    {AchievementsCtrl::isMarket, "isMarket", i18nController::achieveIsMarket, "storePage"},
    {AchievementsCtrl::isShared, "isShared", i18nController::achieveIsShare, "communityPage"},
};

std::string paragraph(const AchievementsCtrl::Achievement& achieve) {
    if (achieve.isUnlocked) {
        return "<color=orange> <b>" + achieve.description + "</b> </color> <color=yellow>+" +
               std::to_string(achieve.points) + i18nController::achievePlusPoints + "</color> \n\n";
    }
    return "<i><color=#888888>" + achieve.description + "</color> <color=#dddddd>" +
           i18nController::achieveLocked + "</color></i> \n\n";
}

}  // namespace

// From here on type is used and not key, which has been moved from. A stored state is only read,
// never overwritten, so building the entry again keeps what was unlocked.
AchievementsCtrl::Achievement::Achievement(std::string key, int worth, std::string text)
    : type(std::move(key)), points(worth), description(std::move(text)) {
    if (preferences().has(type))
        isUnlocked = preferences().getInt(type) != 0;
    else
        preferences().setInt(type, 0, Keep::first);
}

bool AchievementsCtrl::Achievement::Unlock() {
    if (isUnlocked) return false;
    isUnlocked = true;
    newest = description;
    preferences().setInt(type, 1);
    return true;
}

// insert_or_assign replaces entries that exist already, which brings in the texts of a new
// language; the unlocked state comes back from the preferences. For the pm the key is
// "isAllGold_pm".
void AchievementsCtrl::Init() {
    for (const auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        const std::string name = i18nController::GetWeaponPrefs(weapon, 0);
        achieves_allGold_dict.insert_or_assign(
            weapon, Achievement("isAllGold_" + entry.gunName, entry.allGoldAchievePoints,
                                name + ": " + i18nController::achieve3Gold));
    }
    for (const auto& general : kGeneral)
        achieves_dict.insert_or_assign(general.type,
                                       Achievement(general.key, kGeneralPoints, general.description));
}

bool AchievementsCtrl::UnlockAchieve(AchieveTypes type) {
    if (!achieves_dict.at(type).Unlock()) return false;
    MainMenuState::canShowAchieveMessege = true;
    ScoreSyncCtrl::TrySyncGame();
    return true;
}

// Unlike a general one, this starts no pass of the sync.
bool AchievementsCtrl::UnlockAchieve(PrefsController::CurrentWeapon weapon) {
    if (!achieves_allGold_dict.at(weapon).Unlock()) return false;
    MainMenuState::canShowAchieveMessege = true;
    return true;
}

// Goes on after the first new one, so that several weapons are unlocked in one call; newest then
// holds the last of them.
bool AchievementsCtrl::CheckGoldAchieves() {
    bool isOneNew = false;
    for (const auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        if (entry.isAllGold && UnlockAchieve(weapon)) isOneNew = true;
    }
    return isOneNew;
}

// Weapons count by their gold and not by their achievement, so their points are there even before
// CheckGoldAchieves has run.
int AchievementsCtrl::getUnlockedPoints() {
    int points = 0;
    for (const auto& [type, achieve] : achieves_dict) {
        if (achieve.isUnlocked) points += achieve.points;
    }
    for (const auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        if (entry.isAllGold) points += entry.allGoldAchievePoints;
    }
    return points;
}

// The general ones follow the order of kGeneral, not that of the enum by which the map is sorted.
std::string AchievementsCtrl::getUnlockedRichText() {
    std::string text;
    for (const auto& [weapon, achieve] : achieves_allGold_dict)
        text += paragraph(achieve);
    for (const auto& general : kGeneral) {
        const Achievement& achieve = achieves_dict.at(general.type);
        // Another device may have had the page.
        if (achieve.isUnlocked || !general.page || !setting(general.page).empty()) text += paragraph(achieve);
    }
    return text;
}
