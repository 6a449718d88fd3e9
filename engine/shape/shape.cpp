#include "engine/shape/shape.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <functional>
#include <optional>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/shape/finish.h"
#include "engine/shape/forms.h"
#include "engine/shape/letters.h"
#include "engine/shape/solids.h"
#include "engine/shape/triangulate.h"

namespace {

constexpr double kEdge = 0.25;
constexpr double kGroove = 0.25;  // where two materials of a piece meet, on both sides
constexpr double kBeyond = 1;     // millimetres by which one outline reaches past the others it is cut with
constexpr size_t kMostSolids = 12;

struct Range {
    double from = 0;
    double to = 0;
};

// A body while it is put together.
struct Body {
    Solid solid;
    Area side;  // what it covers seen from the side, for bodies that are drawn that way
    std::vector<Hull> hulls;
};

// How far a body reaches.
struct Extent {
    Vec3d low{0};
    Vec3d high{0};

    explicit Extent(const Solid& solid) { solid.findBounds(low, high); }
    bool meets(const Extent& other) const {
        return glm::all(glm::lessThan(low, other.high)) && glm::all(glm::lessThan(other.low, high));
    }
};

std::optional<double> toNumber(std::string_view text) {
    while (!text.empty() && text.front() == ' ')
        text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ')
        text.remove_suffix(1);
    double number = 0;
    const auto end = std::from_chars(text.data(), text.data() + text.size(), number);
    if (end.ec != std::errc() || end.ptr != text.data() + text.size() || !(std::abs(number) <= kLargest)) {
        return std::nullopt;
    }
    return number;
}

// Makes one body of many. Only those that touch need to be worked together.
class Gathering {
public:
    void add(Solid solid) {
        Lump lump{std::move(solid), Vec3d(0), Vec3d(0)};
        lump.solid.findBounds(lump.low, lump.high);
        for (Lump& other : lumps) {
            if (other.solid.isEmpty() || glm::any(glm::greaterThan(lump.low, other.high)) ||
                glm::any(glm::greaterThan(other.low, lump.high))) {
                continue;
            }
            lump.solid = join(other.solid, lump.solid);
            lump.solid.findBounds(lump.low, lump.high);
            other.solid = Solid();
        }
        lumps.push_back(std::move(lump));
    }
    Solid take() {
        Solid all;
        for (const Lump& lump : lumps)
            all.append(lump.solid);
        return all;
    }

private:
    struct Lump {
        Solid solid;
        Vec3d low, high;
    };
    std::vector<Lump> lumps;
};

void move(Hull& hull, const glm::dmat4& placed) {
    for (Vec3d& point : hull)
        point = Vec3d(placed * glm::dvec4(point, 1));
}

void transform(Body& body, const glm::dmat4& placed) {
    body.solid.transform(placed);
    for (Vec3d& point : body.solid.points)
        point = {onGrid(point.x), onGrid(point.y), onGrid(point.z)};
    for (Hull& hull : body.hulls)
        move(hull, placed);
}

// The matrix that brings the x axis to another one.
glm::dmat4 alongAxis(int axis) {
    const double right = glm::radians(90.0);
    if (axis == 1) return glm::rotate(glm::dmat4(1), right, Vec3d(0, 0, 1));
    if (axis == 2) return glm::rotate(glm::dmat4(1), -right, Vec3d(0, 1, 0));
    return glm::dmat4(1);
}

// Where the copies of a piece go: first in a row, then the row to its place, then perhaps to the other side.
struct Places {
    std::vector<glm::dmat4> row = {glm::dmat4(1)};
    glm::dmat4 placed{1};
    bool isMirrored = false;
};

const glm::dmat4 kMirror = glm::scale(glm::dmat4(1), Vec3d(1, 1, -1));

struct View {
    const char* name;
    int across, up, depth;  // the axes it shows, and the one it doesn't
    Area area;
};

class Reader {
public:
    explicit Reader(Report& mistakes) : report(mistakes) {}
    void readPiece(const YAML::Node& node, Shape& shape);

private:
    void complain(const YAML::Node& node, const std::string& what) { report.add(node.Mark().line + 1, what); }
    void checkKeys(const YAML::Node& node, bool isWhole);

