/*
 * Lowers a weapon onto the table and spreads its parts beside it, by moving and turning the
 * objects themselves. The parts are gathered with add() first. layFrame() then sets the frame down
 * with the weapon still assembled, and strip() comes last, since it notes each part's home from
 * where the frame now lies. Within strip(), parts with a `stripped` entry are moved first,
 * layOut() finds room for the others, and overlaps are reported at the end. Unless the frame is
 * among the gathered things, nothing is moved.
 */
#include "engine/scene/table.h"

#include <algorithm>

#include "engine/scene/collider.h"
#include "engine/scene/component.h"
#include "engine/scene/footprint.h"
#include "engine/scene/layout.h"
#include "engine/scene/numbers.h"
#include "engine/scene/rigid_body.h"

namespace {

// In the scene's units: at a scale of 100 it is 0.4 mm.
constexpr float kAboveTable = 0.004f;

// Height is y, so it is dropped, and z becomes the second coordinate: (0.8, 0.2, -1.1) turns into
// (0.8, -1.1).
Vec2 fromAbove(Vec3 v) {
    return {v.x, v.z};
}

// The field of that name, if the object has a component with one.
template <class T>
T* fieldOf(const Object& object, std::string_view name) {
    // The first match wins. The pointer leads into the component itself, so writing through it
    // changes the component. T has to be the type the field holds, or std::get fails.
    for (const auto& component : object.components()) {
        for (const Field& field : component->fields()) {
            if (field.name == name) return std::get<T*>(field.place);
        }
    }
    return nullptr;
}

// Of the thing itself: what has a body of its own is another one.
Footprint footprintOf(const Object& object) {
    return Footprint(object, [](const Object& part) { return part.get<RigidBody>() != nullptr; });
}

// What the weapon lies on: parts that are only there in some games are put on later.
Box boundsAtFirst(const Object& object) {
    Box box = ownBounds(object);
    for (const Object* child : object.allChildren()) {
        // A child that is switched off is left out with all that it carries.
        if (child->activeSelf()) box.add(boundsAtFirst(*child));
    }
    return box;
}

// The quarter turn is multiplied on the left, so it goes about kForward itself and not about an
// axis that the object's rotation has already turned.
void layFlat(Object& object) {
    if (standsOnEnd(object)) object.setRotation(aroundAxis(kForward, 90) * object.rotation());
}

// What is now over `middle` comes to lie at that place.
void put(Object& object, Vec2 middle, Vec2 place) {
    const Box box = ownBounds(object);
    // Lifts or lowers the object until its lowest point is just above the table: a box that begins
    // at 0.3 gives -0.296. With an empty box the object's own position counts as its lowest point.
    const float up = kAboveTable - (box.isEmpty() ? object.position().y : box.min.y);
    object.setPosition(object.position() + Vec3(place.x - middle.x, up, place.y - middle.y));
}

}  // namespace

// A place [right, away], in the scene's own terms.
std::optional<Vec2> Table::placeGiven(const SceneValue* value, float scale) const {
    if (!value) return std::nullopt;
    // No value means that no place was told, while an unreadable one is complained of and becomes
    // the origin. At a scale of 100, [0, -110] gives (0, -1.1).
    const auto place = readNumbers<2>(value->node, Vec2(0));
    if (!place) values.complain(*value, "wants a place on the table: [right, away], in millimetres");
    return place.value_or(Vec2(0)) / scale;
}

Table::Thing* Table::frame() {
    // The result points into `things`, so adding or sorting makes it stale. strip() and layOut()
    // therefore ask for the frame anew after the sort.
    const auto found = std::find_if(things.begin(), things.end(),
                                    [&](const Thing& thing) { return thing.object == places.frame(); });
    return found == things.end() ? nullptr : &*found;
}

