// Shows a model where its object is.
#pragma once

#include "engine/base/mesh.h"
#include "engine/render/material.h"
#include "engine/scene/component.h"

// A thing to look at: pieces, each of one material.
struct ModelPiece {
    Mesh mesh;
    Material* material = nullptr;
};
struct Model {
    std::string name;
    std::vector<ModelPiece> pieces;
};

class ModelView : public Component {
public:
    FIELD(const Model*, model, nullptr);
    // Drawn instead of the pieces' own materials; null, or the material "asDrawn", leaves them their own.
    FIELD(Material*, material, nullptr);
    FIELD(bool, castsShadow, true);
    float tint = 0;  // -1 to 1: tells it from others when it is x-rayed
};
