// Lets an object fall, tumble and be pushed. It takes the colliders of its object and of all below it.
#pragma once

#include "engine/scene/component.h"

class RigidBody : public Component {
public:
    FIELD(float, mass, 0.2f, kAbove0);
    // The share of its spin that it loses in a second; more than 1 stops it sooner.
    FIELD(float, angularDrag, 0.05f, kFrom0);
    // However hard it is pushed, it goes no faster: units a second.
    FIELD(float, topSpeed, 4, kAbove0);

    // A kinematic body goes where its object is put and pushes others; nothing pushes it. Let go, it starts
    // from rest.
    bool isKinematic() const { return kinematic; }
    void setKinematic(bool isKinematic);

    Vec3 velocity() const { return speed; }
    void setVelocity(Vec3 unitsPerSecond) { speed = unitsPerSecond; }
    void setAngularVelocity(Vec3 radiansPerSecond) { spin = radiansPerSecond; }

    // A force acts through the next step; an impulse changes the speed at once. A kinematic body feels
    // neither.
    void addForceAt(Vec3 amount, Vec3 worldPoint);
    void addTorque(Vec3 amount) { torque += amount; }
    void addImpulse(Vec3 amount) { speed += kinematic ? Vec3(0) : amount / mass; }

    // It stays as it lies, though it may not be quite in balance, until something moves it.
    void settle() { isSettled = true; }

    // It is thrown out of that thing: neither this nor what rides on it stops it until it is clear of them.
    void comeOutOf(const Object* thing) { leaving = thing; }
    bool isComingOut() const { return leaving; }

    void takeFrom(const Component& pattern) override;

private:
    friend class Physics;

    bool kinematic = false;
    bool isSettled = false;  // since the last step
    const Object* leaving = nullptr;
    Vec3 speed{0};
    Vec3 spin{0};
    Vec3 centre{0};  // of the mass, in the object's own space
    // Gathered until the next step.
    Vec3 force{0};
    Vec3 torque{0};
};
