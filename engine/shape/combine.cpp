// Joins, cuts and overlaps bodies. Each question about where a point of one body lies against the other is
// asked once, and all that follows is sums of those answers. So the result has no gaps even where rounding
// answers wrongly, or where faces of both bodies lie in one plane.
#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/shape/solid.h"
#include "engine/shape/triangulate.h"

namespace {

constexpr double kSamePlace = 1e-4;  // millimetres: points closer than this become one
constexpr double kClearOff =
    2e-3;  // an edge with both ends this far from a plane doesn't meet it, rounding or not
constexpr double kStraight = 2e-5;  // a corner this near to the line between its neighbours is none

struct Edge {
    int low;  // the points at its ends, the lower number first
    int high;
    int firstUse;
    int lastUse;
};

// A triangle that has the edge, running from its low to its high point or the other way.
struct Use {
    int high;
    int triangle;
    int way;
};

struct Crossing {
    int edge;
    int triangle;
    int sign;  // -1 where the edge enters the other body, 1 where it leaves
    Vec3d place;
};

// One of the two bodies, with what the search asks of it.
struct Operand {
    const Solid& solid;
    std::vector<Edge> edges;
    std::vector<Use> uses;
    std::vector<Vec3d> lean;  // where a point counts as moved to when it meets the other body exactly
    double outwards = 0;
    Vec3d low, high;

    explicit Operand(const Solid& whole) : solid(whole) { solid.findBounds(low, high); }
    void findEdges();
    void findLean(double direction);
    Vec3d at(int point) const { return solid.points[index(point)]; }
};

void Operand::findEdges() {
    std::vector<int> first(solid.points.size() + 1, 0);
    for (const Solid::Triangle& triangle : solid.triangles) {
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
            const double wide = lengths > 0 ? glm::length(glm::cross(one, two)) / lengths : 0;
            lean[index(triangle.corners[i])] += solid.faces[index(triangle.face)].normal * (wide * outwards);
        }
    }
}

// A box along the axes.
struct Span {
    Vec3d low, high;

    static Span around(Vec3d a, Vec3d b) { return {glm::min(a, b), glm::max(a, b)}; }
    Span with(Vec3d point) const { return {glm::min(low, point), glm::max(high, point)}; }
    Span with(const Span& other) const { return {glm::min(low, other.low), glm::max(high, other.high)}; }
    bool meets(const Span& other) const {
        return low.x <= other.high.x && high.x >= other.low.x && low.y <= other.high.y &&
               high.y >= other.low.y && low.z <= other.high.z && high.z >= other.low.z;
    }
};

// Finds the things in a part of space, by halving them again and again.
class SpanTree {
public:
    struct Item {
        Span span;
        int name;
    };

    SpanTree() = default;
    explicit SpanTree(std::vector<Item> all) : items(std::move(all)) {
        if (!items.empty()) split(0, items.size());
    }

    template <typename Use>
    void forEach(const Span& span, const Use& use) const {
        for (size_t node = 0; node < nodes.size();) {
            const Node& now = nodes[node];
            if (!now.span.meets(span)) {
                node = now.next;
                continue;
            }
            for (size_t i = now.first; i < now.last; ++i) {
                if (items[i].span.meets(span)) use(items[i].name);
            }
            ++node;
        }
    }

private:
    struct Node {
        Span span;
        size_t first, last;  // its items; none where the halves below have them
        size_t next;         // the node to go on with when nothing in here is wanted
    };

    void split(size_t first, size_t last) {
        Span span = items[first].span;
        for (size_t i = first + 1; i < last; ++i)
            span = span.with(items[i].span);
        const size_t node = nodes.size();
        nodes.push_back({span, first, last, 0});
        if (last - first > 8) {
            nodes[node].last = first;
            const Vec3d size = span.high - span.low;
            const int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
            const double half = span.low[axis] + span.high[axis];
            const auto start = items.begin();
            size_t middle = static_cast<size_t>(
                std::partition(
                    start + static_cast<long>(first), start + static_cast<long>(last),
                    [&](const Item& item) { return item.span.low[axis] + item.span.high[axis] < half; }) -
                start);
            if (middle == first || middle == last) middle = (first + last) / 2;
            split(first, middle);
            split(middle, last);
        }
        nodes[node].next = nodes.size();
    }

