/*
 * Owns the objects of a scene, copies patterns and drives the components step by step. A new
 * component enters the lists in add, gets created() at once or when building ends, and
 * sceneStart() at the next round in which it is enabled and active. Each step then runs the
 * physics updates, the bodies, the frame and late updates and the calls that are due, and only at
 * its end frees what destroy has queued. Since components may come and go during all this, the
 * walks go by index and forget leaves null in the lists, which later sweeps take out.
 */
#include "engine/scene/scene.h"

#include <algorithm>
#include <map>

#include "engine/scene/physics.h"
#include "engine/scene/sight.h"

// The order of the three entries matters: step picks them by index, 0 before the bodies move, 1
// and 2 after.
Scene::Scene()
    : bodies(std::make_unique<Physics>()),
      eyes(std::make_unique<Sight>(*this)),
      updates{{{&Component::hasPhysicsUpdate, &Component::physicsUpdate, {}},
               {&Component::hasFrameUpdate, &Component::frameUpdate, {}},
               {&Component::hasLateUpdate, &Component::lateUpdate, {}}}} {}

Scene::~Scene() {
    all.clear();  // while everything that components say goodbye to is still there
}

Object* Scene::create(std::string name, Object* parent) {
    all.push_back(std::make_unique<Object>(*this, std::move(name)));
    Object* made = all.back().get();
    made->setParent(parent);
    return made;
}

namespace {

// Which object or component of a copy stands for which one of the pattern.
struct Counterparts {
    std::map<const Object*, Object*> objects;
    std::map<const Component*, Component*> components;

    // What has no counterpart lies outside the pattern, so the copy goes on pointing at the same
    // thing as the pattern does.
    Object* of(Object* original) const {
        const auto found = objects.find(original);
        return found == objects.end() ? original : found->second;
    }
    Component* of(Component* original) const {
        const auto found = components.find(original);
        return found == components.end() ? original : found->second;
    }
};

void copyObjects(Scene& scene, const Object& pattern, Object* parent, Counterparts& made) {
    Object* copy = scene.create(pattern.name, parent);
    made.objects[&pattern] = copy;
    copy->tag = pattern.tag;
    copy->setLayer(pattern.layer());
    copy->setActive(pattern.activeSelf());
    copy->setLocalScale(pattern.localScale());
    copy->setLocalPosition(pattern.localPosition());
    copy->setLocalRotation(pattern.localRotation());
    for (const auto& component : pattern.components()) {
        // Only made here, not filled: a field may point to an object further down the tree that
        // has no copy yet. copyFields follows when all of them exist.
        made.components[component.get()] = copy->add(makeAnother(*component));
    }
    // By index: the copy may have become a child of the pattern itself.
    const int children = pattern.childCount();
    for (int i = 0; i < children; ++i) {
        // When the copy was hung on the pattern itself, it is among these children; without the
        // check it would be copied into itself without end.
        if (pattern.child(i) != copy) copyObjects(scene, *pattern.child(i), copy, made);
    }
}

void copyFields(const Component& from, Component& to, const Counterparts& made) {
    for (size_t i = 0; i < from.fields().size(); ++i) {
        const Field::Place& target = to.fields()[i].place;
        std::visit(
            [&](auto source) {
                using Place = decltype(source);
                // Both components are of the same class, so the field at one index has the same
                // kind of place on both sides; std::get would throw if it had not.
                const Place place = std::get<Place>(target);
                if constexpr (std::is_same_v<Place, ComponentSlot>) {
                    for (Component* component : source.get(source.where)) {
                        if (component) place.set(place.where, made.of(component));
                    }
                } else if constexpr (std::is_same_v<Place, Object**>) {
                    *place = made.of(*source);
                } else if constexpr (std::is_same_v<Place, std::vector<Object*>*>) {
                    place->clear();
                    for (Object* object : *source)
                        place->push_back(made.of(object));
                } else if constexpr (std::is_same_v<Place, std::vector<Action>*>) {
                    *place = *source;
                    // An action aimed at something within the pattern has to act on the copy's own
                    // counterpart, not on the pattern.
                    for (Action& action : *place)
                        action.target = made.of(action.target);
                } else {
                    *place = *source;
                }
            },
            from.fields()[i].place);
    }
}

}  // namespace

Object* Scene::copy(const Object& pattern, Object* parent) {
    // A copy made while something else is being built leaves the building open, so created() waits
    // for the outer endBuilding.
    const bool wasBuilding = isBuilding;
    beginBuilding();
    Counterparts made;
    copyObjects(*this, pattern, parent, made);
    for (const auto& [from, to] : made.components) {
        copyFields(*from, *to, made);
        to->enabled = from->enabled;
        // Carries over state that is not among the fields, such as whether a RigidBody is
        // kinematic.
        to->takeFrom(*from);
    }
    if (!wasBuilding) endBuilding();
    return made.objects[&pattern];
}

void Scene::endBuilding() {
    isBuilding = false;
    // The list is set aside and building is already off, so a component added from within
    // created() gets its own call at once and does not disturb this loop.
    const std::vector<Component*> born = std::move(unborn);
    unborn.clear();
    for (Component* component : born)
        component->created();
}

// Only queued: the object keeps running until removeDestroyed at the end of the step.
void Scene::destroy(Object* object) {
    doomed.push_back(object);
}