void Table::layFrame() {
    Thing* lying = frame();
    if (!lying) return;
    Object& object = *lying->object;
    SceneEntry& entry = *lying->entry;
    const auto over = [](const Box& box) { return box.isEmpty() ? 0 : kAboveTable - box.min.y; };
    // Tries the frame at height 0 with these angles. Each thing that has the field gets the height
    // for itself alone, and the height for the whole weapon is returned. A lowest point at -0.3
    // gives 0.304. The frame is left turned that way.
    const auto heightAt = [&](Vec3 angles, std::string_view ofEach) {
        object.setPosition(Vec3(0));
        object.setLocalEuler(angles);
        for (const Thing& thing : things) {
            if (float* its = fieldOf<float>(*thing.object, ofEach)) *its = over(ownBounds(*thing.object));
        }
        return over(boundsAtFirst(object));
    };
    const auto* toAngle = fieldOf<Vec3>(object, "toAngle");
    float* turnedHeight = fieldOf<float>(object, "turnedHeight");
    if (toAngle && turnedHeight) {
        const float turned = heightAt(*toAngle, "holdsUpTurned");
        // A height other than 0 was set beforehand and is kept.
        if (*turnedHeight == 0) *turnedHeight = turned;
    }
    // This pose must be tried after the turned one, because the frame keeps the rotation of the
    // last try.
    const SceneValue* angle = entry.take("fromAngle");
    const float height =
        heightAt(angle ? places.angles(entry, *angle).value_or(Vec3(0)) : Vec3(0), "holdsUp");
    // Stays null when no place is told, from which layOut() sees that the frame may still be
    // shifted.
    lying->table = entry.take("table");
    const Vec2 place = placeGiven(lying->table, entry.scale).value_or(Vec2(0));
    object.setPosition({place.x, height, place.y});
}

bool Table::comesOff(const Thing& thing) const {
    // The search starts at the parent, so the frame itself never comes off, nor does anything that
    // isn't somewhere below it.
    const Object* carrier = thing.object->parent();
    while (carrier && carrier != places.frame())
        carrier = carrier->parent();
    return carrier && thing.object->get<RigidBody>() && !ownBounds(*thing.object).isEmpty();
}

void Table::strip() {
    if (!frame()) return;
    // What carries others first: their places on the table don't depend on it, but it takes them along.
    const auto depth = [](const Object* object) {
        int above = 0;
        while ((object = object->parent()))
            ++above;
        return above;
    };
    std::stable_sort(things.begin(), things.end(),
                     [&](const Thing& a, const Thing& b) { return depth(a.object) < depth(b.object); });
    // Filled only after the sort, which moves the things about and would leave these pointers at
    // other parts. It also keeps the order, carriers first.
    std::vector<Thing*> unplaced;
    for (Thing& thing : things) {
        // Measured for all before any is moved: once a carrier has gone to its place, what it
        // carries is no longer where it was on the weapon.
        thing.home = footprintOf(*thing.object).middle();
        if (comesOff(thing) && !thing.entry->has("stripped")) unplaced.push_back(&thing);
    }
    for (Thing& thing : things)
        strip(thing);
    if (!unplaced.empty()) layOut(unplaced);
    findOverlaps();
}

void Table::strip(Thing& thing) {
    const SceneValue* value = thing.entry->take("stripped");
    if (!value) return;
    Object& object = *thing.object;
    SceneEntry wanted = values.inner(*value);
    thing.table = wanted.take("table");
    const SceneValue* angle = wanted.take("angle");
    // A part with a place but no angle of its own lies as it is when the weapon is turned to
    // `toAngle`.
    if (!angle && thing.table) angle = findValue(thing.entry->values, "toAngle");
    if (angle) {
        if (const auto angles = places.angles(*thing.entry, *angle)) object.setLocalEuler(*angles);
    }
    if (const SceneValue* point = wanted.take("point")) {
        // Comes after the turn, which would otherwise swing the point away from where it was
        // worked out.
        if (const Object* there = places.makePoint(object, *point, values.name(*point))) {
            object.setPosition(there->position());
        }
    }
    values.complainOfUnused(wanted);
    if (const auto place = placeGiven(thing.table, thing.entry->scale)) {
        // An angle given under `stripped` is kept even if the part then stands on end.
        if (!wanted.has("angle")) layFlat(object);
        const Box box = solidBounds(object);
        put(object, fromAbove(box.isEmpty() ? object.position() : box.centre()), *place);
    }
    // From here on only whether it is null matters, and where complaints point: they are to name
    // the whole `stripped` entry.
    if (thing.table) thing.table = value;
}