    std::vector<Item> items;
    std::vector<Node> nodes;
};

// Sees the bodies from above: x first, then y, then z decides. `mine` brings the edges, `theirs` the
// triangles; one of the two leans, whichever way round they are asked.
class Search {
public:
    Search(const Operand& edgesOf, const Operand& trianglesOf);

    std::vector<Crossing> findCrossings() const;
    // How often the other body goes around this point: 1 inside, 0 outside.
    int winding(int point) const;

private:
    // Something of mine and something of theirs that share a place on the map: their heights there.
    struct Sight {
        int sign = 0;  // 0 when they don't: the rest is of no use then
        bool isBelow = false;
        Vec3d mine, theirs;
    };
    // My point against the three edges of their triangle.
    using Sights = std::array<Sight, 3>;

    bool isLess(double a, double b, int myA, int myB, int theirA, int theirB, int axis) const {
        if (a != b) return a < b;
        const Operand& leaning = isMineLeaning ? mine : theirs;
        const double lean = leaning.lean[index(isMineLeaning ? myA : theirA)][axis] +
                            leaning.lean[index(isMineLeaning ? myB : theirB)][axis];
        return isMineLeaning == (lean < 0);
    }
    bool isLeft(int myPoint, int theirPoint) const {
        return isLess(mine.at(myPoint).x, theirs.at(theirPoint).x, myPoint, myPoint, theirPoint, theirPoint,
                      0);
    }
    Sights look(int myPoint, const std::array<int, 3>& corners, const std::array<bool, 3>& isLeftOf) const;
    Sight lookUp(int myPoint, int triangle, const Sights& edges) const;
    Sight cross(int from, int to, int theirFrom, int theirTo, const std::array<const Sight*, 4>& ends) const;
    int pierce(int from, int to, int triangle, Vec3d& place) const;

    const Operand& mine;
    const Operand& theirs;
    bool isMineLeaning;
    SpanTree triangles;  // theirs, as far as they lie over or under the space both share
};

