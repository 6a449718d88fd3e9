/*
 * Finds where the edges of one body go through the triangles of the other, and how often a body
 * surrounds a point. Questions build on each other: which side of a corner a point is on, then
 * which of two edges is lower in y, then which is lower in z. Counts are sums of signs from these
 * yes-or-no answers, while places are interpolated separately, so rounding in a place doesn't
 * alter a count. Both operands need findEdges before findCrossings, and findLean must have run on
 * one of them before a search is constructed.
 */
#include "engine/shape/crossings.h"

#include <algorithm>
#include <cmath>

namespace {

// Millimetres: an edge with both ends this far from a plane doesn't meet it, rounding or not.
constexpr double kClearOff = 2e-3;

// A point on an edge. Always reckoned from the same end, so that all who ask get the same answer.
Vec3d alongEdge(const Operand& body, int a, int b, double x) {
    if (a > b) std::swap(a, b);
    const Vec3d start = body.at(a);
    const Vec3d end = body.at(b);
    const double width = end.x - start.x;
    // An edge without width has no single answer, so its middle is taken. The clamp keeps the
    // point on the edge when x lies slightly beyond it.
    const double t = width == 0 ? 0.5 : glm::clamp((x - start.x) / width, 0.0, 1.0);
    // Reckoning from the nearer end gives exactly that end's y and z when t is 0 or 1.
    const Vec3d place = t <= 0.5 ? start + (end - start) * t : end - (end - start) * (1 - t);
    return {x, place.y, place.z};
}

// Between two sights of which only one is below: where both are at the same height along the axis.
double meetingPoint(double mineA, double theirsA, double mineB, double theirsB) {
    const double a = mineA - theirsA;
    const double b = mineB - theirsB;
    // With mine 1 below at the first sight and 3 above at the second, this is -1 / (-1 - 3) = 0.25
    // of the way. Where a tie was decided by the lean, the heights may not change sign at all,
    // hence the clamp and the case of equal differences.
    return a == b ? 0.5 : glm::clamp(a / (a - b), 0.0, 1.0);
}

}  // namespace

void Operand::findEdges() {
    std::vector<int> first(solid.points.size() + 1, 0);
    for (const Solid::Triangle& triangle : solid.triangles) {
        // Counts the edges by their lower corner, one slot further on, so that the sums below turn
        // the counts into starting positions. A single triangle 2, 0, 1 gives 0, 2, 1, 0 and then
        // 0, 2, 3, 3: corner 0 has the uses 0 and 1, corner 1 has use 2.
        for (size_t i = 0; i < 3; ++i)
            ++first[index(std::min(triangle.corners[i], triangle.corners[(i + 1) % 3])) + 1];
    }
    for (size_t i = 1; i < first.size(); ++i)
        first[i] += first[i - 1];
    std::vector<int> next(first);
    uses.resize(solid.triangles.size() * 3);
    for (int t = 0; t < static_cast<int>(solid.triangles.size()); ++t) {
        const auto& corners = solid.triangles[index(t)].corners;
        for (size_t i = 0; i < 3; ++i) {
            const int a = corners[i];
            const int b = corners[(i + 1) % 3];
            uses[index(next[index(std::min(a, b))]++)] = {std::max(a, b), t, a < b ? 1 : -1};
        }
    }
    edges.reserve(uses.size() / 2);
    for (int point = 0; point + 1 < static_cast<int>(first.size()); ++point) {
        const int begin = first[index(point)];
        const int end = first[index(point) + 1];
        // Brings the uses of one edge together, in an order that depends on nothing but the
        // numbers.
        std::sort(uses.begin() + begin, uses.begin() + end, [](const Use& a, const Use& b) {
            return a.high != b.high ? a.high < b.high : a.triangle < b.triangle;
        });
        for (int use = begin; use < end;) {
            const int other = uses[index(use)].high;
            const int start = use;
            while (use < end && uses[index(use)].high == other)
                ++use;
            edges.push_back({point, other, start, use});
        }
    }
}

void Operand::findLean(double direction) {
    outwards = direction;
    lean.assign(solid.points.size(), Vec3d(0));
    for (const Solid::Triangle& triangle : solid.triangles) {
        for (size_t i = 0; i < 3; ++i) {
            const Vec3d corner = at(triangle.corners[i]);
            const Vec3d one = at(triangle.corners[(i + 1) % 3]) - corner;
            const Vec3d two = at(triangle.corners[(i + 2) % 3]) - corner;
            const double lengths = std::sqrt(glm::dot(one, one) * glm::dot(two, two));
            // The sine of the angle at this corner: 1 for a right angle, near 0 for a sliver,
            // whose normal should hardly count. An edge without length gives 0 instead of a
            // division by zero.
            const double wide = lengths > 0 ? glm::length(glm::cross(one, two)) / lengths : 0;
            lean[index(triangle.corners[i])] += solid.faces[index(triangle.face)].normal * (wide * outwards);
        }
    }
}

