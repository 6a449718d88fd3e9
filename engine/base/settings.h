// Settings of this build and this installation: data/settings.yaml, changed by settings.yaml in the user's
// folder.
#pragma once

#include <string>
#include <string_view>

// Asking for a name that data/settings.yaml doesn't have throws std::logic_error.
std::string setting(std::string_view name);
// For settings that are yes or no; one that is neither throws as well.
bool isSettingOn(std::string_view name);

// Read the files again. Mistakes in the user's are told, and left out. The first question does so by itself.
void readSettings();
