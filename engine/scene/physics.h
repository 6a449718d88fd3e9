// The scene's bodies and the rays that look for colliders.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/collider.h"
#include "engine/scene/rigid_body.h"

struct RayHit {
    Collider* collider = nullptr;
    Vec3 point{0};
    float distance = 0;
};

constexpr unsigned layerMask(int layer) {
    return 1u << layer;
}
constexpr unsigned kAllLayers = ~0u;

class Physics {
public:
    Physics();
    ~Physics();

    // The nearest collider on the layers of the mask, if any. Colliders are found where their objects are
    // now.
    RayHit cast(const Ray& ray, float length, unsigned layers = kAllLayers) const;
    // All of them, the nearest first.
    std::vector<RayHit> castAll(const Ray& ray, float length, unsigned layers = kAllLayers) const;

    // One step of the bodies; then contacts and triggers are reported.
    void step();

    void add(Collider* collider);
    void remove(Collider* collider);
    void add(RigidBody* body);
    void remove(RigidBody* body);
    // The object is about to go: nobody hears of its contacts any more.
    void forget(const Object& object);

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};
