// Reads how a part looks from a data file, and makes the mesh and the solids of it.
//
// A part is drawn in millimetres where it sits on the assembled weapon, seen from the weapon's right side: x
// runs forward to the muzzle, y up, z away from the viewer, to the weapon's left. A shape is one piece or a
// list of them, each of one material:
//
//   shape:
//     - material: steel
//       side: M0 0 H161 R3 V24 H0 Z       # outline from the right: x, y
//       front: M0 0 H11 V14 Q11 24 0 24   # and from the front: z, y; an open line is half of it
//       cut:                              # what is taken away
//         - {rod: 12.7, x: 130..170, at: [0, 12]}
//         - {side: M10 4 h1 v16 h-1 Z, z: 10..12, repeat: 9, step: [2.5], mirror: true}
//     - {material: brass, rod: 3, z: 24, at: [20, 6]}
//
// The form of a piece is one of these:
//   side, top, front  Outlines in x y, in x z and in z y. Of several, the body is what all of them leave. In
//                     `top` and `front` an open line is one half, and its mirror image the other. outline.h
//                     tells the letters: R rounds a corner, O draws a circle. Lines inside others are holes.
//                     With `pen: 3` the lines themselves are drawn, 3 mm wide: bows, leaf springs.
//   turned            An outline of x against radius, turned about the x axis; `along: y` or `along: z` turns
//                     the axis. An open line is joined to the axis, a closed one may leave a bore.
//   rod               Its diameter, or [outer, inner] for a tube.
//   box               [x, y, z], each from..to.
//   spring            [diameter, wire, turns], or for an oblong one, as in a box magazine,
//                     [height, wire, turns, width]. Scaled along its axis, it is a spring of another length.
//   text              A line of letters, stamped or painted, with `size: 3` as the height of its capitals. It
//   lies
//                     on the face that goes through its `at`, its middle there, to be read from the right;
//                     `turn: [0, 180]` puts it on the left, `turn: [90]` on top, `mirror` on both sides.
// x, y or z tells how far it reaches where the outline doesn't: from..to, or a width about the middle.
//
// Then, as needed and in this order:
//   round     So many millimetres off the edges around both ends of a single outline. With side and top (or
//             front) it rounds the corners of the sections across x (or y): stocks and grips. There a line of
//             x (or y) against millimetres can tell where they are rounder: M-500 18 H-280 L-180 9.
//   relief    So many millimetres down from both ends of a single outline, its edges lean in, twice as wide:
//             a panel that stands out so far from a wall or, among the cuts, is pressed into it. Its upper or
//             lower edge catches the light, where a sharp one is but a line.
//   add       Pieces that become one body with this one.
//   cut       Pieces that are taken away from it.
//   patches   Pieces with a `material` each: as far as they reach into this one, it is of that. So chequering
//             follows a round grip. A fine groove parts them; with `edge: 0` the patch runs out without one.
//   repeat    So many in a row, each a `step: [x, y, z]` after the last, or evenly `around: x`, y or z.
//   turn      [x, y, z] degrees about the origin.
//   at        [x, y, z] where its origin goes, with all that was added and cut.
//   mirror    true: another one on the other side of the weapon.
//   edge      How wide its sharp edges are broken: 0.25 unless told.
//   material  The one of the piece before unless told.
#pragma once

#include <string>
#include <vector>

#include <yaml-cpp/yaml.h>

#include "engine/base/mesh.h"
#include "engine/base/report.h"

struct ShapePiece {
    Mesh mesh;
    std::string material;
};

struct Shape {
    std::vector<ShapePiece> pieces;
    // Convex bodies that together fill about the same space, each given by its corners.
    std::vector<std::vector<Vec3>> solids;

    Box bounds() const;
};

// Every mistake is told in the report, with its line; the pieces without mistakes are there all the same.
Shape readShape(const YAML::Node& node, Report& report);