CrossingSearch::CrossingSearch(const Operand& edgesOf, const Operand& trianglesOf)
    : mine(edgesOf), theirs(trianglesOf), isMineLeaning(!edgesOf.lean.empty()) {
    Span common{glm::max(mine.low, theirs.low), glm::min(mine.high, theirs.high)};
    if (glm::any(glm::greaterThan(common.low, common.high))) return;
    // winding() looks from a point up to the top of their body, so triangles above or below the
    // shared heights are needed too. With mine from 0 to 2 and theirs from 1 to 10, a point at 1.5
    // has to find their top at 10.
    common.low.z = theirs.low.z;
    common.high.z = theirs.high.z;
    std::vector<SpanTree::Item> items;
    for (int t = 0; t < static_cast<int>(theirs.solid.triangles.size()); ++t) {
        const auto& [a, b, c] = theirs.solid.triangles[index(t)].corners;
        const Span span = Span::around(theirs.at(a), theirs.at(b)).with(theirs.at(c));
        if (span.meets(common)) items.push_back({span, t});
    }
    triangles = SpanTree(std::move(items));
}

CrossingSearch::Sights CrossingSearch::look(int myPoint, const std::array<int, 3>& corners,
                                            const std::array<bool, 3>& isLeftOf) const {
    Sights sights;
    const Vec3d p = mine.at(myPoint);
    for (size_t i = 0; i < 3; ++i) {
        const size_t next = (i + 1) % 3;
        // Their edge passes over or under my point just if its ends are on different sides of it.
        // That holds for two edges of the triangle or for none, and the two have opposite signs.
        if (isLeftOf[i] == isLeftOf[next]) continue;
        Sight& sight = sights[i];
        sight.sign = isLeftOf[next] ? 1 : -1;
        sight.mine = p;
        sight.theirs = alongEdge(theirs, corners[i], corners[next], p.x);
        sight.isBelow = isLess(p.y, sight.theirs.y, myPoint, myPoint, corners[i], corners[next], 1);
    }
    return sights;
}

// My point against the triangle itself.
CrossingSearch::Sight CrossingSearch::lookUp(int myPoint, int triangle, const Sights& edges) const {
    Sight sight;
    const Sight* above = nullptr;
    const Sight* below = nullptr;
    for (const Sight& edge : edges) {
        if (edge.sign == 0) continue;
        if (edge.isBelow) sight.sign += edge.sign;
        (edge.isBelow ? above : below) = &edge;
    }
    // Below both edges the signs 1 and -1 add up to 0, and above both nothing is added. A sum
    // other than 0 means that the point is between them, within the triangle's outline.
    if (sight.sign == 0 || !above || !below) return Sight();
    const Vec3d p = mine.at(myPoint);
    const double t = meetingPoint(p.y, below->theirs.y, p.y, above->theirs.y);
    sight.mine = p;
    sight.theirs = {p.x, p.y, below->theirs.z + (above->theirs.z - below->theirs.z) * t};
    if (p.z != sight.theirs.z) {
        sight.isBelow = p.z < sight.theirs.z;
    } else {
        const Solid& solid = theirs.solid;
        // At equal height the lean decides. My point is below if it leans down itself, or if their
        // triangle leans up. Without any lean in z, the body that doesn't lean counts as the lower
        // one, whichever of them asks.
        const double lean =
            isMineLeaning
                ? mine.lean[index(myPoint)].z
                : theirs.outwards * solid.faces[index(solid.triangles[index(triangle)].face)].normal.z;
        sight.isBelow = isMineLeaning == (lean < 0);
    }
    return sight;
}

// My edge against one of theirs, from what is seen at their four ends.
CrossingSearch::Sight CrossingSearch::cross(int from, int to, int theirFrom, int theirTo,
                                            const std::array<const Sight*, 4>& ends) const {
    Sight sight;
    // The leaning body's ends come first whoever asks, and ends with lower numbers before others.
    std::array<const Sight*, 4> order = ends;
    // Just their ends need swapping, as `from` is the lower number already: findCrossings passes
    // `low` and `high`. With a fixed order, the same two edges give the same place for each
    // triangle and each body that asks.
    if (theirFrom > theirTo) std::swap(order[2], order[3]);
    if (!isMineLeaning) {
        std::swap(order[0], order[2]);
        std::swap(order[1], order[3]);
    }
    const Sight* first = nullptr;
    const Sight* second = nullptr;
    for (const Sight* end : order) {
        if (end->sign == 0) continue;
        if (!first) {
            first = end;
        } else if (!second && end->isBelow != first->isBelow) {
            second = end;
        }
    }
    // All ends agree on which edge is lower in y, so the two don't cross when seen along z.
    if (!second) return sight;
    const auto below = [](const Sight* end) { return end->isBelow ? end->sign : 0; };
    sight.sign = below(ends[1]) - below(ends[0]) - below(ends[3]) + below(ends[2]);
    const double t = meetingPoint(first->mine.y, first->theirs.y, second->mine.y, second->theirs.y);
    sight.mine = first->mine + (second->mine - first->mine) * t;
    sight.theirs = first->theirs + (second->theirs - first->theirs) * t;
    sight.isBelow = isLess(sight.mine.z, sight.theirs.z, from, to, theirFrom, theirTo, 2);
    return sight;
}

