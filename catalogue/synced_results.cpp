/*
 * Turns results into JSON, merges two such objects and applies the outcome to the weapons and
 * achievements of this device. Text comes in through readResults, the device's own values through
 * ownResults; addResults merges one into the other and takeResults applies it. takeResults reads
 * with at(), which throws on a missing entry, so addResults has to run on the same object first.
 */
#include "catalogue/synced_results.h"

#include <cmath>

#include "catalogue/achievements_ctrl.h"

namespace {

// This key lies beside the names of the weapons, so no weapon may have it as its name.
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
    // 12.3454 is saved as 12.345, while 20.0001 is rounded to 20 and saved as a whole number.
    const double rounded = roundTime(time);
    const auto whole = static_cast<int64_t>(rounded);
    return whole == rounded ? SyncedResults(whole) : SyncedResults(rounded);
}

// The list of that name, with at least so many values.
SyncedResults& listIn(SyncedResults& saved, const std::string& name, size_t size) {
    SyncedResults& list = saved[name];
    if (!list.is_array()) list = SyncedResults::array();
    // The list only grows, so values beyond that size are kept.
    while (list.size() < size)
        list.push_back(nullptr);
    return list;
}

// Null when there is none.
SyncedResults valueIn(const SyncedResults& saved, const std::string& name, size_t index) {
    const auto list = saved.find(name);
    const bool isThere = list != saved.end() && list->is_array() && index < list->size();
    return isThere ? (*list)[index] : SyncedResults();
}

bool holdsValues(const SyncedResults& list) {
    return list.is_array() && std::ranges::any_of(list, [](const SyncedResults& value) {
               return value.is_number() || value.is_boolean();
           });
}

}  // namespace

std::optional<SyncedResults> readResults(const std::string& text) {
    SyncedResults saved = SyncedResults::parse(text, nullptr, false);
    // Text that can't be parsed gives a discarded value, which is no object. {} passes,
    // {"pkm":[null]} doesn't, and {"pkm":[0]} does, as one number is enough.
    const bool isReadable = saved.is_object() && (saved.empty() || std::ranges::any_of(saved, holdsValues));
    return isReadable ? std::optional(saved) : std::nullopt;
}

SyncedResults ownResults() {
    SyncedResults own = SyncedResults::object();
    for (auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        // The other functions read the list by the number of the mode, so kResultTypes must run
        // from 0 upwards.
        for (const auto mode : PrefsController::kResultTypes)
            own[entry.gunName].push_back(savedTime(entry.result[mode]));
    }
    for (const auto type : kTypes)
        own[kAchieves].push_back(AchievementsCtrl::getAchieve(type).isUnlocked);
    return own;
}

void addResults(SyncedResults& saved, const SyncedResults& others) {
    // Asked before the loop, which fills an empty object with times and would make it look like
    // one that has only times.
    const bool hasAchieves = saved.empty() || saved.contains(kAchieves);
    for (const auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        SyncedResults& times = listIn(saved, entry.gunName, PrefsController::kResultTypes.size());
        for (const auto mode : PrefsController::kResultTypes) {
            const float there = timeIn(times[mode]);
            const float here = timeIn(valueIn(others, entry.gunName, mode));
            // 0 means no time and must not win as the smallest: 12.5 here and 0 there gives 12.5,
            // 0 here and 20 there keeps 20.
            times[mode] = savedTime(here > 0 && (there == 0 || here < there) ? here : there);
        }
    }
    if (!hasAchieves) return;
    SyncedResults& achieves = listIn(saved, kAchieves, std::size(kTypes));
    for (size_t i = 0; i < std::size(kTypes); ++i)
        achieves[i] = achieves[i] == true || valueIn(others, kAchieves, i) == true;
}

void takeResults(const SyncedResults& saved) {
    for (auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        for (const auto mode : PrefsController::kResultTypes)
            entry.trySetResult(timeIn(saved.at(entry.gunName).at(mode)), mode);
    }
    if (!saved.contains(kAchieves)) return;
    for (size_t i = 0; i < std::size(kTypes); ++i) {
        // This only unlocks: a false in the saved game leaves alone what is unlocked here.
        if (saved.at(kAchieves).at(i) == true) AchievementsCtrl::UnlockAchieve(kTypes[i]);
    }
}
