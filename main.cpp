// Starts the program: opens the window, and runs one scene after the other.
//
//   armourer                    from the beginning, with the menu
//   armourer pm                 the scene of a weapon
//   armourer pm detaching       ... in one of its modes
#include <chrono>
#include <cstdio>
#include <optional>
#include <stdexcept>

#include "catalogue/game_start.h"
#include "catalogue/prefs_controller.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/render/display_options.h"
#include "engine/render/renderer.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "engine/scene/view.h"
#include "engine/services/answers.h"
#include "engine/ui/widgets.h"
#include "shell/start/init.h"

namespace {

constexpr const char* kFirstScene = "first";
// After a long pause the game goes on; it does not make up for the time.
constexpr int kMostStepsAtOnce = 5;

std::optional<GameStartMode> modeNamed(std::string_view name) {
    constexpr std::string_view names[] = {"attaching", "detaching",       "detaching_attaching",
                                          "firing",    "tutorial_attach", "tutorial_detach"};
    for (int i = 0; i < 6; ++i) {
        if (names[i] == name) return static_cast<GameStartMode>(i);
    }
    return std::nullopt;
}

// The scene that the user asks for on the command line; empty after a mistake, which is then told.
std::string sceneAskedFor(int argc, char** argv) {
    if (argc < 2) return kFirstScene;
    Init::Initiate();  // it would otherwise choose the weapon that was chosen last
    const std::string weapon = argv[1];
    for (int i = 0; PrefsController::nameOf(static_cast<PrefsController::CurrentWeapon>(i)); ++i) {
        const auto value = static_cast<PrefsController::CurrentWeapon>(i);
        if (weapon == PrefsController::nameOf(value)) PrefsController::currentWeapon = value;
    }
    const std::string scene = weapon + "_game";
    if (sceneFile(scene).empty()) {
        std::fprintf(stderr, "armourer: there is no scene for a weapon called '%s'\n", argv[1]);
        return {};
    }
    if (argc > 2) {
        const auto mode = modeNamed(argv[2]);
        if (!mode) {
            std::fprintf(stderr, "armourer: there is no mode called '%s'\n", argv[2]);
            return {};
        }
        MainMenuState::gameStartMode = *mode;
    }
    return scene;
}

std::unique_ptr<Scene> load(const std::string& name) {
    Report report;
    std::unique_ptr<Scene> scene = loadScene(sceneFile(name), report);
    if (!report.isClean())
        throw std::runtime_error("the scene '" + name + "' has mistakes:\n" + report.toText());
    return scene;
}

class Program {
public:
    explicit Program(const std::string& firstScene)
        : window({"Armourer"}), widgets([this](const Image* image) { renderer.release(image); }) {
        scene = load(firstScene);
    }

    void run() {
        using Clock = std::chrono::steady_clock;
        Clock::time_point last = Clock::now();
        double owed = 0;
        while (window.pollEvents()) {
            const Clock::time_point now = Clock::now();
            owed = std::min(owed + std::chrono::duration<double>(now - last).count(),
                            kMostStepsAtOnce * 1.0 / 60);
            last = now;
            for (; owed >= kFrameTime; owed -= kFrameTime)
                step();
            draw();
        }
    }

private:
    void step() {
        if (window.hasFocus() != hadFocus) {
            hadFocus = window.hasFocus();
            scene->tellFocus(hadFocus);
        }
        pollServices();
        widgets.takePointer(*scene);
        scene->step();
        input().endFrame();
        if (const std::string next = takeSceneAskedFor(); !next.empty()) scene = load(next);
    }

    void draw() {
        if (displayOptions().samples != samples) renderer.setSamples(samples = displayOptions().samples);
        if (displayOptions().syncInterval != syncInterval) {
            window.setSyncInterval(syncInterval = displayOptions().syncInterval);
        }
        Frame frame = view.look(*scene);
        frame.sheets = widgets.show(*scene);
        renderer.draw(frame, static_cast<int>(input().screen.x), static_cast<int>(input().screen.y));
        window.present();
    }

    Window window;
    Renderer renderer;
    Widgets widgets;
    SceneView view;
    std::unique_ptr<Scene> scene;
    bool hadFocus = true;
    int samples = 0;
    int syncInterval = 0;
};

}  // namespace

int main(int argc, char** argv) try {
    const std::string scene = sceneAskedFor(argc, argv);
    if (scene.empty()) return 2;
    Program(scene).run();
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "armourer: %s\n", failure.what());
    return 1;
}
