// Reads the recipes of the program's sounds.
#pragma once

#include <map>
#include <string>

#include "engine/audio/synth.h"
#include "engine/base/report.h"

// All recipes in the text of a file, by the names of their sounds. Those with mistakes are left out, and the
// mistakes reported.
std::map<std::string, Recipe, std::less<>> readRecipes(const std::string& text, Report& report);