// Whether my edge goes through their triangle, and which way.
int CrossingSearch::pierce(int from, int to, int triangle, Vec3d& place) const {
    const auto& [corners, face] = theirs.solid.triangles[index(triangle)];
    const Vec3d facing = theirs.solid.faces[index(face)].normal;
    const double fromAbove = glm::dot(facing, mine.at(from) - theirs.at(corners[0]));
    const double toAbove = glm::dot(facing, mine.at(to) - theirs.at(corners[0]));
    // Dropped just if both ends are clear on the same side. Edges that touch the plane or lie in
    // it go on to the exact questions.
    if (std::min(fromAbove, toAbove) > kClearOff || std::max(fromAbove, toAbove) < -kClearOff) return 0;
    std::array<bool, 3> fromIsLeft, toIsLeft;
    int leftOnes = 0;
    for (size_t i = 0; i < 3; ++i) {
        fromIsLeft[i] = isLeft(from, corners[i]);
        toIsLeft[i] = isLeft(to, corners[i]);
        leftOnes += fromIsLeft[i] + toIsLeft[i];
    }
    // All corners are on one side of both ends, so the edge passes the triangle by.
    if (leftOnes == 0 || leftOnes == 6) return 0;
    const Sights atFrom = look(from, corners, fromIsLeft);
    const Sights atTo = look(to, corners, toIsLeft);
    Sights overPoint;  // my edge against their points
    for (size_t i = 0; i < 3; ++i) {
        if (fromIsLeft[i] == toIsLeft[i]) continue;
        Sight& sight = overPoint[i];
        sight.sign = toIsLeft[i] ? 1 : -1;
        sight.theirs = theirs.at(corners[i]);
        sight.mine = alongEdge(mine, from, to, sight.theirs.x);
        sight.isBelow = isLess(sight.mine.y, sight.theirs.y, from, to, corners[i], corners[i], 1);
    }
    std::array<Sight, 5> all;
    all[0] = lookUp(from, triangle, atFrom);
    all[1] = lookUp(to, triangle, atTo);
    for (size_t i = 0; i < 3; ++i) {
        const size_t next = (i + 1) % 3;
        all[i + 2] = cross(from, to, corners[i], corners[next],
                           {&atFrom[i], &atTo[i], &overPoint[i], &overPoint[next]});
    }
    const auto below = [](const Sight& sight) { return sight.isBelow ? sight.sign : 0; };
    // The change from one end to the other, less what is due to passing the triangle's border.
    // From below with sign 1 to above gives 0 - 1 = -1, a crossing. If the edge stays below and
    // leaves across a border of sign -1, it gives 0 - 1 + 1 = 0.
    const int sign = below(all[1]) - below(all[0]) - below(all[2]) - below(all[3]) - below(all[4]);
    if (sign == 0) return 0;
    const Sight* under = nullptr;
    const Sight* over = nullptr;
    for (const Sight& sight : all) {
        if (sight.sign != 0) (sight.isBelow ? under : over) = &sight;
    }
    // The count stands, but there are no two sights to interpolate between, so the middle of the
    // edge has to do.
    if (!under || !over) {
        place = (mine.at(from) + mine.at(to)) * 0.5;
        return sign;
    }
    const double t = meetingPoint(under->mine.z, under->theirs.z, over->mine.z, over->theirs.z);
    place = under->mine + (over->mine - under->mine) * t;
    return sign;
}

int CrossingSearch::winding(int point) const {
    const Vec3d p = mine.at(point);
    if (glm::any(glm::lessThan(p, theirs.low)) || glm::any(glm::greaterThan(p, theirs.high))) return 0;
    int around = 0;
    // Goes straight up from the point and counts the triangles above it. Inside a simple closed
    // body this gives 1; below it, bottom and top cancel to 0.
    triangles.forEach({p, {p.x, p.y, theirs.high.z}}, [&](int triangle) {
        const auto& corners = theirs.solid.triangles[index(triangle)].corners;
        std::array<bool, 3> left;
        for (size_t i = 0; i < 3; ++i)
            left[i] = isLeft(point, corners[i]);
        if (left[0] == left[1] && left[1] == left[2]) return;
        const Sight sight = lookUp(point, triangle, look(point, corners, left));
        if (sight.isBelow) around -= sight.sign;
    });
    return around;
}

std::vector<Crossing> CrossingSearch::findCrossings() const {
    std::vector<Crossing> crossings;
    for (int e = 0; e < static_cast<int>(mine.edges.size()); ++e) {
        const Operand::Edge& edge = mine.edges[index(e)];
        const Span span = Span::around(mine.at(edge.low), mine.at(edge.high));
        if (!span.meets({theirs.low, theirs.high})) continue;
        triangles.forEach(span, [&](int triangle) {
            Crossing crossing{e, triangle, 0, Vec3d(0)};
            crossing.sign = pierce(edge.low, edge.high, triangle, crossing.place);
            // Crossings are added edge by edge in rising order, which keepEdges needs to walk
            // through both lists together.
            if (crossing.sign != 0) crossings.push_back(crossing);
        });
    }
    return crossings;
}
