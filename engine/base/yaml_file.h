// Reads data files written in YAML.
#pragma once

#include <filesystem>
#include <optional>

#include <yaml-cpp/yaml.h>

#include "engine/base/report.h"

// What the file says; nothing when it can't be read, which is then told. From here on the report is about
// this file.
std::optional<YAML::Node> readYaml(const std::filesystem::path& file, Report& report);