Object* Scene::find(std::string_view name) const {
    for (const auto& object : all) {
        if (object->name == name) return object.get();
    }
    return nullptr;
}

void Scene::add(Component* component) {
    ++changeCount;
    known.clear();
    running.push_back(component);
    for (Updated& updated : updates)
        updated.all.push_back(component);
    newcomers.push_back(component);
    if (auto* collider = dynamic_cast<Collider*>(component)) bodies->add(collider);
    if (auto* body = dynamic_cast<RigidBody*>(component)) bodies->add(body);
    // Last of all, so that created() finds the component in the lists and known to the physics.
    if (isBuilding) {
        unborn.push_back(component);
    } else {
        component->created();
    }
}

void Scene::updateLast(Component& component) {
    known.clear();
    const auto putLast = [&](std::vector<Component*>& components) {
        const auto place = std::ranges::find(components, &component);
        // Moves it to the end and keeps the order of the rest: a, b, c, d with b put last becomes
        // a, c, d, b. A list that run has already dropped it from stays as it is.
        if (place != components.end()) std::rotate(place, place + 1, components.end());
    };
    putLast(running);
    for (Updated& updated : updates)
        putLast(updated.all);
}

void Scene::forget(Component* component) {
    ++changeCount;
    known.clear();
    hasGone = true;
    // The lists may be in the middle of being walked, so places are emptied, not taken out.
    std::ranges::replace(running, component, nullptr);
    std::ranges::replace(newcomers, component, nullptr);
    for (Updated& updated : updates)
        std::ranges::replace(updated.all, component, nullptr);
    std::erase(unborn, component);
    for (LaterCall& call : laterCalls) {
        if (call.owner == component) call.owner = nullptr;
    }
    if (auto* collider = dynamic_cast<Collider*>(component)) bodies->remove(collider);
    if (auto* body = dynamic_cast<RigidBody*>(component)) bodies->remove(body);
}

void Scene::startNewcomers() {
    // A start may make further components; they start in the same round.
    for (size_t i = 0; i < newcomers.size(); ++i) {
        Component* component = newcomers[i];
        // One that is disabled or inactive keeps its place and is tried again in the next round.
        if (!component || !component->enabled || !component->object->isActive()) continue;
        newcomers[i] = nullptr;
        component->sceneStart();
    }
    std::erase(newcomers, nullptr);
}

void Scene::run(Updated& updated) {
    bool isOver = false;  // for some of them
    for (size_t i = 0; i < updated.all.size(); ++i) {
        Component* component = updated.all[i];
        // A component without this kind of update is dropped from this list at its first visit, so
        // later steps don't pass over it again. One that is merely disabled stays, as it may be
        // enabled later.
        if (component && component->*updated.has) {
            if (component->enabled && component->object->isActive()) (component->*updated.call)();
        } else {
            updated.all[i] = nullptr;
            isOver = true;
        }
    }
    if (isOver) std::erase(updated.all, nullptr);
}

void Scene::runLaterCalls() {
    for (size_t i = 0; i < laterCalls.size(); ++i) {
        // A call due at step 12 is passed over at 11 and runs at 12.
        if (!laterCalls[i].owner || laterCalls[i].due > steps) continue;
        // The call is over before it runs: it may ask for another one, or whether one is pending.
        const auto call = std::move(laterCalls[i].call);
        laterCalls[i].owner = nullptr;
        call();
    }
    std::erase_if(laterCalls, [](const LaterCall& call) { return !call.owner; });
}

void Scene::step() {
    startNewcomers();
    ++steps;
    run(updates[0]);
    bodies->step();
    run(updates[1]);
    run(updates[2]);
    runLaterCalls();
    removeDestroyed();
    // Swept after removeDestroyed, so that the places emptied by the removal go as well.
    if (std::exchange(hasGone, false)) std::erase(running, nullptr);
}

void Scene::removeDestroyed() {
    // The list grows while it is walked, so children of children are reached too; the search keeps
    // a child that is already queued from being added twice.
    for (size_t i = 0; i < doomed.size(); ++i) {
        Object* object = doomed[i];
        for (Object* child : object->allChildren()) {
            if (std::find(doomed.begin(), doomed.end(), child) == doomed.end()) doomed.push_back(child);
        }
    }
    if (doomed.empty()) return;
    // Set aside before anything is freed, so a destroy called during the removal goes into the
    // emptied queue and waits for the next step.
    const std::vector<Object*> gone = std::move(doomed);
    doomed.clear();
    // The physics lets go of the objects while they still exist; the erase below frees them.
    for (const Object* object : gone)
        bodies->forget(*object);
    std::erase_if(all, [&](const auto& object) {
        return std::find(gone.begin(), gone.end(), object.get()) != gone.end();
    });
}

void Scene::tellFocus(bool hasFocus) {
    startNewcomers();  // a window may lose it before the first step
    for (size_t i = 0; i < running.size(); ++i) {
        Component* component = running[i];
        if (component && component->enabled && component->object->isActive())
            component->onFocusChanged(hasFocus);
    }
}

float Scene::randomBetween(float from, float to) {
    // The library's own distributions differ from one to the next.
    return from + (to - from) * (static_cast<float>(chance() >> 8) / static_cast<float>(1u << 24));
}
