// The base of every behaviour in a scene, and the fields that scene files fill by name.
#pragma once

#include <charconv>
#include <concepts>
#include <functional>
#include <optional>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/scene/field.h"
#include "engine/scene/object.h"

class Collider;

// Two bodies touch: what the other one is, and how fast they meet.
struct Contact {
    Object* other = nullptr;
    Vec3 relativeVelocity{0};
};

class Component {
public:
    Component() = default;
    virtual ~Component() = default;
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;

    // The object that carries it; set from `created` on.
    Object* object = nullptr;
    bool enabled = true;

    // Once, when the object and all its fields are ready, before any scene start.
    virtual void created() {}
    // Once, before that, while the weapon still stands as it is drawn: for what follows from how its parts
    // lie.
    virtual void measure() {}
    // Once, before the first frame in which it is enabled and its object active.
    virtual void sceneStart() {}
    // Every physics step, then every frame: each 1/60 s. An override doesn't call these three: that would
    // tell the scene that there is nothing to update.
    virtual void physicsUpdate() { hasPhysicsUpdate = false; }
    virtual void frameUpdate() { hasFrameUpdate = false; }
    // After every frame update: for what only follows others.
    virtual void lateUpdate() { hasLateUpdate = false; }
    virtual void onContactEnter(const Contact&) {}
    virtual void onContactStay(const Contact&) {}
    virtual void onContactExit(const Contact&) {}
    // A collider came into, or left, a trigger on this object.
    virtual void onTriggerEnter(Collider&) {}
    virtual void onTriggerExit(Collider&) {}
    virtual void onFocusChanged(bool /*hasFocus*/) {}

    // Look for mistakes in the scene that only this class can know; tell them with `report`.
    using Complaint = std::function<void(const std::string& what)>;
    virtual void check(const Complaint& /*report*/) {}

    // Words of its own that a class understands, beyond its fields: all else that a scene says of the object,
    // line by line in the order of writing, once the whole scene is there.
    virtual bool hasOwnWords() const { return false; }
    virtual void read(const std::string& /*name*/, const std::string& /*said*/, const Complaint& /*report*/) {
    }

    // Run `call` after so many seconds of the scene's time, unless the component goes first.
    void callLater(float seconds, std::function<void()> call);
    bool isCallPending() const;

    // Do what a button asks for by name, with the text it gives along. False when this class offers no such
    // thing.
    bool perform(std::string_view operation, const std::string& argument);
    bool offers(std::string_view operation) const;
    // Whether that operation can do something with the text.
    bool understands(std::string_view operation, const std::string& argument) const;

    // Take over what makes the pattern what it is. All fields come over by themselves, before this is called.
    virtual void takeFrom(const Component& /*pattern*/) {}

    const std::vector<Field>& fields() const { return declared; }
    // Fields of a base class, optional there, that this class can't do without.
    void needs(std::initializer_list<const char*> names);
    // So many colliders the object has to have, for this class switches them one by one.
    void needsColliders(int count) { collidersNeeded = count; }
    int collidersNeeded = 0;

protected:
    // In the constructor: make an operation known to buttons. It takes nothing, or one text, number or flag.
    template <class Class>
    void offer(const char* name, void (Class::*operation)()) {
        offered.push_back(
            {name, [this, operation](const std::string&) { (static_cast<Class*>(this)->*operation)(); },
             [](const std::string& text) { return text.empty(); }});
    }
    template <class Class, class Argument>
    void offer(const char* name, void (Class::*operation)(Argument)) {
        using Value = std::decay_t<Argument>;
        offered.push_back({name,
                           [this, operation](const std::string& text) {
                               if (const auto value = fromText<Value>(text))
                                   (static_cast<Class*>(this)->*operation)(*value);
                           },
                           [](const std::string& text) { return fromText<Value>(text).has_value(); }});
    }

    template <class T>
    T declare(const char* name, T& where) {
        declared.push_back({name, &where, true});
        return T();
    }
    template <class T>
    T declare(const char* name, T& where, const Range& range) {
        declared.push_back({name, &where, true, range});
        return T();
    }
    template <class T, class Default>
    requires(!std::same_as<std::decay_t<Default>, Range>) T
        declare(const char* name, T& where, Default&& otherwise, const Range& range = {}) {
        declared.push_back({name, &where, false, range});
        return T(std::forward<Default>(otherwise));
    }
    template <class T>
    T* declarePart(const char* name, T*& where, const char* part) {
        declared.push_back({name, &where, true, part});
        return nullptr;
    }
    template <class T>
    T* declarePart(const char* name, T*& where, const char* part, std::nullptr_t) {
        declared.push_back({name, &where, false, part});
        return nullptr;
    }

private:
    friend class Scene;

    // Most classes leave an update as it is here; those aren't asked again.
    bool hasPhysicsUpdate = true;
    bool hasFrameUpdate = true;
    bool hasLateUpdate = true;

    struct Offer {
        const char* name;
        std::function<void(const std::string&)> call;
        bool (*understands)(const std::string&);
    };
    template <class T>
    static std::optional<T> fromText(const std::string& text) {
        if constexpr (std::is_same_v<T, std::string>) {
            return text;
        } else if constexpr (std::is_same_v<T, bool>) {
            const bool isYes = text == "true";  // a toggle without an argument tells its state
            return isYes || text.empty() || text == "false" ? std::optional(isYes) : std::nullopt;
        } else {
            int number = 0;
            const char* end = text.data() + text.size();
            const bool isNumber = std::from_chars(text.data(), end, number).ptr == end && !text.empty();
            return isNumber ? std::optional(static_cast<T>(number)) : std::nullopt;
        }
    }

    std::vector<Field> declared;
    std::vector<Offer> offered;
};

// What a widget does when it is used: an operation of some component, by name. Scene files write
// "display.actionPause" or "menu.showLeaderBoards da".
struct Action {
    Component* target = nullptr;
    std::string operation;
    std::string argument;

    void run() const { target->perform(operation, argument); }
};

// A value that scene files set, by its own name:
//   FIELD(Object*, closedBounds);      must be given
//   FIELD(float, lifetime, 0.05f);     may be given
// and for numbers, of which most make sense only within limits:
//   FIELD(float, recoilSpeed, kAbove0);
//   FIELD(float, lifetime, 0.05f, kAbove0);
#define FIELD(type, name, ...) type name = declare(#name, name __VA_OPT__(, ) __VA_ARGS__)
// The same for a part that most scenes call by another name than the field's. They need not write it then:
//   PART(Slide*, slideObj, "boltCarrier");             must be there
//   PART(Slide*, slideObj, "boltCarrier", nullptr);    may be there
#define PART(type, name, ...) type name = declarePart(#name, name, __VA_ARGS__)

// Makes a component by the name of its class, or null when no class bears it.
std::unique_ptr<Component> makeComponent(std::string_view className);
// Makes another component of the same class, with every field at its default.
std::unique_ptr<Component> makeAnother(const Component& pattern);

struct ComponentClass {
    ComponentClass(const char* name, const std::type_info& type, std::unique_ptr<Component> (*make)());
};

// In the .cpp file of each class that scene files name.
#define COMPONENT(Type)                          \
    static const ComponentClass announced##Type( \
        #Type, typeid(Type), []() -> std::unique_ptr<Component> { return std::make_unique<Type>(); })
