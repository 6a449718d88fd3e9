// What is seen along a ray: the things that are drawn, to the last triangle.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/scene/balls.h"
#include "engine/scene/model_view.h"

class TriangleTree;

// How far along a ray something of an object, or of what it carries, is drawn: the nearest. Nothing else is
// in the way.
std::optional<float> distanceTo(const Object& object, const Ray& ray);

class Sight {
public:
    explicit Sight(const Scene& itsScene) : scene(itsScene) {}

    struct Seen {
        Object* object = nullptr;
        const Material* material = nullptr;  // with which it is drawn there
        float distance = 0;
    };
    // The nearest first, up to the first one that hides all behind it.
    std::vector<Seen> along(const Ray& ray) const { return meeting(ray, false); }
    // All that the ray meets, also what is hidden.
    std::vector<Seen> through(const Ray& ray) const { return meeting(ray, true); }
    // How far along the ray something is drawn of an object or of what is on it, hidden or not.
    std::optional<float> distanceTo(const Object& object, const Ray& ray) const;
    // Whether there is any. Who looks for one object asks this first: it takes far less time.
    bool meets(const Ray& ray, const Object& object) const;
    // Whether something hides what lies so far along the ray. The object and what is on it count for nothing.
    bool isHidden(const Ray& ray, float distance, const Object& object) const;
    // Whether anything could hide some of the object and what is on it from an eye there. Only their boxes
    // are looked at: that takes no time, and mostly spares all rays.
    bool mayBeHidden(const Object& object, Vec3 eye) const;
    // Around all that is drawn of an object and what is on it.
    Box boundsOf(const Object& object) const;

private:
    struct Thing {
        const ModelView* view;
        const Object* object;
        bool isShown() const { return view->enabled && object->isActive(); }
        // Where the ray meets it, if that is nearer.
        std::optional<Seen> meets(const Ray& ray, float farthest) const;
        // As it was when it was last looked at.
        const Model* model = nullptr;
        unsigned moves = 0;
        TriangleTree* tree = nullptr;
        Mat4 toOwnSpace{1};
        Vec3 middle{0};  // of a ball around it
        float radius = 0;
        Box bounds = {};  // worked out when asked for
    };
    void bringUpToDate() const;
    void look(size_t index) const;
    // Those on that object.
    const std::vector<size_t>& thingsOn(const Object& object) const;
    std::vector<Seen> meeting(const Ray& ray, bool goesThrough) const;

    const Scene& scene;
    mutable std::vector<Thing> things;
    mutable Balls balls;  // around them
    mutable std::map<const Object*, std::vector<size_t>> carried;
    mutable size_t lastHiding = 0;  // the next ray often meets it, too
    mutable unsigned changes = 0;   // of the scene, when they were gathered
    // ... and when all were looked at last: what changes its model does so in another step.
    mutable unsigned moves = 0;
    mutable float time = 0;
};
