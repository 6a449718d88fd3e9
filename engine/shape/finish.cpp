#include "engine/shape/finish.h"

#include <algorithm>
#include <cmath>

#include "engine/shape/triangulate.h"

namespace {

// Faces whose normals for light differ by more than this meet in a sharp edge.
const double kSharp = std::cos(glm::radians(4.0));
constexpr int kFarOff = 1000;
constexpr double kTurnedOver = 0.002;  // how high a triangle must be, in millimetres, to count as turned over
constexpr double kLongestMitre = 3;    // how far a strip's corner may reach, in widths of the strip

// One side of an edge, with its face on the left.
struct Half {
    int from;
    int face;
    int next;
    int before;
    int twin;    // the other side of the edge
    int corner;  // the corner of the finished mesh at `from`, on this face
    bool isSharp;
};

// A vertex of the finished mesh: the part of a point's surroundings between two sharp edges.
struct Corner {
    int point;
    Vec3d normal{0};
    Vec3d move{0};  // away from the sharp edges
};

// The halves around one outline of a face; they follow each other.
struct Stretch {
    int first;
    int last;  // one behind
};

class Finisher {
public:
    Finisher(const Solid& whole, double width) : solid(whole), edge(width) {}
    Mesh build();

private:
    void findHalves();
    void findTwins();
    void findCorners();
    void addCorner(const std::vector<int>& around, size_t first, size_t count, double width);
    void fillFace(size_t face, const std::vector<Vec3d>& moved, std::vector<int>& astray);
    void fillFaces();
    void addStrips();
    void addTriangle(int a, int b, int c);

    Vec3d at(int half) const { return solid.points[index(halves[index(half)].from)]; }
    const Face& faceOf(int half) const { return solid.faces[index(halves[index(half)].face)]; }
    Vec3d along(int half) const { return at(halves[index(half)].next) - at(half); }

    const Solid& solid;
    double edge;
    std::vector<Half> halves;
    std::vector<std::vector<int>> fans;  // by point: the corners around it, where there are more than two
    std::vector<Corner> corners;
    std::vector<Stretch> rings;
    std::vector<size_t> firstRing;                        // by face, with one more at the end
    std::vector<std::vector<std::array<int, 3>>> filled;  // by face: its triangles, of corners
    Mesh mesh;
};

void Finisher::findHalves() {
    std::vector<const Solid::Triangle*> sorted;
    sorted.reserve(solid.triangles.size());
    for (const Solid::Triangle& triangle : solid.triangles)
        sorted.push_back(&triangle);
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const Solid::Triangle* a, const Solid::Triangle* b) { return a->face < b->face; });
    halves.reserve(sorted.size() * 3);
    rings.reserve(sorted.size());
    const auto addRing = [&](const auto& points, int face) {
        const int first = static_cast<int>(halves.size());
        const int count = static_cast<int>(points.size());
        rings.push_back({first, first + count});
        for (int i = 0; i < count; ++i) {
            halves.push_back({points[index(i)], face, first + (i + 1) % count,
                              first + (i + count - 1) % count, -1, -1, false});
        }
    };
    // Most faces are two triangles that share an edge.
    std::array<int, 4> pair;
    const auto joinPair = [&](const std::array<int, 3>& one, const std::array<int, 3>& two) {
        for (size_t i = 0; i < 3; ++i) {
            for (size_t j = 0; j < 3; ++j) {
                if (one[i] != two[(j + 1) % 3] || one[(i + 1) % 3] != two[j]) continue;
                pair = {one[i], two[(j + 2) % 3], one[(i + 1) % 3], one[(i + 2) % 3]};
                return pair[1] != pair[3];
            }
        }
        return false;
    };
    size_t next = 0;
    for (int face = 0; face < static_cast<int>(solid.faces.size()); ++face) {
        firstRing.push_back(rings.size());
        const size_t begin = next;
        while (next < sorted.size() && sorted[next]->face == face)
            ++next;
        if (next == begin + 1) {
            addRing(sorted[begin]->corners, face);
        } else if (next == begin + 2 && joinPair(sorted[begin]->corners, sorted[begin + 1]->corners)) {
            addRing(pair, face);
        } else if (next > begin) {
            std::vector<Arrow> arrows;
            for (size_t i = begin; i < next; ++i) {
                const auto& [a, b, c] = sorted[i]->corners;
                arrows.insert(arrows.end(), {{a, b}, {b, c}, {c, a}});
            }
            for (const Ring& ring :
                 tieRings(solid.points, solid.faces[index(face)].normal, std::move(arrows)))
                addRing(ring, face);
        }
    }
    firstRing.push_back(rings.size());
}

