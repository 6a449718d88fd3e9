// A scene written in the test itself.
#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "engine/scene/loader.h"

struct SceneText {
    Report report;
    std::unique_ptr<Scene> scene;

    explicit SceneText(const std::string& text) {
        const auto file =
            std::filesystem::temp_directory_path() / ("scene-" + std::to_string(getpid()) + ".yaml");
        std::ofstream(file) << text;
        scene = loadScene(file, report);
        std::filesystem::remove(file);
    }
};
