// The catalogue of weapons: what never changes while the program runs.
#include <algorithm>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "engine/base/maths.h"
#include "engine/ui/picture.h"

namespace {

// The last weapon that has leaderboards.
constexpr int kLastRanked = 65;

// What the games service calls its boards and achievements. They are told apart by the last two characters:
// the general ones come first, then four for each weapon in the order in which it joined the game.
std::string serviceId(int number) {
    // The place in this string is the value of the digit, so its order must stay, or the ids
    // change. Number 75 is 1 * 64 + 11 and ends in "BL". Two digits reach from 0 to 4095.
    constexpr const char* kDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
    return std::string("ArmourerTrainer-") + kDigits[number / 64] + kDigits[number % 64];
}

// Must match the numbers 0 to 6 used in generalIds, or the ids of the first weapon would overlap
// with them.
constexpr int kGeneralIds = 7;

// Values are gone through from 0 up to the first that no weapon has.
constexpr int kValues[] = {
#define WEAPON(joined, name, value, ...) value,
#include "catalogue/weapons.inc"
};
// Among different values from 0 up, the largest is one less than their count only if none is left
// out: 0, 1, 2 passes, 0, 1, 3 doesn't.
static_assert(*std::ranges::max_element(kValues) == std::ssize(kValues) - 1,
              "the values in catalogue/weapons.inc must run from 0 on without a gap");

PrefsController::AchieveIds generalIds() {
    return {serviceId(0), serviceId(1), serviceId(2), serviceId(3), serviceId(4), serviceId(5), serviceId(6)};
}

PrefsController::ScoreIDs weaponIds(int joined) {
    // joined counts from 1: the first weapon gets the numbers 7 to 10, the second 11 to 14.
    const int first = kGeneralIds + 4 * (joined - 1);
    const std::string allGold = serviceId(first + 3);
    // A weapon without boards still takes up four numbers, so the gold achievement of weapon 66
    // has number 270.
    if (joined > kLastRanked) return {"", "", "", allGold};
    return {serviceId(first), serviceId(first + 1), serviceId(first + 2), allGold};
}

}  // namespace

// Gives null for a value that no weapon has. gunName comes from here and is part of the stored
// keys, so a renamed weapon no longer finds its old times.
const char* PrefsController::nameOf(CurrentWeapon weapon) {
    switch (weapon) {
#define WEAPON(joined, name, ...) \
    case name:                    \
        return #name;
#include "catalogue/weapons.inc"
    }
    return nullptr;
}

PrefsController::Normative::Normative(float a1, float a2, float a3, float d1, float d2, float d3, float da1,
                                      float da2, float da3)
    : assToBronzeTime(a1),
      assToSilverTime(a2),
      assToGoldTime(a3),
      disToBronzeTime(d1),
      disToSilverTime(d2),
      disToGoldTime(d3),
      dis_assToBronzeTime(da1),
      dis_assToSilverTime(da2),
      dis_assToGoldTime(da3) {
    // With gold at 20 seconds, a bronze time of 40 gives 500 points, and gold itself always 1000.
    // The times must be above 0, as the quotient is turned into an int.
    const auto points = [](float gold, float time) {
        return static_cast<int>(roundEven(gold / time * 1000));
    };
    assToBronzePts = points(a3, a1);
    assToSilverPts = points(a3, a2);
    assToGoldPts = points(a3, a3);
    disToBronzePts = points(d3, d1);
    disToSilverPts = points(d3, d2);
    disToGoldPts = points(d3, d3);
    dis_assToBronzePts = points(da3, da1);
    dis_assToSilverPts = points(da3, da2);
    dis_assToGoldPts = points(da3, da3);
}

const Picture* PrefsController::pictureOf(WeaponType category) {
    // In the order of WeaponType, whose value is the index.
    constexpr const char* kNames[] = {"ar",     "smg",      "mg",      "rifle",
                                      "pistol", "revolver", "shotgun", "launcher"};
    return findPicture(std::string("category-") + kNames[category]);
}

PrefsController::WeaponPrefs::WeaponPrefs(CurrentWeapon w)
    : weapon(w),
      gunName(nameOf(w)),
      description(i18nController::GetWeaponPrefs(w, 0)),
      urlYoutubeTutorial(i18nController::GetWeaponPrefs(w, 1)),
      GoogleDriveDiagramURL(i18nController::GetWeaponPrefs(w, 2)) {}

void PrefsController::Init() {
    constexpr bool hero = true;
    constexpr bool plain = false;
    // The columns after allGold go into Normative by position: assembling, disassembling, then
    // both, each from bronze to gold.
    const struct {
        int joined;
        CurrentWeapon weapon;
        WeaponType category;
        bool isHero;
        int allGoldPoints;
        Normative normative;
    } rows[] = {
#define WEAPON(joined, name, value, category, badge, allGold, ...) \
    {joined, name, category, badge, allGold, {__VA_ARGS__}},
#include "catalogue/weapons.inc"
    };

    GooglePlayAchieveIds = generalIds();
    for (const auto& row : rows) {
        // An entry that exists already keeps its results; only the fixed data are set again.
        WeaponPrefs& entry = WeaponsPrefs.try_emplace(row.weapon, row.weapon).first->second;
        entry.gameReleaseOrder = row.joined;
        entry.weaponType = row.category;
        entry.GooglePlayIDs = weaponIds(row.joined);
        entry.normative = row.normative;
        entry.allGoldAchievePoints = row.allGoldPoints;
        entry.isHero = row.isHero;
    }
    // A loop of its own, because each Init sums up the points of all weapons and needs the limits
    // set above.
    for (auto& [weapon, entry] : WeaponsPrefs)
        entry.Init();
}
