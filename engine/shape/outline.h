// Outlines drawn as path text, and the flat areas they enclose.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/shape/solid.h"

// A closed line; the last point joins the first.
using Loop = std::vector<Vec2d>;
// Loops that enclose an area: outer ones run counter-clockwise, holes clockwise.
using Area = std::vector<Loop>;

// No number of a drawing is larger, in millimetres: it would be a slip, and take forever to draw.
constexpr double kLargest = 10000;

// The letters of a path, each followed by its numbers; small letters count from the last point:
//   M x y  start      L x y  line     H x, V y  line along an axis     Z  close
//   C x y x y x y, S x y x y, Q x y x y, T x y  Bezier curves
//   A rx ry turn large sweep x y  arc           (sweep 1: counter-clockwise, as y points up)
//   R r  round the corner just reached          O x y r  a circle
struct Outline {
    struct Line {
        Loop points;
        bool isClosed = false;
    };
    std::vector<Line> lines;

    // Nothing when the text has a mistake, which is then told.
    static std::optional<Outline> read(std::string_view text, std::string& mistake);

    // What the lines enclose; lines inside others are holes. Open lines are closed straight.
    Area area() const;
    // The same, but an open line is one half and its mirror image the other; `axis` tells which coordinate
    // (0 or 1) is 0 in the middle.
    Area mirroredArea(int axis) const;
    // The same, but an open line is joined to the axis at 0 of the second coordinate.
    Area areaToAxis() const;
    // The lines themselves, drawn with a pen of that width.
    Area drawn(double width) const;
};

// The area that loops enclose, however they cross or lie in each other.
Area enclosed(const Area& loops);
// The area made smaller all around.
Area inset(const Area& area, double by);
Area without(const Area& area, const Area& away);

// Coordinates lie on a fine grid, so that what is drawn flush is flush.
double onGrid(double millimetres);

// How far apart two directions of one arc may lie to look round, in radians.
double arcStep(double radius);
