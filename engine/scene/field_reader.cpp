/*
 * Turns one value of a scene file into what a component's field holds. FieldReader::read sends the
 * field's place to a Reading, which picks the overload for that kind of place. Plain values are
 * parsed from the YAML node, while names are looked up through Names or among the clips, materials
 * and pictures. What doesn't fit is told through `complain` and reading goes on. The picture
 * lookup is shared by all readers and has to be set with findPicturesWith before pictures are
 * read.
 */
#include "engine/scene/field_reader.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "engine/audio/sound.h"
#include "engine/base/text.h"
#include "engine/render/material.h"
#include "engine/scene/loader.h"
#include "engine/scene/model_view.h"
#include "engine/scene/numbers.h"

namespace {

const Picture* (*findPicture)(std::string_view) = nullptr;

// "8Collider" gives "Collider". This relies on type names that begin with their length, as GCC and
// Clang write them.
std::string className(const std::type_info& type) {
    const std::string name = type.name();  // the length, then the name itself
    return name.substr(name.find_first_not_of("0123456789"));
}

// One value on its way into a field, with an overload for each kind of place.
class Reading {
public:
    Reading(const FieldReader::Names& sceneNames, const SceneValue& said, const Field& wanted)
        : names(sceneNames), value(said), field(wanted) {}

    // A number that doesn't fit is told by readLimited, and the field keeps what it held.
    void operator()(float* where) const {
        if (const auto number = readLimited(value)) *where = *number;
    }
    void operator()(int* where) const {
        const auto number = readLimited(value);
        // 3.0 passes and 2.5 is told. The range has been checked by then, so a bad number is told
        // only once.
        if (number && *number != std::round(*number)) return complain("wants a whole number");
        if (number) *where = static_cast<int>(*number);
    }
    void operator()(bool* where) const { readPlain(where, "yes or no"); }
    void operator()(std::string* where) const { readPlain(where, "a text"); }
    void operator()(std::vector<float>* where) const {
        for (const SceneValue& item : value.items())
            where->push_back(readLimited(item).value_or(0));
    }
    void operator()(std::vector<std::string>* where) const { readPlain(where, "a list"); }

    void operator()(Vec2* where) const { readVector(where); }
    void operator()(Vec4* where) const { readVector(where); }
    void operator()(Vec3* where) const {
        readVector(where);
        const bool isAngle = std::string_view(field.name).ends_with("Angle");
        // The vector is stored before this check: an angle outside the limits is told, yet stays
        // in the field.
        if (isAngle && *where != wrapEuler(*where)) complain("wants angles from 0 to below 360");
    }
    void operator()(Curve* where) const;

    void operator()(Object** where) const { *where = names.object(value); }
    void operator()(std::vector<Object*>* where) const { *where = names.objects(value); }
    void operator()(const Model** where) const { *where = names.model(value); }
    void operator()(const Clip** where) const {
        *where = called(value, findClip(value.node.Scalar()), "sound");
    }
    void operator()(Material** where) const { *where = material(value); }
    void operator()(std::vector<Material*>* where) const {
        for (const SceneValue& item : value.items())
            where->push_back(material(item));
    }
    void operator()(const Picture** where) const { *where = picture(value); }
    void operator()(std::vector<const Picture*>* where) const {
        for (const SceneValue& item : value.items())
            where->push_back(picture(item));
    }
    void operator()(std::vector<Action>* where) const {
        for (const SceneValue& item : value.items())
            where->push_back(action(item));
    }
    void operator()(const ComponentSlot& slot) const;

private:
    void complain(const std::string& what) const { names.complain(value, what); }

    // A number such as the field takes. Else that is told.
    std::optional<float> readLimited(const SceneValue& said) const {
        const auto number = readNumber(said.node);
        if (number && field.range.holds(*number)) return number;
        names.complain(said, "wants " + (number ? field.range.told() : "a number"));
        return std::nullopt;
    }
    template <class T>
    void readPlain(T* where, const char* wanted) const {
        // `as` throws before anything is assigned, so a value of the wrong kind leaves the field
        // as it was.
        try {
            *where = value.node.as<T>();
        } catch (const YAML::Exception&) {
            complain(std::string("wants ") + wanted);
        }
    }
    template <int Count>
    void readVector(glm::vec<Count, float>* where) const {
        const auto numbers = readNumbers<Count>(value.node, glm::vec<Count, float>(0));
        if (!numbers) return complain("wants " + std::to_string(Count) + " numbers: [0, 0, ...]");
        *where = *numbers;
    }

