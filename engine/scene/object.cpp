/*
 * Keeps objects in a tree where the local place is what counts and the world place is a copy
 * worked out on demand. A change of place runs through placeChanged, which raises the move
 * counters and marks the copies below as unknown; the next read climbs up by bringUpToDate until
 * it meets a parent that is known. So an object whose world place is known has only known ones
 * above it, and the setters rely on that. Being active goes the other way: spreadActive pushes it
 * down at once.
 */
#include "engine/scene/object.h"

#include <algorithm>
#include <utility>

#include "engine/scene/scene.h"

Object::~Object() {
    // The parts themselves die only after this body, so the scene still gets valid pointers to
    // forget.
    for (auto& component : parts)
        home->forget(component.get());
    if (above) std::erase(above->children, this);
    // Children are not deleted: they become roots, and from then on their own active flag alone
    // decides.
    for (Object* child : children) {
        child->above = nullptr;
        child->spreadActive();
    }
}

void Object::bringUpToDate() const {
    worldKnown = true;
    if (!above) {
        worldPlace = localPlace;
        worldTurn = localTurn;
        worldScale = scale;
        return;
    }
    if (!above->worldKnown) above->bringUpToDate();
    // Scale first, then turn, then shift: with an unturned parent at x = 1 of scale 2, a local x
    // of 3 lands at 1 + 2 * 3 = 7.
    worldPlace = above->worldPlace + above->worldTurn * (above->worldScale * localPlace);
    worldTurn = above->worldTurn * localTurn;
    worldScale = above->worldScale * scale;
}

void Object::placeChanged() {
    ++moveCount;
    ++home->moveCount;
    worldKnown = false;
    // What is below an object whose place is unknown is unknown as well, so nobody is told twice.
    for (Object* child : children) {
        if (child->worldKnown) child->placeChanged();
    }
}

Mat4 Object::toWorld() const {
    if (!worldKnown) bringUpToDate();
    Mat4 matrix = glm::mat4_cast(worldTurn);
    // Scaling the columns makes the scale act before the turn, as in bringUpToDate.
    for (int axis = 0; axis < 3; ++axis)
        matrix[axis] *= worldScale[axis];
    matrix[3] = Vec4(worldPlace, 1);
    return matrix;
}

void Object::setPosition(Vec3 position) {
    // This read also brings everything above up to date, so the parent's world values can be used
    // directly below.
    if (position == this->position()) return;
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
    if (rotation == this->rotation()) return;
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
    // The angles set last are kept even when they no longer hold, as the hint for which of several
    // equal forms to choose.
    if (!workedOutEuler) workedOutEuler = toEuler(localTurn, euler);
    return *workedOutEuler;
}

void Object::setLocalEuler(Vec3 degrees) {
    // Compared with what was asked, not with what is kept: -10 is kept as 350 and would never
    // match.
    if (eulerKnown && degrees == askedEuler) return;
    // This must come first, as it clears eulerKnown whenever the turn changes.
    setLocalRotation(fromEuler(degrees));
    euler = wrapEuler(degrees);
    askedEuler = degrees;
    eulerKnown = true;
}

void Object::turnTowards(Vec3 localAngles, float degrees) {
    if (eulerKnown && localAngles == askedEuler && degrees > 0) return;
    const Quat target = fromEuler(localAngles);
    // The last stretch goes through setLocalEuler, so the angles end exactly as asked. From 0 to
    // 10 in steps of 4 it passes 4 and 8, then lands on 10.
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

bool Object::isPartOf(const Object& whole) const {
    const Object* one = this;
    while (one && one != &whole)
        one = one->parent();
    return one;
}

void Object::setParent(Object* newParent) {
    if (newParent == above) return;
    const Vec3 place = position();
    const Quat turn = rotation();
    if (above) std::erase(above->children, this);
    above = newParent;
    if (above) above->children.push_back(this);
    spreadActive();
    // Without this the old world place would still count as known, setPosition would find nothing
    // to change, and the local place would stay relative to the former parent.
    placeChanged();
    setPosition(place);
    setRotation(turn);
    ++home->changeCount;
}

Object* Object::child(int index) const {
    return index >= 0 && index < childCount() ? children[static_cast<size_t>(index)] : nullptr;
}

Object* Object::find(std::string_view childName) const {
    // Depth first: a match anywhere below the first child wins over the second child itself.
    for (Object* child : children) {
        if (child->name == childName) return child;
        if (Object* below = child->find(childName)) return below;
    }
    return nullptr;
}

void Object::setActive(bool isActive) {
    active = isActive;
    spreadActive();
}

void Object::spreadActive() {
    const bool isOnNow = active && (!above || above->isOn);
    // Those below depend on this one only through isOn, so when it stays the same they are right
    // already.
    if (std::exchange(isOn, isOnNow) == isOnNow) return;
    for (Object* child : children)
        child->spreadActive();
}

void Object::setLayer(int newLayer) {
    onLayer = newLayer;
}

Component* Object::add(std::unique_ptr<Component> component) {
    Component* added = component.get();
    added->object = this;
    parts.push_back(std::move(component));
    // The lists kept for get() end in null and would hide the new component.
    known.clear();
    home->add(added);
    return added;
}

void Object::remove(Component* component) {
    const auto found =
        std::find_if(parts.begin(), parts.end(), [&](const auto& part) { return part.get() == component; });
    if (found == parts.end()) return;
    home->forget(component);
    // Held until the end of the function, so that it is destroyed only when neither the scene nor
    // this object lists it any more.
    const std::unique_ptr<Component> leaving = std::move(*found);
    parts.erase(found);
    known.clear();
}
