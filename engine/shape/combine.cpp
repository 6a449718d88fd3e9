// Joins, cuts and overlaps bodies. Each question about where a point of one body lies against the other is
// asked once, and all that follows is sums of those answers. So the result has no gaps even where rounding
// answers wrongly, or where faces of both bodies lie in one plane.
#include <algorithm>
#include <cmath>
#include <memory>
#include <numeric>

#include "engine/shape/crossings.h"
#include "engine/shape/solid.h"
#include "engine/shape/triangulate.h"

namespace {

constexpr double kSamePlace = 1e-4;  // millimetres: points closer than this become one
constexpr double kStraight = 2e-5;   // a corner this near to the line between its neighbours is none

// Numbers that are tied to each other, straight or through others.
class Groups {
public:
    explicit Groups(size_t count) : next(count) { std::iota(next.begin(), next.end(), 0); }

    // The one that stands for the whole group.
    int find(int member) {
        // Each step also hangs the number it passes one link nearer to the end, so chains get
        // shorter as they are asked about.
        while (next[index(member)] != member)
            member = next[index(member)] = next[index(next[index(member)])];
        return member;
    }
    void unite(int a, int b) {
        a = find(a);
        b = find(b);
        // The larger number hangs under the smaller, so the smallest of a group stands for it:
        // after unite(5, 3) and unite(3, 1), find(5) gives 1.
        next[index(std::max(a, b))] = std::min(a, b);
    }

private:
    std::vector<int> next;  // nearer to the one that stands for all
};

// Which places are one and the same.
class MergedPlaces {
public:
    explicit MergedPlaces(std::vector<Vec3d> all) : points(std::move(all)), groups(points.size()) {}

    int find(int place) { return groups.find(place); }
    void uniteIfClose(int a, int b) {
        const Vec3d way = points[index(a)] - points[index(b)];
        // The distance is measured between the two places as given, not between those that stand
        // for their groups. So closeness can chain: places at 0, 0.00008 and 0.00016 on a line
        // become one if both near pairs are asked about.
        if (glm::dot(way, way) < kSamePlace * kSamePlace) groups.unite(a, b);
    }

    // Has to be declared before `groups`, whose constructor reads its size.
    const std::vector<Vec3d> points;

private:
    Groups groups;
};

// What stays of a body's surface: so much of it outside the other body, and what being inside adds to that.
struct Keep {
    // A surface stays `outside + inside * winding` times. With {1, -1} that is 1 outside the other
    // body and 0 within it. With {0, -1} it is 0 outside and -1 within, where the minus turns the
    // surface round.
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
        // The length of `area` is the longest edge times the height over it, so this asks whether
        // the height is less than kSamePlace. An edge of 10 with a height of 0.00005 gives 2.5e-7
        // against a limit of 1e-6, so it is a needle. If all corners are in one place, both sides
        // are 0 and the answer is -1.
        return glm::dot(area, area) < kSamePlace * kSamePlace * longest ? static_cast<int>(tip) : -1;
    };
    // A swap can make a new needle, and a needle has to wait if its neighbour was already changed
    // in this round. So the search repeats, with a fixed number of rounds to make sure that it
    // ends.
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
        // From here on a rebuilt triangle can stand anywhere in the list, so later rounds look at
        // the whole of it.
        firstNew = 0;
        std::vector<char> isChanged(solid.triangles.size(), false);
        for (const auto& [needle, tip] : needles) {
            // `sides` and `needles` were gathered before the swaps of this round and no longer
            // describe a changed triangle.
            if (isChanged[index(needle)]) continue;
            const auto corners = solid.triangles[index(needle)].corners;
            const int a = corners[index(tip)];
            const int b = corners[(index(tip) + 1) % 3];
            const int c = corners[(index(tip) + 2) % 3];
            // The neighbour runs along a shared edge in the other direction, so behind the
            // needle's edge from b to c is a triangle with an edge from c to b.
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
            // Needle a, b, c and neighbour c, b, d cover one patch with four corners. Splitting it
            // from a to d instead of from b to c keeps the outer edges and their directions, so
            // the triangles around it still fit. Both halves take the neighbour's face, since the
            // needle had next to no area.
            other.corners = {c, a, d};
            solid.triangles[index(needle)] = {{a, b, d}, other.face};
            isChanged[index(needle)] = isChanged[index(behind->triangle)] = true;
        }
        // If d was a itself, the two triangles lay back to back, and each new one names a corner
        // twice. Their remaining edges cancel, so dropping them opens no gap. This waits until
        // after the loop because `needles` and `sides` hold positions in the list.
        std::erase_if(solid.triangles, [](const Solid::Triangle& triangle) {
            const auto& [a, b, c] = triangle.corners;
            return a == b || b == c || c == a;
        });
    }
}

