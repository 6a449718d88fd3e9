#include "engine/render/edges.h"

#include <algorithm>
#include <array>
#include <map>
#include <tuple>
#include <unordered_map>

namespace {

constexpr float kSharp = 0.85f;     // cosine of the smallest turn between two sides that makes an edge
constexpr float kWidth = 0.006f;    // of a strip, on each side of the edge
constexpr float kShare = 0.3f;      // of a narrow side that a strip may cover
constexpr float kLift = 0.0004f;    // keeps a strip above the side it lies on
constexpr float kSamePoint = 1e5f;  // points are one when they agree to this part of a unit

struct Side {
    Vec3 normal;
    Vec3 inwards;  // from the edge into the side, of unit length
    float depth;   // how far the side reaches inwards
};

// Numbers the vertices so that those in one place share a number, whatever their normals.
std::vector<uint32_t> weld(const Mesh& mesh) {
    std::map<std::tuple<long, long, long>, uint32_t> known;
    std::vector<uint32_t> numbers;
    numbers.reserve(mesh.vertices.size());
    for (const Vertex& v : mesh.vertices) {
        const Vec3 p = glm::round(v.position * kSamePoint);
        const std::tuple key(static_cast<long>(p.x), static_cast<long>(p.y), static_cast<long>(p.z));
        numbers.push_back(known.try_emplace(key, static_cast<uint32_t>(known.size())).first->second);
    }
    return numbers;
}

void addStrip(Mesh& strips, Vec3 from, Vec3 to, const Side& left, const Side& right) {
    const Vec3 between = normalised(left.normal + right.normal);
    for (const Side* side : {&left, &right}) {
        const float width = std::min(kWidth, side->depth * kShare);
        const Vec3 in = side->inwards * width + side->normal * kLift;
        const uint32_t first = static_cast<uint32_t>(strips.vertices.size());
        strips.vertices.push_back({from + between * kLift, between});
        strips.vertices.push_back({to + between * kLift, between});
        strips.vertices.push_back({to + in, side->normal});
        strips.vertices.push_back({from + in, side->normal});
        const bool turns = glm::dot(glm::cross(to - from, side->inwards), side->normal) > 0;
        for (const uint32_t corner :
             turns ? std::array{0u, 1u, 2u, 0u, 2u, 3u} : std::array{0u, 2u, 1u, 0u, 3u, 2u})
            strips.indices.push_back(first + corner);
    }
}

}  // namespace

Mesh edgeStrips(const Mesh& mesh) {
    const std::vector<uint32_t> numbers = weld(mesh);
    std::unordered_map<uint64_t, Side> waiting;  // edges of which one side is known
    Mesh strips;
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        for (size_t corner = 0; corner < 3; corner++) {
            const uint32_t a = mesh.indices[i + corner];
            const uint32_t b = mesh.indices[i + (corner + 1) % 3];
            const Vec3 from = mesh.vertices[a].position;
            const Vec3 to = mesh.vertices[b].position;
            const Vec3 across = mesh.vertices[mesh.indices[i + (corner + 2) % 3]].position - from;
            const Vec3 along = normalised(to - from);
            const Vec3 inwards = across - along * glm::dot(across, along);
            const Side side{normalised(glm::cross(along, inwards)), normalised(inwards),
                            glm::length(inwards)};
            const auto [low, high] = std::minmax(numbers[a], numbers[b]);
            const uint64_t edge = static_cast<uint64_t>(high) << 32 | low;
            const auto [other, isFirst] = waiting.try_emplace(edge, side);
            if (isFirst) continue;
            const bool isOuter = glm::dot(other->second.normal, side.inwards) < 0;
            if (isOuter && glm::dot(other->second.normal, side.normal) < kSharp)
                addStrip(strips, from, to, other->second, side);
            waiting.erase(other);
        }
    }
    return strips;
}
