#include "engine/scene/object.h"

#include <algorithm>

#include "engine/scene/scene.h"

Object::~Object() {
    for (auto& component : parts)
        home->forget(component.get());
    if (above) std::erase(above->children, this);
    for (Object* child : children)
        child->above = nullptr;
}

void Object::bringUpToDate() const {
    if (worldKnown) return;
    worldKnown = true;
    if (!above) {
        worldPlace = localPlace;
        worldTurn = localTurn;
        worldScale = scale;
        return;
    }
    above->bringUpToDate();
    worldPlace = above->worldPlace + above->worldTurn * (above->worldScale * localPlace);
    worldTurn = above->worldTurn * localTurn;
    worldScale = above->worldScale * scale;
}

void Object::placeChanged() {
    ++moveCount;
    worldKnown = false;
    // What is below an object whose place is unknown is unknown as well, so nobody is told twice.
    for (Object* child : children) {
        if (child->worldKnown) child->placeChanged();
    }
}

Vec3 Object::position() const {
    bringUpToDate();
    return worldPlace;
}

Quat Object::rotation() const {
    bringUpToDate();
    return worldTurn;
}

Mat4 Object::toWorld() const {
    bringUpToDate();
    Mat4 matrix = glm::mat4_cast(worldTurn);
    for (int axis = 0; axis < 3; ++axis)
        matrix[axis] *= worldScale[axis];
    matrix[3] = Vec4(worldPlace, 1);
    return matrix;
}

void Object::setPosition(Vec3 position) {
    bringUpToDate();
    if (position == worldPlace) return;
    if (above) {
        localPlace = glm::inverse(above->worldTurn) * (position - above->worldPlace) / above->worldScale;
    } else {
        localPlace = position;
    }
    placeChanged();
    // Going down to the parent's space and up again would change the last bits.
    worldPlace = position;
    worldKnown = true;
}

void Object::setRotation(Quat rotation) {
    bringUpToDate();
    if (rotation == worldTurn) return;
    localTurn = above ? glm::normalize(glm::inverse(above->worldTurn) * rotation) : rotation;
    eulerKnown = false;
    workedOutEuler.reset();
    placeChanged();
    worldTurn = rotation;
    worldKnown = true;
}

void Object::setLocalPosition(Vec3 position) {
    if (position == localPlace) return;
    localPlace = position;
    placeChanged();
}

void Object::setLocalRotation(Quat rotation) {
    if (rotation == localTurn) return;
    localTurn = rotation;
    eulerKnown = false;
    workedOutEuler.reset();
    placeChanged();
}

Vec3 Object::localEuler() const {
    if (eulerKnown) return euler;
    if (!workedOutEuler) workedOutEuler = toEuler(localTurn, euler);
    return *workedOutEuler;
}

void Object::setLocalEuler(Vec3 degrees) {
    setLocalRotation(fromEuler(degrees));
    euler = wrapEuler(degrees);
    eulerKnown = true;
}

void Object::turnTowards(Vec3 localAngles, float degrees) {
    const Quat target = fromEuler(localAngles);
    if (angleBetween(localTurn, target) <= degrees) {
        setLocalEuler(localAngles);
    } else {
        setLocalRotation(::turnTowards(localTurn, target, degrees));
    }
}

void Object::setLocalScale(Vec3 newScale) {
    if (newScale == scale) return;
    scale = newScale;
    placeChanged();
}

void Object::setParent(Object* newParent) {
    if (newParent == above) return;
    const Vec3 place = position();
    const Quat turn = rotation();
    if (above) std::erase(above->children, this);
    above = newParent;
    if (above) above->children.push_back(this);
    placeChanged();
    setPosition(place);
    setRotation(turn);
    ++home->changeCount;
}

Object* Object::child(int index) const {
    return index >= 0 && index < childCount() ? children[static_cast<size_t>(index)] : nullptr;
}

Object* Object::find(std::string_view childName) const {
    for (Object* child : children) {
        if (child->name == childName) return child;
        if (Object* below = child->find(childName)) return below;
    }
    return nullptr;
}

bool Object::isActive() const {
    for (const Object* at = this; at; at = at->above) {
        if (!at->active) return false;
    }
    return true;
}

void Object::setActive(bool isActive) {
    active = isActive;
}

void Object::setLayer(int newLayer) {
    onLayer = newLayer;
}

Component* Object::add(std::unique_ptr<Component> component) {
    Component* added = component.get();
    added->object = this;
    parts.push_back(std::move(component));
    known.clear();
    home->add(added);
    return added;
}

void Object::remove(Component* component) {
    const auto found =
        std::find_if(parts.begin(), parts.end(), [&](const auto& part) { return part.get() == component; });
    if (found == parts.end()) return;
    home->forget(component);
    const std::unique_ptr<Component> leaving = std::move(*found);
    parts.erase(found);
    known.clear();
}