    std::optional<double> readNumber(const YAML::Node& node, const char* key);
    std::optional<std::vector<double>> readNumbers(const YAML::Node& node, const char* key, size_t least,
                                                   size_t most);
    Vec3d readVector(const YAML::Node& node, const char* key);
    std::optional<Range> readRange(const YAML::Node& node, const std::string& key);
    std::optional<int> readAxis(const YAML::Node& node, const char* key);
    std::optional<Outline> readOutline(const YAML::Node& node, const char* key);

    std::optional<Body> readBody(const YAML::Node& node);
    std::optional<Body> readWhole(const YAML::Node& node);
    void readPatches(const YAML::Node& list, Body& body, const Places& places, double edge,
                     std::vector<ShapePiece>& pieces);
    void checkForm(const YAML::Node& node, const std::string& meaningful);
    std::optional<Body> readForm(const YAML::Node& node);
    std::optional<Body> readViews(const YAML::Node& node);
    std::optional<Body> readSections(const YAML::Node& node, std::vector<View>& views);
    std::optional<Body> readTurned(const YAML::Node& node);
    std::optional<Body> readRod(const YAML::Node& node);
    std::optional<Body> readBox(const YAML::Node& node);
    std::optional<int> onlyRange(const YAML::Node& node, const char* key, Range& range);
    std::optional<Mesh> readSpring(const YAML::Node& node, Hull& hull);
    std::optional<Mesh> readText(const YAML::Node& node);
    void readBare(const YAML::Node& node, ShapePiece& piece, std::vector<Hull>& hulls);
    Places readPlaces(const YAML::Node& node);

