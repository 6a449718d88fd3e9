// Closed bodies of flat faces, and what is left of two of them joined, cut or overlapped.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/base/maths.h"

using Vec2d = glm::dvec2;
using Vec3d = glm::dvec3;

inline size_t index(int i) {
    return static_cast<size_t>(i);
}

// The same direction with a length of 1; `otherwise` when there is none.
inline Vec3d unit(Vec3d v, Vec3d otherwise = Vec3d(0)) {
    const double length = glm::length(v);
    return length > 1e-12 ? v / length : otherwise;
}

// One flat face of a body. Its plane has one normal; what light sees may bend along the face, so that the
// facets of a turned part look round.
struct Face {
    Vec3d normal{0};
    Vec3d origin{0};
    Vec3d shade{0};      // the normal for light at the origin
    glm::dmat3 bend{0};  // how that one changes along the face
    // Within a piece, where two of its materials meet, nobody sees the face: how wide the groove is there.
    std::optional<double> groove = std::nullopt;

    Vec3d shadeAt(Vec3d point) const { return shade + bend * (point - origin); }
};

// Points, and triangles that belong to faces; wound so that (b - a) x (c - a) points outwards. Every edge of
// a triangle is met by another triangle's edge running the other way: there are no gaps.
struct Solid {
    struct Triangle {
        std::array<int, 3> corners;
        int face;
    };
    std::vector<Vec3d> points;
    std::vector<Triangle> triangles;
    std::vector<Face> faces;

    bool isEmpty() const { return triangles.empty(); }
    // A flat polygon with its corners in order, looking the same all over.
    void addFlat(const std::vector<int>& corners);
    // A polygon whose corners have their own normals for light.
    void addBent(const std::vector<int>& corners, const std::vector<Vec3d>& shades);
    // Put another body beside this one; the two must not overlap.
    void append(const Solid& other);
    // Move all points; a mirroring matrix keeps the outside outside.
    void transform(const glm::dmat4& placed);
    double volume() const;
    void findBounds(Vec3d& low, Vec3d& high) const;
};

Solid join(const Solid& a, const Solid& b);
Solid cut(const Solid& body, const Solid& away);
Solid overlap(const Solid& a, const Solid& b);