void Table::layOut(const std::vector<Thing*>& parts) {
    const Thing& weapon = *frame();
    Layout layout(fromAbove(weapon.object->position()));
    bool isFree = !weapon.table;  // then the frame may go where it all lies in the middle
    struct Carried {
        Object* object;
        Vec3 position;
        Quat rotation;
    };
    std::vector<Carried> given;  // what carries them may be moved yet
    for (const Thing& thing : things) {
        const bool isFrame = &thing == &weapon;
        // Passes over the parts still to be laid out, and whatever stays on its carrier and so
        // needs no room of its own.
        if (std::find(parts.begin(), parts.end(), &thing) != parts.end() || (!isFrame && !comesOff(thing)))
            continue;
        const Footprint footprint = footprintOf(*thing.object);
        if (!footprint.isEmpty()) layout.occupy(footprint.low(), footprint.high());
        if (isFrame || !thing.table) continue;
        // Moving the frame or a carrier takes this part along, so its pose is noted and put back
        // at the end. A told place also rules out the shift to the middle, which would leave the
        // part behind.
        given.push_back({thing.object, thing.object->position(), thing.object->rotation()});
        isFree = false;
    }
    struct Place {
        Thing* part;
        Vec2 size;
        Vec2 found;
    };
    std::vector<Place> found;
    // Carriers come before what they carry, so a part is turned and measured only after its
    // carrier has been turned.
    for (Thing* part : parts) {
        // It lies as a finger carries it.
        if (const SceneValue* angle = findValue(part->entry->values, "toAngle")) {
            if (const auto angles = places.angles(*part->entry, *angle)) part->object->setLocalEuler(*angles);
        }
        layFlat(*part->object);
        const Footprint footprint = footprintOf(*part->object);
        found.push_back({part, footprint.high() - footprint.low(), {}});
    }
    // Points into `found`, which must not grow any more.
    std::vector<Place*> longestFirst;
    for (Place& place : found)
        longestFirst.push_back(&place);
    // Long parts choose while there is still much room: one of 1.7 by 0.2 goes before one of 1.1
    // by 0.4.
    std::stable_sort(longestFirst.begin(), longestFirst.end(), [](const Place* a, const Place* b) {
        return std::max(a->size.x, a->size.y) > std::max(b->size.x, b->size.y);
    });
    for (Place* place : longestFirst)
        place->found = layout.findPlace(place->size, place->part->home);
    const Vec2 shift = isFree ? layout.wayToMiddle() : Vec2(0);
    weapon.object->setPosition(weapon.object->position() + Vec3(shift.x, 0, shift.y));
    // The footprint is taken again here, as the shift of the frame and the moves of carriers have
    // displaced the parts since they were measured.
    for (const Place& place : found)
        put(*place.part->object, footprintOf(*place.part->object).middle(), place.found + shift);
    for (const Carried& pose : given) {
        pose.object->setRotation(pose.rotation);
        pose.object->setPosition(pose.position);
    }
}

// Parts that lie on one another would be driven apart when the game begins. From above it looks the same when
// the weapon is turned over.
void Table::findOverlaps() const {
    std::vector<std::pair<const Thing*, Footprint>> lying;
    for (const Thing& thing : things) {
        // What only some games show finds the weapon otherwise.
        if (thing.object->isActive() && (thing.object == places.frame() || comesOff(thing)))
            lying.emplace_back(&thing, footprintOf(*thing.object));
    }
    for (const auto& [part, footprint] : lying) {
        if (!part->table || part->object == places.frame()) continue;
        for (const auto& [other, itsFootprint] : lying) {
            // When both have told places, the pair is reported once, for the one that comes first
            // in `things`.
            const bool isToldThere = other->table && other->object != places.frame() && other <= part;
            if (other != part && !isToldThere && footprint.gapTo(itsFootprint) < 0)
                values.complain(*part->table, "it lies over '" + other->entry->name + "'");
        }
    }
}
