// What a scene file can put into a component: the kinds of values, and where each one goes.
#pragma once

#include <limits>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <variant>
#include <vector>

#include "engine/base/curve.h"
#include "engine/base/maths.h"

class Component;
class Object;
struct Action;
struct Clip;
struct Material;
struct Model;
struct Picture;

// A pointer, or a list of pointers, to components of one class, or to what such components can do.
struct ComponentSlot {
    void* where;
    bool isList;
    // Put a component in (or append it to the list); false when it is of another class.
    bool (*set)(void* where, Component* component);
    std::vector<Component*> (*get)(const void* where);
    const std::type_info* wanted;
};

// The numbers that make sense in a field; without one it takes any.
struct Range {
    float least = std::numeric_limits<float>::lowest();
    float most = std::numeric_limits<float>::max();
    bool isLeastOut = false;  // it has to be more than that

    bool holds(float number) const {
        return (isLeastOut ? number > least : number >= least) && number <= most;
    }
    // "a number from 0 up to 1"
    std::string told() const;
};
inline constexpr Range kShare{0, 1};
inline constexpr Range kSomeShare{0, 1, true};
inline constexpr Range kFrom0{0};
inline constexpr Range kAbove0{0, std::numeric_limits<float>::max(), true};

class Field {
public:
    using Place =
        std::variant<float*, int*, bool*, std::string*, Vec2*, Vec3*, Vec4*, Curve*, Object**,
                     std::vector<Object*>*, const Clip**, Material**, std::vector<Material*>*, const Model**,
                     const Picture**, std::vector<const Picture*>*, std::vector<float>*,
                     std::vector<std::string>*, std::vector<Action>*, ComponentSlot>;

    const char* name;
    Place place;
    bool required;
    const char* part = "";  // what most scenes call that which it points to
    Range range;            // of each of its numbers

    template <class T>
    Field(const char* fieldName, T* where, bool isRequired, const char* usualPart = "")
        : name(fieldName), place(placeOf(where)), required(isRequired), part(usualPart) {}
    template <class T>
    Field(const char* fieldName, T* where, bool isRequired, const Range& itsRange)
        : name(fieldName), place(placeOf(where)), required(isRequired), range(itsRange) {}

    // Whether it points to one object or component of the scene.
    bool isReference() const {
        const auto* slot = std::get_if<ComponentSlot>(&place);
        return std::holds_alternative<Object**>(place) || (slot && !slot->isList);
    }

private:
    template <class T>
    static Place placeOf(T* where) {
        if constexpr (std::is_constructible_v<Place, T*>) {
            return where;
        } else {
            return slotOf(where);
        }
    }
    template <class T>
    static ComponentSlot slotOf(T** where) {
        return {where, false,
                [](void* slot, Component* component) {
                    return (*static_cast<T**>(slot) = dynamic_cast<T*>(component)) != nullptr;
                },
                [](const void* slot) -> std::vector<Component*> {
                    return {dynamic_cast<Component*>(*static_cast<T* const*>(slot))};
                },
                &typeid(T)};
    }
    template <class T>
    static ComponentSlot slotOf(std::vector<T*>* where) {
        return {where, true,
                [](void* slot, Component* component) {
                    T* fitting = dynamic_cast<T*>(component);
                    if (fitting) static_cast<std::vector<T*>*>(slot)->push_back(fitting);
                    return fitting != nullptr;
                },
                [](const void* slot) -> std::vector<Component*> {
                    std::vector<Component*> all;
                    for (T* one : *static_cast<const std::vector<T*>*>(slot))
                        all.push_back(dynamic_cast<Component*>(one));
                    return all;
                },
                &typeid(T)};
    }
};
