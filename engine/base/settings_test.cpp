/*
 * Checks how the user's file changes the program's settings, with ARMOURER_HOME pointing to a
 * folder of the test's own. The settings belong to the whole process, so each test ends by
 * removing the variable and reading them again.
 */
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

    // The stream is a temporary: it closes at the end of the statement, so the text is in the file
    // before it is read.
    std::ofstream(home / "settings.yaml") << "productName: Armourer NoAds\nsplitBuild: yes\n";
    readSettings();
    EXPECT_EQ(setting("productName"), "Armourer NoAds");
    EXPECT_TRUE(isSettingOn("splitBuild"));
    EXPECT_EQ(setting("version"), version);

    // The open bracket spoils the whole file, so the values from the previous reading must give
    // way to the program's own.
    std::ofstream(home / "settings.yaml") << "productName: [Armourer\n";
    readSettings();
    EXPECT_EQ(setting("productName"), "Armourer");
    EXPECT_FALSE(isSettingOn("splitBuild"));

    struct Case {
        const char* written;
        const char* told;
    };
    for (const Case& c : {Case{"productName: {a: b}", ":2: productName: wants one value"},
                          Case{"splitBuild: perhaps", ":2: splitBuild: wants yes or no"},
                          Case{"splitBiuld: yes", ":2: splitBiuld: there is no such setting"}}) {
        std::ofstream(home / "settings.yaml") << "version: 2.0.0\n" << c.written << '\n';
        testing::internal::CaptureStderr();
        readSettings();
        EXPECT_NE(testing::internal::GetCapturedStderr().find((home / "settings.yaml").string() + c.told),
                  std::string::npos)
            << c.written;
        EXPECT_EQ(setting("version"), "2.0.0") << "what is right holds";
        EXPECT_FALSE(isSettingOn("splitBuild"));
    }

    fs::remove_all(home);
    ::unsetenv("ARMOURER_HOME");
    readSettings();
}

TEST(Settings, FoldersAreAddresses) {
    // The space has to come out as %20. The test doesn't make the folder; reading the settings
    // does.
    const fs::path home = fs::path(testing::TempDir()) / ("a home " + std::to_string(::getpid()));
    ::setenv("ARMOURER_HOME", home.c_str(), 1);
    readSettings();
    const std::string folder = home.string();
    // {language} stays as it is, as it isn't one of the placeholders filled in on reading.
    EXPECT_EQ(setting("drawingAddress"), "file://" + folder.substr(0, folder.find("a home")) + "a%20home%20" +
                                             std::to_string(::getpid()) + "/drawings/{language}/");
    fs::remove_all(home);
    ::unsetenv("ARMOURER_HOME");
    readSettings();
}
