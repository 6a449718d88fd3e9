#include "catalogue/synced_results.h"

#include <cmath>

#include "catalogue/achievements_ctrl.h"
#include "engine/services/shared_json.h"

namespace {

constexpr const char* kAchieves = "achieves";
// In the order of saving.
constexpr AchievementsCtrl::AchieveTypes kTypes[] = {AchievementsCtrl::JamedM4A1, AchievementsCtrl::isShared,
                                                     AchievementsCtrl::is100Launches, AchievementsCtrl::isAds,
                                                     AchievementsCtrl::isMarket};

// 0 for whatever is no time.
float timeIn(const SyncedResults& value) {
    const float time = value.is_number() ? value.get<float>() : 0;
    return time > 0 && std::isfinite(time) ? time : 0;
}

// Whole seconds are written without a fraction.
SyncedResults savedTime(float time) {
    const double rounded = roundTime(time);
    const auto whole = static_cast<int64_t>(rounded);
    return whole == rounded ? SyncedResults(whole) : SyncedResults(rounded);
}

// The list of that name, with at least so many values.
SyncedResults& listIn(SyncedResults& saved, const std::string& name, size_t size) {
    SyncedResults& list = saved[name];
    if (!list.is_array()) list = SyncedResults::array();
    while (list.size() < size)
        list.push_back(nullptr);
    return list;
}

bool holdsValues(const SyncedResults& list) {
    return list.is_array() && std::ranges::any_of(list, [](const SyncedResults& value) {
               return value.is_number() || value.is_boolean();
           });
}

}  // namespace

std::optional<SyncedResults> readResults(const std::string& text) {
    if (text.empty()) return SyncedResults::object();
    SyncedResults saved = parseSharedJson<SyncedResults>(text);
    const bool isReadable = saved.is_object() && (saved.empty() || std::ranges::any_of(saved, holdsValues));
    return isReadable ? std::optional(saved) : std::nullopt;
}

void addOwnResults(SyncedResults& saved) {
    for (auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        SyncedResults& times = listIn(saved, entry.gunName, PrefsController::kResultTypes.size());
        for (const auto mode : PrefsController::kResultTypes) {
            const float there = timeIn(times[mode]);
            const float here = entry.result[mode];
            times[mode] = savedTime(here > 0 && (there == 0 || here < there) ? here : there);
        }
    }
    SyncedResults& achieves = listIn(saved, kAchieves, std::size(kTypes));
    for (size_t i = 0; i < std::size(kTypes); ++i)
        achieves[i] = achieves[i] == true || AchievementsCtrl::getAchieve(kTypes[i]).isUnlocked;
}

void takeResults(const SyncedResults& saved) {
    for (auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        for (const auto mode : PrefsController::kResultTypes)
            entry.trySetResult(timeIn(saved.at(entry.gunName).at(mode)), mode);
    }
    for (size_t i = 0; i < std::size(kTypes); ++i) {
        if (saved.at(kAchieves).at(i) == true) AchievementsCtrl::UnlockAchieve(kTypes[i]);
    }
}