Search::Search(const Operand& edgesOf, const Operand& trianglesOf)
    : mine(edgesOf), theirs(trianglesOf), isMineLeaning(!edgesOf.lean.empty()) {
    Span common{glm::max(mine.low, theirs.low), glm::min(mine.high, theirs.high)};
    if (glm::any(glm::greaterThan(common.low, common.high))) return;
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

// A point on an edge. Always reckoned from the same end, so that all who ask get the same answer.
Vec3d alongEdge(const Operand& body, int a, int b, double x) {
    if (a > b) std::swap(a, b);
    const Vec3d start = body.at(a);
    const Vec3d end = body.at(b);
    const double width = end.x - start.x;
    const double t = width == 0 ? 0.5 : glm::clamp((x - start.x) / width, 0.0, 1.0);
    const Vec3d place = t <= 0.5 ? start + (end - start) * t : end - (end - start) * (1 - t);
    return {x, place.y, place.z};
}

// Between two sights of which only one is below: where both are at the same height along the axis.
double meetingPoint(double mineA, double theirsA, double mineB, double theirsB) {
    const double a = mineA - theirsA;
    const double b = mineB - theirsB;
    return a == b ? 0.5 : glm::clamp(a / (a - b), 0.0, 1.0);
}

Search::Sights Search::look(int myPoint, const std::array<int, 3>& corners,
                            const std::array<bool, 3>& isLeftOf) const {
    Sights sights;
    const Vec3d p = mine.at(myPoint);
    for (size_t i = 0; i < 3; ++i) {
        const size_t next = (i + 1) % 3;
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
Search::Sight Search::lookUp(int myPoint, int triangle, const Sights& edges) const {
    Sight sight;
    const Sight* above = nullptr;
    const Sight* below = nullptr;
    for (const Sight& edge : edges) {
        if (edge.sign == 0) continue;
        if (edge.isBelow) sight.sign += edge.sign;
        (edge.isBelow ? above : below) = &edge;
    }
    if (sight.sign == 0 || !above || !below) return Sight();
    const Vec3d p = mine.at(myPoint);
    const double t = meetingPoint(p.y, below->theirs.y, p.y, above->theirs.y);
    sight.mine = p;
    sight.theirs = {p.x, p.y, below->theirs.z + (above->theirs.z - below->theirs.z) * t};
    if (p.z != sight.theirs.z) {
        sight.isBelow = p.z < sight.theirs.z;
    } else {
        const Solid& solid = theirs.solid;
        const double lean =
            isMineLeaning
                ? mine.lean[index(myPoint)].z
                : theirs.outwards * solid.faces[index(solid.triangles[index(triangle)].face)].normal.z;
        sight.isBelow = isMineLeaning == (lean < 0);
    }
    return sight;
}

// My edge against one of theirs, from what is seen at their four ends.
Search::Sight Search::cross(int from, int to, int theirFrom, int theirTo,
                            const std::array<const Sight*, 4>& ends) const {
    Sight sight;
    // The leaning body's ends come first whoever asks, and ends with lower numbers before others.
    std::array<const Sight*, 4> order = ends;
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
int Search::pierce(int from, int to, int triangle, Vec3d& place) const {
    const auto& [corners, face] = theirs.solid.triangles[index(triangle)];
    const Vec3d facing = theirs.solid.faces[index(face)].normal;
    const double fromAbove = glm::dot(facing, mine.at(from) - theirs.at(corners[0]));
    const double toAbove = glm::dot(facing, mine.at(to) - theirs.at(corners[0]));
    if (std::min(fromAbove, toAbove) > kClearOff || std::max(fromAbove, toAbove) < -kClearOff) return 0;
    std::array<bool, 3> fromIsLeft, toIsLeft;
    int leftOnes = 0;
    for (size_t i = 0; i < 3; ++i) {
        fromIsLeft[i] = isLeft(from, corners[i]);
        toIsLeft[i] = isLeft(to, corners[i]);
        leftOnes += fromIsLeft[i] + toIsLeft[i];
    }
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
    const int sign = below(all[1]) - below(all[0]) - below(all[2]) - below(all[3]) - below(all[4]);
    if (sign == 0) return 0;
    const Sight* under = nullptr;
    const Sight* over = nullptr;
    for (const Sight& sight : all) {
        if (sight.sign != 0) (sight.isBelow ? under : over) = &sight;
    }
    if (!under || !over) {
        place = (mine.at(from) + mine.at(to)) * 0.5;
        return sign;
    }
    const double t = meetingPoint(under->mine.z, under->theirs.z, over->mine.z, over->theirs.z);
    place = under->mine + (over->mine - under->mine) * t;
    return sign;
}

int Search::winding(int point) const {
    const Vec3d p = mine.at(point);
    if (glm::any(glm::lessThan(p, theirs.low)) || glm::any(glm::greaterThan(p, theirs.high))) return 0;
    int around = 0;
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

std::vector<Crossing> Search::findCrossings() const {
    std::vector<Crossing> crossings;
    for (int e = 0; e < static_cast<int>(mine.edges.size()); ++e) {
        const Edge& edge = mine.edges[index(e)];
        const Span span = Span::around(mine.at(edge.low), mine.at(edge.high));
        if (!span.meets({theirs.low, theirs.high})) continue;
        triangles.forEach(span, [&](int triangle) {
            Crossing crossing{e, triangle, 0, Vec3d(0)};
            crossing.sign = pierce(edge.low, edge.high, triangle, crossing.place);
            if (crossing.sign != 0) crossings.push_back(crossing);
        });
    }
    return crossings;
}

// Which places are one and the same.
class MergedPlaces {
public:
    explicit MergedPlaces(std::vector<Vec3d> all) : points(std::move(all)), first(points.size()) {
        for (size_t i = 0; i < first.size(); ++i)
            first[i] = static_cast<int>(i);
    }
    int find(int place) {
        while (first[index(place)] != place) {
            first[index(place)] = first[index(first[index(place)])];
            place = first[index(place)];
        }
        return place;
    }
    void unite(int a, int b) {
        a = find(a);
        b = find(b);
        first[index(std::max(a, b))] = std::min(a, b);
    }
    void uniteIfClose(int a, int b) {
        const Vec3d way = points[index(a)] - points[index(b)];
        if (glm::dot(way, way) < kSamePlace * kSamePlace) unite(a, b);
    }

    const std::vector<Vec3d> points;

private:
    std::vector<int> first;
};

// What stays of a body's surface: so much of it outside the other body, and what being inside adds to that.
struct Keep {
    int outside;
    int inside;
};

// Triangles without width are what remains where faces of both bodies lie in one plane. Such a triangle has a
// corner on the edge facing it; it goes, and the triangle behind that edge takes the corner in.
// Only the triangles from `firstNew` on can be such.
void removeNeedles(Solid& solid, size_t firstNew) {
    struct Side {
        int from, to;
        int triangle;
    };
    const auto isBefore = [](const Side& a, const Side& b) {
        return a.from != b.from ? a.from < b.from : a.to < b.to;
    };
    // The place of the corner that lies on the edge between the other two, or -1.
    const auto tipOf = [&](const Solid::Triangle& triangle) {
        size_t tip = 0;
        double longest = 0;
        std::array<Vec3d, 3> at;
        for (size_t i = 0; i < 3; ++i)
            at[i] = solid.points[index(triangle.corners[i])];
        for (size_t i = 0; i < 3; ++i) {
            const Vec3d facing = at[(i + 2) % 3] - at[(i + 1) % 3];
            if (glm::dot(facing, facing) <= longest) continue;
            longest = glm::dot(facing, facing);
            tip = i;
        }
        const Vec3d area = glm::cross(at[1] - at[0], at[2] - at[0]);
        return glm::dot(area, area) < kSamePlace * kSamePlace * longest ? static_cast<int>(tip) : -1;
    };
    for (int attempt = 0; attempt < 6; ++attempt) {
        std::vector<std::pair<int, int>> needles;
        for (int t = static_cast<int>(firstNew); t < static_cast<int>(solid.triangles.size()); ++t) {
            if (const int tip = tipOf(solid.triangles[index(t)]); tip >= 0) needles.emplace_back(t, tip);
        }
        if (needles.empty()) return;
        std::vector<char> isNear(solid.points.size(), false);
        for (const auto& [needle, tip] : needles) {
            for (int corner : solid.triangles[index(needle)].corners)
                isNear[index(corner)] = true;
        }
        std::vector<Side> sides;
        for (int t = 0; t < static_cast<int>(solid.triangles.size()); ++t) {
            const auto& corners = solid.triangles[index(t)].corners;
            for (size_t i = 0; i < 3; ++i) {
                const int to = corners[(i + 1) % 3];
                if (isNear[index(corners[i])] && isNear[index(to)]) sides.push_back({corners[i], to, t});
            }
        }
        std::sort(sides.begin(), sides.end(), isBefore);
        firstNew = 0;
        std::vector<char> isChanged(solid.triangles.size(), false);
        for (const auto& [needle, tip] : needles) {
            if (isChanged[index(needle)]) continue;
            const auto corners = solid.triangles[index(needle)].corners;
            const int a = corners[index(tip)];
            const int b = corners[(index(tip) + 1) % 3];
            const int c = corners[(index(tip) + 2) % 3];
            auto behind = std::lower_bound(sides.begin(), sides.end(), Side{c, b, 0}, isBefore);
            while (behind != sides.end() && behind->from == c && behind->to == b &&
                   isChanged[index(behind->triangle)])
                ++behind;
            if (behind == sides.end() || behind->from != c || behind->to != b) continue;
            Solid::Triangle& other = solid.triangles[index(behind->triangle)];
            int d = -1;
            for (int corner : other.corners) {
                if (corner != b && corner != c) d = corner;
            }
            other.corners = {c, a, d};
            solid.triangles[index(needle)] = {{a, b, d}, other.face};
            isChanged[index(needle)] = isChanged[index(behind->triangle)] = true;
        }
        std::erase_if(solid.triangles, [](const Solid::Triangle& triangle) {
            const auto& [a, b, c] = triangle.corners;
            return a == b || b == c || c == a;
        });
    }
}

class Combination {
public:
    Combination(const Solid& bodyA, const Solid& bodyB, Keep keepA, Keep keepB, double lean);
    Solid build();

private:
    struct Side {
        Operand body;
        Keep keep;
        int firstPoint = 0;
        int firstFace = 0;
        int firstCrossing = 0;
        std::vector<Crossing> crossings;
        std::vector<int> stays;   // by point: how often it stays
        std::vector<char> isCut;  // by face

        const Solid& solid() const { return body.solid; }
        int faceOf(int triangle) const { return body.solid.triangles[index(triangle)].face; }
    };
    struct FaceArrow {
        int face;
        Arrow arrow;
    };
    // A place on the line where two triangles meet.
    struct Mark {
        int triangleA;
        int triangleB;
        int sign;
        int place;
    };

    void findStays(Side& side, const Search& search);
    void findCutFaces(Side& side, Side& other);
    void keepEdges(const Side& side);
    void addSeams();
    void addArrow(int face, int from, int to, int times);
    void uniteClose(const Side& side, const Side& other);
    void copyUncut(const Side& side);
    void fillCut();
    void findStraight();
    int nameOf(int place);

    Side a, b;
    std::unique_ptr<MergedPlaces> places;
    std::vector<FaceArrow> arrows;
    std::vector<char> isStraight;  // by place: no corner any more
    std::vector<char> isPinned;
    std::vector<int> names;  // by place: its point in the result
    Solid made;
};

Combination::Combination(const Solid& bodyA, const Solid& bodyB, Keep keepA, Keep keepB, double lean)
    : a{Operand(bodyA), keepA, 0, 0, 0, {}, {}, {}}, b{Operand(bodyB), keepB, 0, 0, 0, {}, {}, {}} {
    a.body.findLean(lean);
    a.body.findEdges();
    b.body.findEdges();
    const Search fromA(a.body, b.body);
    const Search fromB(b.body, a.body);
    a.crossings = fromA.findCrossings();
    b.crossings = fromB.findCrossings();
    findStays(a, fromA);
    findStays(b, fromB);

    b.firstPoint = static_cast<int>(bodyA.points.size());
    b.firstFace = static_cast<int>(bodyA.faces.size());
    a.firstCrossing = b.firstPoint + static_cast<int>(bodyB.points.size());
    b.firstCrossing = a.firstCrossing + static_cast<int>(a.crossings.size());
    std::vector<Vec3d> all = bodyA.points;
    all.insert(all.end(), bodyB.points.begin(), bodyB.points.end());
    for (const Side* side : {&a, &b}) {
        for (const Crossing& crossing : side->crossings)
            all.push_back(crossing.place);
    }
    places = std::make_unique<MergedPlaces>(std::move(all));
}

void Combination::findStays(Side& side, const Search& search) {
    std::vector<char> isCrossed(side.body.edges.size(), false);
    for (const Crossing& crossing : side.crossings)
        isCrossed[index(crossing.edge)] = true;
    // Points tied by edges that cross nothing lie on the same side of the other body.
    std::vector<int> first(side.solid().points.size());
    for (size_t i = 0; i < first.size(); ++i)
        first[i] = static_cast<int>(i);
    const auto find = [&](int point) {
        while (first[index(point)] != point)
            point = first[index(point)] = first[index(first[index(point)])];
        return point;
    };
    for (size_t e = 0; e < side.body.edges.size(); ++e) {
        if (!isCrossed[e]) first[index(find(side.body.edges[e].low))] = find(side.body.edges[e].high);
    }
    constexpr int kUnknown = -1000;
    side.stays.assign(first.size(), kUnknown);
    for (const Solid::Triangle& triangle : side.solid().triangles) {
        for (int corner : triangle.corners) {
            const int root = find(corner);
            int& stays = side.stays[index(root)];
            if (stays == kUnknown) stays = side.keep.outside + side.keep.inside * search.winding(root);
            side.stays[index(corner)] = stays;
        }
    }
}

void Combination::findCutFaces(Side& side, Side& other) {
    side.isCut.resize(side.solid().faces.size());
    other.isCut.resize(other.solid().faces.size());
    for (const Crossing& crossing : side.crossings) {
        other.isCut[index(other.faceOf(crossing.triangle))] = true;
        const Edge& edge = side.body.edges[index(crossing.edge)];
        for (int use = edge.firstUse; use < edge.lastUse; ++use)
            side.isCut[index(side.faceOf(side.body.uses[index(use)].triangle))] = true;
    }
}

void Combination::addArrow(int face, int from, int to, int times) {
    if (times < 0) std::swap(from, to);
    for (int i = 0; i < std::abs(times); ++i)
        arrows.push_back({face, {from, to}});
    if (times != 0) places->uniteIfClose(from, to);
}

// The parts of a body's own edges that stay.
void Combination::keepEdges(const Side& side) {
    size_t next = 0;
    std::vector<std::pair<double, int>> along;
    for (int e = 0; e < static_cast<int>(side.body.edges.size()); ++e) {
        const Edge& edge = side.body.edges[index(e)];
        const size_t firstCrossing = next;
        while (next < side.crossings.size() && side.crossings[next].edge == e)
            ++next;
        const Use* uses = &side.body.uses[index(edge.firstUse)];
        const int useCount = edge.lastUse - edge.firstUse;
        if (useCount == 2 && side.faceOf(uses[0].triangle) == side.faceOf(uses[1].triangle)) continue;
        bool isNeeded = false;
        for (int use = 0; use < useCount; ++use)
            isNeeded |= side.isCut[index(side.faceOf(uses[use].triangle))] != 0;
        if (!isNeeded) continue;

        const Vec3d start = side.body.at(edge.low);
        const Vec3d way = side.body.at(edge.high) - start;
        along.clear();
        for (size_t i = firstCrossing; i < next; ++i)
            along.emplace_back(glm::dot(side.crossings[i].place - start, way), static_cast<int>(i));
        std::sort(along.begin(), along.end());
        int stays = side.stays[index(edge.low)];
        int from = side.firstPoint + edge.low;
        const auto keepTo = [&](int to) {
            for (int use = 0; use < useCount; ++use) {
                const int face = side.faceOf(uses[use].triangle);
                if (side.isCut[index(face)]) addArrow(side.firstFace + face, from, to, stays * uses[use].way);
            }
            from = to;
        };
        for (const auto& [distance, crossing] : along) {
            keepTo(side.firstCrossing + crossing);
            stays -= side.keep.inside * side.crossings[index(crossing)].sign;
        }
        keepTo(side.firstPoint + edge.high);
    }
}

// The new edges, where the surfaces go through each other.
void Combination::addSeams() {
    std::vector<Mark> marks;
    for (const Side* side : {&a, &b}) {
        const int sense = side == &a ? -side->keep.inside : side->keep.inside;
        for (size_t i = 0; i < side->crossings.size(); ++i) {
            const Crossing& crossing = side->crossings[i];
            const Edge& edge = side->body.edges[index(crossing.edge)];
            for (int use = edge.firstUse; use < edge.lastUse; ++use) {
                const Use& used = side->body.uses[index(use)];
                marks.push_back({side == &a ? used.triangle : crossing.triangle,
                                 side == &a ? crossing.triangle : used.triangle,
                                 sense * used.way * crossing.sign,
                                 side->firstCrossing + static_cast<int>(i)});
            }
        }
    }
    std::sort(marks.begin(), marks.end(), [](const Mark& m, const Mark& n) {
        return m.triangleA != n.triangleA ? m.triangleA < n.triangleA : m.triangleB < n.triangleB;
    });
    for (size_t begin = 0, end = 0; begin < marks.size(); begin = end) {
        Vec3d low(1e30), high(-1e30);
        for (end = begin; end < marks.size() && marks[end].triangleA == marks[begin].triangleA &&
                          marks[end].triangleB == marks[begin].triangleB;
             ++end) {
            low = glm::min(low, places->points[index(marks[end].place)]);
            high = glm::max(high, places->points[index(marks[end].place)]);
        }
        const Vec3d size = high - low;
        const int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
        std::sort(marks.begin() + static_cast<long>(begin), marks.begin() + static_cast<long>(end),
                  [&](const Mark& m, const Mark& n) {
                      return places->points[index(m.place)][axis] < places->points[index(n.place)][axis];
                  });
        int times = 0;
        for (size_t i = begin; i + 1 < end; ++i) {
            times -= marks[i].sign;
            addArrow(a.firstFace + a.faceOf(marks[i].triangleA), marks[i].place, marks[i + 1].place, times);
            addArrow(b.firstFace + b.faceOf(marks[i].triangleB), marks[i].place, marks[i + 1].place, -times);
        }
    }
}

void Combination::uniteClose(const Side& side, const Side& other) {
    for (size_t i = 0; i < side.crossings.size(); ++i) {
        const Crossing& crossing = side.crossings[i];
        const int place = side.firstCrossing + static_cast<int>(i);
        const Edge& edge = side.body.edges[index(crossing.edge)];
        places->uniteIfClose(place, side.firstPoint + edge.low);
        places->uniteIfClose(place, side.firstPoint + edge.high);
        for (int corner : other.solid().triangles[index(crossing.triangle)].corners)
            places->uniteIfClose(place, other.firstPoint + corner);
    }
}

int Combination::nameOf(int place) {
    int& name = names[index(place)];
    if (name < 0) {
        name = static_cast<int>(made.points.size());
        made.points.push_back(places->points[index(place)]);
    }
    return name;
}

// Faces that the other body doesn't touch stay as they are, or go.
void Combination::copyUncut(const Side& side) {
    for (const Solid::Triangle& triangle : side.solid().triangles) {
        if (side.isCut[index(triangle.face)]) continue;
        const int stays = side.stays[index(triangle.corners[0])];
        if (stays == 0) continue;
        Solid::Triangle kept{{}, side.firstFace + triangle.face};
        std::array<int, 3> corners;
        for (size_t i = 0; i < 3; ++i) {
            corners[i] = places->find(side.firstPoint + triangle.corners[i]);
            isPinned[index(corners[i])] = true;
        }
        if (corners[0] == corners[1] || corners[1] == corners[2] || corners[2] == corners[0]) continue;
        for (size_t i = 0; i < 3; ++i)
            kept.corners[i] = nameOf(corners[i]);
        if (stays < 0) std::swap(kept.corners[1], kept.corners[2]);
        made.triangles.push_back(kept);
    }
}

// Corners that only two edges meet at, one going on where the other ends.
void Combination::findStraight() {
    std::vector<std::array<int, 2>> neighbours(places->points.size(), {-1, -1});
    const auto meet = [&](int place, int neighbour) {
        auto& known = neighbours[index(place)];
        if (known[0] == neighbour || known[1] == neighbour) return;
        if (known[0] < 0) {
            known[0] = neighbour;
        } else if (known[1] < 0) {
            known[1] = neighbour;
        } else {
            isPinned[index(place)] = true;
        }
    };
    for (const FaceArrow& arrow : arrows) {
        meet(arrow.arrow.from, arrow.arrow.to);
        meet(arrow.arrow.to, arrow.arrow.from);
    }
    isStraight.assign(places->points.size(), false);
    for (size_t i = 0; i < neighbours.size(); ++i) {
        if (isPinned[i] || neighbours[i][1] < 0) continue;
        const Vec3d one = places->points[index(neighbours[i][0])] - places->points[i];
        const Vec3d two = places->points[index(neighbours[i][1])] - places->points[i];
        const double away = glm::length(glm::cross(one, two));
        isStraight[i] = glm::dot(one, two) < 0 && away < kStraight * glm::length(one - two);
    }
}

void Combination::fillCut() {
    std::stable_sort(arrows.begin(), arrows.end(),
                     [](const FaceArrow& m, const FaceArrow& n) { return m.face < n.face; });
    std::vector<Arrow> ofFace;
    std::vector<std::array<int, 3>> filled;
    for (size_t i = 0; i < arrows.size();) {
        const int face = arrows[i].face;
        ofFace.clear();
        for (; i < arrows.size() && arrows[i].face == face; ++i)
            ofFace.push_back(arrows[i].arrow);
        const Vec3d normal = made.faces[index(face)].normal;
        std::vector<Ring> rings = tieRings(places->points, normal, ofFace);
        for (Ring& ring : rings)
            std::erase_if(ring, [&](int place) { return isStraight[index(place)] != 0; });
        std::erase_if(rings, [](const Ring& ring) { return ring.size() < 3; });
        if (rings.empty()) continue;
        filled.clear();
        triangulate(places->points, normal, rings, filled);
        for (const auto& [p, q, r] : filled)
            made.triangles.push_back({{nameOf(p), nameOf(q), nameOf(r)}, face});
    }
}

Solid Combination::build() {
    findCutFaces(a, b);
    findCutFaces(b, a);
    uniteClose(a, b);
    uniteClose(b, a);
    keepEdges(a);
    keepEdges(b);
    addSeams();
    for (FaceArrow& arrow : arrows)
        arrow.arrow = {places->find(arrow.arrow.from), places->find(arrow.arrow.to)};
    std::erase_if(arrows, [](const FaceArrow& arrow) { return arrow.arrow.from == arrow.arrow.to; });

    made.faces = a.solid().faces;
    for (Face face : b.solid().faces) {
        if (b.keep.outside == 0 && b.keep.inside < 0) {  // the walls of a cut look the other way
            face.normal = -face.normal;
            face.shade = -face.shade;
            face.bend = -face.bend;
        }
        made.faces.push_back(face);
    }
    names.assign(places->points.size(), -1);
    isPinned.assign(places->points.size(), false);
    copyUncut(a);
    copyUncut(b);
    findStraight();
    const size_t uncut = made.triangles.size();
    fillCut();
    removeNeedles(made, uncut);
    return std::move(made);
}

}  // namespace

Solid join(const Solid& a, const Solid& b) {
    return Combination(a, b, {1, -1}, {1, -1}, 1).build();
}

Solid cut(const Solid& body, const Solid& away) {
    return Combination(body, away, {1, -1}, {0, -1}, -1).build();
}

Solid overlap(const Solid& a, const Solid& b) {
    return Combination(a, b, {0, 1}, {0, 1}, -1).build();
}
