/*
 * Sends a mesh to the graphics card the first time it is asked for and afterwards finds it by its
 * address. The store owns the GL objects and deletes them at its end, so its GL context has to
 * live that long.
 */
#include "engine/render/mesh_store.h"

#include <cstddef>

void StoredMesh::draw() const {
    glBindVertexArray(layout);
    glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, nullptr);
}

MeshStore::~MeshStore() {
    for (auto& [mesh, kept] : stored) {
        glDeleteVertexArrays(1, &kept.layout);
        glDeleteBuffers(2, kept.buffers);
    }
}

const StoredMesh& MeshStore::get(const Mesh* mesh) {
    // References into an unordered_map survive later insertions, so callers may keep the result
    // while other meshes are added.
    const auto [place, isNew] = stored.try_emplace(mesh);
    StoredMesh& kept = place->second;
    if (!isNew) return kept;
    glGenVertexArrays(1, &kept.layout);
    glGenBuffers(2, kept.buffers);
    // Bound first, because the layout records the index buffer and the attributes set below.
    glBindVertexArray(kept.layout);
    glBindBuffer(GL_ARRAY_BUFFER, kept.buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh->vertices.size() * sizeof(Vertex)),
                 mesh->vertices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, kept.buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh->indices.size() * sizeof(uint32_t)),
                 mesh->indices.data(), GL_STATIC_DRAW);
    for (const size_t offset : {offsetof(Vertex, position), offsetof(Vertex, normal)}) {
        const GLuint slot = offset == 0 ? 0 : 1;
        glEnableVertexAttribArray(slot);
        glVertexAttribPointer(slot, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), reinterpret_cast<void*>(offset));
    }
    kept.count = static_cast<GLsizei>(mesh->indices.size());
    kept.bounds = mesh->bounds();
    return kept;
}

Box moved(const Box& box, const Mat4& matrix) {
    Box around;
    // All eight are needed: after a turn any corner may be the outermost.
    for (const Vec3 corner : box.corners())
        around.add(Vec3(matrix * Vec4(corner, 1)));
    return around;
}
