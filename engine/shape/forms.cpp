#include "engine/shape/forms.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "engine/shape/triangulate.h"

namespace {

// Directions further apart than this meet in an edge; others belong to one curve.
const double kCrease = std::cos(glm::radians(35.0));
// How far the light takes the edge of a pressed panel to lean, out for each step up. It is flatter than that,
// so that it can be wide enough to be seen on a panel that hardly stands out.
constexpr double kCatchesLight = 0.9;

// The outward normal of a loop at one of its points, as seen from the piece before or after the point.
struct Bend {
    Vec2d before;
    Vec2d after;

    Vec2d nearest(Vec2d direction) const {
        return glm::dot(before, direction) > glm::dot(after, direction) ? before : after;
    }
};

std::vector<Bend> findBends(const Loop& loop) {
    const size_t count = loop.size();
    std::vector<Vec2d> normals(count);  // of the piece after each point
    std::vector<double> lengths(count);
    for (size_t i = 0; i < count; ++i) {
        const Vec2d way = loop[(i + 1) % count] - loop[i];
        lengths[i] = std::max(1e-9, glm::length(way));
        normals[i] = Vec2d(way.y, -way.x) / lengths[i];
    }
    std::vector<Bend> bends(count);
    for (size_t i = 0; i < count; ++i) {
        const size_t last = (i + count - 1) % count;
        bends[i] = {normals[last], normals[i]};
        if (glm::dot(normals[last], normals[i]) < kCrease) continue;
        // A long piece is a straight one that a curve joins: it keeps its own direction.
        bends[i].before = bends[i].after =
            glm::normalize(normals[last] * lengths[last] + normals[i] * lengths[i]);
    }
    return bends;
}

// An area on its way from the wall to the end: there are several where the edge between them is round.
struct Step {
    Area area;
    int firstPoint = 0;
    double in = 0;    // how far the surface has turned from the wall to the end: 0 to 1
    double drop = 0;  // how far below the end it lies
};

class Extrusion {
public:
    Extrusion(const Area& area, double from, double to, EndEdges edges);
    Solid build();

private:
    void addStep(Area area, double in);
    // The body's point over one of the flat ones.
    int pointOf(int flatPoint, bool isTop) const {
        if (isLens && flatPoint < steps[1].firstPoint) isTop = true;
        return flatPoint * 2 + isTop;
    }
    std::vector<Ring> ringsOf(const Step& step) const;
    void addWalls();
    void addEnds();
    void addSlope(const Step& outer, const Step& inner);

