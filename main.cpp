// Starts the program: opens the window, and runs one scene after the other.
//
//   armourer                    from the beginning, with the menu
//   armourer pm                 the scene of a weapon
//   armourer pm detaching       ... in one of its modes
#include <cstdio>
#include <optional>
#include <stdexcept>

#include "catalogue/game_start.h"
#include "catalogue/prefs_controller.h"
#include "engine/scene/scenes.h"
#include "shell/program/program.h"
#include "shell/start/init.h"

namespace {

constexpr const char* kFirstScene = "first";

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

}  // namespace

int main(int argc, char** argv) try {
    const std::string scene = sceneAskedFor(argc, argv);
    if (scene.empty()) return 2;
    Program program(scene);
    while (program.goOn()) {
    }
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "armourer: %s\n", failure.what());
    return 1;
}
