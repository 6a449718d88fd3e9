#include "catalogue/achievements_ctrl.h"

#include <algorithm>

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
    const std::string& description;
} kGeneral[] = {
    {AchievementsCtrl::JamedM4A1, "JamedM4A1", i18nController::achieveJamedM4A1},
    {AchievementsCtrl::is100Launches, "is100Launches", i18nController::achieve100Launches},
    {AchievementsCtrl::isAds, "isAds", i18nController::achieveIsAds},
    {AchievementsCtrl::isMarket, "isMarket", i18nController::achieveIsMarket},
    {AchievementsCtrl::isShared, "isShared", i18nController::achieveIsShare},
};

std::string paragraph(const AchievementsCtrl::Achievement& achieve) {
    if (achieve.isUnlocked) {
        return "<color=orange> <b>" + achieve.description + "</b> </color> <color=yellow>+" +
               std::to_string(achieve.points) + i18nController::achievePlusPoints + "</color> \n\n";
    }
    return "<i><color=#888888>" + achieve.description + "</color> <color=#dddddd>" +
           i18nController::achieveLocked + "</color></i> \n\n";
}

// Between entries that may take two lines.
constexpr const char* kGap = "\n<size=6> </size>\n";
constexpr const char* kNoBreak = "\u00a0\u00a0";

std::string outOf(long done, long all) {
    return std::to_string(done) + "/" + std::to_string(all);
}

// The menu counts the very first one twice.
long startsUntilNow() {
    return std::max(PrefsController::runCounter - 1, 0);
}

// Not without a page to visit. What was reached elsewhere stays.
bool isListed(AchievementsCtrl::AchieveTypes type) {
    if (AchievementsCtrl::getAchieve(type).isUnlocked) return true;
    if (type == AchievementsCtrl::isMarket) return !setting("storePage").empty();
    if (type == AchievementsCtrl::isShared) return !setting("communityPage").empty();
    return true;
}

}  // namespace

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

void AchievementsCtrl::Init() {
    for (const auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        const std::string name = i18nController::GetWeaponPrefs(weapon, 0);
        achieves_allGold_dict.insert_or_assign(
            weapon, Achievement("isAllGold_" + entry.gunName, entry.allGoldAchievePoints,
                                name + ": " + i18nController::achieve3Gold));
    }
    for (const auto& [type, key, description] : kGeneral)
        achieves_dict.insert_or_assign(type, Achievement(key, kGeneralPoints, description));
}

bool AchievementsCtrl::UnlockAchieve(AchieveTypes type) {
    if (!achieves_dict.at(type).Unlock()) return false;
    MainMenuState::canShowAchieveMessege = true;
    ScoreSyncCtrl::TrySyncGame();
    return true;
}

bool AchievementsCtrl::UnlockAchieve(PrefsController::CurrentWeapon weapon) {
    if (!achieves_allGold_dict.at(weapon).Unlock()) return false;
    MainMenuState::canShowAchieveMessege = true;
    return true;
}

bool AchievementsCtrl::CheckGoldAchieves() {
    bool isOneNew = false;
    for (const auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        if (entry.isAllGold && UnlockAchieve(weapon)) isOneNew = true;
    }
    return isOneNew;
}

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

std::string AchievementsCtrl::getUnlockedRichText() {
    std::string unlocked;
    std::string locked;
    const auto add = [&](const Achievement& achieve) {
        (achieve.isUnlocked ? unlocked : locked) += paragraph(achieve);
    };
    // What is worth least is reached first.
    std::vector<const Achievement*> ofWeapons;
    for (const auto& [weapon, achieve] : achieves_allGold_dict)
        ofWeapons.push_back(&achieve);
    std::ranges::stable_sort(ofWeapons, {}, &Achievement::points);
    for (const Achievement* achieve : ofWeapons)
        add(*achieve);
    for (const auto& general : kGeneral) {
        if (isListed(general.type)) add(achieves_dict.at(general.type));
    }
    return unlocked + locked;
}

std::string AchievementsCtrl::getNextRichText() {
    std::string text;
    const auto add = [&text](const Achievement& achieve, const std::string& progress) {
        if (achieve.isUnlocked) return;
        text += (text.empty() ? "" : kGap) + achieve.description;
        if (!progress.empty()) text += kNoBreak + ("<color=orange><b>" + progress + "</b></color>");
    };
    PrefsController::WeaponPrefs& weapon = PrefsController::GetCurrWeaponPrefs();
    const auto golds = std::ranges::count_if(PrefsController::kResultTypes, [&](auto mode) {
        return weapon.medalResult[mode] == PrefsController::gold;
    });
    add(achieves_allGold_dict.at(weapon.weapon), outOf(golds, PrefsController::kResultTypes.size()));
    for (const auto& general : kGeneral) {
        const bool isCounted = general.type == is100Launches;
        if (isListed(general.type))
            add(achieves_dict.at(general.type), isCounted ? outOf(startsUntilNow(), kManyLaunches) : "");
    }
    return text;
}

std::string AchievementsCtrl::getProgressText() {
    const auto isUnlocked = [](const auto& entry) { return entry.second.isUnlocked; };
    return outOf(std::ranges::count_if(achieves_dict, isUnlocked) +
                     std::ranges::count_if(achieves_allGold_dict, isUnlocked),
                 std::ranges::count_if(kGeneral, isListed, &General::type) +
                     static_cast<long>(achieves_allGold_dict.size()));
}