    double low, high;
    bool isPressed;
    double radius = 0;  // of the rounding, sideways and along z
    double depth = 0;
    bool isLens = false;  // both roundings meet: there is no wall between them
    std::vector<Step> steps;
    std::vector<Vec2d> flat;  // the points of all steps
    std::vector<Bend> bends;
    Solid made;
};

Extrusion::Extrusion(const Area& area, double from, double to, EndEdges edges)
    : low(from), high(to), isPressed(edges.form == EndEdges::Form::pressed) {
    addStep(area, 0);
    if (edges.depth <= 0) return;
    radius = isPressed ? 2 * edges.depth : edges.depth;
    if (inset(area, radius).empty()) {  // too narrow for that: as far as it goes
        double fits = 0;
        for (int i = 0; i < 7; ++i) {
            const double middle = (fits + radius) / 2;
            (inset(area, middle).empty() ? radius : fits) = middle;
        }
        radius = fits;
    }
    depth = std::min(edges.depth, (high - low) / 2);
    isLens = high - low - 2 * depth < 1e-6;
    steps[0].drop = depth;
    if (isPressed) {
        addStep(inset(area, radius), 1);
        return;
    }
    const int count = std::max(2, static_cast<int>(std::ceil(std::numbers::pi / 3 / arcStep(edges.depth))));
    for (int i = 1; i <= count; ++i) {
        const double in = static_cast<double>(i) / count;
        addStep(inset(area, radius * (1 - std::cos(in * std::numbers::pi / 2))), in);
    }
}

void Extrusion::addStep(Area area, double in) {
    Step& step = steps.emplace_back();
    step.firstPoint = static_cast<int>(flat.size());
    step.in = in;
    step.drop = depth * (1 - std::sin(in * std::numbers::pi / 2));
    for (const Loop& loop : area) {
        flat.insert(flat.end(), loop.begin(), loop.end());
        const std::vector<Bend> found = findBends(loop);
        bends.insert(bends.end(), found.begin(), found.end());
    }
    step.area = std::move(area);
}

std::vector<Ring> Extrusion::ringsOf(const Step& step) const {
    std::vector<Ring> rings;
    int point = step.firstPoint;
    for (const Loop& loop : step.area) {
        Ring& ring = rings.emplace_back();
        for (size_t i = 0; i < loop.size(); ++i)
            ring.push_back(point++);
    }
    return rings;
}

void Extrusion::addWalls() {
    for (const Ring& ring : ringsOf(steps[0])) {
        for (size_t i = 0; i < ring.size(); ++i) {
            const int a = ring[i];
            const int b = ring[(i + 1) % ring.size()];
            const Vec3d shadeA(bends[index(a)].after, 0);
            const Vec3d shadeB(bends[index(b)].before, 0);
            made.addBent({pointOf(a, false), pointOf(b, false), pointOf(b, true), pointOf(a, true)},
                         {shadeA, shadeB, shadeB, shadeA});
        }
    }
}

void Extrusion::addEnds() {
    std::vector<std::array<int, 3>> filled;
    triangulate(flat, ringsOf(steps.back()), filled);
    for (const bool isTop : {false, true}) {
        const int face = static_cast<int>(made.faces.size());
        const Vec3d normal(0, 0, isTop ? 1 : -1);
        made.faces.push_back({normal, Vec3d(0), normal});
        for (const auto& [a, b, c] : filled) {
            made.triangles.push_back(
                {{pointOf(a, isTop), pointOf(isTop ? b : c, isTop), pointOf(isTop ? c : b, isTop)}, face});
        }
    }
}

void Extrusion::addSlope(const Step& outer, const Step& inner) {
    std::vector<Ring> rings = ringsOf(outer);
    for (Ring& ring : ringsOf(inner)) {
        std::reverse(ring.begin(), ring.end());
        rings.push_back(std::move(ring));
    }
    std::vector<std::array<int, 3>> filled;
    triangulate(flat, rings, filled);
    improve(flat, filled);
    const auto turnAt = [&](int point) { return (point < inner.firstPoint ? outer : inner).in; };
    for (const auto& corners : filled) {
        for (const bool isTop : {false, true}) {
            std::vector<int> names;
            for (int corner : corners)
                names.push_back(pointOf(corner, isTop));
            const auto at = [&](size_t i) { return made.points[index(names[i])]; };
            const Vec3d facing = glm::cross(at(1) - at(0), at(2) - at(0));
            std::vector<Vec3d> shades;
            for (int corner : corners) {
                const Vec2d sideways = bends[index(corner)].nearest(isTop ? Vec2d(facing) : -Vec2d(facing));
                const double angle = turnAt(corner) * std::numbers::pi / 2;
                const double out = isPressed ? kCatchesLight : std::cos(angle) / radius;
                const double up = isPressed ? 1 : std::sin(angle) / depth;
                shades.push_back(glm::normalize(Vec3d(sideways * out, isTop ? up : -up)));
            }
            if (!isTop) {
                std::swap(names[1], names[2]);
                std::swap(shades[1], shades[2]);
            }
            made.addBent(names, shades);
        }
    }
}

Solid Extrusion::build() {
    for (const Step& step : steps) {
        size_t count = 0;
        for (const Loop& loop : step.area)
            count += loop.size();
        for (size_t i = 0; i < count; ++i) {
            const Vec2d p = flat[index(step.firstPoint) + i];
            made.points.emplace_back(p, onGrid(low + step.drop));
            made.points.emplace_back(p, onGrid(high - step.drop));
        }
    }
    if (!isLens) addWalls();
    for (size_t i = 0; i + 1 < steps.size(); ++i)
        addSlope(steps[i], steps[i + 1]);
    addEnds();
    return std::move(made);
}

}  // namespace

Solid extrude(const Area& area, double from, double to, EndEdges edges) {
    return area.empty() ? Solid() : Extrusion(area, from, to, edges).build();
}

