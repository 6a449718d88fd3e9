/*
 * Tests the start of the program and its adverts against a settings file in a directory of its own
 * and preferences held in memory. What the adverts client has to tell arrives when a test calls
 * pollServices. The state of the adverts classes is static and the fixture does not reset it, so a
 * test sees what earlier ones in the same process left there.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "engine/audio/sound.h"
#include "engine/base/settings.h"
#include "engine/render/display_options.h"
#include "engine/render/material.h"
#include "engine/scene/scene.h"
#include "engine/scene/scenes.h"
#include "engine/services/adverts.h"
#include "engine/services/answers.h"
#include "engine/store/store.h"
#include "start/ads_controller.h"
#include "start/init.h"

namespace fs = std::filesystem;

// Gives a test its own settings and an empty store, and goes back to the usual settings
// afterwards.
class StartTest : public testing::Test {
protected:
    // The process number keeps test programs that run at the same time out of each other's
    // directory.
    const fs::path home = fs::path(testing::TempDir()) / ("armourer-start-" + std::to_string(::getpid()));

    void SetUp() override {
        ::setenv("ARMOURER_HOME", home.c_str(), 1);
        fs::create_directories(home);
        openPreferences(":memory:");
        set("{}");
    }
    void TearDown() override {
        fs::remove_all(home);
        ::unsetenv("ARMOURER_HOME");
        // Read again once the variable is gone, so that later tests do not get this test's
        // settings.
        readSettings();
    }
    void set(const std::string& settings) {
        // The stream is a temporary and closes at the end of this statement, so the file is
        // complete when it is read.
        std::ofstream(home / "settings.yaml") << settings;
        readSettings();
    }
};

TEST_F(StartTest, BannerThatFailedStaysHidden) {
    const std::string unit = setting("bannerAdvertUnit");
    set("bannerAdvertUnit: unknown");
    AdsController::InitiateAds(true);
    // Hidden before the failure is delivered, so the second request has to wait until the banner
    // is wanted again.
    AdsController::SetBannerVisibility(false);
    set("bannerAdvertUnit: " + unit);
    for (int i = 0; i < 3; ++i)
        pollServices();
    EXPECT_EQ(shownBanner(), nullptr);

    AdsController::SetBannerVisibility(true);
    pollServices();
    ASSERT_NE(shownBanner(), nullptr);
    EXPECT_EQ(shownBanner()->size, BannerSize::standard);
    EXPECT_FALSE(AdsController::WasOpened());
    shownBanner()->open();
    pollServices();
    EXPECT_TRUE(AdsController::WasOpened());
    closePage();
    EXPECT_EQ(shownBanner(), nullptr) << "it has been read";
    GoogleMobileAdsController::wasOpened = false;
}

// Counts on InterstitialCounter still being 0 when it begins.
TEST_F(StartTest, FullScreenAdvertsComeNowAndThen) {
    AdsController::InitiateAds(true);
    std::vector<int> shown;
    for (int request = 1; request <= 16; ++request) {
        // Closes the advert of the round before, so that a page found below belongs to this
        // request.
        closePage();
        AdsController::ShowInterstitial();
        if (shownPage()) shown.push_back(request);
    }
    EXPECT_THAT(shown, testing::ElementsAre(3, 8, 12, 16));
    closePage();
}

TEST_F(StartTest, ProgramStartsOnceAndOpensTheMenu) {
    i18nController::English();
    // Both rounds use the same store, so the second finds the counter at 1 and stores 2.
    for (const int starts : {1, 2}) {
        Scene scene;
        scene.create("start")->add<Init>();
        scene.step();
        EXPECT_TRUE(Init::isInited);
        EXPECT_EQ(takeSceneAskedFor(), "MainMenu");
        EXPECT_EQ(Init::version, "Version " + setting("version"));
        EXPECT_EQ(preferences().getInt("runCounter"), starts);
    }
}

TEST_F(StartTest, WhatIsStoredHoldsInTheFirstScene) {
    Init::Initiate();
    EXPECT_EQ(displayOptions().samples, 0) << "the processor draws";
    EXPECT_EQ(findMaterial("woodMaterial")->shader, "table-glossy");
    // An empty store makes this a first start again, now with the default for drawing by card.
    openPreferences(":memory:");
    displayOptions().isDrawnByCard = true;
    Init::Initiate();
    displayOptions().isDrawnByCard = false;
    EXPECT_EQ(displayOptions().samples, 4);
    EXPECT_EQ(preferences().getInt("AntialiasingLevel"), 2) << "as the menu shows it";

    preferences().setInt("AntialiasingLevel", 3);
    preferences().setInt("VSync", 1);
    preferences().setFloat("audioVolume", 0.25f);
    preferences().setInt("Glossiness", 0);
    preferences().setInt("tableTextureID", 1);
    preferences().setInt("xRayHiQuality", 0);
    Init::Initiate();
    EXPECT_EQ(displayOptions().samples, 8);
    EXPECT_EQ(displayOptions().syncInterval, 1);
    EXPECT_EQ(listenerVolume(), 0.25f);
    EXPECT_EQ(findMaterial("woodMaterial")->shader, "table");
    EXPECT_EQ(findMaterial("woodMaterial")->textures["_MainTex"], "wood1");
    EXPECT_EQ(findMaterial("xrayGreenMaterial")->shader, "xray-plain");
}

TEST_F(StartTest, EditionWithoutAdvertsShowsNone) {
    set("productName: Armourer noADS");
    Init::Initiate();
    EXPECT_TRUE(AdsController::noAds);
    EXPECT_TRUE(Init::version.ends_with(setting("version") + "noAds"));
}

TEST_F(StartTest, VideoPaysWithQuiet) {
    AdsController::InitiateAds(true);
    AdsController::SetBannerVisibility(true);
    GoogleMobileAdsController::RequestRewardBasedVideo();
    pollServices();
    EXPECT_NE(shownBanner(), nullptr);
    AdsController::ShowRewardedAds();
    const Advert* video = shownPage();
    ASSERT_NE(video, nullptr);
    pollServices();
    // Eight requests in a row hold at least one that AdsController passes on, wherever its counter
    // stands.
    for (int request = 0; request < 8; ++request)
        AdsController::ShowInterstitial();
    EXPECT_EQ(shownPage(), video) << "it was left open";
    closePage();
    pollServices();
    EXPECT_EQ(shownBanner(), nullptr);
    AdsController::SetBannerVisibility(true);
    EXPECT_EQ(shownBanner(), nullptr);
}
