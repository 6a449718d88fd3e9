/*
 * Reads path text, with letters much like those of SVG, into lines of points, and makes areas from
 * such lines. The reader goes through the text once and cuts curves into straight pieces as it
 * goes. Corners to be rounded are only noted, and worked in after the last command, when both
 * neighbours are known. The area functions put loops on Clipper's whole-number grid, let it
 * simplify, offset or subtract, and come back to millimetres through one clean-up step.
 * Simplifying leaves holes running against their outer loops, which the offset and the subtraction
 * rely on.
 */
#include "engine/shape/outline.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <iterator>
#include <numbers>

#include <clipper.hpp>

namespace {

// A power of two, so that dividing by it on the way back from the grid adds no rounding of its
// own.
constexpr double kGrid = 131072;     // steps in a millimetre
constexpr double kFlatness = 0.05;   // millimetres between a curve and its straight pieces
constexpr double kWidestStep = 0.5;  // radians between two pieces of a curve
constexpr double kTinyEdge = 0.003;  // millimetres

// Six significant digits: 12.5 stays 12.5 and a third becomes 0.333333. to_chars writes no closing
// zero, so the string is built from both ends.
std::string tell(double number) {
    char text[32];
    const auto end = std::to_chars(text, text + sizeof text, number, std::chars_format::general, 6);
    return {text, end.ptr};
}

class PathReader {
public:
    PathReader(std::string_view path, std::string& what) : text(path), mistake(what) {}
    std::optional<Outline> read();

private:
    // Indices, not pointers: the lines and their points move in memory as they grow.
    struct Corner {
        size_t line;
        size_t point;
        double radius;
    };

    void skipSpace();
    bool isAtNumber();
    bool readNumbers(int count);
    bool readCommand(char letter);
    void lineTo(Vec2d point);
    void cubic(Vec2d c1, Vec2d c2, Vec2d end);
    void arc(double rx, double ry, double turnDegrees, bool isLarge, bool isCounterClockwise, Vec2d end);
    void circle(Vec2d centre, double radius);
    bool roundCorners();
    bool roundCorners(Outline::Line& ofLine, const std::vector<Corner>& round);
    Loop& line() { return outline.lines.back().points; }
    bool fail(std::string what) {
        mistake = std::move(what);
        return false;
    }

