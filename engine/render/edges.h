// Real things have no sharp edges: each is a little rounded and catches the light. Meshes are drawn with such
// edges without having them.
#pragma once

#include "engine/base/mesh.h"

// Narrow strips to be drawn over a mesh's sharp outer edges, with normals that lead from one side to the
// other.
Mesh edgeStrips(const Mesh& mesh);
