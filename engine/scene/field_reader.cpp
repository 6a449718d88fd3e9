#include "engine/scene/field_reader.h"

#include <algorithm>
#include <cctype>

#include "engine/audio/sound.h"
#include "engine/render/material.h"
#include "engine/scene/loader.h"
#include "engine/scene/model_view.h"
#include "engine/scene/numbers.h"

namespace {

const Picture* (*findPicture)(std::string_view) = nullptr;

std::string className(const std::type_info& type) {
    const std::string name = type.name();  // the length, then the name itself
    return name.substr(name.find_first_not_of("0123456789"));
}

}  // namespace

void findPicturesWith(const Picture* (*find)(std::string_view)) {
    findPicture = find;
}

void FieldReader::read(const SceneValue& value, const Field& field) const {
    const auto complain = [&](const std::string& what) { names.complain(value, what); };
    const auto plain = [&](auto* where, const char* wanted) {
        try {
            *where = value.node.as<std::remove_pointer_t<decltype(where)>>();
        } catch (const YAML::Exception&) {
            complain(std::string("wants ") + wanted);
        }
    };
    const auto vector = [&]<int Count>(glm::vec<Count, float>* where) {
        const auto numbers = readNumbers<Count>(value.node, glm::vec<Count, float>(0));
        if (!numbers) return complain("wants " + std::to_string(Count) + " numbers: [0, 0, ...]");
        *where = *numbers;
    };
    const auto named = [&](const auto& item, auto* found, const char* kind) {
        if (!found)
            names.complain(item, std::string("there is no ") + kind + " called '" + item.node.Scalar() + "'");
        return found;
    };
    const auto component = [&](const SceneValue& item, const ComponentSlot& slot) {
        Object* object = names.object(item);
        if (!object) return;
        const auto& all = object->components();
        if (std::none_of(all.begin(), all.end(),
                         [&](const auto& c) { return slot.set(slot.where, c.get()); })) {
            names.complain(item, "'" + object->name + "' is no " + className(*slot.wanted));
        }
    };
    const auto action = [&](const SceneValue& item) -> Action {
        const std::string text = item.node.Scalar();
        const size_t dot = text.find('.');
        const size_t space = std::min(text.find(' '), text.size());
        if (dot == std::string::npos || dot > space) {
            names.complain(item, "wants an operation: \"object.operation argument\"");
            return {};
        }
        Action made{nullptr, text.substr(dot + 1, space - dot - 1),
                    space < text.size() ? text.substr(space + 1) : ""};
        SceneValue owner = item;
        owner.node.reset(YAML::Node(text.substr(0, dot)));
        Object* object = names.object(owner);
        if (!object) return {};
        for (const auto& candidate : object->components()) {
            if (candidate->offers(made.operation)) made.target = candidate.get();
        }
        if (!made.target) {
            names.complain(item, "'" + object->name + "' has no operation '" + made.operation + "'");
        } else if (!made.target->understands(made.operation, made.argument)) {
            names.complain(item, "'" + made.operation + "' can't be told '" + made.argument + "'");
        }
        return made;
    };

    std::visit(
        [&](auto where) {
            using Place = decltype(where);
            if constexpr (std::is_same_v<Place, float*>) {
                const auto number = readNumber(value.node);
                if (!number) return complain("wants a number");
                *where = *number;
            } else if constexpr (std::is_same_v<Place, int*>) {
                plain(where, "a whole number");
            } else if constexpr (std::is_same_v<Place, bool*>) {
                plain(where, "yes or no");
            } else if constexpr (std::is_same_v<Place, std::string*>) {
                plain(where, "a text");
            } else if constexpr (std::is_same_v<Place, Vec2*> || std::is_same_v<Place, Vec4*>) {
                vector(where);
            } else if constexpr (std::is_same_v<Place, Vec3*>) {
                vector(where);
                const bool isAngle = std::string_view(field.name).ends_with("Angle");
                const bool isWhole = *where == wrapEuler(*where);
                if (isAngle && !isWhole) complain("wants angles from 0 to below 360");
            } else if constexpr (std::is_same_v<Place, Curve*>) {
                std::vector<Vec2> points;
                for (const SceneValue& item : value.items()) {
                    const auto point = readNumbers<2>(item.node, Vec2(0));
                    if (!point || (!points.empty() && point->x <= points.back().x)) {
                        return complain("wants points from left to right: [[0, 0], [1, 1]]");
                    }
                    points.push_back(*point);
                }
                *where = Curve(std::move(points));
            } else if constexpr (std::is_same_v<Place, Object**>) {
                *where = names.object(value);
            } else if constexpr (std::is_same_v<Place, std::vector<Object*>*>) {
                *where = names.objects(value);
            } else if constexpr (std::is_same_v<Place, const Clip**>) {
                *where = named(value, findClip(value.node.Scalar()), "sound");
            } else if constexpr (std::is_same_v<Place, Material**>) {
                *where = named(value, findMaterial(value.node.Scalar()), "material");
            } else if constexpr (std::is_same_v<Place, std::vector<Material*>*>) {
                for (const SceneValue& item : value.items()) {
                    where->push_back(named(item, findMaterial(item.node.Scalar()), "material"));
                }
            } else if constexpr (std::is_same_v<Place, const Model**>) {
                *where = names.model(value);
            } else if constexpr (std::is_same_v<Place, const Picture**>) {
                *where = named(value, findPicture ? findPicture(value.node.Scalar()) : nullptr, "picture");
            } else if constexpr (std::is_same_v<Place, std::vector<const Picture*>*>) {
                for (const SceneValue& item : value.items()) {
                    where->push_back(
                        named(item, findPicture ? findPicture(item.node.Scalar()) : nullptr, "picture"));
                }
            } else if constexpr (std::is_same_v<Place, std::vector<Action>*>) {
                for (const SceneValue& item : value.items())
                    where->push_back(action(item));
            } else if constexpr (std::is_same_v<Place, ComponentSlot>) {
                if (!where.isList && value.node.IsSequence()) return complain("wants one name");
                for (const SceneValue& item : value.items())
                    component(item, where);
            } else {
                plain(where, "a list");
            }
        },
        field.place);
}