    // What has been looked up by its name; told when there is none.
    template <class T>
    T* called(const SceneValue& name, T* found, const char* kind) const {
        if (!found)
            names.complain(name, std::string("there is no ") + kind + " called '" + name.node.Scalar() + "'");
        return found;
    }
    Material* material(const SceneValue& name) const {
        return called(name, findMaterial(name.node.Scalar()), "material");
    }
    const Picture* picture(const SceneValue& name) const {
        // Until findPicturesWith has been called there is no lookup, and every picture name is
        // told as unknown.
        return called(name, findPicture ? findPicture(name.node.Scalar()) : nullptr, "picture");
    }
    Action action(const SceneValue& said) const;

    const FieldReader::Names& names;
    const SceneValue& value;
    const Field& field;
};

void Reading::operator()(Curve* where) const {
    // Points gather here first, so that one bad point leaves the whole field untouched. Each x has
    // to be above the last: [[0, 0], [0, 1]] is refused. The field's range limits only y.
    std::vector<Vec2> points;
    for (const SceneValue& item : value.items()) {
        const auto point = readNumbers<2>(item.node, Vec2(0));
        if (!point || (!points.empty() && point->x <= points.back().x))
            return complain("wants points from left to right: [[0, 0], [1, 1]]");
        if (!field.range.holds(point->y))
            return names.complain(item, "wants " + field.range.told() + " after each place");
        points.push_back(*point);
    }
    *where = Curve(std::move(points));
}

void Reading::operator()(const ComponentSlot& slot) const {
    if (!slot.isList && value.node.IsSequence()) return complain("wants one name");
    for (const SceneValue& item : value.items()) {
        const Object* object = names.object(item);
        if (!object) continue;
        const auto takes = [&](const auto& component) { return slot.set(slot.where, component.get()); };
        // none_of stops at the first component that fits, and it has to: for a single pointer,
        // `set` writes null whenever the class is wrong, so asking the next component would wipe
        // out the hit.
        if (std::ranges::none_of(object->components(), takes))
            names.complain(item, "'" + object->name + "' is no " + className(*slot.wanted));
    }
}

Action Reading::action(const SceneValue& said) const {
    const std::string text = said.node.Scalar();
    const size_t dot = text.find('.');
    // Without an argument this is the text's length, which lets the cuts below work for both
    // forms. "menu.showLeaderBoards da" has its dot at 4 and its space at 21, so the operation is
    // the 16 letters from 5 on and the argument is "da".
    const size_t space = std::min(text.find(' '), text.size());
    // A dot after the space belongs to the argument and names no object.
    if (dot == std::string::npos || dot > space) {
        names.complain(said, "wants an operation: \"object.operation argument\"");
        return {};
    }
    Action made{nullptr, text.substr(dot + 1, space - dot - 1),
                space < text.size() ? text.substr(space + 1) : ""};
    SceneValue owner = said;
    // Copies of a YAML node share their content. `reset` points only this copy at a new node,
    // where an assignment would change the scene's own value too.
    owner.node.reset(YAML::Node(text.substr(0, dot)));
    const Object* object = names.object(owner);
    if (!object) return {};
    // When several components offer the operation, the last one gets it.
    for (const auto& candidate : object->components()) {
        if (candidate->offers(made.operation)) made.target = candidate.get();
    }
    if (!made.target) {
        names.complain(said, "'" + object->name + "' has no operation '" + made.operation + "'");
    } else if (!made.target->understands(made.operation, made.argument)) {
        names.complain(said, "'" + made.operation + "' can't be told '" + made.argument + "'");
    }
    return made;
}

}  // namespace

// kFrom0 gives "a number from 0 up", kAbove0 "a number above 0", kShare "a number from 0 to 1" and
// kSomeShare "a number above 0, up to 1".
std::string Range::told() const {
    const bool hasEnd = most < std::numeric_limits<float>::max();
    const std::string from = (isLeastOut ? "a number above " : "a number from ") + toText(least);
    if (!hasEnd) return from + (isLeastOut ? "" : " up");
    return from + (isLeastOut ? ", up to " : " to ") + toText(most);
}

void findPicturesWith(const Picture* (*find)(std::string_view)) {
    findPicture = find;
}

// A new kind in Field::Place needs its own overload in Reading, or this doesn't compile.
void FieldReader::read(const SceneValue& value, const Field& field) const {
    std::visit(Reading(names, value, field), field.place);
}
