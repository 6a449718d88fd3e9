#include "engine/scene/scene_file.h"

#include <algorithm>

#include "engine/base/files.h"
#include "engine/scene/scenes.h"

namespace {

constexpr int kDeepestUse = 8;

std::vector<SceneValue> valuesOf(const YAML::Node& map, const std::string& file, float scale) {
    std::vector<SceneValue> values;
    for (const auto& item : map)
        values.push_back({item.first.Scalar(), item.second, file, scale});
    return values;
}

void mergeValues(std::vector<SceneValue>& into, const std::vector<SceneValue>& from) {
    for (const SceneValue& value : from) {
        const auto known =
            std::find_if(into.begin(), into.end(), [&](const SceneValue& v) { return v.key == value.key; });
        if (known == into.end()) {
            into.push_back(value);
        } else {
            *known = value;
        }
    }
}

void mergeEntries(std::vector<SceneEntry>& into, const YAML::Node& section, const std::string& file,
                  float scale, Report& report) {
    if (section && !section.IsMap()) {
        report.add(section.Mark().line + 1, "a list of names, each with what belongs to it, is wanted here");
        return;
    }
    for (const auto& item : section) {
        SceneEntry entry(item.first.Scalar(), item.second, file, scale);
        const auto known =
            std::find_if(into.begin(), into.end(), [&](const SceneEntry& e) { return e.name == entry.name; });
        if (known == into.end()) {
            into.push_back(std::move(entry));
        } else {
            known->overrideWith(entry);
        }
    }
}

// A shared piece, or the scene of a weapon of which this one is another form.
std::filesystem::path usedFile(const std::string& name) {
    const std::filesystem::path piece = programFile("data/prefabs/" + name + ".yaml");
    const std::filesystem::path weapon = sceneFile(name + "_game");
    return weapon.empty() ? piece : weapon;
}

}  // namespace

SceneValue& SceneValue::operator=(const SceneValue& other) {
    key = other.key;
    node.reset(other.node);
    file = other.file;
    scale = other.scale;
    isUsed = other.isUsed;
    return *this;
}

SceneEntry::SceneEntry(std::string entryName, const YAML::Node& node, std::string inFile, float fileScale)
    : name(std::move(entryName)), file(std::move(inFile)), line(node.Mark().line + 1), scale(fileScale) {
    if (node.IsMap()) values = valuesOf(node, file, scale);
}

SceneValue* SceneEntry::take(std::string_view key) {
    for (SceneValue& value : values) {
        if (value.key != key) continue;
        value.isUsed = true;
        return &value;
    }
    return nullptr;
}

bool SceneEntry::has(std::string_view key) const {
    return std::any_of(values.begin(), values.end(),
                       [&](const SceneValue& value) { return value.key == key; });
}

void SceneEntry::overrideWith(const SceneEntry& other) {
    file = other.file;
    line = other.line;
    mergeValues(values, other.values);
}

SceneFile SceneFile::read(const std::filesystem::path& file, Report& report) {
    SceneFile scene;
    scene.add(file, report, 0, 0);
    return scene;
}

void SceneFile::add(const std::filesystem::path& path, Report& report, int depth, float scaleAbove) {
    const std::string file = path.lexically_relative(programFile("")).string();
    report.file = file;
    const auto text = readFile(path);
    if (!text) {
        report.add(0, "this file can't be read");
        return;
    }
    YAML::Node root;
    try {
        root = YAML::Load(*text);
    } catch (const YAML::Exception& mistake) {
        report.add(mistake.mark.line + 1, mistake.msg);
        return;
    }
    if (!root.IsMap()) {
        report.add(1, "a scene file consists of sections: use, scale, axes, points, shapes, parts, objects");
        return;
    }
    const float ownScale = scaleAbove > 0 ? scaleAbove : root["scale"].as<float>(0);
    for (const auto& used : root["use"]) {
        if (depth == kDeepestUse) {
            report.add(used.Mark().line + 1, "the files use each other in a circle");
            return;
        }
        add(usedFile(used.Scalar()), report, depth + 1, ownScale);
        report.file = file;
    }
    const float scale = ownScale > 0 ? ownScale : 1;
    mergeValues(points, valuesOf(root["points"], file, scale));
    mergeValues(shapes, valuesOf(root["shapes"], file, scale));
    if (root["axes"]) axes = {{"axes", root["axes"], file, scale}};
    mergeEntries(parts, root["parts"], file, scale, report);
    mergeEntries(objects, root["objects"], file, 1, report);
    for (const auto& section : root) {
        static const std::vector<std::string> known = {"use",    "scale", "axes",   "points",
                                                       "shapes", "parts", "objects"};
        if (std::find(known.begin(), known.end(), section.first.Scalar()) == known.end()) {
            report.add(section.first.Mark().line + 1,
                       "there is no section called '" + section.first.Scalar() + "'");
        }
    }
}