// The constructor asks how the bodies lie to each other, and build() turns the answers into
// triangles. Faces without a crossing are copied or dropped whole; the others are reduced to
// arrows along their outlines and filled anew. Both stages share one numbering of places: points
// of A, points of B, crossings of A's edges, crossings of B's edges.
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

    void findStays(Side& side, const CrossingSearch& search);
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
    // By place: must remain a corner, because an uncut triangle has it or more than two neighbours
    // meet there.
    std::vector<char> isPinned;
    std::vector<int> names;  // by place: its point in the result
    Solid made;
};

Combination::Combination(const Solid& bodyA, const Solid& bodyB, Keep keepA, Keep keepB, double lean)
    : a{Operand(bodyA), keepA, 0, 0, 0, {}, {}, {}}, b{Operand(bodyB), keepB, 0, 0, 0, {}, {}, {}} {
    // Just this body leans, and it must do so before the searches are made, since they recognise
    // the leaning body by its filled `lean`.
    a.body.findLean(lean);
    a.body.findEdges();
    b.body.findEdges();
    const CrossingSearch fromA(a.body, b.body);
    const CrossingSearch fromB(b.body, a.body);
    a.crossings = fromA.findCrossings();
    b.crossings = fromB.findCrossings();
    findStays(a, fromA);
    findStays(b, fromB);

    // These offsets must match the order in which `all` is filled below. With 8 points in each
    // body and 5 crossings of A's edges, B's points start at 8, A's crossings at 16 and B's at 21.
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

void Combination::findStays(Side& side, const CrossingSearch& search) {
    std::vector<char> isCrossed(side.body.edges.size(), false);
    for (const Crossing& crossing : side.crossings)
        isCrossed[index(crossing.edge)] = true;
    // Points tied by edges that cross nothing lie on the same side of the other body.
    Groups tied(side.solid().points.size());
    for (size_t e = 0; e < side.body.edges.size(); ++e) {
        if (!isCrossed[e]) tied.unite(side.body.edges[e].low, side.body.edges[e].high);
    }
    constexpr int kUnknown = -1000;
    side.stays.assign(side.solid().points.size(), kUnknown);
    for (const Solid::Triangle& triangle : side.solid().triangles) {
        for (int corner : triangle.corners) {
            const int root = tied.find(corner);
            int& stays = side.stays[index(root)];
            // Asked once for each group, so corners that are tied together can't get different
            // answers. For the body that is cut, a winding of 1 gives 1 - 1 = 0, and the point
            // goes.
            if (stays == kUnknown) stays = side.keep.outside + side.keep.inside * search.winding(root);
            side.stays[index(corner)] = stays;
        }
    }
}

void Combination::findCutFaces(Side& side, Side& other) {
    // Resizing keeps the marks that are already there: the second call, with the bodies exchanged,
    // adds to those of the first.
    side.isCut.resize(side.solid().faces.size());
    other.isCut.resize(other.solid().faces.size());
    // One crossing marks the pierced face and each face beside the piercing edge. So a face
    // without a mark has no crossed edge, which copyUncut relies on.
    for (const Crossing& crossing : side.crossings) {
        other.isCut[index(other.faceOf(crossing.triangle))] = true;
        const Operand::Edge& edge = side.body.edges[index(crossing.edge)];
        for (int use = edge.firstUse; use < edge.lastUse; ++use)
            side.isCut[index(side.faceOf(side.body.uses[index(use)].triangle))] = true;
    }
}

void Combination::addArrow(int face, int from, int to, int times) {
    // A negative count stands for the opposite direction: -2 from p to q makes two arrows from q
    // to p.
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
        const Operand::Edge& edge = side.body.edges[index(e)];
        const size_t firstCrossing = next;
        // Crossings are listed in the order of their edges, so one pass through both lists is
        // enough. It must move on before the `continue`s below, or later edges would miss their
        // crossings.
        while (next < side.crossings.size() && side.crossings[next].edge == e)
            ++next;
        const Operand::Use* uses = &side.body.uses[index(edge.firstUse)];
        const int useCount = edge.lastUse - edge.firstUse;
        // Such an edge lies within a face and isn't part of its outline. Its two arrows would run
        // against each other and cancel.
        if (useCount == 2 && side.faceOf(uses[0].triangle) == side.faceOf(uses[1].triangle)) continue;
        bool isNeeded = false;
        for (int use = 0; use < useCount; ++use)
            isNeeded |= side.isCut[index(side.faceOf(uses[use].triangle))] != 0;
        if (!isNeeded) continue;

        const Vec3d start = side.body.at(edge.low);
        const Vec3d way = side.body.at(edge.high) - start;
        along.clear();
        // This grows with the distance from the start, scaled by the edge's length, which is
        // enough for sorting.
        for (size_t i = firstCrossing; i < next; ++i)
            along.emplace_back(glm::dot(side.crossings[i].place - start, way), static_cast<int>(i));
        std::sort(along.begin(), along.end());
        int stays = side.stays[index(edge.low)];
        int from = side.firstPoint + edge.low;
        const auto keepTo = [&](int to) {
            for (int use = 0; use < useCount; ++use) {
                const int face = side.faceOf(uses[use].triangle);
                // `way` is 1 for a triangle that runs from low to high and -1 for the other
                // direction, so the two faces at an edge get opposite arrows. An uncut face gets
                // none, since its triangles are copied with their edges.
                if (side.isCut[index(face)]) addArrow(side.firstFace + face, from, to, stays * uses[use].way);
            }
            from = to;
        };
        for (const auto& [distance, crossing] : along) {
            keepTo(side.firstCrossing + crossing);
            // This follows keepTo because the piece up to the crossing still has the old count. In
            // a join, an edge that starts outside has 1. Going in has the sign -1 and gives 1 -
            // (-1 * -1) = 0; going out has the sign 1 and gives 1 again.
            stays -= side.keep.inside * side.crossings[index(crossing)].sign;
        }
        keepTo(side.firstPoint + edge.high);
    }
}

