/*
 * Keeps one table of settings for the whole process, filled at the first question or by
 * readSettings(). The program's file is read first and defines which names exist; the user's file
 * is then laid over it. Placeholders for folders are filled in last, so they work in values from
 * both. Mistakes in the program's file throw, those in the user's are printed and skipped.
 */
#include "engine/base/settings.h"

#include <iostream>
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/base/files.h"
#include "engine/base/yaml_file.h"

namespace fs = std::filesystem;

namespace {

struct Setting {
    std::string value;
    std::string place;  // file and line
};
using Settings = std::map<std::string, Setting, std::less<>>;

Settings& settings() {
    static Settings all;
    return all;
}

std::optional<bool> yesOrNo(const std::string& value) {
    bool answer = false;
    return YAML::convert<bool>::decode(YAML::Node(value), answer) ? std::optional(answer) : std::nullopt;
}

// Take over what is right in the file. That of the user changes settings, but adds none.
void add(Settings& all, const fs::path& file, bool isUsers, Report& report) {
    const auto root = readYaml(file, report);
    if (!root || root->IsNull()) return;
    if (!root->IsMap()) return report.add(1, "wants settings, one a line: version: 1.0.0");
    for (const auto& item : *root) {
        const std::string name = item.first.Scalar();
        // The parser counts lines from 0, reports from 1.
        const int line = item.first.Mark().line + 1;
        const auto known = all.find(name);
        if (isUsers && known == all.end()) {
            report.add(line, name + ": there is no such setting");
        } else if (!item.second.IsScalar()) {
            // Unknown names have left by the branch above, so `known` can be followed here. A
            // setting counts as yes or no if its present value is one.
            report.add(line, name + ": wants one value");
        } else if (isUsers && yesOrNo(known->second.value) && !yesOrNo(item.second.Scalar())) {
            report.add(line, name + ": wants yes or no");
        } else {
            // The place is kept so that isSettingOn() can say where a wrong value stands.
            all[name] = {item.second.Scalar(), report.file + ':' + std::to_string(line)};
        }
    }
}

const Setting& find(std::string_view name) {
    // An empty table is taken as not read yet.
    if (settings().empty()) readSettings();
    const auto found = settings().find(name);
    if (found == settings().end()) {
        throw std::logic_error("data/settings.yaml: there is no setting " + std::string(name));
    }
    return found->second;
}

}  // namespace

void readSettings() {
    // Filled apart from the table in use, which stays as it was if the program's file throws.
    Settings all;
    Report report;
    add(all, programFile("data/settings.yaml"), false, report);
    if (!report.isClean()) throw std::runtime_error(report.toText());
    if (const fs::path own = userFolder() / "settings.yaml"; fs::exists(own)) add(all, own, true, report);
    if (!report.isClean()) std::cerr << "Left out of the settings:\n" << report.toText();
    const std::pair<std::string_view, std::string> folders[] = {
        {"{program}", toAddress(programFile("data").parent_path())}, {"{user}", toAddress(userFolder())}};
    for (auto& [name, setting] : all) {
        for (const auto& [placeholder, address] : folders) {
            // Replaces the first occurrence of each placeholder in a value.
            if (const size_t at = setting.value.find(placeholder); at != std::string::npos)
                setting.value.replace(at, placeholder.size(), address);
        }
    }
    settings() = std::move(all);
}

std::string setting(std::string_view name) {
    return find(name).value;
}

bool isSettingOn(std::string_view name) {
    // These refer into the table, so they hold until the settings are read again.
    const auto& [value, place] = find(name);
    if (const auto answer = yesOrNo(value)) return *answer;
    throw std::logic_error(place + ": " + std::string(name) + ": wants yes or no");
}
