/*
 * Checks the meshes and solids that readShape makes of short YAML texts against volumes, corners
 * and openings worked out by hand. The tests of good input go through read(), which fails the test
 * on any reported mistake; the last test calls readShape itself and compares the whole report.
 * Meshes are measured by their triangles alone: signed volume, edges without a counterpart, and
 * places where a line along z passes through. The helpers share no state, and the tests share only
 * the text of one slide, so they can run in any order.
 */
#include "engine/shape/shape.h"

#include <map>
#include <numbers>
#include <tuple>

#include <gtest/gtest.h>

namespace {

using std::numbers::pi;

// A reported mistake fails the test but doesn't stop it, so callers still get the shape and must
// look at the number of pieces, or use at(), before they take one.
Shape read(const std::string& text) {
    Report report;
    Shape shape = readShape(YAML::Load(text), report);
    EXPECT_EQ(report.toText(), "") << text;
    return shape;
}

// Positive when the triangles face outwards.
double volumeOf(const Mesh& mesh) {
    // Each triangle makes a tetrahedron with the origin, and the triple product is six times its
    // signed volume. What lies between the origin and the body cancels out only if the mesh is
    // closed, so the sum means little for one with gaps.
    double six = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const Vec3 a = mesh.vertices[mesh.indices[i]].position;
        const Vec3 b = mesh.vertices[mesh.indices[i + 1]].position;
        const Vec3 c = mesh.vertices[mesh.indices[i + 2]].position;
        six += glm::dot(a, glm::cross(b, c));
    }
    return six / 6;
}

// How many edges have no counterpart in place.
int gapsOf(const Mesh& mesh) {
    using Place = std::tuple<float, float, float>;
    // The key is an edge's two ends in sorted order, so that both triangles beside it find the
    // same entry. It counts up when a triangle runs from the lesser end to the greater, and down
    // the other way. Neighbours that face the same way run along it in opposite directions and
    // leave 0.
    std::map<std::pair<Place, Place>, int> balance;
    const auto placeOf = [&](size_t i) {
        // Ends are compared by exact position and not by index, so vertices doubled for another
        // normal still match, but the slightest difference in place counts as a gap.
        const Vec3 p = mesh.vertices[mesh.indices[i]].position;
        return Place(p.x + 0.0f, p.y + 0.0f, p.z + 0.0f);
    };
    for (size_t i = 0; i < mesh.indices.size(); ++i) {
        const Place a = placeOf(i);
        // The third corner goes back to the first of its triangle: 5 is followed by 3, not 6.
        const Place b = placeOf(i % 3 == 2 ? i - 2 : i + 1);
        // An edge whose two ends fall together adds nothing, so triangles shrunk to a line do no
        // harm.
        balance[{std::min(a, b), std::max(a, b)}] += a < b ? 1 : a > b ? -1 : 0;
    }
    int gaps = 0;
    for (const auto& [edge, sum] : balance)
        gaps += sum != 0;
    return gaps;
}

// Whether a straight line along z at this place goes through without touching the mesh.
bool isOpen(const Mesh& mesh, Vec2 at) {
    // Tells on which side of the line from a to b the place lies, seen along z. A place exactly on
    // the line counts as false, so test places are best kept off the edges.
    const auto side = [&](Vec3 a, Vec3 b) {
        return (b.x - a.x) * (at.y - a.y) - (b.y - a.y) * (at.x - a.x) > 0;
    };
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const Vec3 a = mesh.vertices[mesh.indices[i]].position;
        const Vec3 b = mesh.vertices[mesh.indices[i + 1]].position;
        const Vec3 c = mesh.vertices[mesh.indices[i + 2]].position;
        // The place is within the triangle when all three sides give the same answer, whichever
        // way it winds. A wall parallel to z shrinks to a line in this view and gives mixed
        // answers unless the place is on that line.
        if (side(a, b) == side(b, c) && side(b, c) == side(c, a)) return false;
    }
    return true;
}

