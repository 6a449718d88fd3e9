#include "engine/scene/sight.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <map>
#include <optional>
#include <utility>

#include "engine/scene/scene.h"

// The triangles of a model in boxes within boxes, so that a ray need not try them all.
class TriangleTree {
public:
    explicit TriangleTree(const Model& model) {
        for (const ModelPiece& piece : model.pieces) {
            const auto& [vertices, indices] = piece.mesh;
            for (size_t i = 0; i + 2 < indices.size(); i += 3) {
                triangles.push_back({{vertices[indices[i]].position, vertices[indices[i + 1]].position,
                                      vertices[indices[i + 2]].position},
                                     &piece});
            }
        }
        if (!triangles.empty()) split(0, triangles.size());
    }

    struct Hit {
        const ModelPiece* piece = nullptr;
        float distance = 1e30f;
    };
    // The nearest one, if it is nearer than that.
    Hit meets(const Ray& ray, float farthest) const {
        Hit nearest{nullptr, farthest};
        const Vec3 perUnit = 1.0f / ray.direction;
        if (!nodes.empty() && entryInto(nodes.front(), ray, perUnit) <= farthest)
            look(0, ray, perUnit, nearest);
        return nearest;
    }

    Box bounds() const { return nodes.empty() ? Box() : nodes.front().box; }
    // Around them as they stand in the world. What is long and lies aslant fills but little of its own box.
    Box boundsIn(const Mat4& toWorld) {
        if (outermost.empty()) findOutermost();
        Box all;
        for (const Vec3 corner : outermost)
            all.add(Vec3(toWorld * Vec4(corner, 1)));
        return all;
    }

private:
    struct Triangle {
        std::array<Vec3, 3> corners;
        const ModelPiece* piece;

        Vec3 middle() const { return (corners[0] + corners[1] + corners[2]) / 3.0f; }
    };
    struct Node {
        Box box;
        size_t begin, end;  // the triangles of a leaf; else the second half's node
        bool isLeaf;
    };

    void split(size_t begin, size_t end) {
        constexpr size_t kFew = 4;
        const size_t index = nodes.size();
        Box box;
        for (size_t i = begin; i < end; ++i) {
            for (const Vec3 corner : triangles[i].corners)
                box.add(corner);
        }
        nodes.push_back({box, begin, end, end - begin <= kFew});
        if (nodes[index].isLeaf) return;
        const Vec3 size = box.size();
        const int axis = size.x > std::max(size.y, size.z) ? 0 : size.y > size.z ? 1 : 2;
        const size_t half = (begin + end) / 2;
        const auto at = [&](size_t i) { return triangles.begin() + static_cast<std::ptrdiff_t>(i); };
        std::nth_element(at(begin), at(half), at(end), [axis](const Triangle& a, const Triangle& b) {
            return a.middle()[axis] < b.middle()[axis];
        });
        split(begin, half);
        nodes[index].end = nodes.size();
        split(half, end);
    }

    // How far along the ray it comes into the box; endless when it doesn't.
    static float entryInto(const Node& node, const Ray& ray, Vec3 perUnit) {
        const Vec3 one = (node.box.min - ray.origin) * perUnit;
        const Vec3 other = (node.box.max - ray.origin) * perUnit;
        const Vec3 in = glm::min(one, other);
        const Vec3 out = glm::max(one, other);
        const float enters = std::max({in.x, in.y, in.z, 0.0f});
        return enters > std::min({out.x, out.y, out.z}) ? std::numeric_limits<float>::infinity() : enters;
    }

    void look(size_t index, const Ray& ray, Vec3 perUnit, Hit& nearest) const {
        const Node& node = nodes[index];
        if (!node.isLeaf) {
            // The nearer half first: what it holds often hides the other one.
            std::pair near(entryInto(nodes[index + 1], ray, perUnit), index + 1);
            std::pair far(entryInto(nodes[node.end], ray, perUnit), node.end);
            if (far.first < near.first) std::swap(near, far);
            if (near.first <= nearest.distance) look(near.second, ray, perUnit, nearest);
            if (far.first <= nearest.distance) look(far.second, ray, perUnit, nearest);
            return;
        }
        for (size_t i = node.begin; i < node.end; ++i) {
            const auto distance = distanceTo(triangles[i].corners, ray);
            if (distance && *distance < nearest.distance) nearest = {triangles[i].piece, *distance};
        }
    }

