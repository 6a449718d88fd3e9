/*
 * Checks how the preferences are stored, loaded and repaired. The fixture has already started the
 * program on the device "home" in a fresh folder when a test begins, and calling startOn again
 * plays a restart. The settings are static members, so they outlast a test, while the folder with
 * the stored values does not.
 */
#include "catalogue/user_fixture.h"

class PreferencesTest : public UserTest {};

TEST_F(PreferencesTest, FirstStartStoresTheDefaults) {
    const std::pair<const char*, const char*> defaults[] = {
        {"currentWeapon", "ak"},
        {"currentLeftPanelItem", "0"},
        {"runCounter", "0"},
        {"penaltyIsGameOver", "0"},
        {"showRateOfFire", "1"},
        {"vibrateOnFire", "0"},
        {"showShadows", "1"},
        {"useAccelCamera", "0"},
        {"useCameraLookToCenter", "1"},
        {"invertCameraMove", "1"},
        {"winDesktopForceTouchInput", "0"},
        {"oneFingerCameraMove", "1"},
        {"GPGLoggedIn", "0"},
        {"GameCenterLoggedIn", "0"},
        {"tableTextureID", "0"},
        {"audioVolume", "1.0"},
        {"sortReleaseOrder", "0"},
        {"xRayHiQuality", "1"},
        {"showFPS", "0"},
        {"Glossiness", "1"},
        {"VSync", "0"},
        {"AntialiasingLevel", "0"},
        {"pm.assembling", "0.0"},
        {"coltsaa.disassembling_assembling", "0.0"},
        {"isAllGold_PPSh41", "0"},
        {"JamedM4A1", "0"},
    };
    // The values are compared as text, so "1" instead of "1.0" would fail: the written form counts
    // too.
    for (const auto& [key, value] : defaults)
        EXPECT_EQ(preferences().getText(key), value) << key;
}

TEST_F(PreferencesTest, ChangesSurviveARestart) {
    Prefs::currentWeapon = Prefs::PPSh41;
    Prefs::currentLeftPanelItem = Prefs::achieves;
    Prefs::useAccelCamera = true;
    Prefs::audioVolume = 0.35f;
    Prefs::AntialiasingLevel = 3;
    Prefs::saveCurrent();
    // Other values go into memory without a save, so the checks after the restart pass only if
    // loading brings the stored ones back. currentWeapon needs no line here, as startOn itself
    // sets it to ak before it loads.
    Prefs::currentLeftPanelItem = Prefs::prefs;
    Prefs::useAccelCamera = false;
    Prefs::audioVolume = 1;
    Prefs::AntialiasingLevel = 0;

    startOn("home");
    EXPECT_EQ(Prefs::currentWeapon, Prefs::PPSh41);
    EXPECT_EQ(Prefs::currentLeftPanelItem, Prefs::achieves);
    EXPECT_TRUE(Prefs::useAccelCamera);
    EXPECT_EQ(Prefs::audioVolume, 0.35f);
    EXPECT_EQ(Prefs::AntialiasingLevel, 3);
    // Back to the defaults, for the tests that run later in the same process.
    Prefs::currentLeftPanelItem = Prefs::prefs;
    Prefs::useAccelCamera = false;
    Prefs::audioVolume = 1;
    Prefs::AntialiasingLevel = 0;
}

TEST_F(PreferencesTest, WhatAnotherWindowChangesStays) {
    // A second Store on the same file plays the other window. The member showRateOfFire still has
    // the loaded 1, and the save must not write that over the 0.
    Store(folder / "home").setInt("showRateOfFire", 0);
    Prefs::penaltyIsGameOver = true;
    Prefs::saveCurrent();
    Prefs::penaltyIsGameOver = false;
    EXPECT_EQ(preferences().getInt("showRateOfFire"), 0);
    EXPECT_EQ(preferences().getInt("penaltyIsGameOver"), 1);
}

TEST_F(PreferencesTest, StoredValuesThatMeanNothingAreReplaced) {
    // "AK" differs from a real name only in case, 7 is no panel, and -1 is neither 0 nor 1.
    preferences().setText("currentWeapon", "AK");
    preferences().setInt("currentLeftPanelItem", 7);
    preferences().setInt("showRateOfFire", -1);
    startOn("home");
    EXPECT_EQ(Prefs::currentWeapon, Prefs::ak);
    EXPECT_EQ(Prefs::currentLeftPanelItem, Prefs::prefs);
    EXPECT_TRUE(Prefs::showRateOfFire);
    // The replacements must reach the store as well, though nothing was changed after loading.
    Prefs::saveCurrent();
    EXPECT_EQ(preferences().getText("currentWeapon"), "ak");
    EXPECT_EQ(preferences().getInt("currentLeftPanelItem"), 0);
}