    std::string_view text;
    std::string& mistake;
    size_t at = 0;
    Outline outline;
    std::vector<Corner> corners;
    std::vector<double> numbers;
    Vec2d pen{0};
    Vec2d start{0};
    // An absolute position. Lines and arcs leave an old value here, so readCommand looks at the
    // last letter before using it.
    Vec2d control{0};  // of the last curve, for the ones that go on smoothly
    char before = 0;
    bool isDrawing = false;
};

void PathReader::skipSpace() {
    while (at < text.size() && (std::isspace(static_cast<unsigned char>(text[at])) || text[at] == ','))
        ++at;
}

bool PathReader::isAtNumber() {
    skipSpace();
    return at < text.size() && (std::isdigit(static_cast<unsigned char>(text[at])) || text[at] == '-' ||
                                text[at] == '+' || text[at] == '.');
}

bool PathReader::readNumbers(int count) {
    numbers.clear();
    for (int i = 0; i < count; ++i) {
        // A number ends where the next can't belong to it, so "3-4" gives 3 and -4 without a space
        // between.
        if (!isAtNumber()) return false;
        // from_chars takes a minus sign but no plus.
        if (text[at] == '+') ++at;
        double number = 0;
        const auto end = std::from_chars(text.data() + at, text.data() + text.size(), number);
        // The comparison is negated so that NaN, which from_chars can read from "-nan", is refused
        // as well.
        if (end.ec != std::errc() || !(std::abs(number) <= kLargest)) return false;
        at = static_cast<size_t>(end.ptr - text.data());
        numbers.push_back(number);
    }
    return true;
}

void PathReader::lineTo(Vec2d point) {
    // M only moves the pen. The line begins here, with its first stroke, and remembers where Z has
    // to return to.
    if (!isDrawing) {
        outline.lines.push_back({{pen}, false});
        start = pen;
        isDrawing = true;
    }
    // A point on the same spot is left out: approach() and roundCorners() divide by the distance
    // between neighbours.
    if (glm::distance(point, pen) > 1e-9) line().push_back(point);
    pen = point;
}

void PathReader::cubic(Vec2d c1, Vec2d c2, Vec2d end) {
    const Vec2d from = pen;
    // The largest second derivative the curve can have. A piece spanning 1 / n of the curve strays
    // from it by at most curving / (8 n²), which gives the square root below. For a quarter circle
    // of radius 10, curving is about 27.6, so sqrt(27.6 / 0.4) = 8.3 asks for 9 steps.
    const double curving = 6 * std::max(glm::length(from - 2.0 * c1 + c2), glm::length(c1 - 2.0 * c2 + end));
    const auto direction = [](Vec2d way) { return std::atan2(way.y, way.x); };
    // How far the control points turn in all. It sets a least number of steps for small curves,
    // which would be flat enough with fewer but look angular: a quarter turn gets at least 4.
    // remainder() keeps a turn across the jump of atan2 from counting as nearly a full circle.
    double bend = 0;
    double last = direction(c1 - from);
    for (const Vec2d& way : {c2 - c1, end - c2}) {
        if (glm::length(way) < 1e-9) continue;
        bend += std::abs(std::remainder(direction(way) - last, 2 * std::numbers::pi));
        last = direction(way);
    }
    const int steps = std::max(
        1, static_cast<int>(std::ceil(std::max(std::sqrt(curving / (8 * kFlatness)), bend / kWidestStep))));
    for (int i = 1; i <= steps; ++i) {
        const double t = static_cast<double>(i) / steps;
        const double s = 1 - t;
        lineTo(from * (s * s * s) + c1 * (3 * s * s * t) + c2 * (3 * s * t * t) + end * (t * t * t));
    }
    control = c2;
}

void PathReader::arc(double rx, double ry, double turnDegrees, bool isLarge, bool isCounterClockwise,
                     Vec2d end) {
    rx = std::abs(rx);
    ry = std::abs(ry);
    // Without a radius there is no ellipse, so the arc becomes a straight line.
    if (rx < 1e-9 || ry < 1e-9) return lineTo(end);
    const double turned = glm::radians(turnDegrees);
    const Vec2d along(std::cos(turned), std::sin(turned));
    const Vec2d across(-along.y, along.x);
    // In the arc's own space, where it is part of a circle of radius 1.
    const auto toCircle = [&](Vec2d p) { return Vec2d(glm::dot(p, along) / rx, glm::dot(p, across) / ry); };
    Vec2d a = toCircle(pen);
    Vec2d b = toCircle(end);
    const double apart = glm::distance(a, b);
    if (apart < 1e-12) return;
    if (apart > 2) {  // too far apart for the radius: the smallest circle that reaches both
        rx *= apart / 2;
        ry *= apart / 2;
        a = toCircle(pen);
        b = toCircle(end);
    }
    const Vec2d half = (b - a) * 0.5;
    // The centre lies on the middle line between a and b, this far out in units of half's length.
    // After the enlarging above, rounding can push the root's argument just below 0, hence the
    // max.
    const double away = std::sqrt(std::max(0.0, 1 - glm::dot(half, half))) / glm::length(half);
    // Going counter-clockwise along the smaller arc has the centre on the left; changing either
    // flag puts it on the right, changing both puts it back. From (1, 0) to (0, 1), small and
    // counter-clockwise, this gives (0, 0).
    const Vec2d centre =
        (a + b) * 0.5 + Vec2d(-half.y, half.x) * (isLarge == isCounterClockwise ? -away : away);
    const double from = std::atan2(a.y - centre.y, a.x - centre.x);
    double sweep = std::atan2(b.y - centre.y, b.x - centre.x) - from;
    // atan2 gives angles within one turn, so the difference may go the wrong way round; a full
    // turn sets its sign to the direction asked for.
    if (isCounterClockwise && sweep < 0) sweep += 2 * std::numbers::pi;
    if (!isCounterClockwise && sweep > 0) sweep -= 2 * std::numbers::pi;
    const int steps = std::max(1, static_cast<int>(std::ceil(std::abs(sweep) / arcStep(std::max(rx, ry)))));
    // Stops one short: the last point is `end` itself, so no error from the sines is carried into
    // the next command.
    for (int i = 1; i < steps; ++i) {
        const double angle = from + sweep * i / steps;
        const Vec2d p = centre + Vec2d(std::cos(angle), std::sin(angle));
        lineTo(along * (p.x * rx) + across * (p.y * ry));
    }
    lineTo(end);
}

void PathReader::circle(Vec2d centre, double radius) {
    // A multiple of four puts points at the outermost places in x and y, so the circle is a full
    // diameter wide and high. Radius 10 gives 8 pieces to a quarter, 32 in all; the least is 8.
    const int steps = 4 * std::max(2, static_cast<int>(std::ceil(std::numbers::pi / 2 / arcStep(radius))));
    Outline::Line round{{}, true};
    for (int i = 0; i < steps; ++i) {
        const double angle = 2 * std::numbers::pi * i / steps;
        round.points.push_back(centre + Vec2d(std::cos(angle), std::sin(angle)) * radius);
    }
    outline.lines.push_back(std::move(round));
    pen = centre;
    isDrawing = false;
}

bool PathReader::readCommand(char letter) {
    static constexpr std::string_view kLetters = "MLHVCSQTARO";
    // How many numbers follow the letter at the same place in kLetters; the two must be changed
    // together.
    static constexpr std::array<int, 11> kCounts = {2, 2, 1, 1, 6, 4, 4, 2, 7, 1, 3};
    const char kind = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    const size_t known = kLetters.find(kind);
    if (known == std::string_view::npos) {
        return fail(std::string("'") + letter + "' is no letter of a path: M L H V C S Q T A R O Z are");
    }
    const int count = kCounts[known];
    if (!readNumbers(count)) {
        return fail(std::string("'") + letter + "' wants " + std::to_string(count) +
                    (count == 1 ? " number after it" : " numbers after it"));
    }
    // A capital letter means absolute places, a small one places relative to the pen before the
    // command. Radii, angles and flags are taken as they are.
    const Vec2d base = kind == letter ? Vec2d(0) : pen;
    const auto point = [&](size_t i) { return base + Vec2d(numbers[i], numbers[i + 1]); };
    // The last control point mirrored through the pen, so the new curve leaves in the direction
    // the last one arrived. After anything but a curve it is the pen itself.
    const Vec2d smooth = std::string_view("CSQT").find(before) == std::string_view::npos || before == 0
                             ? pen
                             : 2.0 * pen - control;
    switch (kind) {
        case 'M':
            pen = point(0);
            isDrawing = false;
            break;
        case 'L':
            lineTo(point(0));
            break;
        case 'H':
            lineTo({base.x + numbers[0], pen.y});
            break;
        case 'V':
            lineTo({pen.x, base.y + numbers[0]});
            break;
        case 'C':
            cubic(point(0), point(2), point(4));
            break;
        case 'S':
            cubic(smooth, point(0), point(2));
            break;
        case 'Q':
        case 'T': {
            const Vec2d middle = kind == 'Q' ? point(0) : smooth;
            const Vec2d end = point(kind == 'Q' ? 2 : 0);
            // The same quadratic curve written as a cubic one, whose control points lie two thirds
            // of the way to the single middle one.
            cubic(pen + (middle - pen) * (2.0 / 3), end + (middle - end) * (2.0 / 3), end);
            // Has to come after cubic(), which leaves its own second control point here; a
            // following T must mirror the quadratic one.
            control = middle;
            break;
        }
        case 'A':
            arc(numbers[0], numbers[1], numbers[2], numbers[3] != 0, numbers[4] != 0, point(5));
            break;
        case 'R':
            if (numbers[0] <= 0) return fail("'R' wants a radius above 0");
            if (!isDrawing) {  // the corner where the line starts
                outline.lines.push_back({{pen}, false});
                start = pen;
                isDrawing = true;
            }
            // R marks the point just reached, so it stands between the stroke into the corner and
            // the stroke out of it.
            corners.push_back({outline.lines.size() - 1, line().size() - 1, numbers[0]});
            break;
        case 'O':
            if (numbers[2] <= 0) return fail("'O' wants a radius above 0");
            circle(point(0), numbers[2]);
            break;
        default:
            break;
    }
    before = kind;
    return true;
}

// A place on a line, so far from one of its corners.
struct Approach {
    Vec2d place{0};
    Vec2d way{0};      // towards the corner
    double steps = 0;  // how many points and parts of pieces lie between
};

// Nothing when the line ends or turns away before.
std::optional<Approach> approach(const Loop& points, size_t corner, bool isBefore, double distance) {
    // Walking back is adding size - 1 modulo size, which keeps the index unsigned. A corner may
    // lie among the short pieces of a curve, so the walk passes over several points: for a
    // distance of 5 along pieces of 3 and 4, it ends halfway along the second, at 1.5 steps.
    const size_t step = isBefore ? points.size() - 1 : 1;
    Approach found;
    Vec2d last = points[corner];
    Vec2d first(0);
    for (size_t i = (corner + step) % points.size(); i != corner; i = (i + step) % points.size()) {
        const Vec2d way = last - points[i];
        const double length = glm::length(way);
        if (found.steps == 0) first = way / length;
        // The piece points more than 60 degrees away from the first one, so it belongs to another
        // corner.
        if (glm::dot(first, way) < 0.5 * length) return std::nullopt;
        if (length >= distance - 1e-6) {
            // Up to 1e-6 too far still counts as reaching the piece's end; min() keeps the place
            // from lying beyond it.
            const double part = std::min(1.0, distance / length);
            found.place = last - way * part;
            found.way = way / length;
            found.steps += part;
            return found;
        }
        distance -= length;
        last = points[i];
        found.steps += 1;
    }
    return std::nullopt;
}

bool PathReader::roundCorners() {
    for (size_t i = 0; i < outline.lines.size(); ++i) {
        std::vector<Corner> ofLine;
        std::copy_if(corners.begin(), corners.end(), std::back_inserter(ofLine),
                     [i](const Corner& corner) { return corner.line == i; });
        if (!ofLine.empty() && !roundCorners(outline.lines[i], ofLine)) return false;
    }
    return true;
}

bool PathReader::roundCorners(Outline::Line& ofLine, const std::vector<Corner>& round) {
    // What takes the place of the line between two of its places, counted in points.
    struct Arc {
        // 2.5 is halfway between points 2 and 3. `from` is below 0 when the arc around point 0
        // begins before it.
        double from, to;
        Loop points;
    };
    const Loop& points = ofLine.points;
    const double count = static_cast<double>(points.size());
    std::vector<Arc> arcs;
    for (const Corner& corner : round) {
        // A line that has come back to its start before it was closed ends in its first point.
        const size_t here = corner.point % points.size();
        const Vec2d tip = points[here];
        const std::string where = "the corner at " + tell(tip.x) + " " + tell(tip.y);
        if (points.size() < 3 ||
            (!ofLine.isClosed && (corner.point == 0 || corner.point + 1 == points.size()))) {
            return fail(where + " is none: nothing to round");
        }
        const Vec2d one = glm::normalize(tip - points[(here + points.size() - 1) % points.size()]);
        const Vec2d two = glm::normalize(points[(here + 1) % points.size()] - tip);
        const double bend = std::acos(glm::clamp(glm::dot(one, two), -1.0, 1.0));
        // For a right angle and radius 2, this is 2 * tan(45°) = 2. On a square with sides of 10
        // the arc around point 1 then reaches from 0.8 to 1.2.
        const double back = corner.radius * std::tan(bend / 2);  // from the tip to where the arc begins
        // The line runs straight on here, so there is nothing to round.
        if (back < 1e-6) continue;
        const auto in = approach(points, here, true, back);
        const auto out = approach(points, here, false, back);
        const double place = static_cast<double>(corner.point);
        // Corners come in the order they were drawn, so an arc is held against the one before it
        // and, a whole lap later, against the first. Arcs may touch but not overlap, which also
        // refuses two roundings of the same corner.
        if (!in || !out || (!arcs.empty() && place - in->steps < arcs.back().to - 1e-6) ||
            (!arcs.empty() && place + out->steps > arcs.front().from + count + 1e-6)) {
            return fail(where + " has no room to be rounded by " + tell(corner.radius));
        }
        Arc& arc = arcs.emplace_back(Arc{place - in->steps, place + out->steps, {}});
        // A curve that is a circle's arc between straight lines, and near to one between bent ones.
        const double pull = 4.0 / 3 * std::tan(bend / 4) * corner.radius;
        const Vec2d c1 = in->place + in->way * pull;
        const Vec2d c2 = out->place + out->way * pull;
        const int steps = std::max(2, static_cast<int>(std::ceil(bend / arcStep(corner.radius))));
        for (int i = 0; i <= steps; ++i) {
            const double t = static_cast<double>(i) / steps;
            const double s = 1 - t;
            arc.points.push_back(in->place * (s * s * s) + c1 * (3 * s * s * t) + c2 * (3 * s * t * t) +
                                 out->place * (t * t * t));
        }
    }
    if (arcs.empty()) return true;
    Loop rounded;
    // Copies the old points strictly between two places; the 1e-6 leaves out a point on which an
    // arc ends. In the square above, with only that arc, it goes from 1.2 to 4.8 and copies points
    // 2, 3 and, by the modulo, 0.
    const auto keep = [&](double from, double to) {
        for (double i = std::floor(from + 1e-6) + 1; i < to - 1e-6; ++i)
            rounded.push_back(points[static_cast<size_t>(i) % points.size()]);
    };
    if (!ofLine.isClosed) keep(-1, arcs.front().from);
    for (size_t i = 0; i < arcs.size(); ++i) {
        rounded.insert(rounded.end(), arcs[i].points.begin(), arcs[i].points.end());
        const bool isLast = i + 1 == arcs.size();
        keep(arcs[i].to, !isLast ? arcs[i + 1].from : ofLine.isClosed ? arcs[0].from + count : count);
    }
    ofLine.points = std::move(rounded);
    return true;
}

std::optional<Outline> PathReader::read() {
    char letter = 0;
    skipSpace();
    while (at < text.size()) {
        if (!isAtNumber()) {
            letter = text[at++];
            // O may come first as well, since it brings its own centre and needs no pen.
            if (before == 0 && letter != 'M' && letter != 'm' && letter != 'O' && letter != 'o') {
                fail("a path begins with M");
                return std::nullopt;
            }
            if (letter == 'Z' || letter == 'z') {
                if (isDrawing) {
                    outline.lines.back().isClosed = true;
                    // A line drawn back to its start would hold that point twice, and the closing
                    // piece would have no length.
                    if (line().size() > 1 && glm::distance(line().front(), line().back()) < 1e-9)
                        line().pop_back();
                    pen = start;
                }
                isDrawing = false;
                skipSpace();
                continue;
            }
        } else if (letter == 'Z' || letter == 'z' || letter == 0) {
            fail("a number stands where a letter is wanted");
            return std::nullopt;
        } else if (letter == 'M' || letter == 'm') {
            // If a number comes without a new letter, the last letter is used again, which for M
            // would only move the pen.
            letter = letter == 'M' ? 'L' : 'l';  // more numbers after a start are lines
        }
        if (!readCommand(letter)) return std::nullopt;
        skipSpace();
    }
    // Waits until the whole text is read: rounding needs the stroke after the corner, and whether
    // the line was closed. It also changes the points that noted corners are counted by.
    if (!roundCorners()) return std::nullopt;
    if (outline.lines.empty()) {
        fail("the path draws nothing");
        return std::nullopt;
    }
    return std::move(outline);
}

ClipperLib::Path toGrid(const Loop& loop) {
    ClipperLib::Path path;
    path.reserve(loop.size());
    for (const Vec2d& point : loop)
        path.emplace_back(std::llround(point.x * kGrid), std::llround(point.y * kGrid));
    return path;
}

ClipperLib::Paths toGrid(const Area& area) {
    ClipperLib::Paths paths;
    for (const Loop& loop : area)
        paths.push_back(toGrid(loop));
    return paths;
}

// Points closer than about 393 grid steps (0.003 mm) are merged. A loop left with fewer than three
// points has no area and is dropped, so the result may be empty.
Area fromGrid(ClipperLib::Paths paths) {
    ClipperLib::CleanPolygons(paths, kTinyEdge * kGrid);
    Area area;
    for (const ClipperLib::Path& path : paths) {
        if (path.size() < 3) continue;
        Loop& loop = area.emplace_back();
        for (const ClipperLib::IntPoint& point : path)
            loop.emplace_back(static_cast<double>(point.X) / kGrid, static_cast<double>(point.Y) / kGrid);
    }
    return area;
}

}  // namespace

