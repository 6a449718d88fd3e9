// A scene written in the test itself.
#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <string>

#include "engine/scene/loader.h"

struct SceneText {
    Report report;
    std::unique_ptr<Scene> scene;

    // The scene may use others, given by their names.
    explicit SceneText(const std::string& text, const std::map<std::string, std::string>& others = {}) {
        static int count = 0;  // a file of its own for each: what was made of another one is remembered
        const auto folder = std::filesystem::temp_directory_path() /
                            ("scene-" + std::to_string(getpid()) + '-' + std::to_string(++count));
        std::filesystem::create_directory(folder);
        for (const auto& [name, other] : others)
            std::ofstream(folder / (name + ".yaml")) << other;
        std::ofstream(folder / "scene.yaml") << text;
        scene = loadScene(folder / "scene.yaml", report);
        std::filesystem::remove_all(folder);
    }
};
