/*
 * Runs the first scene against settings written for the test and checks what it does next: whether
 * it asks for the "Init" scene, or which message and button it shows. The fixture points the
 * program's home and its language at values of its own, openWith writes the settings and loads the
 * scene anew, and the helpers read the outcome from the scene's objects. The last test needs no
 * scene: it starts links through a script that stands in for the browser.
 */
#include "shell/menu/choose_lang.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <fstream>
#include <thread>

#include "catalogue/user_fixture.h"
#include "engine/base/files.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "engine/services/phone.h"
#include "shell/menu/panel_links.h"

namespace fs = std::filesystem;

namespace {

class FirstSceneTest : public UserTest {
protected:
    void SetUp() override {
        UserTest::SetUp();
        ::setenv("ARMOURER_HOME", folder.c_str(), 1);
        ::setenv("LANGUAGE", "de_DE", 1);
        // A new bridge for each test, so that no permission or other state carries over from the
        // one before.
        phoneBridge() = std::make_unique<PhoneBridge>();
    }
    void TearDown() override {
        scene.reset();
        ::unsetenv("LANGUAGE");
        UserTest::TearDown();
        ::unsetenv("ARMOURER_HOME");
        // Read again once ARMOURER_HOME is gone, or the settings of this test would stay in force
        // for the next one.
        readSettings();
    }

    // May be called several times in a test: each call overwrites the file and replaces the scene.
    // The stream is a temporary, so the text is on disk before readSettings looks for it.
    void openWith(const std::string& settings) {
        std::ofstream(folder / "settings.yaml") << settings;
        readSettings();
        Report report;
        scene = loadScene(sceneFile("first"), report);
        ASSERT_TRUE(report.isClean()) << report.toText();
        scene->step();
    }
    std::string message() const {
        return scene->find("grpAndroidPermissions")->isActive() ? scene->find("errorText")->get<Text>()->text
                                                                : "";
    }
    bool offersPermission() const { return scene->find("btnCheckPermissions")->isActive(); }

    std::unique_ptr<Scene> scene;
};

TEST_F(FirstSceneTest, GoesOnInTheLanguageOfTheSystem) {
    openWith("{}");
    EXPECT_EQ(takeSceneAskedFor(), "Init");
    EXPECT_EQ(i18nController::current_lang, i18nController::german);
    EXPECT_EQ(message(), "");
}

TEST_F(FirstSceneTest, LooksForTheDataFile) {
    const std::string split = "splitBuild: true\npackageId: a.b\nversion: 1.2.34\n";
    const std::string data = "expansionFolder: " + folder.string() + "\n";
    openWith(split + "expansionLocator: false");
    EXPECT_THAT(message(), testing::StartsWith("Error code 1"));
    openWith(split + "expansionFolder: /nowhere");
    EXPECT_THAT(message(), testing::StartsWith("Error code 2"));
    openWith(split + data);
    EXPECT_THAT(message(), testing::StartsWith("Error code 3"));
    // The folder exists but holds no such file. The name that is reported carries only the last
    // part of version 1.2.34.
    EXPECT_THAT(message(),
                testing::EndsWith("\nOBB-folder = " + folder.string() + "\nOBB-file = main..34.a.b.obb"));
    EXPECT_FALSE(offersPermission()) << "it is there already";

    openWith(split + data + "storagePermission: ask\n");
    EXPECT_TRUE(offersPermission());
    EXPECT_EQ(takeSceneAskedFor(), "");
    // The number in the name is 7, not 34: the search must accept that as well.
    std::ofstream(folder / "main.7.a.b.obb") << "data";
    scene->findOne<ChooseLang>()->RequestPermissions();
    settle();
    EXPECT_EQ(takeSceneAskedFor(), "Init");
}

// The desktop's browser is whatever "xdg-open" starts.
TEST_F(FirstSceneTest, LinksLeadToPagesOnly) {
    const fs::path opened = folder / "opened";
    std::ofstream(folder / "xdg-open") << "#!/bin/sh\necho \"$1\" >>" << opened << "\n";
    fs::permissions(folder / "xdg-open", fs::perms::owner_all);
    const std::string path = std::getenv("PATH");
    ::setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
    PanelLinks links;
    links.goToSocials("file:///etc/passwd");
    // The shell characters have to reach the script as they are, as one argument. The file link
    // before this one must leave no line at all.
    links.goToSocials("https://a.example/?x=$(reboot);");
    // The script runs as a process of its own, so its output is polled for, up to 500 times 10 ms.
    // Waiting for the first line before the second link is opened also fixes the order of the two.
    for (int i = 0; i < 500 && !readFile(opened); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    links.goToGooglePlay("details?id=a.b");
    for (int i = 0; i < 500 && std::ranges::count(*readFile(opened), '\n') < 2; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(*readFile(opened), "https://a.example/?x=$(reboot);\nmarket://details?id=a.b\n");
    EXPECT_TRUE(AchievementsCtrl::getAchieve(AchievementsCtrl::isShared).isUnlocked);
    EXPECT_TRUE(AchievementsCtrl::getAchieve(AchievementsCtrl::isMarket).isUnlocked);
    ::setenv("PATH", path.c_str(), 1);
}

}  // namespace