Solid turned(const Area& profile) {
    Solid made;
    double widest = 0;
    for (const Loop& loop : profile) {
        for (const Vec2d& point : loop)
            widest = std::max(widest, point.y);
    }
    if (widest <= 0) return made;
    const int sides = 4 * static_cast<int>(std::ceil(std::numbers::pi / 2 / arcStep(widest)));
    std::vector<Vec2d> around;
    for (int i = 0; i <= sides; ++i) {
        const double angle = 2 * std::numbers::pi * (i % sides) / sides;
        around.emplace_back(std::cos(angle), std::sin(angle));
    }
    const auto inSpace = [](Vec2d p, Vec2d way) { return Vec3d(p.x, p.y * way); };
    constexpr double kOnAxis = 1e-4;
    for (const Loop& loop : profile) {
        std::vector<int> first;  // by point of the profile: its first point in space
        for (const Vec2d& p : loop) {
            first.push_back(static_cast<int>(made.points.size()));
            if (p.y < kOnAxis) {
                made.points.emplace_back(p.x, 0, 0);
                continue;
            }
            for (int i = 0; i < sides; ++i) {
                const Vec3d q = inSpace(p, around[index(i)]);
                made.points.emplace_back(q.x, onGrid(q.y), onGrid(q.z));
            }
        }
        const auto pointOf = [&](size_t corner, int side) {
            return loop[corner].y < kOnAxis ? first[corner] : first[corner] + side % sides;
        };
        const std::vector<Bend> bends = findBends(loop);
        for (size_t a = 0; a < loop.size(); ++a) {
            const size_t b = (a + 1) % loop.size();
            const double narrow = std::min(loop[a].y, loop[b].y);
            const double wide = std::max(loop[a].y, loop[b].y);
            if (wide < kOnAxis) continue;
            if (std::abs(loop[a].x - loop[b].x) < 1e-9) {  // a flat disc or ring
                const Vec3d normal(loop[b].y > loop[a].y ? 1 : -1, 0, 0);
                const int face = static_cast<int>(made.faces.size());
                made.faces.push_back({normal, Vec3d(0), normal});
                for (int i = 0; i < sides; ++i) {
                    const int quad[4] = {pointOf(a, i), pointOf(b, i), pointOf(b, i + 1), pointOf(a, i + 1)};
                    if (quad[1] != quad[2]) made.triangles.push_back({{quad[0], quad[1], quad[2]}, face});
                    if (quad[0] != quad[3]) made.triangles.push_back({{quad[0], quad[2], quad[3]}, face});
                }
                continue;
            }
            for (int i = 0; i < sides; ++i) {
                const Vec2d ways[2] = {around[index(i)], around[index(i + 1)]};
                const Vec2d middle = glm::normalize(ways[0] + ways[1]);
                const auto shade = [&](size_t corner, int side) {
                    const Vec2d bend = corner == a ? bends[a].after : bends[b].before;
                    return inSpace(bend, loop[corner].y < kOnAxis ? middle : ways[side]);
                };
                const int quad[4] = {pointOf(a, i), pointOf(b, i), pointOf(b, i + 1), pointOf(a, i + 1)};
                const Vec3d shades[4] = {shade(a, 0), shade(b, 0), shade(b, 1), shade(a, 1)};
                if (narrow > wide * 0.9) {
                    made.addBent({quad[0], quad[1], quad[2], quad[3]},
                                 {shades[0], shades[1], shades[2], shades[3]});
                    continue;
                }
                if (quad[1] != quad[2]) {
                    made.addBent({quad[0], quad[1], quad[2]}, {shades[0], shades[1], shades[2]});
                }
                if (quad[0] != quad[3]) {
                    made.addBent({quad[0], quad[2], quad[3]}, {shades[0], shades[2], shades[3]});
                }
            }
        }
    }
    return made;
}

namespace {

// What an upright line at x shares with an area: one stretch, or nothing.
std::optional<Vec2d> stretchAt(const Area& area, double x) {
    std::vector<double> crossed;
    for (const Loop& loop : area) {
        for (size_t i = 0; i < loop.size(); ++i) {
            const Vec2d a = loop[i];
            const Vec2d b = loop[(i + 1) % loop.size()];
            if ((a.x > x) != (b.x > x)) crossed.push_back(a.y + (b.y - a.y) * (x - a.x) / (b.x - a.x));
        }
    }
    if (crossed.size() != 2) return std::nullopt;
    return Vec2d(std::min(crossed[0], crossed[1]), std::max(crossed[0], crossed[1]));
}

double heightOf(const Loop& line, double x) {
    if (x <= line.front().x) return line.front().y;
    for (size_t i = 1; i < line.size(); ++i) {
        const Vec2d a = line[i - 1], b = line[i];
        if (x < b.x) return a.y + (b.y - a.y) * (x - a.x) / (b.x - a.x);
    }
    return line.back().y;
}

// Let every triangle's corners take the mean normal of the faces around that bend away from it but a little.
void smoothShades(Solid& solid) {
    std::vector<std::vector<int>> around(solid.points.size());
    std::vector<Vec3d> areas;
    for (size_t t = 0; t < solid.triangles.size(); ++t) {
        const auto& [a, b, c] = solid.triangles[t].corners;
        const Vec3d start = solid.points[index(a)];
        areas.push_back(glm::cross(solid.points[index(b)] - start, solid.points[index(c)] - start));
        for (int corner : {a, b, c})
            around[index(corner)].push_back(static_cast<int>(t));
    }
    Solid smooth;
    smooth.points = std::move(solid.points);
    for (size_t t = 0; t < solid.triangles.size(); ++t) {
        const auto& corners = solid.triangles[t].corners;
        std::vector<Vec3d> shades;
        for (int corner : corners) {
            Vec3d sum(0);
            for (int other : around[index(corner)]) {
                const Vec3d area = areas[index(other)];
                if (glm::dot(area, areas[t]) > kCrease * glm::length(area) * glm::length(areas[t]))
                    sum += area;
            }
            shades.push_back(unit(sum, Vec3d(0, 1, 0)));
        }
        smooth.addBent({corners[0], corners[1], corners[2]}, shades);
    }
    solid = std::move(smooth);
}

}  // namespace

