// Best times, and the points and medals they earn.
#include <algorithm>
#include <cmath>

#include "catalogue/prefs_controller.h"
#include "engine/store/store.h"

namespace {

std::string keyOf(const PrefsController::WeaponPrefs& weapon, PrefsController::ResultType mode) {
    // In the order of ResultType, whose value is the index. The texts are part of the stored keys,
    // so with another wording the times stored so far would not be found.
    constexpr const char* kNames[] = {".assembling", ".disassembling", ".disassembling_assembling"};
    return weapon.gunName + kNames[mode];
}

}  // namespace

double roundTime(float seconds) {
    // 1000.0 makes this a calculation in double, so the result is closer to the decimal number
    // than a float could be.
    return std::round(seconds * 1000.0) / 1000;
}

PrefsController::Limits PrefsController::Normative::limits(ResultType mode) const {
    switch (mode) {
        case assembling:
            return {assToBronzeTime, assToSilverTime, assToGoldTime,
                    assToBronzePts,  assToSilverPts,  assToGoldPts};
        case disassembling:
            return {disToBronzeTime, disToSilverTime, disToGoldTime,
                    disToBronzePts,  disToSilverPts,  disToGoldPts};
        case disassembling_assembling:
            break;
    }
    return {dis_assToBronzeTime, dis_assToSilverTime, dis_assToGoldTime,
            dis_assToBronzePts,  dis_assToSilverPts,  dis_assToGoldPts};
}

void PrefsController::WeaponPrefs::Init() {
    for (const ResultType mode : kResultTypes) {
        const std::string key = keyOf(*this, mode);
        // A stored time replaces the one in memory. Without one, the value in memory is stored.
        if (preferences().has(key))
            result[mode] = preferences().getFloat(key);
        else
            preferences().setFloat(key, result[mode], Keep::first);
    }
    refreshPtResults();
}

int PrefsController::WeaponPrefs::calcPtResult(float time, ResultType resultType) const {
    // Put this way, the test also catches a time that is not a number.
    if (!(time > 0)) return 0;
    const float gold = normative.limits(resultType).goldTime;
    // With gold at 20.5 seconds, a time of 41 gives 500 points. A time of 0.5 would give 41000,
    // but the limit is 20000, which also keeps tiny times from overflowing the int.
    return static_cast<int>(std::min(gold * 1000 / time, std::trunc(gold) * 1000));
}

PrefsController::MedalType PrefsController::WeaponPrefs::calcMedalResult(int pt_result,
                                                                         ResultType resultType) const {
    const Limits limits = normative.limits(resultType);
    // From the best medal down, since points for gold are enough for the others too.
    if (pt_result >= limits.goldPts) return gold;
    if (pt_result >= limits.silverPts) return silver;
    return pt_result >= limits.bronzePts ? bronze : no_medal;
}

void PrefsController::WeaponPrefs::refreshPtResults() {
    for (const ResultType mode : kResultTypes) {
        ptResult[mode] = calcPtResult(result[mode], mode);
        medalResult[mode] = calcMedalResult(ptResult[mode], mode);
    }
    isAllGold =
        std::ranges::all_of(kResultTypes, [this](ResultType mode) { return medalResult[mode] == gold; });
    // Summed up anew from the points of all weapons. While Init runs through them one by one, the
    // sum is complete only after the last.
    OverallPts = 0;
    for (auto& [key, entry] : WeaponsPrefs) {
        for (const ResultType mode : kResultTypes)
            OverallPts += entry.ptResult[mode];
    }
}

bool PrefsController::WeaponPrefs::trySetResult(float res, ResultType res_type) {
    // Rounded before it is compared, so 12.3449 becomes 12.345 and doesn't beat a best time of
    // 12.345.
    const auto time = static_cast<float>(roundTime(res));
    float& best = result[res_type];
    // A stored time that is none must not stand in the way.
    if (!(time > 0) || (best > 0 && time >= best)) return false;
    // The program may be open twice, and have stored a better one there.
    const std::string key = keyOf(*this, res_type);
    preferences().setFloat(key, time, Keep::least);
    // If 12 is offered and the other window has stored 11, best becomes 11 and the result is
    // false.
    best = preferences().getFloat(key);
    refreshPtResults();
    return best == time;
}
