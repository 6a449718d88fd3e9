// The achievements: one for each weapon, reached with gold in all three modes, and five general ones.
#pragma once

#include <map>
#include <string>

#include "catalogue/prefs_controller.h"

class AchievementsCtrl {
public:
    enum AchieveTypes { isMarket, isAds, is100Launches, isShared, JamedM4A1 };

    struct Achievement {
        // Whether it is unlocked is kept in the preferences under the key.
        Achievement(std::string key, int worth, std::string text);

        bool isUnlocked = false;
        std::string type;  // the key
        int points;
        std::string description;

        // False if it was unlocked before.
        bool Unlock();
    };

    static inline std::map<AchieveTypes, Achievement> achieves_dict;
    static inline std::map<PrefsController::CurrentWeapon, Achievement> achieves_allGold_dict;

    // What the last one was unlocked for.
    static inline std::string newest;

    // When the catalogue is there, and in another language.
    static void Init();

    static const Achievement& getAchieve(AchieveTypes type) { return achieves_dict.at(type); }

    // Unlock it, and let the menu tell of it. False if it was unlocked before. A general one is saved with
    // the results at once.
    static bool UnlockAchieve(AchieveTypes type);
    static bool UnlockAchieve(PrefsController::CurrentWeapon weapon);
    // Unlock those of all weapons that have gold in all modes now. True if one was new.
    static bool CheckGoldAchieves();

    // What the achievements add to the overall points.
    static int getUnlockedPoints();

    // The list of all achievements, with markup: those of the weapons, then the general ones. One for
    // visiting a page is left out while no page is set.
    static std::string getUnlockedRichText();
};