// On failure the result is empty and `mistake` tells why; on success `mistake` is left as it was.
std::optional<Outline> Outline::read(std::string_view text, std::string& mistake) {
    return PathReader(text, mistake).read();
}

// Open lines count as closed by a straight piece from their end to their start.
Area Outline::area() const {
    Area loops;
    for (const Line& line : lines)
        loops.push_back(line.points);
    return enclosed(loops);
}

// One open line makes the whole outline a half, and the coordinate numbered `axis` is negated for
// the other half. The image runs backwards, so that it carries on from the line's end: with axis
// 1, (0, 0) (0, 3) (8, 3) (8, 0) becomes a rectangle 8 by 6. Closed lines get a separate image and
// should keep to one side, as an overlap with it would cancel under the even-odd rule.
Area Outline::mirroredArea(int axis) const {
    const bool isHalf =
        std::any_of(lines.begin(), lines.end(), [](const Line& line) { return !line.isClosed; });
    if (!isHalf) return area();
    Area loops;
    for (const Line& line : lines) {
        Loop image(line.points.rbegin(), line.points.rend());
        for (Vec2d& point : image)
            point[axis] = -point[axis];
        loops.push_back(line.points);
        if (line.isClosed) {
            loops.push_back(std::move(image));
        } else {
            loops.back().insert(loops.back().end(), image.begin(), image.end());
        }
    }
    return enclosed(loops);
}

