// Plain convex bodies that stand for a shape where things touch.
#pragma once

#include "engine/shape/outline.h"

using Hull = std::vector<Vec3d>;

// A few convex prisms that fill a body about as its outline from the side does, less what was cut all the way
// through it. Openings that no finger fits through are filled too.
std::vector<Hull> splitConvex(Area side, const std::vector<Hull>& cuts, const Solid& solid);

// Around a body turned about the x axis.
Hull hullAround(const Area& profile);

Hull hullAround(Vec3d low, Vec3d high);
