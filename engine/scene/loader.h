// Makes a scene from its text file. docs/scenes.md tells how such a file is written.
#pragma once

#include <filesystem>
#include <memory>

#include "engine/base/report.h"
#include "engine/scene/scene.h"

struct Picture;

// How a weapon's parts lie when the scene has been loaded.
enum class Pose {
    stripped,   // taken apart, in the layout on the table: how a game expects it
    assembled,  // as drawn, for whoever only wants to look at it
};

// The scene, with every mistake in its files told in the report. After mistakes it may be incomplete: don't
// run it.
std::unique_ptr<Scene> loadScene(const std::filesystem::path& file, Report& report,
                                 Pose pose = Pose::stripped);

// Pictures belong to the widgets, which tell here how to find one by name.
void findPicturesWith(const Picture* (*find)(std::string_view name));
