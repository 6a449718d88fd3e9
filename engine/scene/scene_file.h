// A scene as written in text: its entries, with all the files it uses put together.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include <yaml-cpp/yaml.h>

#include "engine/base/report.h"

// One `key: value` of an entry, and the file it stands in.
struct SceneValue {
    std::string key;
    YAML::Node node;  // take another one by node.reset: an assignment would write into the file's own tree
    std::string file;
    float scale = 1;  // millimetres in one unit of the scene
    bool isUsed = false;
    int impliedAt = 0;  // the line of the entry, when the value isn't written but follows from it
    std::shared_ptr<const SceneValue> changed = {};  // the shape that this one changes: the rest is as there

    SceneValue() = default;
    SceneValue(std::string itsKey, const YAML::Node& itsNode, std::string inFile, float itsScale = 1)
        : key(std::move(itsKey)), node(itsNode), file(std::move(inFile)), scale(itsScale) {}
    SceneValue(const SceneValue&) = default;
    SceneValue& operator=(const SceneValue& other);

    // One item of a list or map: it has the same name.
    SceneValue item(const YAML::Node& itsNode) const { return {key, itsNode, file, scale}; }
    // Those of a list; or the value itself.
    std::vector<SceneValue> items() const;
    int line() const { return impliedAt > 0 ? impliedAt : node.Mark().line + 1; }
    // `key: ~` says that there is none, whatever the files say that are used.
    bool isLeftOut() const { return node.IsNull(); }
};

// The value of that key; null when it is not given, or left out.
const SceneValue* findValue(const std::vector<SceneValue>& values, std::string_view key);

// A part or object: its name and what is said of it, in the order of writing.
struct SceneEntry {
    std::string name;
    std::string file;
    int line = 0;
    float scale = 1;
    std::vector<SceneValue> values;
    std::vector<SceneValue> points;  // places on its way

    SceneEntry() = default;
    // From a map in a file.
    SceneEntry(std::string entryName, int atLine, const YAML::Node& node, std::string inFile,
               float fileScale);

    // The value of that key, which then counts as used; null when it is not given, or left out.
    SceneValue* take(std::string_view key);
    // What isn't written, but follows: it counts as if it stood where the entry begins.
    SceneValue* imply(std::string_view key, const std::string& text);
    bool has(std::string_view key) const { return findValue(values, key); }
    bool leavesOut(std::string_view key) const;
    // What the other one says holds; what it doesn't speak of stays.
    void overrideWith(const SceneEntry& other);
};

struct SceneFile {
    std::vector<SceneEntry> parts;    // drawn in millimetres where they sit on the assembled weapon
    std::vector<SceneEntry> objects;  // everything else, always in units of the scene
    std::vector<SceneEntry> leftOut;  // what a file uses, and doesn't want
    std::vector<SceneValue> points;   // places that several paths share
    std::vector<SceneValue> shapes;   // models by name
    std::vector<SceneValue> axes;     // the frame's axes in the drawing: at most one value

    // Read a file and all that it uses. What can't be read is told in the report.
    static SceneFile read(const std::filesystem::path& file, Report& report);
};
