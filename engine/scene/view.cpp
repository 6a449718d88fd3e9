/*
 * Walks the active objects of a scene and turns their enabled components into a frame: a model
 * gives one drawable for each of its pieces, particles give sparks and perhaps a flash, and a
 * camera gives the eye. The two lists belong to the view and are emptied at the start of each
 * look, which keeps their memory for the next frame.
 */
#include "engine/scene/view.h"

#include "engine/scene/camera.h"
#include "engine/scene/model_view.h"
#include "engine/scene/particles.h"

Frame SceneView::look(const Scene& scene) {
    drawables.clear();
    sparks.clear();
    Frame frame;
    frame.sky = findMaterial("skyBoxMaterial");
    for (const auto& object : scene.objects()) {
        if (!object->isActive()) continue;
        for (const auto& component : object->components()) {
            if (!component->enabled) continue;
            if (const auto* view = dynamic_cast<const ModelView*>(component.get()); view && view->model) {
                const Material* instead = view->material;
                // This shader name stands for the model's own look: with null, each piece falls
                // back to its own material.
                if (instead && instead->shader == "asDrawn") instead = nullptr;
                for (const ModelPiece& piece : view->model->pieces) {
                    drawables.push_back({&piece.mesh, instead ? instead : piece.material, object->toWorld(),
                                         view->castsShadow, object.get(), view->tint});
                }
            } else if (const auto* cloud = dynamic_cast<const ParticleSystem*>(component.get())) {
                sparks.insert(sparks.end(), cloud->sparks().begin(), cloud->sparks().end());
                // The frame has room for one flash, so the strongest light wins and brings its
                // place along.
                if (cloud->light() > frame.flashPower) {
                    frame.flashPower = cloud->light();
                    frame.flash = cloud->lightPlace();
                }
            } else if (const auto* camera = dynamic_cast<const Camera*>(component.get())) {
                // With several cameras the last one in the scene's order counts.
                frame.eye = camera->eye();
            }
        }
    }
    frame.drawables = drawables;
    frame.sparks = sparks;
    return frame;
}