// Drops both ends of an open line straight down to y = 0: (0, 5) (10, 5) becomes a rectangle 10 by
// 5. Closed lines stay as they are.
Area Outline::areaToAxis() const {
    Area loops;
    for (const Line& line : lines) {
        loops.push_back(line.points);
        if (line.isClosed) continue;
        loops.back().emplace_back(line.points.back().x, 0);
        loops.back().emplace_back(line.points.front().x, 0);
    }
    return enclosed(loops);
}

// The stroke grows by half the width to both sides. Open lines end flat at their last points, and
// a closed line becomes a ring, not a filled loop.
Area Outline::drawn(double width) const {
    ClipperLib::ClipperOffset offset(2, kFlatness * kGrid);
    for (const Line& line : lines) {
        offset.AddPath(toGrid(line.points), ClipperLib::jtRound,
                       line.isClosed ? ClipperLib::etClosedLine : ClipperLib::etOpenButt);
    }
    ClipperLib::Paths stroke;
    offset.Execute(stroke, width / 2 * kGrid);
    return fromGrid(std::move(stroke));
}

// By the even-odd rule a loop inside another is a hole, whichever way it was drawn. Crossing loops
// are split into simple ones.
Area enclosed(const Area& loops) {
    ClipperLib::Paths simple;
    ClipperLib::SimplifyPolygons(toGrid(loops), simple, ClipperLib::pftEvenOdd);
    return fromGrid(std::move(simple));
}