void Finisher::findTwins() {
    // All halves between two points are listed at the lower one.
    const auto ends = [&](const Half& half) {
        const int to = halves[index(half.next)].from;
        return std::pair(std::min(half.from, to), std::max(half.from, to));
    };
    std::vector<int> first(solid.points.size() + 1, 0);
    for (const Half& half : halves)
        ++first[index(ends(half).first) + 1];
    for (size_t i = 1; i < first.size(); ++i)
        first[i] += first[i - 1];
    std::vector<int> listed(halves.size());
    std::vector<int> next(first);
    for (int h = 0; h < static_cast<int>(halves.size()); ++h) {
        Half& one = halves[index(h)];
        const auto [low, high] = ends(one);
        for (int i = first[index(low)]; i < next[index(low)]; ++i) {
            Half& two = halves[index(listed[index(i)])];
            if (two.twin >= 0 || two.from == one.from || ends(two).second != high) continue;
            one.twin = listed[index(i)];
            two.twin = h;
            const Vec3d middle = (solid.points[index(low)] + solid.points[index(high)]) * 0.5;
            const Vec3d shadeOne = unit(solid.faces[index(one.face)].shadeAt(middle));
            const Vec3d shadeTwo = unit(solid.faces[index(two.face)].shadeAt(middle));
            one.isSharp = two.isSharp = glm::dot(shadeOne, shadeTwo) < kSharp;
            break;
        }
        listed[index(next[index(low)]++)] = h;
    }
}

// Go around every point from face to face.
void Finisher::findCorners() {
    std::vector<int> around;
    for (int start = 0; start < static_cast<int>(halves.size()); ++start) {
        if (halves[index(start)].corner >= 0) continue;
        around.clear();
        int half = start;
        int sharpOnes = 0;
        size_t firstSharp = 0;
        do {
            if (halves[index(half)].isSharp) {
                if (sharpOnes++ == 0) firstSharp = around.size();
            }
            around.push_back(half);
            half = halves[index(halves[index(half)].before)].twin;
        } while (half != start);
        std::rotate(around.begin(), around.begin() + static_cast<long>(firstSharp), around.end());
        if (sharpOnes < 2) {
            addCorner(around, 0, around.size(), 0);
            continue;
        }
        const auto seam =
            std::find_if(around.begin(), around.end(), [&](int h) { return faceOf(h).groove.has_value(); });
        const double width = edge > 0 && seam != around.end() ? *faceOf(*seam).groove : edge;
        std::vector<int> fan;
        for (size_t first = 0; first < around.size();) {
            size_t last = first + 1;
            while (last < around.size() && !halves[index(around[last])].isSharp)
                ++last;
            fan.push_back(static_cast<int>(corners.size()));
            addCorner(around, first, last - first, width);
            first = last;
        }
        if (fan.size() > 2) fans.push_back(std::move(fan));
    }
}

void Finisher::addCorner(const std::vector<int>& around, size_t first, size_t count, double width) {
    const int name = static_cast<int>(corners.size());
    Corner corner{halves[index(around[first])].from};
    const Vec3d place = solid.points[index(corner.point)];
    for (size_t i = first; i < first + count; ++i) {
        Half& half = halves[index(around[i])];
        half.corner = name;
        corner.normal += unit(solid.faces[index(half.face)].shadeAt(place));
    }
    corner.normal = unit(corner.normal, faceOf(around[first]).normal);
    if (width > 0) {
        const int begin = around[first];
        const int end = halves[index(around[first + count - 1])].before;
        const Vec3d inOne = unit(glm::cross(faceOf(begin).normal, along(begin)));
        const Vec3d inTwo = unit(glm::cross(faceOf(end).normal, along(end)));
        const double opening = 1 + glm::dot(inOne, inTwo);
        Vec3d way = inOne + inTwo;
        if (opening > 1e-3) way /= opening;
        const double length = glm::length(way);
        if (length > kLongestMitre) way *= kLongestMitre / length;
        corner.move = way * width;
    }
    corners.push_back(corner);
}

void Finisher::addTriangle(int a, int b, int c) {
    for (int corner : {a, b, c})
        mesh.indices.push_back(static_cast<uint32_t>(corner));
}

