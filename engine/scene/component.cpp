/*
 * Keeps a table of component classes, filled by `ComponentClass` objects, and makes new parts from
 * it by name or by the type of an existing part. The rest is what parts share: required fields,
 * operations called by name, and calls put off to a later step, which wait in the scene's list
 * under their owner.
 */
#include "engine/scene/component.h"

#include <algorithm>
#include <map>
#include <typeindex>

#include "engine/scene/scene.h"

namespace {

using Maker = std::unique_ptr<Component> (*)();

struct Classes {
    std::map<std::string, Maker, std::less<>> byName;
    std::map<std::type_index, Maker> byType;
};

// Filled while the program starts, so it has to exist before the first class announces itself.
Classes& classes() {
    static Classes all;
    return all;
}

}  // namespace

ComponentClass::ComponentClass(const char* name, const std::type_info& type, Maker make) {
    // A name that is already there keeps its first maker.
    classes().byName.emplace(name, make);
    classes().byType.emplace(type, make);
}

std::unique_ptr<Component> makeComponent(std::string_view className) {
    const auto found = classes().byName.find(className);
    return found == classes().byName.end() ? nullptr : found->second();
}

std::unique_ptr<Component> makeAnother(const Component& pattern) {
    // `typeid` gives the pattern's real class, not `Component`. For a class that never announced
    // itself, `at` throws `std::out_of_range`.
    return classes().byType.at(typeid(pattern))();
}

void Component::needs(std::initializer_list<const char*> names) {
    for (const std::string_view name : names) {
        for (Field& field : declared)
            field.required |= field.name == name;
    }
}

bool Component::offers(std::string_view operation) const {
    return std::any_of(offered.begin(), offered.end(),
                       [&](const Offer& offer) { return offer.name == operation; });
}

bool Component::understands(std::string_view operation, const std::string& argument) const {
    return std::any_of(offered.begin(), offered.end(), [&](const Offer& offer) {
        return offer.name == operation && offer.understands(argument);
    });
}

bool Component::perform(std::string_view operation, const std::string& argument) {
    for (const Offer& offer : offered) {
        if (offer.name != operation) continue;
        // Only the first offer of that name is called, and the argument is not checked here: ask
        // `understands` before.
        offer.call(argument);
        return true;
    }
    return false;
}

void Component::callLater(float seconds, std::function<void()> call) {
    Scene& scene = object->scene();
    // At least one step, so that even a wait of 0 does not fall due in the current one.
    const long wait = std::max(1L, std::lround(seconds / kFrameTime));
    scene.laterCalls.push_back({this, scene.steps + wait, std::move(call)});
}

bool Component::isCallPending() const {
    const auto& calls = object->scene().laterCalls;
    return std::any_of(calls.begin(), calls.end(), [&](const auto& call) { return call.owner == this; });
}
