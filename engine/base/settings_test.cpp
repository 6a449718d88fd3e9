#include "engine/base/settings.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

#include "engine/base/files.h"

namespace fs = std::filesystem;

TEST(Settings, UsersFileChangesSingleSettings) {
    const fs::path home = fs::path(testing::TempDir()) / ("armourer-settings-" + std::to_string(::getpid()));
    fs::create_directories(home);
    ::setenv("ARMOURER_HOME", home.c_str(), 1);
    const std::string version = setting("version");

    std::ofstream(home / "settings.yaml") << "productName: Armourer NoAds\nsplitBuild: yes\n";
    readSettings();
    EXPECT_EQ(setting("productName"), "Armourer NoAds");
    EXPECT_TRUE(isSettingOn("splitBuild"));
    EXPECT_EQ(setting("version"), version);

    std::ofstream(home / "settings.yaml") << "productName: [Armourer\n";
    readSettings();
    EXPECT_EQ(setting("productName"), "Armourer");
    EXPECT_FALSE(isSettingOn("splitBuild"));

    fs::remove_all(home);
    ::unsetenv("ARMOURER_HOME");
    readSettings();
}

TEST(Settings, DrawingsLieWithTheProgram) {
    EXPECT_EQ(setting("drawingAddress"), "file://" + programFile("data/drawings/").string());
}
