// A smooth curve through a few points, drawn by hand in data files and read at a number.
#pragma once

#include <vector>

#include "engine/base/maths.h"

class Curve {
public:
    Curve() = default;
    // Points as (x, value), x rising.
    explicit Curve(std::vector<Vec2> through) : points(std::move(through)) {}

    bool isEmpty() const { return points.empty(); }
    // The value at x: smooth between the points, never beyond their values, held at both ends.
    float at(float x) const;

private:
    std::vector<Vec2> points;
};
