/*
 * Turns places written in the coordinates of one drawing into local positions and rotations under
 * each object's parent, and makes points, paths and zones in the same coordinates. Register the
 * parts with addPart before the first putPart, which looks up the entry, the carrier and whether
 * the parent is a part too. `drawing` records where things sit; move writes it and reads the
 * parent's record, so a parent is put before what rides on it. putObject bypasses the record and
 * sets local values directly.
 */
#include "engine/scene/places.h"

#include <algorithm>
#include <array>
#include <map>

#include "engine/scene/collider.h"
#include "engine/scene/numbers.h"

namespace {

std::optional<Vec3> directionNamed(const std::string& name) {
    static const std::map<std::string, Vec3> directions = {
        {"forward", {1, 0, 0}}, {"back", {-1, 0, 0}}, {"up", {0, 1, 0}},
        {"down", {0, -1, 0}},   {"left", {0, 0, 1}},  {"right", {0, 0, -1}},
    };
    const auto found = directions.find(name);
    return found == directions.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace

void Places::addPart(Object& part, SceneEntry& entry) {
    entries[&part] = &entry;
    if (entry.name == "frame") carrier = &part;
}

const Drawn& Places::of(const Object& part) const {
    static const Drawn kNowhere;
    const auto found = drawing.find(&part);
    return found == drawing.end() ? kNowhere : found->second;
}

// Refuses a parent that already hangs below the object, since that would close a loop; the object
// then keeps the parent it had.
bool Places::carry(Object& object, Object* by, const SceneEntry& entry) {
    if (by && by->isPartOf(object)) {
        values.complain(entry, "rides on itself");
        return false;
    }
    object.setParent(by);
    return true;
}

void Places::putPart(Object& part) {
    // The record is made before the parent is looked at, so it also marks the part as begun. With
    // a on b and b on a, putting a puts b, which finds a begun and hangs itself on a; back in a,
    // carry refuses b, and a goes on as if it had no parent.
    if (!drawing.emplace(&part, Drawn()).second) return;
    SceneEntry& entry = *entries.at(&part);
    const bool isFrame = &part == carrier;
    Object* parent = isFrame ? nullptr : carrier;
    if (const SceneValue* on = entry.take("on")) parent = values.object(*on, values.name(*on));
    if (isFrame) {
        carry(part, parent, entry);
        parent = nullptr;  // what carries the whole weapon is no part of the drawing
    } else if (parent) {
        if (entries.contains(parent)) putPart(*parent);
        if (!carry(part, parent, entry)) parent = nullptr;
    }

    // What the entry leaves unsaid comes from the parent's record: its place without 'at', its
    // turn without an angle. The file's axes are read just for a part that has no parent in the
    // drawing.
    Drawn drawn = parent ? of(*parent) : Drawn();
    if (!parent && !file.axes.empty()) drawn.turn = readAxes(file.axes.front());
    drawn.place = values.vector(entry.take("at"), drawn.place);
    const SceneValue* angle = entry.take("angle");
    if (!angle) angle = findValue(entry.values, "fromAngle");
    const SceneValue* facing = entry.take("facing");
    if (facing) {
        const Vec3 direction = values.vector(facing, kForward);
        if (direction == Vec3(0)) values.complain(*facing, "wants a direction");
        drawn.turn = lookAlong(direction, drawn.turn * kUp);
    }
    // These angles count from the parent's turn, so they need a parent, and 'facing' overrules
    // them.
    const auto local = angle && !facing && parent ? angles(entry, *angle) : std::nullopt;
    if (local) drawn.turn = drawn.turn * fromEuler(*local);
    move(part, drawn, entry.scale);
    if (local) part.setLocalEuler(*local);  // as written, to the last bit
}

void Places::move(Object& part, const Drawn& drawn, float scale) {
    drawing[&part] = drawn;
    if (!part.parent() || &part == carrier) return;
    const Drawn& above = of(*part.parent());
    // With the parent at (10, 0, 0) and not turned, a place of (30, 0, 0) and a scale of 10 give a
    // local x of (30 - 10) / 10 = 2.
    part.setLocalPosition(above.toOwnSpace(drawn.place) / scale);
    part.setLocalRotation(
        same(drawn.turn, above.turn) ? kNoRotation : glm::normalize(glm::inverse(above.turn) * drawn.turn));
}

void Places::putObject(Object& object, SceneEntry& entry) {
    if (const SceneValue* on = entry.take("on")) carry(object, values.object(*on, values.name(*on)), entry);
    if (const SceneValue* at = entry.take("at")) object.setLocalPosition(values.vector(at, Vec3(0)));
    if (const SceneValue* angle = entry.take("angle")) {
        if (const auto local = angles(entry, *angle)) object.setLocalEuler(*local);
    }
    const SceneValue* scale = entry.take("scale");
    const Vec3 size = values.vector(scale, object.localScale());
    // One zero among the three makes the product 0; the object then keeps the scale it had.
    if (size.x * size.y * size.z == 0) return values.complain(*scale, "would leave nothing of it");
    object.setLocalScale(size);
}

std::optional<Vec3> Places::angles(const SceneEntry& entry, const SceneValue& value) const {
    const SceneValue* said = &value;
    if (value.node.IsScalar()) {
        said = findValue(entry.values, value.node.Scalar());
        if (!said) {
            values.complain(value, "'" + value.node.Scalar() + "' is not given here");
            return std::nullopt;
        }
    }
    const auto found = readNumbers<3>(said->node, Vec3(0));
    if (!found) values.complain(value, "wants three angles, or the name of a value with angles");
    return found;
}

Quat Places::readAxes(const SceneValue& value) const {
    std::array<std::optional<Vec3>, 3> axes;
    for (const auto& item : value.node) {
        const std::string axis = item.first.Scalar();
        const auto direction = directionNamed(item.second.Scalar());
        if (axis.size() != 1 || axis[0] < 'x' || axis[0] > 'z' || !direction) break;
        axes[static_cast<size_t>(axis[0] - 'x')] = direction;
    }
    for (size_t i = 0; i < 3; ++i) {
        const auto& next = axes[(i + 1) % 3];
        const auto& last = axes[(i + 2) % 3];
        // For {x: forward, z: up} y is missing: z cross x, (0, 1, 0) with (1, 0, 0), gives (0, 0,
        // -1), which is right. The cyclic order keeps the three right-handed; two parallel axes
        // fill in nothing and fail the check below.
        if (!axes[i] && next && last && glm::dot(*next, *last) == 0) axes[i] = glm::cross(*next, *last);
    }
    if (!axes[0] || !axes[1] || !axes[2] || glm::cross(*axes[0], *axes[1]) != *axes[2]) {
        values.complain(value, "wants two axes and where they point: {x: forward, z: up}");
        return kNoRotation;
    }
    return glm::quat_cast(glm::mat3(*axes[0], *axes[1], *axes[2]));
}

bool Places::isPoint(const Object& part, const std::string& name) const {
    const auto owner = entries.find(&part);
    return owner != entries.end() && (findValue(owner->second->points, name) || findValue(file.points, name));
}

Object* Places::makePoint(const Object& part, const SceneValue& value, const std::string& name) {
    const auto owner = entries.find(&part);
    const SceneValue* travel = owner == entries.end() ? nullptr : findValue(owner->second->points, name);
    const SceneValue* point = travel ? travel : findValue(file.points, name);
    if (!point) {
        values.complain(value, "there is no point called '" + name + "'");
        return nullptr;
    }
    // The point hangs beside the part, not on it, so moving the part does not drag it along. The
    // carrier holds its own points itself.
    Object* on = &part == carrier ? carrier : part.parent();
    Vec3 place(0);
    std::optional<SceneValue> zone;
    if (point->node.IsMap()) {
        SceneEntry inner = values.inner(*point);
        place = values.vector(inner.take("at"), place);
        if (const SceneValue* named = inner.take("on")) on = values.object(*named, values.name(*named));
        if (const SceneValue* size = inner.take("zone")) zone = *size;
        values.complainOfUnused(inner);
    } else {
        place = values.vector(point, place);
    }
    Object* made = scene.create(part.name + '.' + value.key + '.' + name, on);
    Drawn drawn = on ? of(*on) : Drawn();
    // A part at (0, 5, 0) with its own point (20, 0, 0) gives (20, 5, 0); a shared point with the
    // same numbers stays at (20, 0, 0).
    drawn.place = travel ? of(part).place + place : place;
    move(*made, drawn, value.scale);
    if (zone) addZone(*made, *zone);
    return made;
}

Object* Places::makePath(const Object& part, const SceneValue& value, std::string points) {
    Object* start = nullptr;
    for (Object* last = nullptr; !points.empty();) {
        // Without another arrow the rest is the last name. From 'a > b' comes 'a', and erasing 1 +
        // 3 characters leaves 'b'; the last erase asks for more than there is, and std::string
        // stops at the end.
        const size_t arrow = std::min(points.find(kArrow), points.size());
        Object* next = makePoint(part, value, points.substr(0, arrow));
        if (!next) return nullptr;
        if (last) next->setParent(last);
        if (last && same(last->position(), next->position()))
            values.complain(value, "the path has no length");
        if (!start) start = next;
        last = next;
        points.erase(0, arrow + kArrow.size());
    }
    return start;
}

void Places::addZone(Object& object, const SceneValue& size) {
    const Vec3 edges = size.node.IsScalar() ? Vec3(values.number(&size, 1)) : values.vector(&size, Vec3(1));
    if (edges.x <= 0 || edges.y <= 0 || edges.z <= 0) return values.complain(size, "wants a size above 0");
    object.setLayer(Layer::zone);
    // Turned back by the object's own turn, so that the edges lie along the drawing. The turn
    // comes from the record, so move has to run first, as it does in makePoint.
    object.add<Collider>()->makeBox(Vec3(0), edges / size.scale, glm::inverse(of(object).turn));
}
