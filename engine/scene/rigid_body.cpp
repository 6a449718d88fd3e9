/*
 * Handles switching a body to kinematic, gathering forces and copying its state.
 */
#include "engine/scene/rigid_body.h"

COMPONENT(RigidBody);

void RigidBody::setKinematic(bool isKinematic) {
    if (isKinematic && !kinematic) speed = spin = Vec3(0);
    kinematic = isKinematic;
}

void RigidBody::addForceAt(Vec3 amount, Vec3 worldPoint) {
    force += amount;
    // The lever starts at the centre of mass, so a push through it adds no torque.
    torque += glm::cross(worldPoint - (object->position() + object->rotation() * centre), amount);
}

void RigidBody::takeFrom(const Component& pattern) {
    kinematic = static_cast<const RigidBody&>(pattern).kinematic;
}
