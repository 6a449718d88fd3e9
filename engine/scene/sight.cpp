/*
 * Answers what a ray meets among the objects that show a model, and what hides an object from
 * view. Queries to Sight first go through bringUpToDate, which rebuilds `things` when objects or
 * components have changed and lets `look` measure anew those that moved; a ray is then held
 * against bounding spheres and only after that against triangles. `balls`, `carried` and
 * `lastHiding` hold indexes into `things`, so they are reset together with it. The free distanceTo
 * needs no Sight and goes down the object's children itself.
 */
#include "engine/scene/sight.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <map>
#include <optional>
#include <utility>

#include "engine/scene/scene.h"
#include "engine/scene/triangle_tree.h"

namespace {

// Models stay for the whole process.
TriangleTree& treeOf(const Model& model) {
    static std::map<const Model*, TriangleTree> all;
    return all.try_emplace(&model, model).first->second;
}

}  // namespace

std::optional<float> distanceTo(const Object& object, const Ray& ray) {
    std::optional<float> nearest;
    const auto* view = object.get<ModelView>();
    if (view && view->enabled && view->model) {
        // The direction isn't brought back to length 1, so a distance along the ray means the same
        // in both spaces: in an object scaled by 2 it has length 0.5, and 3 in the world is 1.5
        // own units, again 3 of those steps.
        const Mat4 toOwnSpace = glm::inverse(object.toWorld());
        const Ray own{Vec3(toOwnSpace * Vec4(ray.origin, 1)), Vec3(toOwnSpace * Vec4(ray.direction, 0))};
        const TriangleTree::Hit hit = treeOf(*view->model).meets(own, TriangleTree::Hit().distance);
        if (hit.piece) nearest = hit.distance;
    }
    for (const Object* carried : object.allChildren()) {
        const auto found = carried->activeSelf() ? distanceTo(*carried, ray) : std::nullopt;
        if (found && (!nearest || *found < *nearest)) nearest = found;
    }
    return nearest;
}

void Sight::bringUpToDate() const {
    const bool hasChanged = things.empty() || changes != scene.changes();
    if (hasChanged) {
        changes = scene.changes();
        things.clear();
        balls.clear();
        carried.clear();
        lastHiding = 0;
        for (const auto& object : scene.objects()) {
            const auto* view = object->get<ModelView>();
            if (view) things.push_back({view, object.get()});
        }
    }
    // Many rays in one step pay for this once: nothing is measured again until something moves or
    // time goes on.
    if (!hasChanged && moves == scene.moves() && time == scene.time()) return;
    moves = scene.moves();
    time = scene.time();
    for (size_t i = 0; i < things.size(); ++i) {
        const Thing& thing = things[i];
        if (thing.model != thing.view->model || thing.moves != thing.object->moves()) look(i);
    }
}

void Sight::look(size_t index) const {
    Thing& thing = things[index];
    if (thing.model != thing.view->model) {
        thing.model = thing.view->model;
        thing.tree = thing.model ? &treeOf(*thing.model) : nullptr;
    }
    if (!thing.tree) return;
    thing.moves = thing.object->moves();
    const Mat4 toWorld = thing.object->toWorld();
    const Box box = thing.tree->bounds();
    thing.toOwnSpace = glm::inverse(toWorld);
    thing.middle = Vec3(toWorld * Vec4(box.centre(), 1));
    // Half the diagonal: an unscaled box of 2 by 4 by 4 gives a radius of 3.
    thing.radius = glm::length(Vec3(toWorld * Vec4(box.size(), 0))) / 2;
    // Emptied, so that boundsOf works it out anew when next asked.
    thing.bounds = Box();
    balls.set(index, thing.middle, thing.radius);
}

std::optional<Sight::Seen> Sight::Thing::meets(const Ray& ray, float farthest) const {
    // ray.direction has to have length 1: then the length of `aside` is how far the ray passes
    // from the middle. With the middle at (3, 4, 0) from the origin and a ray along x, its square
    // is 16, a miss for a radius of 3.
    const Vec3 way = middle - ray.origin;
    const Vec3 aside = glm::cross(way, ray.direction);
    if (!tree || glm::dot(aside, aside) > radius * radius) return std::nullopt;
    if (glm::dot(way, ray.direction) - radius > farthest || !isShown()) return std::nullopt;
    const Ray own{Vec3(toOwnSpace * Vec4(ray.origin, 1)), Vec3(toOwnSpace * Vec4(ray.direction, 0))};
    const TriangleTree::Hit hit = tree->meets(own, farthest);
    if (!hit.piece) return std::nullopt;
    const Material* over = view->material;
    const bool isAsDrawn = !over || over->shader == "asDrawn";
    return Seen{view->object, isAsDrawn ? hit.piece->material : over, hit.distance};
}