void Finisher::addStrips() {
    if (edge <= 0) return;
    for (const Half& half : halves) {
        const Half& twin = halves[index(half.twin)];
        if (!half.isSharp || half.from > twin.from) continue;
        const int a = half.corner;
        const int b = halves[index(half.next)].corner;
        const int otherA = halves[index(twin.next)].corner;
        const int otherB = twin.corner;
        if (a != otherA) addTriangle(b, a, otherA);
        if (b != otherB) addTriangle(b, otherA, otherB);
    }
    for (const std::vector<int>& fan : fans) {
        for (size_t i = 1; i + 1 < fan.size(); ++i)
            addTriangle(fan[0], fan[i], fan[i + 1]);
    }
}

// Fill a face between its moved corners. Corners that came to lie across an edge turn triangles over: these
// are listed.
void Finisher::fillFace(size_t face, const std::vector<Vec3d>& moved, std::vector<int>& astray) {
    std::vector<Ring> ofFace;
    for (size_t r = firstRing[face]; r < firstRing[face + 1]; ++r) {
        Ring& ring = ofFace.emplace_back();
        ring.reserve(index(rings[r].last - rings[r].first));
        for (int half = rings[r].first; half < rings[r].last; ++half)
            ring.push_back(halves[index(half)].corner);
    }
    filled[face].clear();
    if (ofFace.empty()) return;
    const Vec3d normal = solid.faces[face].normal;
    triangulate(moved, normal, ofFace, filled[face]);
    for (const auto& triangle : filled[face]) {
        const Vec3d a = moved[index(triangle[0])];
        const Vec3d ab = moved[index(triangle[1])] - a;
        const Vec3d ac = moved[index(triangle[2])] - a;
        const double length = std::sqrt(std::max(glm::dot(ab, ab), glm::dot(ac, ac)));
        if (glm::dot(normal, glm::cross(ab, ac)) < -kTurnedOver * length)
            astray.insert(astray.end(), triangle.begin(), triangle.end());
    }
}

void Finisher::fillFaces() {
    filled.resize(solid.faces.size());
    std::vector<Vec3d> moved;
    for (const Corner& corner : corners)
        moved.push_back(solid.points[index(corner.point)] + corner.move);
    std::vector<char> isOpen(solid.faces.size(), true);
    for (int attempt = 0; attempt < 7; ++attempt) {
        std::vector<int> astray;
        for (size_t face = 0; face < isOpen.size(); ++face) {
            if (isOpen[face]) fillFace(face, moved, astray);
        }
        if (astray.empty()) break;
        // There is no room for strips that wide: make them narrower there, and look at the faces around
        // again. The corners that went too far may be neighbours of those that were found, so look further
        // each time.
        std::vector<int> distance(corners.size(), kFarOff);
        for (int corner : astray)
            distance[index(corner)] = 0;
        for (int ring = 0; ring <= attempt; ++ring) {
            for (const Half& half : halves) {
                if (distance[index(half.corner)] != ring) continue;
                for (int neighbour : {half.next, half.before}) {
                    int& near = distance[index(halves[index(neighbour)].corner)];
                    near = std::min(near, ring + 1);
                }
            }
        }
        for (size_t i = 0; i < corners.size(); ++i) {
            if (distance[i] == kFarOff) continue;
            corners[i].move *= attempt < 4 ? 0.5 : 0.0;
            moved[i] = solid.points[index(corners[i].point)] + corners[i].move;
        }
        std::fill(isOpen.begin(), isOpen.end(), false);
        for (const Half& half : halves) {
            if (distance[index(half.corner)] != kFarOff) isOpen[index(half.face)] = true;
        }
    }
    for (size_t i = 0; i < corners.size(); ++i)
        mesh.vertices.push_back({Vec3(moved[i]), Vec3(corners[i].normal)});
    for (size_t face = 0; face < filled.size(); ++face) {
        if (solid.faces[face].groove) continue;
        for (const auto& [a, b, c] : filled[face])
            addTriangle(a, b, c);
    }
}

Mesh Finisher::build() {
    findHalves();
    findTwins();
    findCorners();
    fillFaces();
    addStrips();
    return std::move(mesh);
}

}  // namespace

Mesh finish(const Solid& solid, double edge) {
    return solid.isEmpty() ? Mesh() : Finisher(solid, edge).build();
}
