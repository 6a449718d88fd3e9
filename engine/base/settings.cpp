#include "engine/base/settings.h"

#include <yaml-cpp/yaml.h>

#include <iostream>
#include <map>
#include <stdexcept>

#include "engine/base/files.h"

namespace fs = std::filesystem;

namespace {

using Settings = std::map<std::string, std::string, std::less<>>;

Settings& settings() {
    static Settings all;
    return all;
}

}  // namespace

void readSettings() {
    Settings all = YAML::LoadFile(programFile("data/settings.yaml")).as<Settings>();
    if (const fs::path own = userFolder() / "settings.yaml"; fs::exists(own)) {
        try {
            for (auto& [name, value] : YAML::LoadFile(own).as<Settings>())
                all[name] = value;
        } catch (const YAML::Exception& mistake) {
            std::cerr << own.string() << " is left out: " << mistake.what() << "\n";
        }
    }
    const std::pair<std::string_view, std::string> folders[] = {
        {"{program}", toAddress(programFile("data").parent_path())}, {"{user}", toAddress(userFolder())}};
    for (auto& [name, value] : all) {
        for (const auto& [placeholder, address] : folders) {
            if (const size_t at = value.find(placeholder); at != std::string::npos)
                value.replace(at, placeholder.size(), address);
        }
    }
    settings() = std::move(all);
}

std::string setting(std::string_view name) {
    if (settings().empty()) readSettings();
    const auto found = settings().find(name);
    if (found == settings().end()) throw std::logic_error("There is no setting " + std::string(name));
    return found->second;
}

bool isSettingOn(std::string_view name) {
    return YAML::Node(setting(name)).as<bool>(false);
}
