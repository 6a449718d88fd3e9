#include "engine/render/mesh_store.h"

#include <cstddef>

#include "engine/render/edges.h"

namespace {

void remove(StoredMesh& mesh) {
    glDeleteVertexArrays(1, &mesh.layout);
    glDeleteBuffers(2, mesh.buffers);
}

}  // namespace

void StoredMesh::draw() const {
    glBindVertexArray(layout);
    glDrawElements(GL_TRIANGLES, countInAll, GL_UNSIGNED_INT, nullptr);
}

void StoredMesh::drawPlain() const {
    glBindVertexArray(layout);
    glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, nullptr);
}

MeshStore::~MeshStore() {
    for (auto& [mesh, kept] : stored)
        remove(kept);
}

const StoredMesh& MeshStore::get(const Mesh* mesh) {
    const auto [place, isNew] = stored.try_emplace(mesh);
    StoredMesh& kept = place->second;
    if (!isNew) return kept;
    Mesh all = *mesh;
    all.append(edgeStrips(*mesh));
    glGenVertexArrays(1, &kept.layout);
    glGenBuffers(2, kept.buffers);
    glBindVertexArray(kept.layout);
    glBindBuffer(GL_ARRAY_BUFFER, kept.buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(all.vertices.size() * sizeof(Vertex)),
                 all.vertices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, kept.buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(all.indices.size() * sizeof(uint32_t)),
                 all.indices.data(), GL_STATIC_DRAW);
    for (const size_t offset : {offsetof(Vertex, position), offsetof(Vertex, normal)}) {
        const GLuint slot = offset == 0 ? 0 : 1;
        glEnableVertexAttribArray(slot);
        glVertexAttribPointer(slot, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), reinterpret_cast<void*>(offset));
    }
    kept.count = static_cast<GLsizei>(mesh->indices.size());
    kept.countInAll = static_cast<GLsizei>(all.indices.size());
    kept.bounds = mesh->bounds();
    return kept;
}

void MeshStore::release(const Mesh* mesh) {
    const auto found = stored.find(mesh);
    if (found == stored.end()) return;
    remove(found->second);
    stored.erase(found);
}

Box moved(const Box& box, const Mat4& matrix) {
    Box around;
    for (int corner = 0; corner < 8; corner++) {
        const Vec3 p(corner & 1 ? box.max.x : box.min.x, corner & 2 ? box.max.y : box.min.y,
                     corner & 4 ? box.max.z : box.min.z);
        around.add(Vec3(matrix * Vec4(p, 1)));
    }
    return around;
}
