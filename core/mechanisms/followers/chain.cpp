#include "core/mechanisms/followers/chain.h"

#include <algorithm>
#include <cmath>

namespace {

// How far it is from a place, going that way, to where one leaves the sphere of that radius.
float wayOut(Vec3 fromCentre, Vec3 way, float radius) {
    const float along = glm::dot(fromCentre, way);
    const float rest = along * along - glm::dot(fromCentre, fromCentre) + radius * radius;
    return std::sqrt(std::max(rest, 0.0f)) - along;
}

// Goes along a line of points, and straight on beyond its end.
class Walk {
public:
    explicit Walk(std::span<const Vec3> line) : points(line), at(line.front()) {}

    Vec3 place() const { return at; }

    void goOn(float distance) {
        while (next < points.size() && glm::distance(at, points[next]) < distance) {
            distance -= glm::distance(at, points[next]);
            at = points[next++];
        }
        at += wayOn() * distance;
    }
    // To where the line leaves the sphere of that radius around the place where it is now.
    void leave(float radius) {
        const Vec3 centre = at;
        while (next < points.size() && glm::distance(centre, points[next]) < radius)
            at = points[next++];
        const Vec3 way = wayOn();
        at += way * wayOut(at - centre, way, radius);
    }

private:
    Vec3 wayOn() const {
        if (next < points.size()) return normalised(points[next] - at);
        return normalised(points.back() - points[points.size() - 2]);
    }

    std::span<const Vec3> points;
    Vec3 at;
    size_t next = 1;
};

}  // namespace

std::vector<LaidLink> layChain(std::span<const Vec3> line, float begin, float linkLength, int count) {
    std::vector<LaidLink> links;
    Walk walk(line);
    walk.goOn(begin);
    for (int i = 0; i < count; ++i) {
        const Vec3 joint = walk.place();
        walk.leave(linkLength);
        links.push_back({joint, normalised(walk.place() - joint)});
    }
    return links;
}

float shareOnLink(Vec3 joint, float linkLength, Vec3 start, Vec3 end) {
    return wayOut(start - joint, normalised(end - start), linkLength) / glm::distance(start, end);
}
