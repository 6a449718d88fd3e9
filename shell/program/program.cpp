#include "shell/program/program.h"

#include <stdexcept>
#include <thread>

#include "engine/audio/sound.h"
#include "engine/platform/input.h"
#include "engine/render/display_options.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "engine/services/answers.h"
#include "engine/services/phone.h"
#include "engine/store/store.h"
#include "engine/ui/picture.h"
#include "shell/menu/menu_pictures.h"

namespace {

constexpr std::chrono::nanoseconds kStep(1'000'000'000 / 60);
// The game keeps up with the clock however slowly it is drawn. After a long pause it just goes on.
constexpr int kMostStepsAtOnce = 60;
constexpr int kIconSize = 128;
constexpr const char* kFillsScreen = "fillsScreen";  // key of how the window was left

}  // namespace

Program::Program(const std::string& firstScene)
    : window({.title = "Armourer", .fillsScreen = preferences().getInt(kFillsScreen) != 0}),
      widgets([this](const Image* image) { renderer.release(image); }) {
    phoneBridge()->minimise = [this] { window.minimise(); };
    drawAside = [this](const Frame& frame, int width, int height) {
        return renderer.drawPicture(frame, width, height);
    };
    displayOptions().isDrawnByCard = renderer.isDrawnByCard();
    window.setIcon(*findPicture("program")->draw(kIconSize, kIconSize, Vec4(1)));
    filledScreen = window.fillsScreen();
    open(firstScene);
}

Program::~Program() {
    phoneBridge()->minimise = {};
    drawAside = {};
}

void Program::open(const std::string& name) {
    running.reset();  // first: it may be loading something in the background, and only one can load at a time
    Report report;
    running = loadScene(sceneFile(name), report);
    if (!report.isClean())
        throw std::runtime_error("the scene '" + name + "' has mistakes:\n" + report.toText());
    hasBegun = false;
    reached = Clock::now();
}

bool Program::goOn() {
    // Nothing moves between two steps: there is no need to draw more often.
    std::this_thread::sleep_until(reached + kStep);
    const Clock::time_point now = Clock::now();
    reached = std::max(reached, now - kMostStepsAtOnce * kStep);
    for (; now - reached >= kStep; reached += kStep) {
        soundsHappenAt(std::chrono::duration<double>(reached.time_since_epoch()).count());
        // Each step takes its share of what the user did: a press, a drag and its release need three.
        if (!window.pollEvents(static_cast<int>((now - reached) / kStep))) return false;
        step();
    }
    if (hasBegun && !window.isPutAway()) draw();
    return true;
}

void Program::step() {
    if (window.hasFocus() != hadFocus) {
        hadFocus = window.hasFocus();
        running->tellFocus(hadFocus);
    }
    if (window.fillsScreen() != filledScreen) {
        filledScreen = window.fillsScreen();
        preferences().setInt(kFillsScreen, filledScreen);
    }
    preferences().secureWhenQuiet();
    pollServices();
    widgets.takePointer(*running);
    running->step();
    hasBegun = true;
    input().endFrame();
    if (const std::string next = takeSceneAskedFor(); !next.empty()) open(next);
}

void Program::draw() {
    if (displayOptions().samples != samples) renderer.setSamples(samples = displayOptions().samples);
    if (displayOptions().syncInterval != syncInterval)
        window.setSyncInterval(syncInterval = displayOptions().syncInterval);
    Frame frame = view.look(*running);
    frame.sheets = widgets.show(*running);
    if (window.hasLostPicture()) renderer.showAgain();
    const Vec2 screen = input().screen;
    if (renderer.update(frame, static_cast<int>(screen.x), static_cast<int>(screen.y))) window.present();
}
