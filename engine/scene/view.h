// Gathers what the renderer needs of a scene to draw it.
#pragma once

#include "engine/render/renderer.h"
#include "engine/scene/scene.h"

class SceneView {
public:
    // The frame as the scene's camera sees it. Valid until the next call or the next step of the scene.
    Frame look(const Scene& scene);

private:
    std::vector<Drawable> drawables;
    std::vector<Spark> sparks;
};
