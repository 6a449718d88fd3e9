/*
 * Turns the nodes of a scene file into numbers, vectors, names and objects of the scene. A reader
 * that finds the wrong kind of node goes through `complain`, which adds a line to the one report
 * shared with the caller, and then still returns something. The scene is searched for names, and
 * the file's list of left out entries explains why a name may be missing.
 */
#include "engine/scene/value_reader.h"

#include "engine/scene/numbers.h"

void ValueReader::complain(const SceneValue& value, const std::string& what) const {
    // The report has one current file, while each value carries its own, so this has to be set
    // before every line that is added.
    report.file = value.file;
    report.add(value.line(), value.key + ": " + what);
}

void ValueReader::complain(const SceneEntry& entry, const std::string& what) const {
    report.file = entry.file;
    report.add(entry.line, entry.name + ": " + what);
}

void ValueReader::complainOfUnused(const SceneEntry& entry) const {
    for (const SceneValue& value : entry.values) {
        // Call this after everything that reads the entry, or values that are still to be read are
        // told as mistakes.
        if (!value.isUsed) complain(value, "nothing of '" + entry.name + "' is called so");
    }
}

float ValueReader::number(const SceneValue* value, float otherwise) const {
    if (!value) return otherwise;
    const auto number = readNumber(value->node);
    if (!number) complain(*value, "wants a number");
    return number.value_or(otherwise);
}

float ValueReader::above0(const SceneValue* value, float otherwise) const {
    // `otherwise` has to be above 0 itself: it is what comes back for a missing value, and the
    // complaint below needs a value to point at. A node that is no number is told once, by
    // `number`, and then passes.
    const float read = number(value, otherwise);
    if (read > 0) return read;
    complain(*value, "wants a number above 0");
    return otherwise;
}

int ValueReader::wholeNumber(const SceneValue* value, int otherwise) const {
    const float read = number(value, static_cast<float>(otherwise));
    // A fraction is told and then cut off: 2.5 gives 2. The way through float keeps whole numbers
    // exact up to 16777216.
    if (value && read != std::round(read)) complain(*value, "wants a whole number");
    return static_cast<int>(read);
}

bool ValueReader::yesOrNo(const SceneValue* value, bool otherwise) const {
    bool answer = otherwise;
    // A failed decode leaves `answer` as it was, which is `otherwise`.
    if (value && !(value->node.IsScalar() && YAML::convert<bool>::decode(value->node, answer))) {
        complain(*value, "wants yes or no");
    }
    return answer;
}

std::string ValueReader::name(const SceneValue& value) const {
    if (!value.node.IsScalar()) complain(value, "wants a name");
    return value.node.Scalar();
}

Vec3 ValueReader::vector(const SceneValue* value, Vec3 otherwise) const {
    if (!value) return otherwise;
    // The zero vector fills in for numbers that are missing at the end.
    const auto numbers = readNumbers<3>(value->node, Vec3(0));
    if (!numbers) complain(*value, "wants up to three numbers: [forward, up] or [forward, up, left]");
    return numbers.value_or(otherwise);
}

SceneEntry ValueReader::inner(const SceneValue& value) const {
    if (!value.node.IsMap()) complain(value, "wants what belongs to it: {at: [0, 0], ...}");
    return {value.key, value.line(), value.node, value.file, value.scale};
}

Object* ValueReader::object(const SceneValue& value, const std::string& name) const {
    Object* found = nullptr;
    for (const auto& object : scene.objects()) {
        // The search goes on after a hit, since a second object of that name makes it unclear
        // which is meant.
        if (object->name != name) continue;
        if (found) {
            complain(value, "there are several objects called '" + name + "'");
            return nullptr;
        }
        found = object.get();
    }
    if (!found) complain(value, "nothing here is called '" + name + "'" + whereLeftOut(name));
    return found;
}

// Whoever leaves something out of another scene rarely knows what else there wants it.
std::string ValueReader::whereLeftOut(const std::string& name) const {
    for (const SceneEntry& entry : file.leftOut) {
        if (entry.name == name) return "; it is left out in " + entry.file + ':' + std::to_string(entry.line);
    }
    return {};
}
