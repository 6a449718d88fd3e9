/*
 * Builds a tree with up to four branches per node over a model's triangles, and finds with it the
 * nearest triangle on a ray. The constructor splits the triangles into ever smaller ranges and
 * stores them in leaves of up to four, so that look() and tryAll() can test four boxes or four
 * triangles at once. The same tree then yields the corners that reach farthest in many directions,
 * which boundsIn() uses to fit a box around the model in any pose. Hits point at pieces of the
 * model, so it has to outlive the tree.
 */
#include "engine/scene/triangle_tree.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>
#include <utility>

namespace {

constexpr std::ptrdiff_t kFew = 4;
// Boxes are so much larger than what they hold: a ray right along a side of one is in it, too.
constexpr float kRoom = 1e-5f;

template <class Range>
Box boxAround(Range begin, Range end) {
    Box box;
    for (Range triangle = begin; triangle != end; ++triangle)
        box.add(triangle->box);
    return box;
}

}  // namespace

TriangleTree::TriangleTree(const Model& model) {
    std::vector<Triangle> triangles;
    for (const ModelPiece& piece : model.pieces) {
        const auto& [vertices, indices] = piece.mesh;
        // Indices left over at the end that make no whole triangle are ignored.
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            Triangle& one = triangles.emplace_back();
            one.piece = &piece;
            for (size_t corner = 0; corner < 3; ++corner) {
                one.corners[corner] = vertices[indices[i + corner]].position;
                one.box.add(one.corners[corner]);
            }
            one.middle = (one.corners[0] + one.corners[1] + one.corners[2]) / 3.0f;
        }
    }
    // Without triangles there is no root: meets() then finds nothing, and boundsIn() returns a box
    // with nothing added.
    if (triangles.empty()) return;
    leaves.reserve(triangles.size() / kFew + 1);
    whole = boxAround(triangles.begin(), triangles.end());
    addNode(triangles.begin(), triangles.end());
    // Searches the tree, so it must come after the root is complete.
    findOutermost();
}

// What lies nearer to either end of the box around them, in fours as far as that goes.
TriangleTree::Range TriangleTree::halve(Range begin, Range end) {
    const std::ptrdiff_t count = end - begin;
    if (count <= kFew) return end;
    const Vec3 size = boxAround(begin, end).size();
    const int axis = size.x > std::max(size.y, size.z) ? 0 : size.y > size.z ? 1 : 2;
    // Half the count, rounded up to a multiple of four: 10 triangles are split into 8 and 2, and 5
    // into 4 and 1. So only the last leaf can be partly filled, and neither side is ever empty.
    const Range middle = begin + (count / 2 + kFew - 1) / kFew * kFew;
    // Only parts the triangles at `middle` without sorting them fully, which is all that the split
    // needs.
    std::nth_element(begin, middle, end, [axis](const Triangle& a, const Triangle& b) {
        return a.middle[axis] < b.middle[axis];
    });
    return middle;
}

uint32_t TriangleTree::addNode(Range begin, Range end) {
    const auto index = static_cast<uint32_t>(nodes.size());
    nodes.emplace_back();
    const Range middle = halve(begin, end);
    // Halving twice gives up to four ranges. For 10 triangles the ends are 0, 4, 8, 10 and 10:
    // three leaves and an empty slot.
    const Range ends[] = {begin, halve(begin, middle), middle, halve(middle, end), end};
    for (int i = 0; i < 4; ++i) {
        if (ends[i] == ends[i + 1]) continue;
        const Box box = boxAround(ends[i], ends[i + 1]);
        nodes[index].low.set(i, box.min - kRoom);
        nodes[index].high.set(i, box.max + kRoom);
        const bool isLeaf = ends[i + 1] - ends[i] <= kFew;
        const uint32_t inside = isLeaf ? addLeaf(ends[i], ends[i + 1]) : addNode(ends[i], ends[i + 1]);
        // The node is looked up by index again, since addNode() may have grown `nodes` and moved
        // them all. No branch ever leads to the root, so a 0 here marks an empty slot.
        nodes[index].inside[i] = inside;
    }
    return index;
}

uint32_t TriangleTree::addLeaf(Range begin, Range end) {
    Leaf& leaf = leaves.emplace_back();
    for (int place = 0; place < end - begin; ++place) {
        for (int corner = 0; corner < 3; ++corner)
            leaf.corners[corner].set(place, begin[place].corners[corner]);
        leaf.pieces[place] = begin[place].piece;
    }
    // The top bit tells a leaf from a node, and keeps leaf 0 distinct from an empty slot.
    return kLeaf | static_cast<uint32_t>(leaves.size() - 1);
}

TriangleTree::Hit TriangleTree::meets(const Ray& ray, float farthest) const {
    Hit nearest{nullptr, farthest};
    // Dividing once lets every box test multiply. A direction of 0 along an axis gives infinity,
    // which places the ray either between two sides all the way or never.
    if (!nodes.empty()) look(0, ray.origin, ray.direction, 1.0f / ray.direction, nearest);
    return nearest;
}