    Report& report;
    std::string material = "steel";
};

void Reader::checkKeys(const YAML::Node& node, bool isWhole) {
    static const std::vector<std::string> kKnown = {"side",   "top",  "front",  "pen",    "turned", "along",
                                                    "rod",    "box",  "spring", "text",   "size",   "x",
                                                    "y",      "z",    "round",  "relief", "add",    "cut",
                                                    "repeat", "step", "around", "turn",   "at",     "mirror"};
    for (const auto& item : node) {
        const std::string key = item.first.Scalar();
        if (std::find(kKnown.begin(), kKnown.end(), key) != kKnown.end()) continue;
        const bool isForWhole = key == "edge" || key == "material" || key == "patches";
        if (isForWhole && isWhole) continue;
        complain(item.first, isForWhole ? key + ": belongs to the whole piece, not to what is added or cut"
                                        : "a shape has no '" + key + "'");
    }
}

std::optional<double> Reader::readNumber(const YAML::Node& node, const char* key) {
    const auto number = node.IsScalar() ? toNumber(node.Scalar()) : std::nullopt;
    if (!number) complain(node, std::string(key) + ": wants a number");
    return number;
}

std::optional<std::vector<double>> Reader::readNumbers(const YAML::Node& node, const char* key, size_t least,
                                                       size_t most) {
    std::vector<double> numbers;
    if (node.IsSequence()) {
        for (const auto& item : node) {
            if (const auto number = item.IsScalar() ? toNumber(item.Scalar()) : std::nullopt)
                numbers.push_back(*number);
        }
    }
    if (node.IsSequence() && numbers.size() == node.size() && numbers.size() >= least &&
        numbers.size() <= most) {
        return numbers;
    }
    complain(node, std::string(key) + ": wants a list of " +
                       (least == most ? std::to_string(most) : "up to " + std::to_string(most)) + " numbers");
    return std::nullopt;
}

// Missing numbers at the end are 0.
Vec3d Reader::readVector(const YAML::Node& node, const char* key) {
    Vec3d vector(0);
    if (const auto numbers = readNumbers(node, key, 1, 3)) {
        for (size_t i = 0; i < numbers->size(); ++i)
            vector[static_cast<int>(i)] = (*numbers)[i];
    }
    return vector;
}

std::optional<Range> Reader::readRange(const YAML::Node& node, const std::string& key) {
    if (node.IsScalar()) {
        const std::string& text = node.Scalar();
        const size_t dots = text.find("..");
        if (dots != std::string::npos) {
            const auto from = toNumber(std::string_view(text).substr(0, dots));
            const auto to = toNumber(std::string_view(text).substr(dots + 2));
            if (from && to && *from < *to) return Range{onGrid(*from), onGrid(*to)};
        } else if (const auto width = toNumber(text); width && *width > 0) {
            return Range{-onGrid(*width / 2), onGrid(*width / 2)};
        }
    }
    complain(
        node,
        key + ": wants how far it reaches: from..to, the lower number first, or its width about the middle");
    return std::nullopt;
}

std::optional<int> Reader::readAxis(const YAML::Node& node, const char* key) {
    const std::string axis = node.IsScalar() ? node.Scalar() : "";
    if (axis == "x" || axis == "y" || axis == "z") return axis[0] - 'x';
    complain(node, std::string(key) + ": wants x, y or z");
    return std::nullopt;
}

std::optional<Outline> Reader::readOutline(const YAML::Node& node, const char* key) {
    std::string mistake = "wants an outline: M x y, then lines";
    const auto outline = node.IsScalar() ? Outline::read(node.Scalar(), mistake) : std::nullopt;
    if (!outline) complain(node, std::string(key) + ": " + mistake);
    return outline;
}

std::optional<Body> Reader::readViews(const YAML::Node& node) {
    std::vector<View> views;
    bool isRight = true;
    const double pen = node["pen"] ? readNumber(node["pen"], "pen").value_or(1) : 0;
    if (pen < 0) complain(node["pen"], "pen: wants a width above 0");
    Vec3d low(-1e30), high(1e30);
    for (View view : {View{"side", 0, 1, 2, {}}, View{"top", 0, 2, 1, {}}, View{"front", 2, 1, 0, {}}}) {
        if (!node[view.name]) continue;
        const auto outline = readOutline(node[view.name], view.name);
        if (!outline) {
            isRight = false;
            continue;
        }
        const int middle = view.across == 2 ? 0 : 1;
        view.area = pen > 0           ? outline->drawn(pen)
                    : view.depth == 2 ? outline->area()
                                      : outline->mirroredArea(middle);
        if (view.area.empty()) {
            complain(node[view.name], std::string(view.name) + ": the outline encloses nothing");
            isRight = false;
            continue;
        }
        Vec2d from(1e30), to(-1e30);
        for (const Loop& loop : view.area) {
            for (const Vec2d& point : loop) {
                from = glm::min(from, point);
                to = glm::max(to, point);
            }
        }
        low[view.across] = std::max(low[view.across], from.x);
        high[view.across] = std::min(high[view.across], to.x);
        low[view.up] = std::max(low[view.up], from.y);
        high[view.up] = std::min(high[view.up], to.y);
        views.push_back(std::move(view));
    }
    if (!isRight) return std::nullopt;
    if (node["round"] && views.size() > 1) return readSections(node, views);
    double round = 0;
    if (node["round"]) {
        round = readNumber(node["round"], "round").value_or(0);
        if (round <= 0) complain(node["round"], "round: wants a number above 0");
    }
    EndEdges edges{EndEdges::Form::round, round};
    if (node["relief"]) {
        edges = {EndEdges::Form::pressed, readNumber(node["relief"], "relief").value_or(1)};
        if (edges.depth <= 0) complain(node["relief"], "relief: wants a number above 0");
        if (node["round"] || views.size() > 1)
            complain(node["relief"], "relief: goes with one outline, and not with round");
    }
    Body body;
    for (const View& view : views) {
        const std::string axis(1, static_cast<char>('x' + view.depth));
        Range range{low[view.depth] - kBeyond, high[view.depth] + kBeyond};
        if (node[axis]) {
            const auto told = readRange(node[axis], axis);
            if (!told) return std::nullopt;
            range = *told;
        } else if (views.size() == 1) {
            complain(node, std::string(view.name) + ": doesn't tell how far it reaches along " + axis +
                               "; add " + axis + ": from..to or another outline");
            return std::nullopt;
        }
        Solid solid = extrude(view.area, range.from, range.to, edges);
        // Made along z: bring its axes to where they belong.
        if (view.depth != 2) {
            glm::dmat4 turn(0);
            turn[0][view.across] = turn[1][view.up] = turn[2][view.depth] = turn[3][3] = 1;
            solid.transform(turn);
        }
        body.solid = &view == &views.front() ? std::move(solid) : overlap(body.solid, solid);
    }
    if (body.solid.isEmpty()) {
        complain(node, "the outlines have nothing in common");
        return std::nullopt;
    }
    if (node["side"]) body.side = std::move(views.front().area);
    return body;
}

// A side outline whose sections across x or y, as wide as the other outline, have round corners.
std::optional<Body> Reader::readSections(const YAML::Node& node, std::vector<View>& views) {
    if (views.size() != 2 || !node["side"]) {
        complain(node["round"], "round: goes with one outline, or with side and one of top and front");
        return std::nullopt;
    }
    Loop round;
    if (node["round"].IsScalar() && node["round"].Scalar().starts_with("M")) {
        const auto line = readOutline(node["round"], "round");
        if (!line) return std::nullopt;
        round = line->lines.front().points;
    } else {
        round = {{0, readNumber(node["round"], "round").value_or(0)}};
    }
    if (std::ranges::min(round, {}, &Vec2d::y).y <= 0) {
        complain(node["round"], "round: wants a number above 0");
        return std::nullopt;
    }
    if (std::ranges::adjacent_find(round, std::greater_equal(), &Vec2d::x) != round.end()) {
        complain(node["round"], "round: its line has to run forwards");
        return std::nullopt;
    }
    Area side = views[0].area;
    const bool isUpright = node["front"].IsDefined();
    if (isUpright) {  // sections across y: draw it lying, and set it upright afterwards
        for (Area* area : {&side, &views[1].area}) {
            for (Loop& loop : *area) {
                for (Vec2d& point : loop)
                    std::swap(point.x, point.y);
            }
        }
    }
    Body body{sectioned(side, views[1].area, round), std::move(views[0].area), {}};
    if (body.solid.isEmpty()) {
        complain(node["round"],
                 std::string("round: the outlines must have one height and one width at every ") +
                     (isUpright ? "y" : "x"));
        return std::nullopt;
    }
    if (isUpright) {
        glm::dmat4 swap(0);
        swap[0][1] = swap[1][0] = swap[2][2] = swap[3][3] = 1;
        body.solid.transform(swap);
    }
    return body;
}

std::optional<Body> Reader::readTurned(const YAML::Node& node) {
    const auto outline = readOutline(node["turned"], "turned");
    if (!outline) return std::nullopt;
    for (const Outline::Line& line : outline->lines) {
        for (const Vec2d& point : line.points) {
            if (point.y > -1e-6) continue;
            complain(node["turned"], "turned: the radius goes below 0");
            return std::nullopt;
        }
    }
    const Area profile = outline->areaToAxis();
    if (profile.empty()) {
        complain(node["turned"], "turned: the outline encloses nothing");
        return std::nullopt;
    }
    Body body{turned(profile), {}, {hullAround(profile)}};
    if (node["along"]) transform(body, alongAxis(readAxis(node["along"], "along").value_or(0)));
    return body;
}

// The one range that tells where something straight begins and ends; its axis, or nothing.
std::optional<int> Reader::onlyRange(const YAML::Node& node, const char* key, Range& range) {
    std::optional<int> axis;
    int told = 0;
    for (int i = 0; i < 3; ++i) {
        const std::string name(1, static_cast<char>('x' + i));
        if (!node[name]) continue;
        ++told;
        const auto found = readRange(node[name], name);
        if (!found) return std::nullopt;
        range = *found;
        axis = i;
    }
    if (told == 1) return axis;
    complain(node, std::string(key) + ": wants one of x, y or z: from..to");
    return std::nullopt;
}

std::optional<Body> Reader::readRod(const YAML::Node& node) {
    const YAML::Node size = node["rod"];
    double outer = 0, inner = 0;
    if (size.IsSequence()) {
        const auto numbers = readNumbers(size, "rod", 2, 2);
        if (!numbers) return std::nullopt;
        outer = (*numbers)[0];
        inner = (*numbers)[1];
    } else if (const auto diameter = readNumber(size, "rod")) {
        outer = *diameter;
    } else {
        return std::nullopt;
    }
    if (outer <= inner || inner < 0) {
        complain(size, "rod: wants a diameter above 0, or [outer, inner]");
        return std::nullopt;
    }
    Range range;
    const auto axis = onlyRange(node, "rod", range);
    if (!axis) return std::nullopt;
    const Area profile = {
        {{range.from, inner / 2}, {range.to, inner / 2}, {range.to, outer / 2}, {range.from, outer / 2}}};
    Body body{turned(profile), {}, {hullAround(profile)}};
    transform(body, alongAxis(*axis));
    return body;
}

std::optional<Body> Reader::readBox(const YAML::Node& node) {
    const YAML::Node sides = node["box"];
    if (!sides.IsSequence() || sides.size() != 3) {
        complain(sides, "box: wants [x, y, z], each from..to");
        return std::nullopt;
    }
    Vec3d low, high;
    for (int i = 0; i < 3; ++i) {
        const auto range = readRange(sides[i], "box");
        if (!range) return std::nullopt;
        low[i] = range->from;
        high[i] = range->to;
    }
    return Body{box(low, high), {}, {hullAround(low, high)}};
}

std::optional<Mesh> Reader::readSpring(const YAML::Node& node, Hull& hull) {
    const auto numbers = readNumbers(node["spring"], "spring", 3, 4);
    if (!numbers) return std::nullopt;
    const double diameter = (*numbers)[0], wire = (*numbers)[1], turns = (*numbers)[2];
    const double wide = numbers->size() > 3 ? (*numbers)[3] : diameter;
    Range range;
    const auto axis = onlyRange(node, "spring", range);
    if (!axis) return std::nullopt;
    if (wire <= 0 || std::min(diameter, wide) <= 2 * wire || turns <= 0 || turns > 1000 ||
        range.to - range.from <= wire) {
        complain(node["spring"], "spring: wants [diameter, wire, turns], with room for the wire");
        return std::nullopt;
    }
    checkForm(node, " x y z ");
    Mesh mesh;
    mesh.append(coil(diameter, wide, wire, turns, range.from, range.to), Mat4(alongAxis(*axis)));
    const double radius = std::max(diameter, wide) / 2;
    hull = hullAround(Area{{{range.from, 0}, {range.to, 0}, {range.to, radius}, {range.from, radius}}});
    move(hull, alongAxis(*axis));
    return mesh;
}

// Letters have no thickness. They lie on a face, just so far above it that they are seen.
std::optional<Mesh> Reader::readText(const YAML::Node& node) {
    constexpr double kAbove = 0.04;
    checkForm(node, "");
    const double size = node["size"] ? readNumber(node["size"], "size").value_or(0) : 0;
    Area area;
    if (node["text"].IsScalar() && size > 0) area = letters(node["text"].Scalar(), size);
    if (area.empty()) {
        complain(node["text"], "text: wants letters, and their size: the height of a capital");
        return std::nullopt;
    }
    std::vector<Vec2d> points;
    std::vector<std::array<int, 3>> filled;
    triangulate(area, points, filled);
    Mesh mesh;
    for (const Vec2d& point : points)
        mesh.vertices.push_back({Vec3(point, -kAbove), Vec3(0, 0, -1)});
    for (const auto& [a, b, c] : filled) {
        for (int corner : {a, c, b})
            mesh.indices.push_back(static_cast<uint32_t>(corner));
    }
    return mesh;
}

// What is said of a form must mean something for it.
void Reader::checkForm(const YAML::Node& node, const std::string& meaningful) {
    for (const char* key : {"x", "y", "z", "along", "round", "relief", "pen"}) {
        if (node[key] && meaningful.find(std::string(" ") + key + " ") == std::string::npos) {
            complain(node[key], std::string(key) + ": means nothing for this form");
        }
    }
}

std::optional<Body> Reader::readForm(const YAML::Node& node) {
    const bool isDrawn = node["side"] || node["top"] || node["front"];
    int forms = isDrawn;
    for (const char* form : {"turned", "rod", "box"})
        forms += node[form].IsDefined();
    if (forms != 1) {
        complain(node,
                 "a piece wants one form: side, top and front outlines, or turned, rod, box, spring or text");
        return std::nullopt;
    }
    if (isDrawn) {
        std::string meaningful = " round relief pen ";
        if (node["side"]) meaningful += "z ";
        if (node["top"]) meaningful += "y ";
        if (node["front"]) meaningful += "x ";
        checkForm(node, meaningful);
        return readViews(node);
    }
    checkForm(node, node["turned"] ? " along " : node["rod"] ? " x y z " : "");
    if (node["turned"]) return readTurned(node);
    if (node["rod"]) return readRod(node);
    return readBox(node);
}

// Turned about that axis such a piece looks as before.
bool isRoundAbout(const YAML::Node& node, int axis) {
    constexpr const char* kAxes[] = {"x", "y", "z"};
    if (node["add"] || node["cut"]) return false;
    if (node["rod"]) return node[kAxes[axis]].IsDefined();
    return node["turned"] && (node["along"] ? node["along"].Scalar() : "x") == kAxes[axis];
}

Places Reader::readPlaces(const YAML::Node& node) {
    Places places;
    if (node["at"]) places.placed = glm::translate(places.placed, readVector(node["at"], "at"));
    if (node["turn"]) {
        places.placed *= glm::dmat4(glm::mat4_cast(fromEuler(Vec3(readVector(node["turn"], "turn")))));
    }
    if (node["repeat"]) {
        const double count = readNumber(node["repeat"], "repeat").value_or(1);
        const bool isAround = node["around"].IsDefined();
        if (count < 1 || count > 1000 || count != std::floor(count)) {
            complain(node["repeat"], "repeat: wants a whole number");
        } else if (isAround == node["step"].IsDefined()) {
            complain(node["repeat"], "repeat: wants either a step: [x, y, z] or around: x, y or z");
        } else {
            Vec3d axis(0);
            const int about = isAround ? readAxis(node["around"], "around").value_or(0) : 0;
            axis[about] = 1;
            if (isAround && isRoundAbout(node, about))
                complain(node["around"], "around: they all come to lie in one place");
            const Vec3d step = isAround ? Vec3d(0) : readVector(node["step"], "step");
            for (int i = 1; i < static_cast<int>(count); ++i) {
                places.row.push_back(isAround
                                         ? glm::rotate(glm::dmat4(1), glm::radians(360.0 / count * i), axis)
                                         : glm::translate(glm::dmat4(1), step * static_cast<double>(i)));
            }
        }
    } else if (node["step"] || node["around"]) {
        complain(node["step"] ? node["step"] : node["around"], "how many? add repeat: and a number");
    }
    if (node["mirror"]) {
        const std::string answer = node["mirror"].IsScalar() ? node["mirror"].Scalar() : "";
        if (answer != "true" && answer != "false") complain(node["mirror"], "mirror: wants true or false");
        places.isMirrored = answer == "true";
    }
    return places;
}

Body gather(std::vector<Body> bodies) {
    Gathering solids;
    Body all;
    for (Body& body : bodies) {
        solids.add(std::move(body.solid));
        all.hulls.insert(all.hulls.end(), body.hulls.begin(), body.hulls.end());
    }
    all.solid = solids.take();
    return all;
}

// The body at all its places.
Body spread(Body body, const Places& places) {
    if (places.row.size() > 1) {
        std::vector<Body> row(places.row.size(), body);
        for (size_t i = 0; i < row.size(); ++i)
            transform(row[i], places.row[i]);
        body = gather(std::move(row));
    }
    transform(body, places.placed);
    if (!places.isMirrored) return body;
    std::vector<Body> both(2, body);
    transform(both[1], kMirror);
    return gather(std::move(both));
}

// What is drawn there, with all its copies.
std::optional<Body> Reader::readBody(const YAML::Node& node) {
    std::optional<Body> body = readWhole(node);
    const Places places = readPlaces(node);
    if (body) body = spread(std::move(*body), places);
    return body;
}

// One of them, before it is put in its place.
std::optional<Body> Reader::readWhole(const YAML::Node& node) {
    std::optional<Body> body = readForm(node);
    const auto readAll = [&](const char* key, auto&& use) {
        const YAML::Node list = node[key];
        if (!list) return;
        if (!list.IsSequence()) return complain(list, std::string(key) + ": wants a list of pieces");
        for (const auto& item : list) {
            if (!item.IsMap()) {
                complain(item, std::string(key) + ": wants pieces like {rod: 5, x: 0..20}");
                continue;
            }
            checkKeys(item, false);
            if (auto other = readBody(item); other && body) use(*other, item);
        }
    };
    Gathering whole;
    if (body) whole.add(std::move(body->solid));
    readAll("add", [&](Body& other, const YAML::Node&) {
        whole.add(std::move(other.solid));
        body->hulls.insert(body->hulls.end(), other.hulls.begin(), other.hulls.end());
    });
    Gathering away;
    std::vector<Hull> cuts;
    std::vector<std::pair<YAML::Node, Extent>> cutAt;
    readAll("cut", [&](Body& other, const YAML::Node& item) {
        cutAt.emplace_back(item, Extent(other.solid));
        away.add(std::move(other.solid));
        cuts.insert(cuts.end(), other.hulls.begin(), other.hulls.end());
    });
    if (!body) return body;
    body->solid = whole.take();
    for (const auto& [item, extent] : cutAt)
        if (!extent.meets(Extent(body->solid))) complain(item, "cut: lies beside its piece");
    if (const Solid gone = away.take(); !gone.isEmpty()) body->solid = cut(body->solid, gone);
    if (body->solid.isEmpty()) {
        complain(node, "nothing is left of this piece");
        return std::nullopt;
    }
    if (!body->side.empty()) {
        for (Hull& hull : splitConvex(std::move(body->side), cuts, body->solid))
            body->hulls.push_back(std::move(hull));
    }
    return body;
}

// Takes out of the body what is of another material, and makes pieces of that.
void Reader::readPatches(const YAML::Node& list, Body& body, const Places& places, double edge,
                         std::vector<ShapePiece>& pieces) {
    if (!list.IsSequence()) return complain(list, "patches: wants a list of pieces");
    for (const auto& item : list) {
        if (!item.IsMap() || !item["material"] || !item["material"].IsScalar()) {
            complain(item, "patches: wants pieces like {material: brass, rod: 5, x: 0..20}");
            continue;
        }
        checkKeys(item, true);
        if (item["patches"])
            complain(item["patches"], "patches: belongs to the whole piece, not to its patches");
        const double groove = item["edge"] ? readNumber(item["edge"], "edge").value_or(kGroove) : kGroove;
        const auto reach = readBody(item);
        if (!reach) continue;
        const size_t ownFaces = body.solid.faces.size();
        Solid patch = overlap(body.solid, reach->solid);
        if (patch.isEmpty()) {
            complain(item, "patches: lies beside its piece");
            continue;
        }
        body.solid = cut(body.solid, reach->solid);
        for (Solid* solid : {&patch, &body.solid}) {
            for (size_t face = ownFaces; face < solid->faces.size(); ++face)
                solid->faces[face].groove = groove;
        }
        pieces.push_back(
            {finish(spread({std::move(patch), {}, {}}, places).solid, edge), item["material"].Scalar()});
    }
    if (body.solid.isEmpty()) complain(list, "patches: leave nothing of the piece's own material");
}

// A piece that is made as a mesh at once: nothing can be added to it or cut away.
void Reader::readBare(const YAML::Node& node, ShapePiece& piece, std::vector<Hull>& hulls) {
    const bool isText = node["text"].IsDefined();
    for (const char* key : {"add", "cut"}) {
        if (node[key]) complain(node[key], std::string(key) + ": a spring or a text can't have that");
    }
    Hull hull;
    const auto mesh = isText ? readText(node) : readSpring(node, hull);
    const Places places = readPlaces(node);
    if (!mesh) return;
    const glm::dmat4 backwards = glm::scale(glm::dmat4(1), Vec3d(-1, 1, 1));
    for (const glm::dmat4& inRow : places.row) {
        for (int side = 0; side <= places.isMirrored; ++side) {
            glm::dmat4 place = (side ? kMirror : glm::dmat4(1)) * places.placed * inRow;
            if (side && isText) place *= backwards;  // it can be read on the other side too
            const size_t first = piece.mesh.indices.size();
            piece.mesh.append(*mesh, Mat4(place));
            for (size_t i = first; glm::determinant(place) < 0 && i < piece.mesh.indices.size(); i += 3)
                std::swap(piece.mesh.indices[i], piece.mesh.indices[i + 1]);
            if (isText) continue;
            hulls.push_back(hull);
            move(hulls.back(), place);
        }
    }
}

void Reader::readPiece(const YAML::Node& node, Shape& shape) {
    if (!node.IsMap()) return complain(node, "a shape is a piece, or a list of pieces, each with a form");
    checkKeys(node, true);
    if (node["material"]) {
        if (node["material"].IsScalar()) {
            material = node["material"].Scalar();
        } else {
            complain(node["material"], "material: wants a name");
        }
    }
    std::vector<Hull> hulls;
    if (node["spring"] || node["text"]) {
        readBare(node, shape.pieces.emplace_back(ShapePiece{{}, material}), hulls);
        if (shape.pieces.back().mesh.indices.empty()) shape.pieces.pop_back();
    } else {
        const double edge = node["edge"] ? readNumber(node["edge"], "edge").value_or(kEdge) : kEdge;
        auto body = readWhole(node);
        const Places places = readPlaces(node);
        if (!body) return;
        if (node["patches"]) readPatches(node["patches"], *body, places, edge, shape.pieces);
        body = spread(std::move(*body), places);
        shape.pieces.push_back({finish(body->solid, edge), material});
        hulls = std::move(body->hulls);
    }
    for (const Hull& hull : hulls)
        shape.solids.emplace_back(hull.begin(), hull.end());
}

float sizeOf(const std::vector<Vec3>& solid) {
    Box box;
    for (Vec3 point : solid)
        box.add(point);
    return glm::length(box.size());
}

}  // namespace

Box Shape::bounds() const {
    Box box;
    for (const ShapePiece& piece : pieces)
        box.add(piece.mesh.bounds());
    return box;
}

Shape readShape(const YAML::Node& node, Report& report) {
    Shape shape;
    Reader reader(report);
    if (node.IsSequence()) {
        for (const auto& piece : node)
            reader.readPiece(piece, shape);
    } else {
        reader.readPiece(node, shape);
    }
    // Small bits such as pins and studs are not worth a solid of their own.
    if (shape.solids.size() > kMostSolids) {
        std::stable_sort(shape.solids.begin(), shape.solids.end(),
                         [](const auto& a, const auto& b) { return sizeOf(a) > sizeOf(b); });
        shape.solids.resize(kMostSolids);
    }
    return shape;
}
