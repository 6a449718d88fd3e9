// Makes its object transparent while a part held by a finger passes through it.
#pragma once

#include "core/parts/condition.h"
#include "engine/scene/component.h"
#include "engine/scene/model_view.h"

class DetailIntersectCtrl : public Component {
public:
    FIELD(Material*, matTransparent);
    FIELD(Material*, matSolid);
    // Asked when a part comes in: without it the object stays as it is.
    Condition when;

    // Where the object has no trigger of its own, its solid shape is the zone.
    void sceneStart() override;
    void lateUpdate() override;
    void onTriggerEnter(Collider& guest) override;
    void onTriggerExit(Collider& guest) override;

private:
    Material* matSwap = nullptr;  // what it looks like when nothing is inside
    int collidesCounter = 0;
    bool canTriggerExit = false;
    ModelView* view = nullptr;
};