Solid sectioned(const Area& side, const Area& top, const Loop& round) {
    struct Section {
        double x;
        glm::dvec4 edges;  // lower, upper, right, left
        double round;
    };
    // Wherever one of the outlines has a corner, just before it and just behind: it may step up or down
    // there.
    constexpr double kBeside = 0.005;
    double low = -1e30, high = 1e30;
    std::vector<double> places;
    if (round.size() > 1) {
        for (const Vec2d& point : round)
            places.push_back(point.x);
    }
    for (const Area* area : {&side, &top}) {
        double areaLow = 1e30, areaHigh = -1e30;
        for (const Loop& loop : *area) {
            for (const Vec2d& point : loop) {
                places.insert(places.end(), {point.x - kBeside, point.x + kBeside});
                areaLow = std::min(areaLow, point.x);
                areaHigh = std::max(areaHigh, point.x);
            }
        }
        low = std::max(low, areaLow);
        high = std::min(high, areaHigh);
    }
    std::erase_if(places, [&](double x) { return x < low + kBeside || x > high - kBeside; });
    places.insert(places.end(), {low + 1e-6, high - 1e-6});
    std::sort(places.begin(), places.end());
    std::vector<Section> all;
    for (double x : places) {
        const auto height = stretchAt(side, x);
        const auto width = stretchAt(top, x);
        if (!height || !width) return Solid();
        all.push_back({x, {*height, *width}, heightOf(round, x)});
    }
    all.front().x = low;
    all.back().x = high;
    // Leave out those that a straight line between others hits anyway.
    std::vector<Section> sections = {all.front()};
    for (size_t from = 0; from + 1 < all.size();) {
        size_t to = from + 1;
        const auto isStraight = [&](size_t end) {
            for (size_t i = from + 1; i < end; ++i) {
                const double part = (all[i].x - all[from].x) / (all[end].x - all[from].x);
                const glm::dvec4 off =
                    glm::abs(glm::mix(all[from].edges, all[end].edges, part) - all[i].edges);
                const double rounder =
                    std::abs(glm::mix(all[from].round, all[end].round, part) - all[i].round);
                if (std::max({off.x, off.y, off.z, off.w, rounder}) > 0.05) return false;
            }
            return true;
        };
        while (to + 1 < all.size() && isStraight(to + 1))
            ++to;
        sections.push_back(all[to]);
        from = to;
    }

    Solid made;
    const double roundest = std::ranges::max(round, {}, &Vec2d::y).y;
    const int steps = std::max(3, static_cast<int>(std::ceil(std::numbers::pi / 3 / arcStep(roundest))));
    const int around = 4 * (steps + 1);
    for (const Section& section : sections) {
        const Vec2d middle(section.edges.x + section.edges.y, section.edges.z + section.edges.w);
        const Vec2d half = Vec2d(section.edges.y - section.edges.x, section.edges.w - section.edges.z) * 0.5;
        const Vec2d corner = glm::min(Vec2d(section.round), half * 0.98);
        for (int i = 0; i < around; ++i) {
            const int quarter = i / (steps + 1);
            const double angle =
                (quarter + static_cast<double>(i % (steps + 1)) / steps) * std::numbers::pi / 2;
            const Vec2d sign(quarter == 0 || quarter == 3 ? 1 : -1, quarter < 2 ? 1 : -1);
            const Vec2d p =
                middle * 0.5 + sign * (half - corner) + Vec2d(std::cos(angle), std::sin(angle)) * corner;
            made.points.emplace_back(onGrid(section.x), onGrid(p.x), onGrid(p.y));
        }
    }
    const int last = static_cast<int>(sections.size()) - 1;
    for (int s = 0; s < last; ++s) {
        for (int i = 0; i < around; ++i) {
            const int a = s * around + i;
            const int b = s * around + (i + 1) % around;
            made.triangles.push_back({{a, b, b + around}, 0});
            made.triangles.push_back({{a, b + around, a + around}, 0});
        }
    }
    smoothShades(made);
    std::vector<int> ends[2];
    for (int i = 0; i < around; ++i) {
        ends[0].push_back(around - 1 - i);
        ends[1].push_back(last * around + i);
    }
    for (const std::vector<int>& end : ends)
        made.addFlat(end);
    return made;
}

