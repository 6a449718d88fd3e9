/*
 * Reads a scene from YAML text with all the files it uses, and merges them into one SceneFile.
 * Gathering follows the `use` lists depth first and lines up the sources so that a file comes
 * after those it uses; SceneFile::read then settles one scale and merges the sources in that
 * order, the later over the earlier. A null value or entry takes away what an earlier source said.
 * Mistakes go into the Report, whose `file` has to name the source at hand, and reading goes on
 * after them.
 */
#include "engine/scene/scene_file.h"

#include <algorithm>
#include <array>
#include <set>

#include "engine/base/files.h"
#include "engine/base/yaml_file.h"
#include "engine/scene/numbers.h"
#include "engine/scene/scenes.h"

namespace fs = std::filesystem;

namespace {

// One of the files that make up a scene.
struct Source {
    std::string name;
    YAML::Node root;
};

std::vector<SceneValue> valuesOf(const YAML::Node& map, const std::string& file, float scale) {
    std::vector<SceneValue> values;
    if (!map || !map.IsMap()) return values;
    for (const auto& item : map)
        values.push_back({item.first.Scalar(), item.second, file, scale});
    return values;
}

// A shape that tells no form is the one before with something changed: {at: [38, 0]} puts it elsewhere.
bool isChange(const YAML::Node& shape, const YAML::Node& before) {
    const auto isTold = [&](const char* form) { return static_cast<bool>(shape[form]); };
    return shape.IsMap() && before.IsMap() &&
           std::ranges::none_of(std::array{"side", "top", "front", "turned", "rod", "box", "spring"}, isTold);
}

// Merges by key. A known key is overwritten where it stands and a new one goes to the end, so the
// order of the first writing lasts.
void mergeValues(std::vector<SceneValue>& into, const std::vector<SceneValue>& from) {
    for (const SceneValue& value : from) {
        const auto known =
            std::find_if(into.begin(), into.end(), [&](const SceneValue& v) { return v.key == value.key; });
        if (known == into.end()) {
            into.push_back(value);
        } else {
            // Copied before the overwriting, and with its own `changed`, so changes over several
            // files form a chain: {at: [40, 0]} points to {at: [38, 0]}, which points to the shape
            // with the form.
            const SceneValue before = *known;
            *known = value;
            if (value.key == "shape" && isChange(value.node, before.node))
                known->changed = std::make_shared<const SceneValue>(before);
            // A `~` that replaced something counts as used at once; one that found nothing to
            // replace was appended above and still counts as unused.
            known->isUsed = value.isLeftOut();  // by that it has done its part
        }
    }
}

// Of two values with the same name only one could hold.
void checkNames(const YAML::Node& node, Report& report) {
    // A fresh set for each map, so the same name may come again at another depth or in a
    // neighbouring entry.
    std::set<std::string> names;
    for (const auto& item : node) {
        if (!node.IsMap()) {
            checkNames(item, report);
            continue;
        }
        const int line = item.first.Mark().line + 1;
        if (!item.first.IsScalar()) {
            report.add(line, "a name is wanted here");
        } else if (!names.insert(item.first.Scalar()).second) {
            report.add(line, item.first.Scalar() + ": is said twice");
        }
        checkNames(item.second, report);
    }
}

// Reads a file and what it uses, each once, in the order in which the later holds over the earlier.
class Gathering {
public:
    explicit Gathering(Report& mistakes) : report(mistakes) {}
    void add(const fs::path& path);
    std::vector<Source> sources;

private:
    void use(const YAML::Node& used, const fs::path& path);

    Report& report;
    std::vector<fs::path> begun;
    std::set<fs::path> done;
};

void Gathering::add(const fs::path& path) {
    const auto read = readYaml(path, report);
    if (!read) return;
    const YAML::Node& root = *read;
    const std::string name = report.file;
    if (!root.IsMap()) {
        return report.add(
            1, "a scene file consists of sections: use, scale, axes, points, shapes, parts, objects");
    }
    checkNames(root, report);
    for (const auto& section : root) {
        const std::string title = section.first.Scalar();
        const int line = section.first.Mark().line + 1;
        if (title == "use" || title == "scale") continue;
        if (title != "axes" && title != "points" && title != "shapes" && title != "parts" &&
            title != "objects") {
            report.add(line, "there is no section called '" + title + "'");
        } else if (!section.second.IsMap() && !section.second.IsNull()) {
            report.add(line, title + ": wants names, each with what belongs to it");
        }
    }
    begun.push_back(path);
    if (const YAML::Node used = root["use"]; used && used.IsSequence()) {
        for (const auto& item : used) {
            use(item, path);
            report.file = name;
        }
    } else if (used) {
        report.add(used.Mark().line + 1, "use: wants a list of files: [bench, display]");
    }
    begun.pop_back();
    // Added after all that it uses: a scene with use: [bench, display] gives bench, display,
    // scene, and so has the last word.
    sources.push_back({name, root});
}

// A piece that lies beside the file, a shared one, or the scene of a weapon of which this one is another
// form.
void Gathering::use(const YAML::Node& used, const fs::path& path) {
    const std::string name = used.IsScalar() ? used.Scalar() : "";
    std::error_code missing;
    // A later find replaces an earlier one: a piece beside the using file wins over one in
    // data/prefabs, and that over a weapon's scene.
    fs::path file = sceneFile(name + "_game");
    for (const fs::path& folder : {programFile("data/prefabs"), path.parent_path()}) {
        if (const fs::path piece = folder / (name + ".yaml"); fs::exists(piece, missing)) file = piece;
    }
    // The circle is looked for before `done` is asked, because `done` holds the used files of a
    // running circle too and would pass over them without a word.
    if (file.empty()) {
        report.add(used.Mark().line + 1, "use: there is no weapon and no file called '" + name + "'");
    } else if (std::find(begun.begin(), begun.end(), file) != begun.end()) {
        report.add(used.Mark().line + 1, "use: the files use each other in a circle");
    } else if (done.insert(file).second) {
        add(file);
    }
}

// Merges one section by entry name. An entry that is null removes the earlier one and is kept in
// scene.leftOut; a still later source may bring the name in again, then at the end of the list.
void mergeEntries(std::vector<SceneEntry>& into, SceneFile& scene, const Source& source, const char* section,
                  float scale, Report& report) {
    const YAML::Node entries = source.root[section];
    if (!entries || !entries.IsMap()) return;
    for (const auto& item : entries) {
        const int line = item.first.Mark().line + 1;
        SceneEntry entry(item.first.Scalar(), line, item.second, source.name, scale);
        const auto known =
            std::find_if(into.begin(), into.end(), [&](const SceneEntry& e) { return e.name == entry.name; });
        if (item.second.IsNull()) {
            if (known == into.end()) {
                report.add(line, entry.name + ": there is none that could be left out");
            } else {
                into.erase(known);
                scene.leftOut.push_back(std::move(entry));
            }
        } else if (!item.second.IsMap()) {
            report.add(line, entry.name + ": wants what belongs to it: {at: [0, 0], ...}");
        } else if (known == into.end()) {
            into.push_back(std::move(entry));
        } else {
            known->overrideWith(entry);
        }
    }
}

}  // namespace

