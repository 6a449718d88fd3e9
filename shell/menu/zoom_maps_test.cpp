/*
 * Runs the viewer in its scene against a local HTTP server, whose handler plays a good, a broken
 * or a silent one. openAt writes the server's address into a settings file, loads the scene and
 * makes its first step; waitForEnd then steps on until the picture or the error message is there.
 * Wheel, fingers and mouse are written straight into the global input(), which the viewer reads in
 * the next step.
 */
#include "shell/menu/zoom_maps.h"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>

#include "catalogue/i18n_controller.h"
#include "engine/base/files.h"
#include "engine/base/settings.h"
#include "engine/download/test_server.h"
#include "engine/platform/input.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"

using namespace std::chrono_literals;
namespace fs = std::filesystem;

namespace {

class DrawingViewerTest : public testing::Test {
protected:
    // The process number keeps test programs that run side by side out of each other's folder.
    const fs::path home = fs::path(testing::TempDir()) / ("armourer-viewer-" + std::to_string(::getpid()));

    void SetUp() override {
        ::setenv("ARMOURER_HOME", home.c_str(), 1);
        fs::create_directories(home);
        i18nController::English();
        PrefsController::currentWeapon = PrefsController::pm;
    }
    void TearDown() override {
        // The scene goes first, with its download, while the folder still exists. Input and the
        // scene asked for are global and would otherwise reach the next test.
        scene.reset();
        input() = Input();
        takeSceneAskedFor();
        fs::remove_all(home);
        ::unsetenv("ARMOURER_HOME");
        // Read again without the variable, so that the address of this test's server is forgotten.
        readSettings();
    }

    void openAt(const Server& server) {
        std::ofstream(home / "settings.yaml") << "drawingAddress: " << server.address("/{language}/");
        readSettings();
        Report report;
        scene = loadScene(sceneFile("WeaponScheme"), report);
        ASSERT_TRUE(report.isClean()) << report.toText();
        viewer = scene->findOne<zoomMaps>();
        // Set before the first step, since a download is given the limits when it begins.
        viewer->limits = {.largestSize = 100000, .stalledSeconds = 1, .totalSeconds = 10};
        scene->step();
    }
    // Let the scene go on, at its own speed or without a pause, until the download has come to an end.
    void waitForEnd(std::chrono::milliseconds pause) {
        const auto begin = std::chrono::steady_clock::now();
        // The 20 seconds are real time, not the scene's: a viewer that hangs fails the caller's
        // check instead of blocking the run.
        while (!isLoaded() && !hasFailed() && std::chrono::steady_clock::now() - begin < 20s) {
            std::this_thread::sleep_for(pause);
            scene->step();
        }
    }
    bool isLoaded() const { return picture().image && picture().enabled; }
    // Both are needed: beginDownload hides the button at once, but the old message stays until
    // LoadImage writes over it.
    bool hasFailed() const {
        return viewer->btnReload->isActive() &&
               viewer->txtProgress->text == i18nController::imgMapLoadingError;
    }
    const RawPicture& picture() const { return *viewer->object->get<RawPicture>(); }

    std::string drawing(int width, int height) const {
        const fs::path file = home / "drawing.png";
        savePng(Image(width, height), file);
        const std::string text = *readFile(file);
        return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(text.size()) + "\r\n\r\n" + text;
    }