    // The corners that reach farthest in directions all around.
    void findOutermost() {
        constexpr int kDirections = 128;
        const float golden = glm::pi<float>() * (3 - std::sqrt(5.0f));
        for (int i = 0; i < kDirections && !nodes.empty(); ++i) {
            const float up = 1 - 2 * (static_cast<float>(i) + 0.5f) / kDirections;
            const float turn = golden * static_cast<float>(i);
            const float aside = std::sqrt(1 - up * up);
            const Vec3 way(aside * std::cos(turn), up, aside * std::sin(turn));
            Farthest found;
            search(0, way, found);
            outermost.push_back(found.corner);
        }
    }
    struct Farthest {
        Vec3 corner{0};
        float reach = -std::numeric_limits<float>::infinity();
    };
    static float reachOf(const Box& box, Vec3 way) {
        return glm::dot(glm::mix(box.min, box.max, glm::greaterThan(way, Vec3(0))), way);
    }
    void search(size_t index, Vec3 way, Farthest& found) const {
        const Node& node = nodes[index];
        if (reachOf(node.box, way) <= found.reach) return;
        if (!node.isLeaf) {
            std::pair halves(index + 1, node.end);
            if (reachOf(nodes[halves.first].box, way) < reachOf(nodes[halves.second].box, way))
                std::swap(halves.first, halves.second);
            search(halves.first, way, found);
            search(halves.second, way, found);
            return;
        }
        for (size_t i = node.begin; i < node.end; ++i) {
            for (const Vec3 corner : triangles[i].corners) {
                const float reach = glm::dot(corner, way);
                if (reach > found.reach) found = {corner, reach};
            }
        }
    }

    static std::optional<float> distanceTo(const std::array<Vec3, 3>& corners, const Ray& ray) {
        const Vec3 first = corners[1] - corners[0];
        const Vec3 second = corners[2] - corners[0];
        const Vec3 across = glm::cross(ray.direction, second);
        const float facing = glm::dot(first, across);
        if (facing == 0) return std::nullopt;
        const Vec3 from = ray.origin - corners[0];
        const float u = glm::dot(from, across) / facing;
        const Vec3 along = glm::cross(from, first);
        const float v = glm::dot(ray.direction, along) / facing;
        const float distance = glm::dot(second, along) / facing;
        if (u < 0 || v < 0 || u + v > 1 || distance < 0) return std::nullopt;
        return distance;
    }

    std::vector<Triangle> triangles;
    std::vector<Node> nodes;
    std::vector<Vec3> outermost;
};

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
    if (things.empty() || changes != scene.changes()) {
        changes = scene.changes();
        things.clear();
        carried.clear();
        lastHiding = 0;
        for (const auto& object : scene.objects()) {
            const auto* view = object->get<ModelView>();
            if (view) things.push_back({view, object.get()});
        }
    }
    for (Thing& thing : things) {
        const Object& object = *thing.object;
        if (thing.model == thing.view->model && thing.moves == object.moves()) continue;
        if (thing.model != thing.view->model) {
            thing.model = thing.view->model;
            thing.tree = thing.model ? &treeOf(*thing.model) : nullptr;
        }
        if (!thing.tree) continue;
        thing.moves = object.moves();
        const Mat4 toWorld = object.toWorld();
        const Box box = thing.tree->bounds();
        thing.toOwnSpace = glm::inverse(toWorld);
        thing.middle = Vec3(toWorld * Vec4(box.centre(), 1));
        thing.radius = glm::length(Vec3(toWorld * Vec4(box.size(), 0))) / 2;
        thing.bounds = Box();
    }
}

std::optional<Sight::Seen> Sight::Thing::meets(const Ray& ray, float farthest) const {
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
    const size_t first = lastHiding;
    if (!things.empty()) lookAt(first);
    for (size_t i = 0; i < things.size(); ++i) {
        if (i != first) lookAt(i);
    }
    std::erase_if(all, [&](const Seen& seen) { return seen.distance > hiddenFrom; });
    std::ranges::sort(all, {}, &Seen::distance);
    return all;
}

const std::vector<size_t>& Sight::thingsOn(const Object& object) const {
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
