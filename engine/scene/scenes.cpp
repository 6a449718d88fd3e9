/*
 * Holds the name of the scene asked for last until it is taken, and finds a scene's file by name;
 * openScene itself loads nothing.
 */
#include "engine/scene/scenes.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "engine/base/files.h"

namespace fs = std::filesystem;

namespace {

std::string askedFor;

std::string lower(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

}  // namespace

void openScene(const std::string& name) {
    askedFor = name;
}

std::string takeSceneAskedFor() {
    return std::exchange(askedFor, {});
}

fs::path sceneFile(const std::string& name) {
    std::error_code missing;
    constexpr std::string_view game = "_game";
    // A weapon without a scene.yaml of its own still gets its chance in data/scenes.
    if (name.ends_with(game)) {
        const std::string weapon = name.substr(0, name.size() - game.size());
        const fs::path scene = programFile("weapons") / weapon / "scene.yaml";
        if (fs::exists(scene, missing)) return scene;
    }
    // With the error code a missing folder gives an empty walk instead of an exception.
    for (const auto& file : fs::directory_iterator(programFile("data/scenes"), missing)) {
        if (lower(file.path().stem()) == lower(name)) return file.path();
    }
    return {};
}