// Written out because of the node; a field added to SceneValue has to be copied here too, or
// mergeValues would drop it when one value replaces another.
SceneValue& SceneValue::operator=(const SceneValue& other) {
    key = other.key;
    node.reset(other.node);
    file = other.file;
    scale = other.scale;
    isUsed = other.isUsed;
    impliedAt = other.impliedAt;
    changed = other.changed;
    return *this;
}

std::vector<SceneValue> SceneValue::items() const {
    if (!node.IsSequence()) return {*this};
    std::vector<SceneValue> all;
    for (const auto& one : node)
        all.push_back(item(one));
    return all;
}

// The pointer leads into `values` and holds only until that list grows or shrinks.
const SceneValue* findValue(const std::vector<SceneValue>& values, std::string_view key) {
    const auto found = std::find_if(values.begin(), values.end(),
                                    [&](const SceneValue& v) { return v.key == key && !v.isLeftOut(); });
    return found == values.end() ? nullptr : &*found;
}

SceneEntry::SceneEntry(std::string entryName, int atLine, const YAML::Node& node, std::string inFile,
                       float fileScale)
    : name(std::move(entryName)), file(std::move(inFile)), line(atLine), scale(fileScale) {
    values = valuesOf(node, file, scale);
    if (const SceneValue* own = findValue(values, "points")) points = valuesOf(own->node, file, scale);
}

// The node made from text has no place in a file, so impliedAt gives the line for reports.
// Appending can move the values: pointers got earlier from take or imply may no longer hold.
SceneValue* SceneEntry::imply(std::string_view key, const std::string& text) {
    SceneValue& value = values.emplace_back(std::string(key), YAML::Node(text), file, scale);
    value.impliedAt = line;
    value.isUsed = true;
    return &value;
}

// Counts the value as used even when it is `~`, for then too the entry has been asked about it.
SceneValue* SceneEntry::take(std::string_view key) {
    for (SceneValue& value : values) {
        if (value.key != key) continue;
        value.isUsed = true;
        return value.isLeftOut() ? nullptr : &value;
    }
    return nullptr;
}

bool SceneEntry::leavesOut(std::string_view key) const {
    return std::any_of(values.begin(), values.end(),
                       [&](const SceneValue& v) { return v.key == key && v.isLeftOut(); });
}

// `scale` stays, as SceneFile::read gives all entries of a section the same one. A `points: ~` has
// to clear the old points before the merge, because it brings none itself that could replace them.
void SceneEntry::overrideWith(const SceneEntry& other) {
    file = other.file;
    line = other.line;
    if (other.leavesOut("points")) points.clear();
    mergeValues(values, other.values);
    mergeValues(points, other.points);
}

SceneFile SceneFile::read(const fs::path& file, Report& report) {
    Gathering files(report);
    files.add(file);
    SceneFile scene;
    // One scale holds for the whole scene, so it is settled before any value is made: if a piece
    // says 1 and the scene using it says 2.5, both are read with 2.5.
    float scale = 1;
    for (const Source& source : files.sources) {
        report.file = source.name;
        const YAML::Node said = source.root["scale"];
        if (!said) continue;
        scale = readNumber(said).value_or(0);
        if (scale > 0) continue;
        report.add(said.Mark().line + 1, "scale: wants a number above 0");
        scale = 1;
    }
    for (const Source& source : files.sources) {
        report.file = source.name;
        mergeValues(scene.points, valuesOf(source.root["points"], source.name, scale));
        mergeValues(scene.shapes, valuesOf(source.root["shapes"], source.name, scale));
        if (const YAML::Node axes = source.root["axes"]; axes && axes.IsMap())
            scene.axes = {{"axes", axes, source.name, scale}};
        mergeEntries(scene.parts, scene, source, "parts", scale, report);
        mergeEntries(scene.objects, scene, source, "objects", 1, report);
    }
    return scene;
}
