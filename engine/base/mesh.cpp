/*
 * Measures a mesh and joins others to it, shifting their indices past the vertices already there.
 */
#include "engine/base/mesh.h"

#include <glm/gtc/matrix_inverse.hpp>

Box Mesh::bounds() const {
    Box box;
    for (const Vertex& v : vertices)
        box.add(v.position);
    return box;
}

void Mesh::append(const Mesh& other, const Mat4& placed) {
    const uint32_t first = static_cast<uint32_t>(vertices.size());
    // Under uneven scaling the plain matrix would tilt normals off their surfaces.
    const glm::mat3 turn = glm::inverseTranspose(glm::mat3(placed));
    for (const Vertex& v : other.vertices) {
        vertices.push_back({Vec3(placed * Vec4(v.position, 1)), normalised(turn * v.normal)});
    }
    for (uint32_t index : other.indices)
        indices.push_back(first + index);
}