Solid box(Vec3d low, Vec3d high) {
    Solid made;
    for (int i = 0; i < 8; ++i) {
        made.points.emplace_back(i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z);
    }
    for (const std::vector<int>& side : {std::vector<int>{0, 2, 3, 1},
                                         {4, 5, 7, 6},
                                         {0, 1, 5, 4},
                                         {2, 6, 7, 3},
                                         {0, 4, 6, 2},
                                         {1, 3, 7, 5}}) {
        made.addFlat(side);
    }
    return made;
}

namespace {

// A place on a round outline or, with `straight` sides between its halves, an oblong one: so large a part of
// the way round from the end of its long axis.
Vec2d onOblong(double part, double radius, double straight) {
    const double arc = std::numbers::pi * radius;
    const double way = (part - std::floor(part)) * 2 * (arc + straight) + arc / 2;
    const double half = std::floor(way / (arc + straight));
    const double gone = way - half * (arc + straight);
    const double angle = gone / radius - std::numbers::pi / 2;
    const Vec2d place = gone < arc ? Vec2d(straight / 2 + radius * std::cos(angle), radius * std::sin(angle))
                                   : Vec2d(straight / 2 - (gone - arc), radius);
    return half == 1 ? -place : place;
}

}  // namespace

Mesh coil(double high, double wide, double wire, double turns, double from, double to) {
    constexpr int kAround = 8;
    const int steps = std::max(4, static_cast<int>(std::ceil(turns * 24)));
    // The last turn at each end lies flat against its neighbour, as it does on a real spring.
    const double closed = turns > 4 ? 1 : 0;
    const double length = to - from - wire;
    const double closedLength = closed * std::min(wire, length / turns);
    const auto along = [&](double turn) {
        if (turn < closed) return turn / closed * closedLength;
        if (turn > turns - closed) return length - (turns - turn) / closed * closedLength;
        return closedLength + (turn - closed) / (turns - 2 * closed) * (length - 2 * closedLength);
    };
    const auto centre = [&](double turn) {
        const Vec2d place = onOblong(turn, (std::min(high, wide) - wire) / 2, std::abs(high - wide));
        return Vec3d(from + wire / 2 + along(glm::clamp(turn, 0.0, turns)), high < wide ? -place.y : place.x,
                     high < wide ? place.x : place.y);
    };
    Mesh mesh;
    const auto put = [&](Vec3d place, Vec3d normal) { mesh.vertices.push_back({Vec3(place), Vec3(normal)}); };
    Vec3d way(0);
    for (int i = 0; i <= steps; ++i) {
        const double turn = turns * i / steps;
        const Vec3d middle = centre(turn);
        way = glm::normalize(centre(turn + 0.01) - centre(turn - 0.01));
        const Vec3d side = glm::normalize(glm::cross(way, Vec3d(0, middle.y, middle.z)));
        const Vec3d out = glm::cross(side, way);
        for (int j = 0; j < kAround; ++j) {
            const double angle = 2 * std::numbers::pi * j / kAround;
            const Vec3d normal = out * std::cos(angle) + side * std::sin(angle);
            put(middle + normal * (wire / 2), normal);
        }
    }
    for (int i = 0; i < steps; ++i) {
        for (int j = 0; j < kAround; ++j) {
            const auto name = [&](int step, int side) {
                return static_cast<uint32_t>(step * kAround + side % kAround);
            };
            const uint32_t a = name(i, j), b = name(i, j + 1), c = name(i + 1, j + 1), d = name(i + 1, j);
            mesh.indices.insert(mesh.indices.end(), {a, b, c, a, c, d});
        }
    }
    for (const bool isLast : {false, true}) {
        const uint32_t first = isLast ? static_cast<uint32_t>(steps * kAround) : 0;
        for (uint32_t j = 1; j + 1 < kAround; ++j) {
            mesh.indices.insert(mesh.indices.end(),
                                {first, first + (isLast ? j : j + 1), first + (isLast ? j + 1 : j)});
        }
    }
    return mesh;
}
