/*
 * Fills outlines with triangles between the corners they already have, adding none. The version
 * for faces in space settles triangles and quads itself and lays anything else flat for the plane
 * one, then translates the numbers back; the version for an Area numbers its points and goes the
 * same way. Outer rings run counterclockwise and holes clockwise: EarCutter takes the outer rings
 * first, ties the holes in from left to right, and cuts last, because all of them share one list
 * of nodes. Separately, improve swaps diagonals in finished triangles, and tieRings makes rings
 * out of loose edges.
 */
#include "engine/shape/triangulate.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>

namespace {

// Twice the area of a corner that is none.
constexpr double kFlat = 1e-7;

// Positive when c lies to the left of the way from a to b: (0, 0), (1, 0), (0, 1) gives 1. Most
// decisions below rest on this sign.
double turn(Vec2d a, Vec2d b, Vec2d c) {
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

double ringArea(const std::vector<Vec2d>& points, const Ring& ring) {
    // Counterclockwise rings come out positive, which is how holes are told from outlines. The
    // ring must have at least one corner.
    double twice = 0;
    Vec2d last = points[static_cast<size_t>(ring.back())];
    for (int i : ring) {
        const Vec2d p = points[static_cast<size_t>(i)];
        twice += last.x * p.y - last.y * p.x;
        last = p;
    }
    return twice / 2;
}

// Where an outline runs to a point and back, nothing lies between.
void addTriangle(std::vector<std::array<int, 3>>& triangles, int a, int b, int c) {
    if (a != b && b != c && c != a) triangles.push_back({a, b, c});
}

// Cuts one corner after the other off an outline until nothing is left.
class EarCutter {
public:
    EarCutter(const std::vector<Vec2d>& allPoints, std::vector<std::array<int, 3>>& filled)
        : points(allPoints), triangles(filled) {}

    void addRing(const Ring& ring) {
        const int first = static_cast<int>(nodes.size());
        const int count = static_cast<int>(ring.size());
        for (int i = 0; i < count; ++i) {
            // The neighbours close into a circle; adding count before subtracting keeps the
            // remainder from going negative. For four corners starting at node 10, the first has
            // 13 before it and 11 after it.
            nodes.push_back({ring[static_cast<size_t>(i)], first + (i + count - 1) % count,
                             first + (i + 1) % count, false});
        }
    }
    // Tie a hole to the outline around it by a cut that runs there and back.
    void addHole(const Ring& hole);
    void cutAll();

private:
    struct Node {
        // Several nodes can share one point, since a cut to a hole passes both its ends twice.
        // Nodes are therefore linked by their own numbers, not by points.
        int point;
        int before;
        int after;
        bool isGone;
    };

    Vec2d at(int node) const { return points[static_cast<size_t>(nodes[static_cast<size_t>(node)].point)]; }
    Node& node(int index) { return nodes[static_cast<size_t>(index)]; }
    int bridgeFrom(Vec2d start) const;
    bool isFree(int ear) const;
    void cutOutline(int start);

    const std::vector<Vec2d>& points;
    std::vector<std::array<int, 3>>& triangles;
    std::vector<Node> nodes;
    struct Hollow {
        Vec2d place;
        int node;
    };
    std::vector<Hollow> hollows;  // where the outline turns right, from left to right
};

// Looks left from the hole's leftmost point, finds the nearest edge and picks a node that can be
// seen from there. If no edge lies that way, it settles for node 0.
int EarCutter::bridgeFrom(Vec2d start) const {
    // The nearest edge to the left that has the area on its right-hand side as seen in the picture.
    int found = -1;
    double foundX = -std::numeric_limits<double>::infinity();
    for (int i = 0; i < static_cast<int>(nodes.size()); ++i) {
        const Vec2d a = at(i);
        const Vec2d b = at(nodes[static_cast<size_t>(i)].after);
        // Keeps edges that run downwards through this height: on counterclockwise outlines, and on
        // clockwise holes too, these have the area to their right. Level edges would divide by
        // zero.
        if (a.y < start.y || b.y > start.y || a.y == b.y) continue;
        // From (0, 4) to (2, 0) at height 1 this gives 1.5.
        const double x = a.x + (start.y - a.y) * (b.x - a.x) / (b.y - a.y);
        if (x > start.x || x <= foundX) continue;
        foundX = x;
        // The end further left, so that the whole triangle between start, hit and this corner lies
        // within the range of x tested below.
        found = a.x < b.x ? i : nodes[static_cast<size_t>(i)].after;
    }
    if (found < 0) return 0;
    // Corners that stand in the way of the straight cut: take the one nearest to the ray.
    const Vec2d hit(foundX, start.y);
    const Vec2d corner = at(found);
    double flattest = std::numeric_limits<double>::infinity();
    // Turns the signs so that inside is never negative, whether the corner lies below the ray or
    // above it.
    const double side = corner.y < start.y ? 1 : -1;
    for (int i = 0; i < static_cast<int>(nodes.size()); ++i) {
        const Vec2d p = at(i);
        if (p.x >= start.x || p.x < corner.x || i == found) continue;
        if (turn(start, hit, p) * side < 0 || turn(hit, corner, p) * side < 0 ||
            turn(corner, start, p) * side < 0) {
            continue;
        }
        // The flattest line wins, as a corner inside the triangle can't hide behind a steeper one.
        // Seen from (10, 0), (2, 1) with 0.125 beats (6, 1) with 0.25. The divisor is positive
        // because p.x is less than start.x.
        const double slope = std::abs(p.y - start.y) / (start.x - p.x);
        // Where a cut already touches a corner, only one of its nodes looks towards the new hole.
        const Vec2d before = at(nodes[static_cast<size_t>(i)].before);
        const Vec2d after = at(nodes[static_cast<size_t>(i)].after);
        // At a corner that sticks out, the hole must lie to the left of both edges; at a hollow
        // one, left of either is enough.
        const bool isOpen = turn(before, p, after) >= 0
                                ? turn(before, p, start) >= 0 && turn(p, after, start) >= 0
                                : turn(before, p, start) >= 0 || turn(p, after, start) >= 0;
        // On equal slopes the corner nearer to the hole wins, since the other is hidden behind it.
        if (!isOpen || slope > flattest || (slope == flattest && p.x <= at(found).x)) continue;
        flattest = slope;
        found = i;
    }
    return found;
}

void EarCutter::addHole(const Ring& hole) {
    // From its leftmost point, a line further to the left can't run through the hole itself.
    const auto leftmost = std::min_element(hole.begin(), hole.end(), [&](int a, int b) {
        return points[static_cast<size_t>(a)].x < points[static_cast<size_t>(b)].x;
    });
    const int bridge = bridgeFrom(points[static_cast<size_t>(*leftmost)]);
    // The hole is turned to begin at that point, so that the cut arrives at node first.
    Ring turned(leftmost, hole.end());
    turned.insert(turned.end(), hole.begin(), leftmost);
    const int first = static_cast<int>(nodes.size());
    addRing(turned);
    // This and onwards must be read before the links are rewritten below. A hole h0 h1 h2 tied to
    // B gives B h0 h1 h2 h0 B and then onwards, with two new nodes for the way back.
    const int last = node(first).before;
    // bridge -> hole -> first again -> bridge again -> onwards
    const int firstAgain = static_cast<int>(nodes.size());
    const int bridgeAgain = firstAgain + 1;
    const int onwards = node(bridge).after;
    // The order of these two must match the numbers firstAgain and bridgeAgain worked out above.
    nodes.push_back({node(first).point, last, bridgeAgain, false});
    nodes.push_back({node(bridge).point, firstAgain, onwards, false});
    node(last).after = firstAgain;
    node(onwards).before = bridgeAgain;
    node(bridge).after = first;
    node(first).before = bridge;
}

bool EarCutter::isFree(int ear) const {
    const Node& tip = nodes[static_cast<size_t>(ear)];
    const Vec2d a = at(tip.before);
    const Vec2d b = at(ear);
    const Vec2d c = at(tip.after);
    // Testing the hollow corners is enough: if any part of the outline reaches into the triangle,
    // a hollow corner does. They are sorted by x, so the search covers just the stretch the
    // triangle spans.
    const Vec2d low = glm::min(a, glm::min(b, c));
    const Vec2d high = glm::max(a, glm::max(b, c));
    const auto first =
        std::ranges::lower_bound(hollows, low.x, {}, [](const Hollow& h) { return h.place.x; });
    for (auto hollow = first; hollow != hollows.end() && hollow->place.x <= high.x; ++hollow) {
        const Vec2d p = hollow->place;
        if (p.y < low.y || p.y > high.y) continue;
        // Hollows stay in the list after they are cut off, so they are passed over here. Points on
        // the triangle's own corners are too, because a cut puts two nodes in the same place.
        if (nodes[static_cast<size_t>(hollow->node)].isGone || p == a || p == b || p == c) continue;
        // A corner exactly on an edge counts as inside and blocks the cut.
        if (turn(a, b, p) >= 0 && turn(b, c, p) >= 0 && turn(c, a, p) >= 0) return false;
    }
    return true;
}

void EarCutter::cutOutline(int start) {
    int left = 0;
    // Collected once per outline: cutting off a proper corner makes the angles beside it smaller,
    // so no new hollow ones appear.
    hollows.clear();
    int i = start;
    do {
        Node& n = node(i);
        if (turn(at(n.before), at(i), at(n.after)) <= 0) hollows.push_back({at(i), i});
        ++left;
        i = n.after;
    } while (i != start);
    std::ranges::sort(hollows, {}, [](const Hollow& hollow) { return hollow.place.x; });

    int tried = 0;
    int leniency = 0;  // rises when no proper corner is left, as on areas without width
    while (left > 3) {
        Node& n = node(i);
        const double bend = turn(at(n.before), at(i), at(n.after));
        // First a real corner with nothing in it, then a flat one too, then one with something in
        // it, and at last anything, so that the loop is sure to end.
        const bool isEar = leniency == 0   ? bend > kFlat && isFree(i)
                           : leniency == 1 ? bend >= 0 && isFree(i)
                           : leniency == 2 ? bend >= 0
                                           : true;
        if (!isEar) {
            i = n.after;
            // Gives way after a full round without success: with 5 corners left, on the sixth
            // failure in a row.
            if (++tried > left) {
                ++leniency;
                tried = 0;
            }
            continue;
        }
        // Before, tip, after keeps the turning direction of the outline.
        addTriangle(triangles, node(n.before).point, n.point, node(n.after).point);
        n.isGone = true;
        node(n.before).after = n.after;
        node(n.after).before = n.before;
        // Going on behind the next corner keeps the triangles from becoming a fan of needles.
        i = node(n.after).after;
        --left;
        tried = 0;
        // Strict again after each cut, as it may have freed a proper corner.
        leniency = 0;
    }
    // The last three nodes form a triangle of their own. An outline of one or two nodes gets here
    // as well, and addTriangle drops it for its repeated numbers.
    const Node& n = node(i);
    addTriangle(triangles, node(n.before).point, n.point, node(n.after).point);
    // Marks the rest as gone, or cutAll would start on this outline again.
    for (int corner : {n.before, n.after, i})
        node(corner).isGone = true;
}

void EarCutter::cutAll() {
    // A tied hole is part of its outline's circle, so it is already gone when its own nodes come
    // up.
    for (int i = 0; i < static_cast<int>(nodes.size()); ++i) {
        if (!node(i).isGone) cutOutline(i);
    }
}

}  // namespace

void triangulate(const std::vector<Vec2d>& points, std::vector<Ring> rings,
                 std::vector<std::array<int, 3>>& triangles) {
    if (rings.size() == 1 && rings[0].size() == 3) {
        addTriangle(triangles, rings[0][0], rings[0][1], rings[0][2]);
        return;
    }
    const auto isHole = [&](const Ring& ring) { return ringArea(points, ring) < 0; };
    // The outer rings must come first, since bridgeFrom can only find edges that are already among
    // the nodes.
    const auto holes = std::stable_partition(rings.begin(), rings.end(), std::not_fn(isHole));
    EarCutter cutter(points, triangles);
    for (auto ring = rings.begin(); ring != holes; ++ring)
        cutter.addRing(*ring);
    const auto left = [&](const Ring& ring) {
        double x = std::numeric_limits<double>::infinity();
        for (int i : ring)
            x = std::min(x, points[static_cast<size_t>(i)].x);
        return x;
    };
    // From left to right, so that whatever lies to the left of a hole has been tied in before it
    // and its cut doesn't run across a hole still to come.
    std::sort(holes, rings.end(), [&](const Ring& a, const Ring& b) { return left(a) < left(b); });
    for (auto ring = holes; ring != rings.end(); ++ring) {
        if (holes == rings.begin()) {
            cutter.addRing(*ring);  // an area without width, whose rings only seem to be holes
        } else {
            cutter.addHole(*ring);
        }
    }
    cutter.cutAll();
}

void triangulate(const Area& area, std::vector<Vec2d>& points, std::vector<std::array<int, 3>>& triangles) {
    std::vector<Ring> rings;
    for (const Loop& loop : area) {
        Ring& ring = rings.emplace_back();
        for (const Vec2d& point : loop) {
            // Numbers go on from what the vector already holds, and loops don't share points.
            ring.push_back(static_cast<int>(points.size()));
            points.push_back(point);
        }
    }
    triangulate(points, std::move(rings), triangles);
}

void triangulate(const std::vector<Vec3d>& points, Vec3d normal, const std::vector<Ring>& rings,
                 std::vector<std::array<int, 3>>& triangles) {
    if (rings.size() == 1 && rings[0].size() == 3) {
        addTriangle(triangles, rings[0][0], rings[0][1], rings[0][2]);
        return;
    }
    if (rings.size() == 1 && rings[0].size() == 4) {
        // Most faces: cut them from corner to corner, on the side where both halves face the right way.
        const Ring& ring = rings[0];
        // Negative when the triangle faces against the normal, as it does when the diagonal runs
        // outside the quad.
        const auto faces = [&](size_t a, size_t b, size_t c) {
            const Vec3d start = points[static_cast<size_t>(ring[a])];
            return glm::dot(normal, glm::cross(points[static_cast<size_t>(ring[b])] - start,
                                               points[static_cast<size_t>(ring[c])] - start));
        };
        // Compares the worse half of either cut. With a dent at corner 1, triangle 0 1 2 faces
        // backwards, so the result is true and the cut starts at corner 1. Equal cuts start at 0.
        const size_t first =
            std::min(faces(0, 1, 2), faces(0, 2, 3)) < std::min(faces(1, 2, 3), faces(1, 3, 0));
        for (size_t i : {first + 1, first + 2})
            addTriangle(triangles, ring[first], ring[i], ring[(i + 1) % 4]);
        return;
    }
    // Look along the axis that the face looks at most, so that it stays as wide as it can.
    const Vec3d size = glm::abs(normal);
    const int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
    // The two axes change places when the normal points backwards, so that outlines stay
    // counterclockwise: +z gives x across and y upwards, -z the reverse.
    const int across = normal[axis] > 0 ? (axis + 1) % 3 : (axis + 2) % 3;
    const int upwards = 3 - axis - across;
    std::vector<Vec2d> flat;
    std::vector<int> names;
    std::vector<Ring> local;
    for (const Ring& ring : rings) {
        Ring& made = local.emplace_back();
        for (int i : ring) {
            // A point that two rings share gets two numbers here. They become one again at the
            // end, which is why the triangles pass through addTriangle once more.
            made.push_back(static_cast<int>(flat.size()));
            const Vec3d p = points[static_cast<size_t>(i)];
            flat.emplace_back(p[across], p[upwards]);
            names.push_back(i);
        }
    }
    std::vector<std::array<int, 3>> filled;
    triangulate(flat, std::move(local), filled);
    const auto nameOf = [&](int i) { return names[static_cast<size_t>(i)]; };
    for (const auto& [a, b, c] : filled)
        addTriangle(triangles, nameOf(a), nameOf(b), nameOf(c));
}

void improve(const std::vector<Vec2d>& points, std::vector<std::array<int, 3>>& triangles) {
    const auto at = [&](int i) { return points[static_cast<size_t>(i)]; };
    // The triangle behind each edge; an edge begins at the corner with the same number.
    std::vector<std::array<int, 3>> behind(triangles.size(), {-1, -1, -1});
    struct Side {
        int low, high, triangle;
        size_t edge;
    };
    std::vector<Side> open;
    for (size_t t = 0; t < triangles.size(); ++t) {
        for (size_t i = 0; i < 3; ++i) {
            const int a = triangles[t][i];
            const int b = triangles[t][(i + 1) % 3];
            // The smaller number goes first, so that both directions of an edge sort next to each
            // other.
            open.push_back({std::min(a, b), std::max(a, b), static_cast<int>(t), i});
        }
    }
    std::sort(open.begin(), open.end(),
              [](const Side& a, const Side& b) { return a.low != b.low ? a.low < b.low : a.high < b.high; });
    for (size_t i = 0; i + 1 < open.size(); ++i) {
        // An edge without a partner lies on the rim and keeps -1, so it is never swapped.
        if (open[i].low != open[i + 1].low || open[i].high != open[i + 1].high) continue;
        behind[static_cast<size_t>(open[i].triangle)][open[i].edge] = open[i + 1].triangle;
        behind[static_cast<size_t>(open[i + 1].triangle)][open[i + 1].edge] = open[i].triangle;
        ++i;
    }
    const auto edgeTo = [&](size_t t, int neighbour) {
        // Gives 3 when the neighbour isn't there, which the test for j > 2 relies on.
        return static_cast<size_t>(std::find(behind[t].begin(), behind[t].end(), neighbour) -
                                   behind[t].begin());
    };
    // A limit on the work, in case rounding keeps edges swapping for ever.
    size_t patience = triangles.size() * 30;
    while (!open.empty() && patience-- > 0) {
        // From here on the list serves as a stack of edges to look at, and low and high no longer
        // matter.
        const size_t left = static_cast<size_t>(open.back().triangle);
        const size_t i = open.back().edge;
        open.pop_back();
        if (behind[left][i] < 0) continue;
        const size_t right = static_cast<size_t>(behind[left][i]);
        const size_t j = edgeTo(right, static_cast<int>(left));
        const int a = triangles[left][i];
        const int b = triangles[left][(i + 1) % 3];
        const int c = triangles[left][(i + 2) % 3];
        // The neighbour must run along the same edge the other way, from b to a; anything else is
        // left alone.
        if (j > 2 || triangles[right][j] != b || triangles[right][(j + 1) % 3] != a) continue;
        const int d = triangles[right][(j + 2) % 3];
        if (c == d) continue;
        // Both new triangles must have a positive area, otherwise the new diagonal would leave the
        // four corners' shape.
        if (turn(at(a), at(d), at(c)) <= 0 || turn(at(d), at(b), at(c)) <= 0) continue;
        // Turn the diagonal when the angles facing it add up to more than half a turn.
        const Vec2d ca = at(a) - at(c), cb = at(b) - at(c), da = at(a) - at(d), db = at(b) - at(d);
        const double sineC = ca.x * cb.y - ca.y * cb.x;
        const double sineD = db.x * da.y - db.y * da.x;
        // This is the sine of both angles together, scaled by the sides. Two of 120 degrees give a
        // negative value and the swap happens; a square gives 0 and stays. The small margin keeps
        // such ties from swapping to and fro.
        if (sineC * glm::dot(da, db) + glm::dot(ca, cb) * sineD >= -1e-12) continue;
        // Read before the two triangles are overwritten.
        const int behindBc = behind[left][(i + 1) % 3], behindCa = behind[left][(i + 2) % 3];
        const int behindAd = behind[right][(j + 1) % 3], behindDb = behind[right][(j + 2) % 3];
        const int leftName = static_cast<int>(left), rightName = static_cast<int>(right);
        // Edge b c moves to the right triangle and a d to the left one, so the triangles behind
        // them must learn their new neighbour. The other two outer edges stay where they were.
        if (behindBc >= 0)
            behind[static_cast<size_t>(behindBc)][edgeTo(static_cast<size_t>(behindBc), leftName)] =
                rightName;
        if (behindAd >= 0)
            behind[static_cast<size_t>(behindAd)][edgeTo(static_cast<size_t>(behindAd), rightName)] =
                leftName;
        triangles[left] = {a, d, c};
        behind[left] = {behindAd, rightName, behindCa};
        triangles[right] = {d, b, c};
        behind[right] = {behindDb, behindBc, leftName};
        // The four outer edges face new angles now and are looked at again.
        for (const auto& [triangle, edge] : {std::pair(left, 0), {left, 2}, {right, 0}, {right, 1}})
            open.push_back({0, 0, static_cast<int>(triangle), static_cast<size_t>(edge)});
    }
}

std::vector<Ring> tieRings(const std::vector<Vec3d>& points, Vec3d normal, std::vector<Arrow> arrows) {
    // Sorted by start, so that startingAt can find all the arrows leaving a point by halving.
    std::sort(arrows.begin(), arrows.end(), [](const Arrow& a, const Arrow& b) {
        return a.from != b.from ? a.from < b.from : a.to < b.to;
    });
    const auto startingAt = [&](int from) {
        return std::lower_bound(arrows.begin(), arrows.end(), from,
                                [](const Arrow& arrow, int point) { return arrow.from < point; });
    };
    std::vector<bool> isUsed(arrows.size(), false);
    for (size_t i = 0; i < arrows.size(); ++i) {
        if (arrows[i].from == arrows[i].to) isUsed[i] = true;
        if (isUsed[i]) continue;
        // An arrow and its opposite cancel, one for one: of 3 to 5, 5 to 3 and 3 to 5, a single 3
        // to 5 remains.
        for (auto back = startingAt(arrows[i].to); back != arrows.end() && back->from == arrows[i].to;
             ++back) {
            const size_t j = static_cast<size_t>(back - arrows.begin());
            if (back->to != arrows[i].from || isUsed[j]) continue;
            isUsed[i] = isUsed[j] = true;
            break;
        }
    }
    const auto at = [&](int i) { return points[static_cast<size_t>(i)]; };
    std::vector<Ring> rings;
    for (size_t first = 0; first < arrows.size(); ++first) {
        if (isUsed[first]) continue;
        Ring ring;
        size_t now = first;
        do {
            isUsed[now] = true;
            ring.push_back(arrows[now].from);
            const int here = arrows[now].to;
            const Vec3d way = at(here) - at(arrows[now].from);
            // Where several edges go on, the sharpest turn to the left leads around the same area.
            double sharpest = -10;
            size_t next = arrows.size();
            const auto begin = startingAt(here);
            for (auto on = begin; on != arrows.end() && on->from == here; ++on) {
                const size_t j = static_cast<size_t>(on - arrows.begin());
                // The arrow this ring began with is used already but must still be found, or the
                // ring could not close.
                if (isUsed[j] && j != first) continue;
                // With a single way on, there is no angle to compare.
                if (on == begin && (on + 1 == arrows.end() || on[1].from != here)) {
                    next = j;
                    break;
                }
                const Vec3d onwards = at(on->to) - at(here);
                // Seen with the normal pointing at the viewer: left turns are positive, right
                // turns negative.
                const double bend =
                    std::atan2(glm::dot(glm::cross(way, onwards), normal), glm::dot(way, onwards));
                if (bend <= sharpest) continue;
                sharpest = bend;
                next = j;
            }
            // Without a way on this is arrows.size(), which ends the walk; the corners gathered so
            // far still become a ring.
            now = next;
        } while (now != first && now < arrows.size());
        rings.push_back(std::move(ring));
    }
    return rings;
}
