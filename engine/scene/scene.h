// A scene: its objects, and the one clock that moves them all.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

class Physics;
class Sight;

// Everything runs in steps of this length, whatever the display does: the same input gives the same result.
constexpr float kFrameTime = 1.0f / 60;

class Scene {
public:
    Scene();
    ~Scene();
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;

    Object* create(std::string name, Object* parent = nullptr);
    // A copy of an object with all below it and with the values of all fields; what points into the pattern
    // points into the copy.
    Object* copy(const Object& pattern, Object* parent);
    // From now on that one is updated after all others that run now.
    void updateLast(Component& component);
    // The object goes, with all below it, at the end of the running step.
    void destroy(Object* object);

    // The first object of that name, or null.
    Object* find(std::string_view name) const;
    // The first component of that type, or null.
    template <class T>
    T* findOne() const;
    const std::vector<std::unique_ptr<Object>>& objects() const { return all; }

    // One step of 1/60 s: scene starts that are due, the physics step and its callbacks, contacts, then the
    // frame.
    void step();
    // Millimetres in one unit, as its weapon is drawn.
    float scale = 1;
    // Seconds since the scene began.
    float time() const { return static_cast<float>(steps) * kFrameTime; }
    void tellFocus(bool hasFocus);

    // A chance number between the two, evenly spread. The same seed gives the same numbers.
    float randomBetween(float from, float to);
    void setSeed(unsigned seed) { chance.seed(seed); }

    Physics& physics() { return *bodies; }
    const Sight& sight() const { return *eyes; }
    // Raised whenever an object gets another parent, or a component comes or goes.
    unsigned changes() const { return changeCount; }
    // Raised whenever the place of any object may have changed.
    unsigned moves() const { return moveCount; }

    // While a scene is being put together no component is told that it has been created; the second call
    // tells all.
    void beginBuilding() { isBuilding = true; }
    void endBuilding();

private:
    friend class Object;
    friend class Component;

    struct LaterCall {
        Component* owner;
        long due;  // the step
        std::function<void()> call;
    };

    void add(Component* component);
    void forget(Component* component);
    void startNewcomers();
    // Those that have that update; which of them do shows when they are first asked.
    struct Updated {
        bool Component::*has;
        void (Component::*call)();
        std::vector<Component*> all;  // in the order of their making; null where one has gone
    };
    static void run(Updated& updated);
    void runLaterCalls();
    void removeDestroyed();

    std::unique_ptr<Physics> bodies;
    std::unique_ptr<Sight> eyes;
    std::vector<std::unique_ptr<Object>> all;
    std::vector<Component*> running;  // in the order of their making; null where one has gone
    // What `findOne` has found since one came or went.
    struct Known {
        const std::type_info* type;
        void* component;
    };
    mutable std::vector<Known> known;
    std::array<Updated, 3> updates;     // in each physics step, each frame, and after that
    std::vector<Component*> newcomers;  // wait for their scene start
    std::vector<Component*> unborn;     // made while building
    std::vector<LaterCall> laterCalls;
    std::vector<Object*> doomed;
    long steps = 0;
    unsigned changeCount = 0;
    unsigned moveCount = 0;
    bool isBuilding = false;
    bool hasGone = false;  // a component
    std::mt19937 chance{1};
};

template <class T>
inline T* Scene::findOne() const {
    for (const Known& each : known) {
        if (each.type == &typeid(T)) return static_cast<T*>(each.component);
    }
    T* found = nullptr;
    for (size_t i = 0; i < running.size() && !found; ++i)
        found = dynamic_cast<T*>(running[i]);
    known.push_back({&typeid(T), found});
    return found;
}