TEST(Shape, formsAreClosedAndAsBigAsTold) {
    // Volumes follow from the forms. The relief of 1 leans in by 2, so a 10 by 10 face ends as 6
    // by 6: 800 for the middle 8 mm, and (100 + 36 + 60) / 3 for each end. Where the rounding
    // grows from 1 to 4, the mean of its square is (1 + 4 + 16) / 3 = 7, and each section loses 7
    // * (4 - pi) of its 64.
    const struct {
        const char* text;
        // For springs it is turns times the length of one turn times the wire's section, taken as
        // an octagon in a circle 1 wide, sqrt(0.5). The oblong turn runs along the wire's middle,
        // 29 by 9: two straights of 20 and a circle of 9 pi make 68.3. The slope of the turns is
        // left out, which the tolerance covers.
        double volume;
        // The corners also show the order of the steps: the four boxes around z are turned
        // together afterwards, so their ring ends up in y and z, from -6 to 6, and only 1 thick
        // along x.
        Vec3 low, high;
    } cases[] = {
        {"{box: [0..10, -2..2, 1..4], edge: 0}", 120, {0, -2, 1}, {10, 2, 4}},
        {"{side: M0 0 H10 V5 H0 Z, z: 4, edge: 0}", 200, {0, 0, -2}, {10, 5, 2}},
        {"{top: M0 0 H10 V3 H0, y: 1..2, edge: 0}", 60, {0, 1, -3}, {10, 2, 3}},
        {"{front: M0 0 H3 V2 H0 Z, x: 5..10, edge: 0}", 30, {5, 0, 0}, {10, 2, 3}},
        {"{side: M0 0 H10 V5 Z, front: M0 0 H2 V9 H0, edge: 0}", 100, {0, 0, -2}, {10, 5, 2}},
        {"{side: M0 0 H10 V10 H0, top: M0 5 L10 0, front: M0 0 H1 V10 H0, edge: 0}",
         180,
         {0, 0, -1},
         {10, 10, 1}},
        {"{rod: 10, z: 20, at: [3, 4], edge: 0}", 500 * pi, {-2, -1, -10}, {8, 9, 10}},
        {"{rod: [10, 6], y: 0..10, edge: 0}", 160 * pi, {-5, 0, -5}, {5, 10, 5}},
        {"{turned: M0 0 L0 5 L15 0, edge: 0}", 125 * pi, {0, -5, -5}, {15, 5, 5}},
        {"{turned: M0 2 V5 H9 V2 Z, along: z, edge: 0}", 189 * pi, {-5, -5, 0}, {5, 5, 9}},
        {"{side: M0 0 H20, pen: 2, z: 3, edge: 0}", 120, {0, -1, -1.5}, {20, 1, 1.5}},
        {"{side: O0 0 10, z: 20, round: 10, edge: 0}", 4000 * pi / 3, {-10, -10, -10}, {10, 10, 10}},
        {"{side: M0 0 H10 V10 H0 Z, z: 10, relief: 1, edge: 0}",
         800 + 2 * 196 / 3.0,
         {0, 0, -5},
         {10, 10, 5}},
        {"{box: [0..1, 0..1, 0..1], edge: 0, repeat: 5, step: [1], at: [0, 0, 3], mirror: true}",
         10,
         {0, 0, -4},
         {5, 1, 4}},
        {"{box: [5..6, 0..1, 0..1], edge: 0, repeat: 4, around: z, turn: [0, 90]}",
         4,
         {0, -6, -6},
         {1, 6, 6}},
        {"{box: [0..9, 0..9, 0..9], edge: 0, add: [{box: [3..6, 9..12, 0..9]}], cut: [{box: [4..5, 0..12, "
         "3..6]}]}",
         729 + 81 - 36,
         {0, 0, 0},
         {9, 12, 9}},
        {"{side: M0 0 H20 V8 H0 Z, top: M0 2 L20 4, round: 9, edge: 0}",
         20 * 6 * 8 * pi / 4,
         {0, 0, -4},
         {20, 8, 4}},
        {"{side: M0 0 H20 V8 H0 Z, top: M0 4 H20, round: M0 1 L20 4, edge: 0}",
         20 * (64 - 7 * (4 - pi)),
         {0, 0, -4},
         {20, 8, 4}},
        {"{side: M0 0 H8 V20 H0 Z, front: M3 0 V20, round: 1, edge: 0}",
         20 * (48 - 4 + pi),
         {0, 0, -3},
         {8, 20, 3}},
        {"{spring: [10, 1, 8], x: 5..45}", 8 * 9 * pi * std::sqrt(0.5), {5, -5, -5}, {45, 5, 5}},
        {"{spring: [30, 1, 8, 10], x: 5..45}", 8 * 68.3 * std::sqrt(0.5), {5, -15, -5}, {45, 15, 5}},
    };
    for (const auto& one : cases) {
        const Shape shape = read(one.text);
        // Has to stop the test here, as the next line takes the first piece.
        ASSERT_EQ(shape.pieces.size(), 1u) << one.text;
        const Mesh& mesh = shape.pieces[0].mesh;
        // A ratio makes the tolerance 3 percent for small and large bodies alike, enough for
        // curves made of flat faces. A mesh turned inside out gives a negative ratio and fails
        // too.
        EXPECT_NEAR(volumeOf(mesh) / one.volume, 1, 0.03) << one.text;
        EXPECT_LT(glm::distance(shape.bounds().min, one.low), 0.15f) << one.text;
        EXPECT_LT(glm::distance(shape.bounds().max, one.high), 0.15f) << one.text;
        EXPECT_EQ(gapsOf(mesh), 0) << one.text;
    }
}

