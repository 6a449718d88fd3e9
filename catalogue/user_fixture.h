// For tests: a user with a fresh folder, who may have several devices.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "catalogue/achievements_ctrl.h"
#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "engine/services/answers.h"
#include "engine/services/games.h"
#include "engine/store/store.h"

class UserTest : public testing::Test {
protected:
    using Prefs = PrefsController;

    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("armourer-user-" + std::to_string(::getpid()));

    void SetUp() override {
        std::filesystem::create_directories(folder);
        i18nController::English();
        startOn("home");
    }
    void TearDown() override {
        settle();
        openPreferences(":memory:");
        std::filesystem::remove_all(folder);
    }

    // The program starts on that device, for the first time or again.
    void startOn(const std::string& device) {
        gamesService() = std::make_unique<GamesService>(folder / "games/anna");
        openPreferences(folder / device);
        Prefs::WeaponsPrefs.clear();
        AchievementsCtrl::achieves_dict.clear();
        AchievementsCtrl::achieves_allGold_dict.clear();
        Prefs::currentWeapon = Prefs::ak;
        Prefs::GPGLoggedIn = false;
        Prefs::loadPrefs();
        settle();
    }

    // Let all that goes on with the services come to its end.
    void settle() {
        for (int i = 0; i < 20; ++i)
            pollServices();
    }
};
