// Meshes on the graphics card: each is sent there once.
#pragma once

#include <epoxy/gl.h>

#include <unordered_map>

#include "engine/base/mesh.h"

struct StoredMesh {
    GLuint layout = 0;
    GLuint buffers[2] = {};
    GLsizei count = 0;  // of its corners
    Box bounds;

    void draw() const;
};

class MeshStore {
public:
    MeshStore() = default;
    ~MeshStore();
    MeshStore(const MeshStore&) = delete;

    // The mesh has to stay where it is, as it is.
    const StoredMesh& get(const Mesh* mesh);

private:
    std::unordered_map<const Mesh*, StoredMesh> stored;
};

// The box, along the world's axes, around a box that the matrix moves.
Box moved(const Box& box, const Mat4& matrix);