// Lines that cross and touch themselves: what they enclose may look odd, but it stays whole.
TEST(Shape, tangledOutlinesMakeClosedBodies) {
    // No volume is compared, since it isn't plain what such lines enclose. Closed edges and
    // normals of length 1 are what must hold for any outline.
    for (const char* text : {
             "{side: M0 -3 H8 c-2 8 -5 0 6 7 Z c2.67 3 7 .76 4 -1 h8 O3 4.5 3 a6 6 1 -5 3.4 9 2.9 t-4 -9.34, "
             "z: 4, round: 1}",
             "{front: M0 0 S3 4 4.59 -4 v0 l8 -7 L-6 4 t6 -3 L-3 -6.1, side: M-9 -9 H9 V9 H-9 Z, cut: "
             "[{side: M0 0 H3 V3, z: 9}]}",
             "{side: M0 0 O4.57 -1 9.39 C6 1 5.48 -7.93 -8 -7, z: 4, round: 1}",
         }) {
        const Mesh mesh = read(text).pieces.at(0).mesh;
        EXPECT_EQ(gapsOf(mesh), 0) << text;
        for (const Vertex& vertex : mesh.vertices)
            ASSERT_NEAR(glm::length(vertex.normal), 1, 1e-3) << text;
    }
}

// Two tests measure this slide, so a changed number here can move the places they probe. The front
// is an open line and so half of the section, 10.6 to either side. The narrow cuts begin at z 10
// and go 0.6 deep into the wall; twelve steps of 1.9 carry them from x 6 to 27.9, on both sides.
const char* const kSlide = R"(
- material: steel
  side: M0 0 H154 R1 V17 Q154 23.5 146 23.5 H4 R3 V14 L0 10 Z
  front: M0 0 H10.6 V11.5 C10.6 17 8.6 21 5 23 Q4 23.5 0 23.5
  cut:
    - {rod: 12.8, x: 100..160, at: [0, 11.5]}
    - {rod: 17.6, x: 61..150, at: [0, 11.5]}
    - {box: [61..107, -1..11.5, 17.6]}
    - {box: [-1..62, -1..30, 8]}
    - {side: M61 10.5 H91 R2 V30 H61 Z, z: -12..12}
    - {side: M0 1.6 h1 v8.6 h-1 Z, z: 10..12, at: [6], repeat: 12, step: [1.9], mirror: true}
- {material: brass, rod: 3, z: 30, at: [120, 3]}
)";

TEST(Shape, whatIsCutIsOpen) {
    const Shape shape = read(kSlide);
    ASSERT_EQ(shape.pieces.size(), 2u);
    const Mesh& slide = shape.pieces[0].mesh;
    EXPECT_EQ(gapsOf(slide), 0);
    // The port takes away all from y 10.5 up between x 61 and 91. Lower down, at y 5, the hollow
    // is 17.6 wide and leaves walls from 8.8 to 10.6; at x 95 the port has ended and only the bore
    // is hollow, so both of those places are covered.
    EXPECT_TRUE(isOpen(slide, {75, 18}));
    EXPECT_FALSE(isOpen(slide, {75, 5}));
    EXPECT_FALSE(isOpen(slide, {95, 18}));
    EXPECT_EQ(shape.pieces[1].material, "brass");
}

