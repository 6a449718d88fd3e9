// A thing in the scene: a name, a place, and the components that give it behaviour.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/base/maths.h"

class Component;
class Scene;

// Layers that the program tells apart; rays choose by them.
namespace Layer {
constexpr int untouchable = 0;
constexpr int touchable = 8;
constexpr int zone = 9;    // hit by rays, pushes nothing
constexpr int piece = 10;  // the same, for what is only drawn on a part
constexpr bool isSolid(int layer) {
    return layer != zone && layer != piece;
}
}  // namespace Layer

// A place is kept relative to the parent. What was set is read back to the last bit, in the world's terms and
// in the parent's, as long as nothing above it has moved.
class Object {
public:
    Object(Scene& owner, std::string objectName) : name(std::move(objectName)), home(&owner) {}
    ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    std::string name;
    std::string tag;

    Scene& scene() const { return *home; }

    // Its place in the world.
    Vec3 position() const {
        if (!worldKnown) bringUpToDate();
        return worldPlace;
    }
    Quat rotation() const {
        if (!worldKnown) bringUpToDate();
        return worldTurn;
    }
    void setPosition(Vec3 position);
    void setRotation(Quat rotation);
    Vec3 right() const { return rotation() * kRight; }
    Vec3 up() const { return rotation() * kUp; }
    Vec3 forward() const { return rotation() * kForward; }
    Mat4 toWorld() const;

    // Its place in the parent's space.
    Vec3 localPosition() const { return localPlace; }
    Quat localRotation() const { return localTurn; }
    Vec3 localScale() const { return scale; }
    // Each angle in [0, 360): as it was set if angles were set last, else in the form that comes nearest to
    // that.
    Vec3 localEuler() const;
    void setLocalPosition(Vec3 position);
    void setLocalRotation(Quat rotation);
    void setLocalEuler(Vec3 degrees);
    void setLocalScale(Vec3 newScale);
    // Turn towards these local angles by at most `degrees`, along the shortest arc.
    void turnTowards(Vec3 localAngles, float degrees);

    Object* parent() const { return above; }
    // It is that object, or rides on it, maybe by others.
    bool isPartOf(const Object& whole) const;
    // The place in the world stays; null makes it a root of the scene.
    void setParent(Object* newParent);
    int childCount() const { return static_cast<int>(children.size()); }
    // The child at that index, or null.
    Object* child(int index) const;
    const std::vector<Object*>& allChildren() const { return children; }
    // The first object of that name below this one, or null.
    Object* find(std::string_view childName) const;

    // An object shows and runs when it and all above it are active.
    bool activeSelf() const { return active; }
    bool isActive() const { return isOn; }
    void setActive(bool isActive);

    int layer() const { return onLayer; }
    void setLayer(int newLayer);

    // The first component of that type (or of one derived from it), or null.
    template <class T>
    T* get() const;
    // The component of that type at that place in the order of their making, or null.
    template <class T>
    T* get(int index) const;
    template <class T>
    T* add();
    Component* add(std::unique_ptr<Component> component);
    void remove(Component* component);
    const std::vector<std::unique_ptr<Component>>& components() const { return parts; }

    // Raised whenever the place in the world may have changed; physics compares it to know what to bring up
    // to date.
    unsigned moves() const { return moveCount; }

private:
    // The components of a type that was asked for stand in the order of their making, and null after them.
    struct Known {
        const std::type_info* type;
        void* component;
    };
    template <class T>
    void find() const;

    void placeChanged();
    void bringUpToDate() const;
    void spreadActive();

    Scene* home;
    Object* above = nullptr;
    std::vector<Object*> children;
    std::vector<std::unique_ptr<Component>> parts;
    mutable std::vector<Known> known;  // asked for in every step: looking through all parts takes longer
    bool active = true;
    bool isOn = true;  // ... and so are all above it
    int onLayer = Layer::untouchable;

    Vec3 localPlace{0};
    Quat localTurn = kNoRotation;
    Vec3 scale{1};
    Vec3 euler{0};       // as it was set last
    Vec3 askedEuler{0};  // ... before that was brought into [0, 360)
    bool eulerKnown = true;
    mutable std::optional<Vec3> workedOutEuler;  // where it isn't known, since it was asked for

    // The place in the world, worked out when asked for.
    mutable Vec3 worldPlace{0};
    mutable Quat worldTurn = kNoRotation;
    mutable Vec3 worldScale{1};
    mutable bool worldKnown = true;
    unsigned moveCount = 0;
};

template <class T>
inline T* Object::get() const {
    return get<T>(0);
}

template <class T>
inline T* Object::get(int index) const {
    while (true) {
        int left = index;
        for (const Known& each : known) {
            if (each.type == &typeid(T) && (!each.component || left-- == 0))
                return static_cast<T*>(each.component);
        }
        find<T>();
    }
}

template <class T>
void Object::find() const {
    for (const auto& component : parts) {
        if (T* one = dynamic_cast<T*>(component.get())) known.push_back({&typeid(T), one});
    }
    known.push_back({&typeid(T), nullptr});
}

template <class T>
T* Object::add() {
    auto component = std::make_unique<T>();
    T* added = component.get();
    add(std::move(component));
    return added;
}
