// Where the edges of one body go through the surface of another, and which points of it lie inside.
#pragma once

#include <array>
#include <vector>

#include "engine/shape/solid.h"
#include "engine/shape/span_tree.h"

// One of two bodies that are combined, with what the search asks of it.
struct Operand {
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

    const Solid& solid;
    std::vector<Edge> edges;
    std::vector<Use> uses;
    std::vector<Vec3d> lean;  // where a point counts as moved to when it meets the other body exactly
    double outwards = 0;
    Vec3d low, high;

    explicit Operand(const Solid& whole) : solid(whole) { solid.findBounds(low, high); }
    // Both searches want the edges of their body, and one of the two bodies to lean: outwards with 1, inwards
    // with -1.
    void findEdges();
    void findLean(double direction);
    Vec3d at(int point) const { return solid.points[index(point)]; }
};

// An edge of one body goes through a triangle of the other.
struct Crossing {
    int edge;
    int triangle;
    int sign;  // -1 where the edge enters the other body, 1 where it leaves
    Vec3d place;
};

// Sees the bodies from above: x first, then y, then z decides. `mine` brings the edges, `theirs` the
// triangles; one of the two leans, whichever way round they are asked.
class CrossingSearch {
public:
    CrossingSearch(const Operand& edgesOf, const Operand& trianglesOf);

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