// What is of another material goes wherever its piece does, and fills what it takes out of that.
TEST(Shape, patchesGoWithTheirPiece) {
    const Shape shape = read(R"(
      - material: polymer
        rod: 10
        x: 0..20
        cut: [{rod: 6, x: -1..21}]
        patches: [{material: brass, box: [5..10, -6..6, 0..6]}]
        edge: 0.6
        at: [0, 0, 30]
        mirror: true
      - {rod: 3, x: 4})");
    // The patch comes before the piece it was taken from. The rod names no material and gets
    // polymer, that of the piece before, not the brass of the patch.
    ASSERT_EQ(shape.pieces.size(), 3u);
    const ShapePiece& patch = shape.pieces[0];
    const ShapePiece& rest = shape.pieces[1];
    EXPECT_EQ(patch.material, "brass");
    EXPECT_EQ(rest.material, "polymer");
    EXPECT_EQ(shape.pieces[2].material, "polymer");
    // Where they meet neither has a wall; together they are closed.
    EXPECT_GT(gapsOf(patch.mesh), 0);
    // Edges along the seam find their counterpart only if both meshes have exactly the same
    // corners there.
    Mesh both = rest.mesh;
    both.append(patch.mesh, Mat4(1));
    EXPECT_EQ(gapsOf(both), 0);
    // The patch reaches the tube's outside, 5 from its axis at z 30, and its mirror image is in
    // the same mesh, hence -35 and 35.
    EXPECT_NEAR(patch.mesh.bounds().min.z, -35, 0.15);
    EXPECT_NEAR(patch.mesh.bounds().max.z, 35, 0.15);
    // A tube of radius 5 with a bore of 3 has a section of 16 pi; it is 20 long and there are two.
    // The margin of 80, about 4 percent, also has to cover the broken edges.
    EXPECT_NEAR(volumeOf(both), 2 * 20 * 16 * pi, 80);
}

// A groove parts a patch from what is around it, unless it wants none.
TEST(Shape, patchesMayRunOutWithoutAGroove) {
    const auto flatPartOf = [](const std::string& more) {
        const Mesh patch =
            read("{box: [0..9, 0..9, 8], patches: [{material: brass, box: [3..6, 3..6, 9]" + more + "}]}")
                .pieces.at(0)
                .mesh;
        double area = 0;
        for (size_t i = 0; i < patch.indices.size(); i += 3) {
            const auto corner = [&](size_t k) { return patch.vertices[patch.indices[i + k]].position; };
            const Vec3 a = corner(0), b = corner(1), c = corner(2);
            // The box ends at z 4, so only triangles with all corners on that face count; those
            // that slope down into a groove drop out. The patch reaches the opposite face too,
            // which isn't counted.
            if (a.z > 3.99f && b.z > 3.99f && c.z > 3.99f) area += glm::length(glm::cross(b - a, c - a)) / 2;
        }
        return area;
    };
    // The usual edge of 0.25 comes off at either side of the patch: 3 - 2 * 0.25 = 2.5.
    EXPECT_NEAR(flatPartOf(""), 2.5 * 2.5, 1e-3);
    EXPECT_NEAR(flatPartOf(", edge: 0"), 3 * 3, 1e-3);
}

// Sharp edges get a strip; light must neither see holes there nor faces turned over.
TEST(Shape, surfacesFaceTheirNormals) {
    const Mesh slide = read(kSlide).pieces[0].mesh;
    double wrong = 0, all = 0;
    for (size_t i = 0; i < slide.indices.size(); i += 3) {
        const Vertex& a = slide.vertices[slide.indices[i]];
        const Vertex& b = slide.vertices[slide.indices[i + 1]];
        const Vertex& c = slide.vertices[slide.indices[i + 2]];
        for (const Vertex* vertex : {&a, &b, &c})
            ASSERT_NEAR(glm::length(vertex->normal), 1, 1e-3);
        const Vec3 area = glm::cross(b.position - a.position, c.position - a.position);
        all += glm::length(area);
        // Both sums hold twice the area, which doesn't matter for their ratio. Weighing by area
        // lets a few slivers pass while a face of any real size fails.
        if (glm::dot(area, a.normal + b.normal + c.normal) < 0) wrong += glm::length(area);
    }
    EXPECT_LT(wrong, all * 1e-5);
}