// Holes grow as the outside shrinks, and parts narrower than twice `by` vanish; a negative `by`
// enlarges the area. Corners stay sharp until their tip would be more than 2.5 times the offset
// away, then they are cut off.
Area inset(const Area& area, double by) {
    ClipperLib::ClipperOffset offset(2.5);
    offset.AddPaths(toGrid(area), ClipperLib::jtMiter, ClipperLib::etClosedPolygon);
    ClipperLib::Paths smaller;
    offset.Execute(smaller, -by * kGrid);
    return fromGrid(std::move(smaller));
}

// Counts by non-zero winding, so holes in both areas have to run against their outer loops, as
// enclosed() returns them.
Area without(const Area& area, const Area& away) {
    ClipperLib::Clipper clipper;
    clipper.AddPaths(toGrid(area), ClipperLib::ptSubject, true);
    clipper.AddPaths(toGrid(away), ClipperLib::ptClip, true);
    ClipperLib::Paths left;
    clipper.Execute(ClipperLib::ctDifference, left, ClipperLib::pftNonZero, ClipperLib::pftNonZero);
    return fromGrid(std::move(left));
}

// Rounds as toGrid() and fromGrid() do, so the result can be compared exactly with coordinates
// that went through them.
double onGrid(double millimetres) {
    return std::round(millimetres * kGrid) / kGrid;
}

// The angle at which the middle of a piece lies kFlatness inside the circle, but at most
// kWidestStep. Radius 10 gives about 0.2 radians; below about 1.6 the limit of 0.5 takes over. The
// inner min() keeps acos in range for radii smaller than the flatness. The radius must be above 0.
double arcStep(double radius) {
    return std::min(kWidestStep, 2 * std::acos(1 - std::min(1.0, kFlatness / radius)));
}