void TriangleTree::look(uint32_t index, const Vec3x4& origin, const Vec3x4& direction, const Vec3x4& perUnit,
                        Hit& nearest) const {
    const Node& node = nodes[index];
    // Where the ray crosses the two planes of each axis. From 0 with direction 0.5, sides at 2 and
    // 4 are crossed at 4 and 8. A negative direction swaps them, hence least() and most() below.
    // Entering is never before 0, so a box behind the ray goes out before it enters and drops out.
    const Vec3x4 one = (node.low - origin) * perUnit;
    const Vec3x4 other = (node.high - origin) * perUnit;
    const Four enters =
        most(most(most(least(one.x, other.x), least(one.y, other.y)), least(one.z, other.z)), Four{});
    const Four goesOut = least(least(most(one.x, other.x), most(one.y, other.y)), most(one.z, other.z));
    // The nearest box first: what it holds often hides the others.
    std::pair<float, uint32_t> met[4];
    int count = 0;
    for (unsigned left = bitsOf((enters <= goesOut) & (enters <= four(nearest.distance))); left;
         left &= left - 1) {
        const int i = std::countr_zero(left);
        // This test is needed: the reversed bounds of an empty slot are put in order above and
        // look like a huge box.
        if (!node.inside[i]) continue;
        int place = count++;
        for (; place > 0 && enters[i] < met[place - 1].first; --place)
            met[place] = met[place - 1];
        met[place] = {enters[i], node.inside[i]};
    }
    // `nearest` draws closer during the loop. As the boxes are in order, the first that begins
    // beyond it ends the search.
    for (int i = 0; i < count && met[i].first <= nearest.distance; ++i) {
        const uint32_t inside = met[i].second;
        if (inside & kLeaf) {
            tryAll(leaves[inside & ~kLeaf], origin, direction, nearest);
        } else {
            look(inside, origin, direction, perUnit, nearest);
        }
    }
}

void TriangleTree::tryAll(const Leaf& leaf, const Vec3x4& origin, const Vec3x4& direction,
                          Hit& nearest) const {
    const Vec3x4 first = leaf.corners[1] - leaf.corners[0];
    const Vec3x4 second = leaf.corners[2] - leaf.corners[0];
    const Vec3x4 across = cross(direction, second);
    const Four facing = dot(first, across);
    const Vec3x4 from = origin - leaf.corners[0];
    // `u` and `v` are the shares of the two edges that lead from the first corner to the point.
    // 0.25 and 0.25 lie inside, while 0.75 and 0.5 add up to more than 1 and lie outside.
    const Four u = dot(from, across) / facing;
    const Vec3x4 along = cross(from, first);
    const Four v = dot(direction, along) / facing;
    const Four distance = dot(second, along) / facing;
    // `facing` is 0 where the ray runs along the triangle's plane, and such a triangle is never
    // met. Either sign is accepted, so triangles are met from both sides.
    const Four none{};
    const FourAnswers isMet = (facing != none) & (u >= none) & (v >= none) & (u + v <= four(1)) &
                              (distance >= none) & (distance < four(nearest.distance));
    for (unsigned left = bitsOf(isMet); left; left &= left - 1) {
        const int i = std::countr_zero(left);
        // Compared again because the mask was made with the old distance: of two hits at 2 and 3,
        // the nearer must win in either order.
        if (distance[i] < nearest.distance) nearest = {leaf.pieces[i], distance[i]};
    }
}

Box TriangleTree::boundsIn(const Mat4& toWorld) const {
    Box all;
    // At most one corner per direction is transformed here, instead of every corner of the model.
    for (const Vec3 corner : outermost)
        all.add(Vec3(toWorld * Vec4(corner, 1)));
    return all;
}

void TriangleTree::findOutermost() {
    constexpr int kDirections = 128;
    const float golden = glm::pi<float>() * (3 - std::sqrt(5.0f));
    for (int i = 0; i < kDirections; ++i) {
        // Equal steps in height, each turned on by the golden angle, spread the directions evenly
        // over a sphere. The half step keeps clear of the poles: `up` runs from 0.992 down to
        // -0.992.
        const float up = 1 - 2 * (static_cast<float>(i) + 0.5f) / kDirections;
        const float turn = golden * static_cast<float>(i);
        const float aside = std::sqrt(1 - up * up);
        Farthest found;
        search(0, {aside * std::cos(turn), up, aside * std::sin(turn)}, found);
        outermost.push_back(found.corner);
    }
}

void TriangleTree::search(uint32_t index, Vec3 way, Farthest& found) const {
    const Node& node = nodes[index];
    std::pair<float, uint32_t> boxes[4];
    for (int i = 0; i < 4; ++i) {
        // The corner of the box that lies farthest that way: the high side where `way` is
        // positive, otherwise the low one. For (0.6, -0.8, 0) and a box from 0 to (2, 1, 1) the
        // reach is 1.2.
        const Vec3 farthest = glm::mix(node.low.get(i), node.high.get(i), glm::greaterThan(way, Vec3(0)));
        boxes[i] = {glm::dot(farthest, way), node.inside[i]};
    }
    std::ranges::sort(boxes, std::greater());
    for (const auto& [reach, inside] : boxes) {
        // No corner reaches farther than its box, and the boxes are sorted, so the rest can't do
        // better either. Empty slots reach about -1e30 and end here, before their 0 could be taken
        // for the root.
        if (reach <= found.reach) return;
        if (!(inside & kLeaf)) {
            search(inside, way, found);
            continue;
        }
        const Leaf& leaf = leaves[inside & ~kLeaf];
        // Leaves are filled from the front, so the first null piece ends the triangles.
        for (int i = 0; i < 4 && leaf.pieces[i]; ++i) {
            for (const Vec3x4& corners : leaf.corners) {
                const Vec3 corner = corners.get(i);
                const float its = glm::dot(corner, way);
                if (its > found.reach) found = {corner, its};
            }
        }
    }
}
