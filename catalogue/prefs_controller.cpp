// Loads and stores the settings.
#include "catalogue/prefs_controller.h"

#include "catalogue/achievements_ctrl.h"
#include "catalogue/score_sync_ctrl.h"
#include "engine/platform/input.h"
#include "engine/store/store.h"

namespace {

// The store keeps a bool as a number: 0 is false, anything else true.
void read(const char* key, bool& value) {
    value = preferences().getInt(key) != 0;
}
void read(const char* key, int& value) {
    value = preferences().getInt(key);
}
void read(const char* key, float& value) {
    value = preferences().getFloat(key);
}
// Names and panels that don't exist leave the value as it is.
void read(const char* key, PrefsController::CurrentWeapon& value) {
    const std::string name = preferences().getText(key);
    // Needs the catalogue to be filled, as the stored name is compared with the name of each
    // weapon in it.
    for (const auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        if (entry.gunName == name) value = weapon;
    }
}
void read(const char* key, PrefsController::CurrentLeftPanelItem& value) {
    const int number = preferences().getInt(key);
    // Checked before the cast, so a stored number outside the enum never becomes a panel.
    if (number >= PrefsController::prefs && number <= PrefsController::additional)
        value = static_cast<PrefsController::CurrentLeftPanelItem>(number);
}

// Also takes the bools and the left panel, which turn into int by themselves.
void write(const char* key, int value) {
    preferences().setInt(key, value);
}
void write(const char* key, float value) {
    preferences().setFloat(key, value);
}
// Stored by name, so the numbers in the enum can change without touching what users have chosen.
void write(const char* key, PrefsController::CurrentWeapon value) {
    preferences().setText(key, PrefsController::nameOf(value));
}

// Calls `use` with the key and the value of each setting.
template <class Use>
void forEachSetting(Use use) {
    // Loading and saving both run through this list, so a new setting needs one line here, and
    // read and write for its type. The key is its name in the store: under a changed key the old
    // value is no longer found.
    use("currentWeapon", PrefsController::currentWeapon);
    use("currentLeftPanelItem", PrefsController::currentLeftPanelItem);
    use("runCounter", PrefsController::runCounter);
    use("penaltyIsGameOver", PrefsController::penaltyIsGameOver);
    use("showRateOfFire", PrefsController::showRateOfFire);
    use("vibrateOnFire", PrefsController::vibrateOnFire);
    use("showShadows", PrefsController::showShadows);
    use("useAccelCamera", PrefsController::useAccelCamera);
    use("useCameraLookToCenter", PrefsController::useCameraLookToCenter);
    use("invertCameraMove", PrefsController::invertCameraMove);
    use("winDesktopForceTouchInput", PrefsController::winDesktopForceTouchInput);
    use("oneFingerCameraMove", PrefsController::oneFingerCameraMove);
    use("GPGLoggedIn", PrefsController::GPGLoggedIn);
    use("GameCenterLoggedIn", PrefsController::GameCenterLoggedIn);
    use("tableTextureID", PrefsController::tableTextureID);
    use("audioVolume", PrefsController::audioVolume);
    use("sortReleaseOrder", PrefsController::sortReleaseOrder);
    use("xRayHiQuality", PrefsController::xRayHiQuality);
    use("showFPS", PrefsController::showFPS);
    use("Glossiness", PrefsController::Glossiness);
    use("VSync", PrefsController::VSync);
    use("AntialiasingLevel", PrefsController::AntialiasingLevel);
}

// The settings as this window has last seen them in the store.
template <class Value>
Value& stored(const std::string& key) {
    // One map for each type of value, kept while the program runs.
    static std::map<std::string, Value> values;
    return values[key];
}

}  // namespace

void PrefsController::loadPrefs() {
    // First, because reading currentWeapon searches the catalogue.
    Init();
    forEachSetting([](const char* key, auto& value) {
        // Without a stored value the default stays, and the next line stores it, so each key
        // exists afterwards.
        if (preferences().has(key)) read(key, value);
        write(key, value);  // also in place of what means nothing
        stored<std::decay_t<decltype(value)>>(key) = value;
    });
    // These two follow the settings, so that the loop can't overwrite what they change, such as
    // GPGLoggedIn after a refused sign-in.
    AchievementsCtrl::Init();
    ScoreSyncCtrl::Init();
}

bool PrefsController::doesTiltMoveView() {
    return useAccelCamera && input().feelsTilt;
}

void PrefsController::saveCurrent() {
    forEachSetting([](const char* key, auto& value) {
        // What another window has changed meanwhile stays.
        auto& before = stored<std::decay_t<decltype(value)>>(key);
        // If this window loaded a volume of 1 and another has since stored 0.5, an unchanged 1 is
        // not written and 0.5 stays; a change to 0.8 here does replace it. A key that has gone
        // from the store is not brought back.
        if (before == value || !preferences().has(key)) return;
        write(key, value);
        // Makes this value the one that the next save compares with.
        before = value;
    });
}