// Letters lie on the face through their middle, and are read from the right, or from where they are turned.
TEST(Shape, lettersAreReadFromTheirSide) {
    // The extra text goes inside the braces, so it has to begin with a comma.
    const auto mark = [](const std::string& more) {
        return read("[{text: L, size: 7, at: [20, 5, -3]" + more + "}]");
    };
    const Mesh right = mark("").pieces.at(0).mesh;
    EXPECT_TRUE(mark("").solids.empty());
    EXPECT_NEAR(right.bounds().size().y, 7, 0.01);
    EXPECT_NEAR(right.bounds().centre().x, 20, 0.01);
    EXPECT_NEAR(right.bounds().centre().z, -3, 0.1);
    // The upright of an L stands on the reader's left, its foot reaches out below.
    struct Side {
        const char* more;
        Vec3 normal, readersRight, up;
    };
    // Each case gives the way the letters face and the reader's right and up after the turn.
    // Turned by 90 about x, up goes from y to z and the face from -z to y.
    for (const Side& side : {Side{"", {0, 0, -1}, {1, 0, 0}, {0, 1, 0}},
                             {", turn: [0, 180]", {0, 0, 1}, {-1, 0, 0}, {0, 1, 0}},
                             {", turn: [90]", {0, 1, 0}, {1, 0, 0}, {0, 0, 1}}}) {
        const Mesh mesh = mark(side.more).pieces.at(0).mesh;
        const Vec3 middle = mesh.bounds().centre();
        for (const Vertex& corner : mesh.vertices) {
            EXPECT_LT(glm::distance(corner.normal, side.normal), 1e-4f) << side.more;
            const Vec3 way = corner.position - middle;
            // An L has no corner in the quarter above and to the reader's right of its middle.
            // Written backwards or upside down it would have some there.
            EXPECT_FALSE(glm::dot(way, side.readersRight) > 0 && glm::dot(way, side.up) > 0) << side.more;
        }
        const auto at = [&](size_t i) { return mesh.vertices[mesh.indices[i]].position; };
        // The winding has to agree with the normals, which were checked on their own above.
        EXPECT_GT(glm::dot(glm::cross(at(1) - at(0), at(2) - at(0)), side.normal), 0) << side.more;
    }
    // On both sides it can be read.
    const Mesh both = mark(", mirror: true").pieces.at(0).mesh;
    for (const Vertex& corner : both.vertices) {
        // Seen from the right, where the normal is -z, the reader's right is forward; from the
        // left it is backward. The sign of the normal turns x accordingly.
        const float readersRight = (corner.position.x - 20) * -corner.normal.z;
        EXPECT_GT(corner.position.z * corner.normal.z, 0);
        EXPECT_FALSE(readersRight > 0 && corner.position.y > 5);
    }
}

bool isInside(const std::vector<Vec3>& solid, Vec3 place) {
    // A convex body's corners lie to both sides of every plane through a place inside it.
    for (int i = 0; i < 400; ++i) {
        // Heights run in even steps from 0.9975 to -0.9975 while the angle turns by about 137.5
        // degrees each time, which spreads the 400 directions evenly over the sphere.
        const float height = 1 - 2 * (static_cast<float>(i) + 0.5f) / 400;
        const float angle = 2.399963f * static_cast<float>(i);
        const float width = std::sqrt(1 - height * height);
        const Vec3 way(width * std::cos(angle), height, width * std::sin(angle));
        // One direction with no corner ahead proves the place outside. As only 400 are tried, a
        // place barely outside may pass for inside, so probes should keep some distance from the
        // surface. A solid without corners holds no place.
        if (std::none_of(solid.begin(), solid.end(), [&](Vec3 p) { return glm::dot(p - place, way) > 0; })) {
            return false;
        }
    }
    return true;
}

