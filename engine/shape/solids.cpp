/*
 * Replaces a body by a few convex point sets. splitConvex works on the side view in x and y: it
 * takes away cuts that go right through, drops narrow holes, thins the loops, and fills them with
 * triangles. Those become cells, which mergeCells joins greedily into larger convex ones, and
 * findDepth then reads from the real body how far each reaches in z. Cells are named by their
 * place in one vector, so a merged cell is marked as gone rather than erased. The two hullAround
 * functions skip all this and make a single hull from a turned profile or from a box.
 */
#include "engine/shape/solids.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/shape/triangulate.h"

namespace {

constexpr double kFinger = 16;  // millimetres
constexpr size_t kMostCells = 8;
constexpr double kFilledIn = 0.012;  // of the whole area: how much a cell may cover that the body doesn't

double cross(Vec2d a, Vec2d b, Vec2d c) {
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

double areaOf(const Loop& loop) {
    // Signed: a counterclockwise loop comes out positive and a hole, which runs the other way,
    // negative. splitConvex tells them apart by this.
    double twice = 0;
    for (size_t i = 1; i + 1 < loop.size(); ++i)
        twice += cross(loop[0], loop[i], loop[i + 1]);
    return twice / 2;
}

Loop convexHull(Loop points) {
    // The passes below need the points from left to right: the first builds the lower chain, and
    // the second, after the reversal, the upper one.
    std::sort(points.begin(), points.end(),
              [](Vec2d a, Vec2d b) { return a.x != b.x ? a.x < b.x : a.y < b.y; });
    Loop hull;
    for (int pass = 0; pass < 2; ++pass) {
        const size_t start = hull.size();
        for (const Vec2d& point : points) {
            // Counting from start keeps the second pass from eating into the first chain. Zero
            // counts as no turn, so doubled points go, and so does (1, 0) between (0, 0) and (2,
            // 0).
            while (hull.size() >= start + 2 && cross(hull[hull.size() - 2], hull.back(), point) <= 0)
                hull.pop_back();
            hull.push_back(point);
        }
        // The last point of a pass is the first of the next, so it would be in the hull twice.
        hull.pop_back();
        std::reverse(points.begin(), points.end());
    }
    return hull;
}

// Leave out points that stray from the line between others by less than that.
void thinOut(const Loop& loop, size_t from, size_t to, double stray, Loop& kept) {
    // Starting at the permitted distance means that a nearer point can't become the split.
    double furthest = stray;
    size_t split = from;
    const Vec2d a = loop[from];
    // The stretch may end at loop.size(), which stands for the first point again.
    const Vec2d way = loop[to % loop.size()] - a;
    const double length = glm::length(way);
    for (size_t i = from + 1; i < to; ++i) {
        const Vec2d p = loop[i] - a;
        // When both ends fall together there is no line to measure from, so the distance to that
        // one point counts.
        const double away = length > 1e-9 ? std::abs(way.x * p.y - way.y * p.x) / length : glm::length(p);
        if (away <= furthest) continue;
        furthest = away;
        split = i;
    }
    if (split == from) {
        // Only the start is kept; the end is the start of the stretch that follows and is added
        // there.
        kept.push_back(a);
        return;
    }
    thinOut(loop, from, split, stray, kept);
    thinOut(loop, split, to, stray, kept);
}

Loop thinOut(const Loop& loop, double stray) {
    Loop kept;
    // A closed loop has no ends to draw a line between, so it is treated as two stretches. Points
    // 0 and half therefore stay, however little they matter.
    const size_t half = loop.size() / 2;
    thinOut(loop, 0, half, stray, kept);
    thinOut(loop, half, loop.size(), stray, kept);
    return kept;
}

struct Cell {
    Loop hull;
    double filled;  // how much of it the body covers
    // Places in the vector of cells, used for the first pairs only; merging doesn't keep them up
    // to date.
    std::vector<size_t> neighbours;
    bool isGone = false;
};

std::vector<Cell> makeCells(const Area& area) {
    std::vector<Vec2d> points;
    std::vector<std::array<int, 3>> triangles;
    triangulate(area, points, triangles);
    std::vector<Cell> cells;
    for (const auto& corners : triangles) {
        Loop hull;
        for (int corner : corners)
            hull.push_back(points[static_cast<size_t>(corner)]);
        const double size = areaOf(hull);
        cells.push_back({std::move(hull), size, {}});
    }
    for (size_t i = 0; i < cells.size(); ++i) {
        for (size_t j = 0; j < cells.size(); ++j) {
            // Two corners in common make a shared edge. Numbers are compared, not places, so edges
            // that merely lie on each other don't count.
            int shared = 0;
            for (int corner : triangles[i])
                shared += std::count(triangles[j].begin(), triangles[j].end(), corner) > 0;
            if (i != j && shared >= 2) cells[i].neighbours.push_back(j);
        }
    }
    return cells;
}

// Merge neighbours, those first whose common hull covers the least that isn't there.
void mergeCells(std::vector<Cell>& cells, double whole) {
    struct Pair {
        size_t a, b;
        Loop hull;
        double empty;
    };
    std::vector<Pair> pairs;
    const auto consider = [&](size_t a, size_t b) {
        Loop both = cells[a].hull;
        both.insert(both.end(), cells[b].hull.begin(), cells[b].hull.end());
        Loop hull = convexHull(std::move(both));
        // Two halves of a unit square have a hull of 1 and fill 0.5 each, so merging them costs
        // nothing. The more a common hull spans a notch, the larger this gets.
        const double empty = areaOf(hull) - cells[a].filled - cells[b].filled;
        pairs.push_back({a, b, std::move(hull), empty});
    };
    for (size_t a = 0; a < cells.size(); ++a) {
        for (size_t b : cells[a].neighbours) {
            // Neighbours know each other mutually, so this lists each pair once.
            if (a < b) consider(a, b);
        }
    }
    // Every round removes one cell. Cells without a shared edge never form a pair, so separate
    // parts stay separate even if more than kMostCells remain.
    for (size_t left = cells.size(); !pairs.empty(); --left) {
        const auto best = std::min_element(pairs.begin(), pairs.end(),
                                           [](const Pair& m, const Pair& n) { return m.empty < n.empty; });
        // Both conditions must hold to stop. With a whole of 1000 the limit is 12: a best pair
        // that costs 15 is still merged while 9 cells are left, but not at 8.
        if (best->empty > kFilledIn * whole && left <= kMostCells) return;
        const size_t into = best->a;
        const size_t gone = best->b;
        // The hull can be moved out because this pair is erased just below; its two names were
        // copied since erasing makes best invalid.
        cells[into].hull = std::move(best->hull);
        cells[into].filled += cells[gone].filled;
        cells[gone].isGone = true;
        std::vector<size_t> neighbours;
        // Every pair with one of the two cells is out of date now. Its other cell is remembered,
        // to be paired with the merged one afterwards.
        std::erase_if(pairs, [&](const Pair& pair) {
            if (pair.a != into && pair.b != into && pair.a != gone && pair.b != gone) return false;
            for (size_t cell : {pair.a, pair.b}) {
                if (cell != into && cell != gone) neighbours.push_back(cell);
            }
            return true;
        });
        // A cell that touched both would otherwise be considered twice.
        std::sort(neighbours.begin(), neighbours.end());
        neighbours.erase(std::unique(neighbours.begin(), neighbours.end()), neighbours.end());
        for (size_t neighbour : neighbours)
            consider(into, neighbour);
    }
}

// How far the body reaches sideways within a rectangle of its side view.
void findDepth(const Solid& solid, Vec2d low, Vec2d high, double& nearest, double& furthest) {
    // Clips each triangle to the rectangle, one side after the other, and takes z from what
    // remains, so a long triangle counts only with its part inside. The results are only ever
    // widened: the caller must start them at 1e30 and -1e30, and they stay so if nothing lies
    // there.
    std::vector<Vec3d> polygon, clipped;
    for (const Solid::Triangle& triangle : solid.triangles) {
        polygon.clear();
        Vec2d nearLow(1e30), nearHigh(-1e30);
        for (int corner : triangle.corners) {
            polygon.push_back(solid.points[static_cast<size_t>(corner)]);
            nearLow = glm::min(nearLow, Vec2d(polygon.back()));
            nearHigh = glm::max(nearHigh, Vec2d(polygon.back()));
        }
        if (glm::any(glm::greaterThan(nearLow, high)) || glm::any(glm::greaterThan(low, nearHigh))) continue;
        for (int axis = 0; axis < 2; ++axis) {
            for (const double sign : {1.0, -1.0}) {
                // The sign lets one test serve both sides: x <= 5 for a high of 5, and -x <= -2
                // for a low of 2.
                const double limit = sign > 0 ? high[axis] : -low[axis];
                clipped.clear();
                for (size_t i = 0; i < polygon.size(); ++i) {
                    const Vec3d a = polygon[i];
                    const Vec3d b = polygon[(i + 1) % polygon.size()];
                    const double overA = a[axis] * sign - limit;
                    const double overB = b[axis] * sign - limit;
                    if (overA <= 0) clipped.push_back(a);
                    if ((overA < 0 && overB > 0) || (overA > 0 && overB < 0)) {
                        // With a 1 outside and b 3 inside, the crossing is a quarter of the way
                        // along. The signs differ here, so the divisor can't be zero.
                        clipped.push_back(a + (b - a) * (overA / (overA - overB)));
                    }
                }
                polygon.swap(clipped);
            }
        }
        for (const Vec3d& point : polygon) {
            nearest = std::min(nearest, point.z);
            furthest = std::max(furthest, point.z);
        }
    }
}

}  // namespace

std::vector<Hull> splitConvex(Area side, const std::vector<Hull>& cuts, const Solid& solid) {
    Vec3d solidLow, solidHigh;
    solid.findBounds(solidLow, solidHigh);
    Area away;
    for (const Hull& cut : cuts) {
        double nearest = 1e30, furthest = -1e30;
        Loop points;
        for (const Vec3d& point : cut) {
            nearest = std::min(nearest, point.z);
            furthest = std::max(furthest, point.z);
            points.emplace_back(point);
        }
        // Only a cut that spans the body's whole depth opens the side view. A pocket that ends
        // inside leaves the outline alone and is covered over.
        if (nearest <= solidLow.z && furthest >= solidHigh.z) away.push_back(convexHull(std::move(points)));
    }
    if (!away.empty()) side = without(side, away);
    std::erase_if(side, [](const Loop& loop) {
        // A hole is turned round to count as an outline and then shrunk by half a finger. A round
        // one 15 across vanishes and is filled; one 20 across stays open.
        return areaOf(loop) < 0 && inset({Loop(loop.rbegin(), loop.rend())}, kFinger / 2).empty();
    });
    Vec2d low(1e30), high(-1e30);
    for (const Loop& loop : side) {
        for (const Vec2d& point : loop) {
            low = glm::min(low, point);
            high = glm::max(high, point);
        }
    }
    // A view 100 long may stray by 0.8; below a length of 25 the fixed 0.2 takes over.
    const double stray = std::max(0.2, 0.008 * std::max(high.x - low.x, high.y - low.y));
    Area plain;
    double whole = 0;
    for (const Loop& loop : side) {
        const Loop thin = thinOut(loop, stray);
        if (thin.size() < 3 || std::abs(areaOf(thin)) < stray * stray * 4) continue;
        plain.push_back(thin);
        // Holes subtract here, so the limit for merging is measured against the area that is
        // really covered.
        whole += areaOf(thin);
    }
    std::vector<Cell> cells = makeCells(enclosed(plain));
    mergeCells(cells, whole);
    std::vector<Hull> hulls;
    for (const Cell& cell : cells) {
        if (cell.isGone) continue;
        Vec2d cellLow(1e30), cellHigh(-1e30);
        for (const Vec2d& point : cell.hull) {
            cellLow = glm::min(cellLow, point);
            cellHigh = glm::max(cellHigh, point);
        }
        double nearest = 1e30, furthest = -1e30;
        // Measured over the rectangle around the cell, so a slanting cell may also take in depth
        // from just beside it.
        findDepth(solid, cellLow, cellHigh, nearest, furthest);
        // Also catches a rectangle where nothing was found, since 1e30 is more than -1e30.
        if (nearest >= furthest) continue;
        Hull& hull = hulls.emplace_back();
        for (const Vec2d& point : cell.hull) {
            hull.emplace_back(point, nearest);
            hull.emplace_back(point, furthest);
        }
    }
    return hulls;
}

Hull hullAround(const Area& profile) {
    constexpr int kSides = 10;
    Loop points;
    double widest = 0;
    for (const Loop& loop : profile) {
        for (const Vec2d& point : loop) {
            points.push_back(point);
            // Mirrored, the profile becomes closed around the axis, so its hull has no false edge
            // above it; the lower half is dropped again below.
            points.emplace_back(point.x, -point.y);
            widest = std::max(widest, point.y);
        }
    }
    Hull hull;
    for (const Vec2d& point : thinOut(convexHull(std::move(points)), widest * 0.08)) {
        if (point.y <= 0) continue;
        for (int i = 0; i < kSides; ++i) {
            // Ten points, 36 degrees apart: a radius of 10 gives (10, 0), then about (8.09, 5.88).
            const double angle = 2 * std::numbers::pi * i / kSides;
            hull.emplace_back(point.x, std::cos(angle) * point.y, std::sin(angle) * point.y);
        }
    }
    return hull;
}

Hull hullAround(Vec3d low, Vec3d high) {
    Hull hull;
    for (int i = 0; i < 8; ++i)
        hull.emplace_back(i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z);
    return hull;
}