// The new edges, where the surfaces go through each other.
void Combination::addSeams() {
    std::vector<Mark> marks;
    for (const Side* side : {&a, &b}) {
        // Marks from both bodies go into one sum, in which A's edges count the opposite way to
        // B's. That needs the same `inside` for both bodies, as join, cut and overlap give it.
        const int sense = side == &a ? -side->keep.inside : side->keep.inside;
        for (size_t i = 0; i < side->crossings.size(); ++i) {
            const Crossing& crossing = side->crossings[i];
            const Operand::Edge& edge = side->body.edges[index(crossing.edge)];
            for (int use = edge.firstUse; use < edge.lastUse; ++use) {
                const Operand::Use& used = side->body.uses[index(use)];
                // The pair is written with A's triangle first, whichever body the edge belongs to,
                // so that all marks of one pair end up side by side after sorting.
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
        // Along the axis where the marks are spread widest, rounding is least likely to change
        // their order. A size of (3, 1, 2) picks x, and (2, 2, 1) picks y.
        const int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
        std::sort(marks.begin() + static_cast<long>(begin), marks.begin() + static_cast<long>(end),
                  [&](const Mark& m, const Mark& n) {
                      return places->points[index(m.place)][axis] < places->points[index(n.place)][axis];
                  });
        int times = 0;
        for (size_t i = begin; i + 1 < end; ++i) {
            // The sum says how often the stretch to the next mark is a seam. Marks with the signs
            // -1 and 1 give 1 between them: one arrow forward in A's face and one back in B's. The
            // sign of the last mark isn't read, as no stretch follows it.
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
        const Operand::Edge& edge = side.body.edges[index(crossing.edge)];
        // A crossing almost at an end of its edge, or at a corner of the pierced triangle, would
        // leave tiny edges behind. It is compared with just these places, not with whatever else
        // is near.
        places->uniteIfClose(place, side.firstPoint + edge.low);
        places->uniteIfClose(place, side.firstPoint + edge.high);
        for (int corner : other.solid().triangles[index(crossing.triangle)].corners)
            places->uniteIfClose(place, other.firstPoint + corner);
    }
}

int Combination::nameOf(int place) {
    int& name = names[index(place)];
    // A place enters the result when it is first asked for, so places that no triangle uses are
    // left out.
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
        // No edge of an uncut face is crossed, so findStays has tied its corners together, and one
        // of them answers for the triangle.
        const int stays = side.stays[index(triangle.corners[0])];
        if (stays == 0) continue;
        Solid::Triangle kept{{}, side.firstFace + triangle.face};
        std::array<int, 3> corners;
        for (size_t i = 0; i < 3; ++i) {
            corners[i] = places->find(side.firstPoint + triangle.corners[i]);
            // A face beside this one may be filled anew. If it dropped this corner as straight
            // while the copied triangle kept it, their edges would no longer match.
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
        // Neighbours are gathered over all faces together, so that a corner is dropped from every
        // ring or from none. The faces on both sides of an edge report the same neighbour, which
        // counts once.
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
        // `away` divided by the distance between the neighbours is how far the place lies from the
        // line through them. Neighbours 5 to either side and 0.00001 off give 0.0001 against
        // 0.00002 * 10 = 0.0002, which is straight. The negative product rules out the tip of a
        // spike, where both neighbours lie in the same direction.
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
        // Read from the result and not from the body, since the walls of a cut have been turned
        // round there.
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
    // Everything that merges places has run by now. Asked any earlier, `find` could give a number
    // that a later merge replaces.
    for (FaceArrow& arrow : arrows)
        arrow.arrow = {places->find(arrow.arrow.from), places->find(arrow.arrow.to)};
    std::erase_if(arrows, [](const FaceArrow& arrow) { return arrow.arrow.from == arrow.arrow.to; });

    // A's faces come first and then B's, as `firstFace` counts on, including those that no
    // triangle uses in the end.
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
    // Triangles from here on come from fillCut. If none of them is a needle, the copied ones
    // before them aren't touched.
    const size_t uncut = made.triangles.size();
    fillCut();
    removeNeedles(made, uncut);
    // The result is moved out, so a Combination is good for one build.
    return std::move(made);
}

}  // namespace

// Either surface stays where it is outside the other body: 1 outside, 1 - 1 = 0 inside. A leans
// outwards, so bodies that touch face to face count as overlapping, and the wall between them
// goes.
Solid join(const Solid& a, const Solid& b) {
    return Combination(a, b, {1, -1}, {1, -1}, 1).build();
}

// The body stays outside `away`, whose surface stays inside the body, turned round: 0 - 1 = -1.
// The body leans inwards, so where a face of it is flush with one of `away`, it counts as inside
// and no thin skin is left.
Solid cut(const Solid& body, const Solid& away) {
    return Combination(body, away, {1, -1}, {0, -1}, -1).build();
}

// Either surface stays where it is inside the other: 0 + 1 = 1. A leans inwards, so bodies that
// merely touch have nothing in common.
Solid overlap(const Solid& a, const Solid& b) {
    return Combination(a, b, {0, 1}, {0, 1}, -1).build();
}
