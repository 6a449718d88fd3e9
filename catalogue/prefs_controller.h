// What the program knows of its weapons and of its user: the catalogue with the best times, and the settings.
#pragma once

#include <array>
#include <map>
#include <string>

struct Picture;

class PrefsController {
public:
    enum CurrentWeapon {
#define WEAPON(joined, name, value, ...) name = value,
#include "catalogue/weapons.inc"
    };
    enum WeaponType { ar, smg, mg, rifle, pistol, revolver, shotgun, launcher };
    enum ResultType { assembling, disassembling, disassembling_assembling };
    enum MedalType { gold, silver, bronze, no_medal };  // the better the lower

    static constexpr std::array kResultTypes{assembling, disassembling, disassembling_assembling};
    // The name of the value, as "pm"; null when no weapon has it.
    static const char* nameOf(CurrentWeapon weapon);
    // The outline of such a weapon.
    static const Picture* pictureOf(WeaponType category);

    // What the games service calls the boards and achievements of one weapon. Empty where it has none.
    struct ScoreIDs {
        std::string assemblingID;
        std::string disassemblingID;
        std::string dis_assID;
        std::string allGoldAchieveId;
    };

    // The same for what belongs to no single weapon.
    struct AchieveIds {
        std::string OverallPointsId;
        std::string JamedM4A1;
        std::string is100Launches;
        std::string isAds;
        std::string isMarket;
        std::string isShared;
        std::string aks74Gold;
    };

    // What earns the medals in one mode: seconds at most, points at least.
    struct Limits {
        float bronzeTime, silverTime, goldTime;
        int bronzePts, silverPts, goldPts;
    };

    // The limits of one weapon.
    struct Normative {
        float assToBronzeTime = 0, assToSilverTime = 0, assToGoldTime = 0;
        float disToBronzeTime = 0, disToSilverTime = 0, disToGoldTime = 0;
        float dis_assToBronzeTime = 0, dis_assToSilverTime = 0, dis_assToGoldTime = 0;
        int assToBronzePts = 0, assToSilverPts = 0, assToGoldPts = 0;
        int disToBronzePts = 0, disToSilverPts = 0, disToGoldPts = 0;
        int dis_assToBronzePts = 0, dis_assToSilverPts = 0, dis_assToGoldPts = 0;

        Normative() = default;
        // The times in the order above. The points follow from them.
        Normative(float a1, float a2, float a3, float d1, float d2, float d3, float da1, float da2,
                  float da3);

        Limits limits(ResultType mode) const;
    };

    // One value for each timed mode.
    template <class Value>
    struct PerMode {
        Value assembling;
        Value disassembling;
        Value disassembling_assembling;

        Value& operator[](ResultType mode) {
            if (mode == ResultType::assembling) return assembling;
            return mode == ResultType::disassembling ? disassembling : disassembling_assembling;
        }
    };
    using Result = PerMode<float>;
    using PtResult = PerMode<int>;
    using MedalResult = PerMode<MedalType>;

    // One weapon of the catalogue, with what the user has reached with it.
    struct WeaponPrefs {
        explicit WeaponPrefs(CurrentWeapon w);

        int gameReleaseOrder = 0;
        WeaponType weaponType = ar;
        CurrentWeapon weapon;
        std::string gunName;  // the name of `weapon`
        std::string description;
        ScoreIDs GooglePlayIDs;
        Normative normative;
        Result result{0, 0, 0};  // the best times in seconds; 0 means none
        PtResult ptResult{0, 0, 0};
        MedalResult medalResult{no_medal, no_medal, no_medal};
        bool isAllGold = false;
        int allGoldAchievePoints = 0;
        std::string urlYoutubeTutorial;
        std::string GoogleDriveDiagramURL;
        bool isHero = false;

        // Load the best times.
        void Init();
        // Take the time over if it is a new best one.
        bool trySetResult(float res, ResultType res_type);
        int calcPtResult(float time, ResultType resultType) const;
        MedalType calcMedalResult(int pt_result, ResultType resultType) const;

    private:
        void refreshPtResults();
    };

    static inline std::map<CurrentWeapon, WeaponPrefs> WeaponsPrefs;
    static inline AchieveIds GooglePlayAchieveIds;
    static inline int OverallPts = 0;  // of all best times

    static WeaponPrefs& GetCurrWeaponPrefs() {
        return GetCurrWeaponPrefs(currentWeapon);
    }
    static WeaponPrefs& GetCurrWeaponPrefs(CurrentWeapon weapon) {
        return WeaponsPrefs.at(weapon);
    }

    // The left panels of the main menu.
    enum CurrentLeftPanelItem { prefs, results, info, achieves, additional };

    // The settings. Change them here, then call saveCurrent.
    static inline CurrentWeapon currentWeapon = ak;
    static inline CurrentLeftPanelItem currentLeftPanelItem = prefs;
    static inline int runCounter = 0;
    static inline bool penaltyIsGameOver = false;
    static inline bool showRateOfFire = true;
    static inline bool vibrateOnFire = false;
    static inline bool showShadows = true;
    static inline bool useAccelCamera = false;  // if the device can tell how it is held: doesTiltMoveView()
    static inline bool useCameraLookToCenter = true;
    static inline bool invertCameraMove = true;
    static inline bool winDesktopForceTouchInput = false;
    static inline bool oneFingerCameraMove = true;
    static inline bool GPGLoggedIn = false;
    static inline bool GameCenterLoggedIn = false;
    static inline int tableTextureID = 0;
    static inline float audioVolume = 1;
    static inline bool sortReleaseOrder = false;
    static inline bool showFPS = false;
    static inline bool xRayHiQuality = true;
    static inline bool Glossiness = true;
    static inline bool VSync = false;
    static inline int AntialiasingLevel = 0;  // 0 to 3: 0, 2, 4 or 8 samples

    // Once, before anything else here is used: make the catalogue, load what is stored, and sign in again.
    static void loadPrefs();
    // Store the settings.
    static void saveCurrent();
    // Else fingers do, also for somebody who has chosen the tilt on another device.
    static bool doesTiltMoveView();

private:
    static void Init();
};

// A time to the whole millisecond, halves away from zero: as it is kept and saved.
double roundTime(float seconds);
