// A part is transparent while a finger carries another one through it, over it or under it. This sits on an
// object of its own below that part, which no finger and no body meets.
#pragma once

#include "core/parts/condition.h"
#include "engine/scene/component.h"
#include "engine/scene/model_view.h"

class DetailIntersectCtrl : public Component {
public:
    FIELD(Object*, shown);  // the part, with its solid shape
    FIELD(Material*, matTransparent);
    FIELD(Material*, matSolid);
    // Asked when a part comes in: without it the object stays as it is.
    Question when;

    void sceneStart() override;
    void lateUpdate() override;
    void onTriggerEnter(Collider& guest) override;
    void onTriggerExit(Collider& guest) override;

private:
    void makeZone();
    void showLook();

    Material* matSwap = nullptr;  // what it looks like when nothing is inside
    std::vector<const Collider*> passing;
    bool isClear = false;
    ModelView* view = nullptr;
};