std::vector<Sight::Seen> Sight::meeting(const Ray& ray, bool goesThrough) const {
    bringUpToDate();
    std::vector<Seen> all;
    float hiddenFrom = TriangleTree::Hit().distance;
    const auto lookAt = [&](size_t index) {
        const auto seen = things[index].meets(ray, hiddenFrom);
        if (!seen) return;
        all.push_back(*seen);
        if (goesThrough || seen->material->isTransparent()) return;
        hiddenFrom = seen->distance;
        lastHiding = index;
    };
    // What hid the last ray probably hides this one too; beginning with it brings hiddenFrom down
    // early and spares others their triangles.
    const size_t first = lastHiding;
    if (!things.empty()) lookAt(first);
    balls.anyMet(ray, [&](size_t index) {
        if (index != first) lookAt(index);
        return false;
    });
    // Things found before a nearer wall may lie behind it: glass at 7 goes once a wall at 4 is
    // found, while glass at 2 and the wall itself stay.
    std::erase_if(all, [&](const Seen& seen) { return seen.distance > hiddenFrom; });
    std::ranges::sort(all, {}, &Seen::distance);
    return all;
}

const std::vector<size_t>& Sight::thingsOn(const Object& object) const {
    // Filled in rising order, on which the binary searches in isHidden and mayBeHidden rely. An
    // empty list is kept too, until the things are gathered anew.
    const auto [found, isNew] = carried.try_emplace(&object);
    for (size_t i = 0; isNew && i < things.size(); ++i) {
        const Object* carrier = things[i].view->object;
        while (carrier && carrier != &object)
            carrier = carrier->parent();
        if (carrier) found->second.push_back(i);
    }
    return found->second;
}

bool Sight::meets(const Ray& ray, const Object& object) const {
    bringUpToDate();
    return std::ranges::any_of(thingsOn(object), [&](size_t index) {
        return things[index].meets(ray, TriangleTree::Hit().distance).has_value();
    });
}

std::optional<float> Sight::distanceTo(const Object& object, const Ray& ray) const {
    bringUpToDate();
    float nearest = TriangleTree::Hit().distance;
    bool isMet = false;
    for (const size_t index : thingsOn(object)) {
        const auto seen = things[index].meets(ray, nearest);
        if (!seen) continue;
        nearest = seen->distance;
        isMet = true;
    }
    return isMet ? std::optional(nearest) : std::nullopt;
}

bool Sight::isHidden(const Ray& ray, float distance, const Object& object) const {
    bringUpToDate();
    const std::vector<size_t>& own = thingsOn(object);
    const auto hides = [&](size_t index) {
        const auto seen = things[index].meets(ray, distance);
        if (!seen || seen->material->isTransparent() || std::ranges::binary_search(own, index)) return false;
        lastHiding = index;
        return true;
    };
    return (!things.empty() && hides(lastHiding)) || balls.anyMet(ray, hides);
}

bool Sight::mayBeHidden(const Object& object, Vec3 eye) const {
    constexpr float kBelow = 0.01f;
    constexpr float kBeside = 0.05f;
    const Box lying = boundsOf(object);
    const Vec3 middle = lying.centre(), way = eye - middle;
    const Vec3 reach = lying.size() / 2.0f + kBeside;
    const std::vector<size_t>& own = thingsOn(object);
    for (size_t i = 0; i < things.size(); ++i) {
        const Thing& thing = things[i];
        if (!thing.tree || !thing.isShown() || std::ranges::binary_search(own, i)) continue;
        Box box;
        for (const Vec3 corner : thing.tree->bounds().corners())
            box.add(Vec3(thing.object->toWorld() * Vec4(corner, 1)));
        if (box.max.y < lying.min.y + kBelow) continue;  // on that it lies
        // Where the object would run into it on its way to the eye.
        const Vec3 one = (box.min - reach - middle) / way, other = (box.max + reach - middle) / way;
        // Shares of the way, 0 at the object's middle and 1 at the eye. On one axis, with the eye
        // 10 away, a reach of 1 and a box from 4 to 5, it goes in at 0.3 and out at 0.6; the box
        // is in the way if all axes have a share in common.
        const Vec3 in = glm::min(one, other), out = glm::max(one, other);
        if (std::max({in.x, in.y, in.z, 0.0f}) <= std::min({out.x, out.y, out.z, 1.0f})) return true;
    }
    return false;
}

Box Sight::boundsOf(const Object& object) const {
    bringUpToDate();
    Box all;
    for (const size_t index : thingsOn(object)) {
        Thing& thing = things[index];
        if (!thing.tree || !thing.isShown()) continue;
        if (thing.bounds.isEmpty()) thing.bounds = thing.tree->boundsIn(thing.view->object->toWorld());
        all.add(thing.bounds);
    }
    return all;
}
