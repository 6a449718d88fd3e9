// A triangle mesh as shapes make it and the renderer draws it.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/maths.h"

struct Vertex {
    Vec3 position{0};
    Vec3 normal = kUp;
};

// Triangles are wound clockwise as seen from outside.
struct Mesh {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;

    Box bounds() const;
    // Add another mesh's triangles, moved by the matrix.
    void append(const Mesh& other, const Mat4& placed = Mat4(1));
};