    std::unique_ptr<Scene> scene;
    zoomMaps* viewer = nullptr;
};

TEST_F(DrawingViewerTest, ShowsTheDrawingAndZooms) {
    std::string asked;
    const std::string answer = drawing(2160, 1000);  // beforehand: it takes as long as a stalled download may
    const Server server([&](const std::string& path, const Server::Send& send) {
        asked = path;
        send(answer);
    });
    openAt(server);
    waitForEnd(1ms);
    ASSERT_TRUE(isLoaded());
    EXPECT_EQ(asked, "/en/pm.png");
    EXPECT_EQ(viewer->txtProgress->text, "");
    EXPECT_FALSE(viewer->btnReload->isActive());
    EXPECT_EQ(picture().size, Vec2(2160, 1000));
    const auto scale = [&] { return viewer->object->localScale().x; };
    EXPECT_FLOAT_EQ(scale(), 0.5f);
    input().wheel = 1;
    scene->step();
    EXPECT_FLOAT_EQ(scale(), 0.7f);
    // 0.7 - 5 * 0.2 would be below zero; the clamp stops it at 0.75 * 0.5 = 0.375.
    input().wheel = -5;
    scene->step();
    EXPECT_FLOAT_EQ(scale(), 0.375f);
    // Nothing here calls endFrame, so the wheel would go on turning in each further step.
    input().wheel = 0;
    // Two fingers move apart by a quarter of the screen.
    input().touches = {{.fingerId = 0, .position = {300, 300}, .phase = Touch::stationary},
                       {.fingerId = 1, .position = {800, 300}, .delta = {320, 0}, .phase = Touch::moved}};
    scene->step();
    EXPECT_FLOAT_EQ(scale(), 0.625f);
}

TEST_F(DrawingViewerTest, ClosesByAClickBesideTheSheetOnly) {
    const std::string answer = drawing(2160, 1440);
    const Server server([&](const std::string&, const Server::Send& send) { send(answer); });
    openAt(server);
    waitForEnd(1ms);
    ASSERT_TRUE(isLoaded());
    Widgets widgets([](const Image*) {});
    const auto sceneAfterClick = [&](Vec2 at) {
        input().mousePosition = at;
        // Press and release take a step each, as the widgets have to see the one before the other.
        for (const Button& left : {Button{.down = true, .held = true}, Button{.up = true}}) {
            input().left = left;
            widgets.takePointer(*scene);
            scene->step();
            input().endFrame();
        }
        return takeSceneAskedFor();
    };
    EXPECT_EQ(sceneAfterClick({640, 360}), "");
    // The scale goes from 0.5 to its limit of 1, which makes the sheet 2160 units wide.
    input().wheel = 5;
    scene->step();
    input().wheel = 0;
    EXPECT_EQ(sceneAfterClick({40, 360}), "") << "the sheet is larger than the window";
    // Back to the lower limit, 0.375: the sheet is now 810 units wide and leaves the point at its
    // side free.
    input().wheel = -10;
    scene->step();
    input().wheel = 0;
    EXPECT_EQ(sceneAfterClick({40, 360}), "mainMenu");
}

TEST_F(DrawingViewerTest, TellsWhenThereIsNoDrawingAndTriesAgain) {
    // In turn: an error status, a body that is no picture, one pixel too narrow, wider than 4096,
    // less than was promised, more than largestSize, and the smallest that is accepted.
    const std::vector<std::string> answers{
        "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\nnone",
        "HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\ntext",
        drawing(255, 4000),
        drawing(5000, 256),
        "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf",
        "HTTP/1.1 200 OK\r\n\r\nendless",
        drawing(256, 256),
    };
    std::atomic<size_t> tries = 0;
    const Server server([&](const std::string&, const Server::Send& send) {
        const std::string& answer = answers[tries];
        send(answer);
        // Longer than stalledSeconds, so the viewer gives up before the connection ends.
        if (answer.ends_with("half")) std::this_thread::sleep_for(1500ms);
        // Goes on until send reports that the other side has hung up.
        while (answer.ends_with("endless") && send(std::string(1000, 'x'))) {
        }
    });
    openAt(server);
    while (tries + 1 < answers.size()) {
        waitForEnd(1ms);
        EXPECT_TRUE(hasFailed()) << answers[tries].substr(0, 60);
        // Before the reload, so that the new request finds the next answer. One request per answer
        // is enough, because errors aren't tried again.
        ++tries;
        viewer->ReloadMap();
        EXPECT_FALSE(hasFailed());
    }
    waitForEnd(1ms);
    EXPECT_TRUE(isLoaded());
}

TEST_F(DrawingViewerTest, GivesUpASilentServerAfterAFewTries) {
    std::atomic<int> requests = 0;
    std::atomic<bool> isOver = false;
    const Server server([&](const std::string&, const Server::Send&) {
        ++requests;
        while (!isOver)
            std::this_thread::sleep_for(1ms);
    });
    openAt(server);
    viewer->limits.stalledSeconds = 30;
    // 6 seconds of the scene, at 60 steps a second: still within the first wait of 7.
    for (int i = 0; i < 6 * 60; ++i)
        scene->step();
    EXPECT_FALSE(hasFailed());
    EXPECT_EQ(viewer->txtProgress->text, i18nController::imgMalLoading + "0%");
    waitForEnd(0ms);
    EXPECT_TRUE(hasFailed());
    // Three tries of 7 seconds each.
    EXPECT_NEAR(scene->time(), 21, 0.5f);
    // Lets the waiting handlers return. The server is declared after the two atomics they use, and
    // so is destroyed before them.
    isOver = true;
}

}  // namespace
