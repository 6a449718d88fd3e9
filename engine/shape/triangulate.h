// Flat areas with holes, and the triangles that fill them.
#pragma once

#include <array>
#include <vector>

#include "engine/shape/outline.h"
#include "engine/shape/solid.h"

using Ring = std::vector<int>;

// Fill the area between rings of points. Outer rings run counter-clockwise, holes clockwise. Whatever the
// rings look like, each of their edges ends up in exactly one triangle and every other edge in two.
void triangulate(const std::vector<Vec2d>& points, std::vector<Ring> rings,
                 std::vector<std::array<int, 3>>& triangles);

// The same for a whole area, whose points it lists.
void triangulate(const Area& area, std::vector<Vec2d>& points, std::vector<std::array<int, 3>>& triangles);

// Fill an area between points in space that lie in a plane with that normal.
void triangulate(const std::vector<Vec3d>& points, Vec3d normal, const std::vector<Ring>& rings,
                 std::vector<std::array<int, 3>>& triangles);

// Turn the diagonals between triangles until these are as well-shaped as the points allow. Edges with one
// triangle stay.
void improve(const std::vector<Vec2d>& points, std::vector<std::array<int, 3>>& triangles);

// One edge of a face, from point to point, with the face on its left.
struct Arrow {
    int from;
    int to;
};

// Tie the edges around a face to rings. Edges that run to and fro cancel out.
std::vector<Ring> tieRings(const std::vector<Vec3d>& points, Vec3d normal, std::vector<Arrow> arrows);
