// Which scene runs, and going over to another one by name.
#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/scene/scene.h"

// Go over to the scene of that name once the running step has ended.
void openScene(const std::string& name);

// The name asked for since the last call; empty when none was.
std::string takeSceneAskedFor();

// The file of a scene: data/scenes/<name>.yaml, whatever the case of its letters, or for "<weapon>_game" the
// scene in the weapon's own folder. Empty when there is none.
std::filesystem::path sceneFile(const std::string& name);