// A finger must reach the trigger through the guard.
TEST(Shape, solidsLeaveOpeningsFree) {
    const Shape shape = read(R"(
      side: M0 0 H100 V-10 L95 -35 H50 L45 -90 H0 Z M55 -12 H92 L88 -31 H55 Z
      z: 16)");
    // Keeps the fit from being bought with a great many thin slices.
    EXPECT_LE(shape.solids.size(), 12u);
    const auto isSolid = [&](Vec3 place) {
        return std::any_of(shape.solids.begin(), shape.solids.end(),
                           [&](const auto& solid) { return isInside(solid, place); });
    };
    // The first two lie in the guard's opening, the third in the corner between guard and grip
    // that a single convex hull would fill, and the last at z 12, beyond the half width of 8.
    for (Vec3 place : {Vec3(70, -20, 0), Vec3(60, -28, 5), Vec3(70, -60, 0), Vec3(20, -40, 12)})
        EXPECT_FALSE(isSolid(place)) << place.x << ' ' << place.y << ' ' << place.z;
    // These lie in the grip, above the guard, in its 4 mm lower strip and in its front, so leaving
    // the guard out altogether fails as well.
    for (Vec3 place : {Vec3(20, -40, 0), Vec3(80, -5, 6), Vec3(70, -33, 0), Vec3(94, -20, 0)})
        EXPECT_TRUE(isSolid(place)) << place.x << ' ' << place.y << ' ' << place.z;
}

TEST(Shape, tellsAllMistakesWithTheirLines) {
    Report report;
    report.file = "pistol.yaml";
    const Shape shape = readShape(YAML::Load(R"(- material: steel
  side: M0 0 H10 K5
  z: 4
  colour: red
- {rod: 5, x: 10..0}
- {side: M0 0 H10 V5 Z}
- {box: [0..1, 0..1, 0..1]}
- cut: [{box: [0..1, 0..1]}]
  rod: big
- {rod: 5, box: [1, 1, 1]}
- side: M0 0 H10 V5 Z
  z: 4
  cut: [{box: [-1..11, -1..6, 9], material: brass}]
- just words
- {box: [1, 1, 1], step: [2]}
- {rod: 2, x: 4, z: 4}
- {side: M0 0 H10 V5 Z, x: 0..10, z: 4}
- {rod: 4, x: 3, at: [50], cut: [{box: [49..51, 1, 9]}]}
- {rod: 4, x: 3, at: [0, 9], repeat: 5, around: x}
- {text: A}
- {rod: 4, x: 3, patches: [{rod: 4, x: 1}, {material: brass, rod: 2, x: 1, at: [9]}]}
- {side: M0 0 H9 V9 Z, z: 3, round: 1, relief: 1}
- {side: M0 0 H9 V9 H0 Z, top: M0 4 H9, round: M9 1 L0 4}
)"),
                                  report);
    EXPECT_EQ(report.toText(), R"(pistol.yaml:2: side: 'K' is no letter of a path: M L H V C S Q T A R O Z are
pistol.yaml:4: a shape has no 'colour'
pistol.yaml:5: x: wants how far it reaches: from..to, the lower number first, or its width about the middle
pistol.yaml:6: side: doesn't tell how far it reaches along z; add z: from..to or another outline
pistol.yaml:8: box: wants [x, y, z], each from..to
pistol.yaml:9: rod: wants a number
pistol.yaml:10: a piece wants one form: side, top and front outlines, or turned, rod, box, spring or text
pistol.yaml:11: nothing is left of this piece
pistol.yaml:13: material: belongs to the whole piece, not to what is added or cut
pistol.yaml:14: a shape is a piece, or a list of pieces, each with a form
pistol.yaml:15: how many? add repeat: and a number
pistol.yaml:16: rod: wants one of x, y or z: from..to
pistol.yaml:17: x: means nothing for this form
pistol.yaml:18: cut: lies beside its piece
pistol.yaml:19: around: they all come to lie in one place
pistol.yaml:20: text: wants letters, and their size: the height of a capital
pistol.yaml:21: patches: wants pieces like {material: brass, rod: 5, x: 0..20}
pistol.yaml:21: patches: lies beside its piece
pistol.yaml:22: relief: goes with one outline, and not with round
pistol.yaml:23: round: its line has to run forwards
)");
    EXPECT_EQ(shape.pieces.size(), 7u);  // those without a mistake, or with one that leaves them whole
}

}  // namespace
