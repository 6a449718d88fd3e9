// The basic bodies that shapes are made of.
#pragma once

#include "engine/base/mesh.h"
#include "engine/shape/outline.h"

// What becomes of the edges around both ends of a body: they stay sharp, are rounded, or lean in as around a
// panel pressed out of sheet metal, twice as far sideways as along z.
struct EndEdges {
    enum class Form { round, pressed } form = Form::round;
    double depth = 0;  // along z
};

// An area in x and y, thick from one z to another.
Solid extrude(const Area& area, double from, double to, EndEdges edges);

// An area of x against radius, turned about the x axis.
Solid turned(const Area& profile);

// A body like a stock: at every x it is as high as `side` (x, y) and as wide as `top` (x, z), the corners of
// that section rounded as a line of x against millimetres tells, which goes on level at both ends. Empty when
// the outlines have more than one height or width somewhere.
Solid sectioned(const Area& side, const Area& top, const Loop& round);

Solid box(Vec3d low, Vec3d high);

// A wire wound around the x axis, so high and so wide. It may be stretched along the axis: it stays a spring.
Mesh coil(double high, double wide, double wire, double turns, double from, double to);
