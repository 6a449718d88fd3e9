#include "core/mechanisms/furniture/bipod.h"

#include "core/game/game_controller.h"
#include "core/parts/root_detail.h"
#include "engine/scene/scene.h"

COMPONENT(Bipod);
COMPONENT(BipodLeg);

void Bipod::describe(Legs& legs) {
    if (middleAngle == kNone) {
        restAt(legs, {{folded, "folded", &fromAngle}, {spread, "spread", &toAngle}});
    } else {
        restAt(legs, {{folded, "folded", &fromAngle},
                      {spread, "spread", &middleAngle},
                      {foldedForward, "foldedForward", &toAngle}});
    }
}

Vec3 BipodLeg::wantedAngle() const {
    if (head->state != Bipod::spread || head->touchedDown) return fromAngle;
    const bool isOnTable = isLeft != game->rootDetail->isFlipped;
    return isOnTable ? tableAngle : toAngle;
}

void BipodLeg::afterOnAllAttach() {
    object->setLocalEuler(wantedAngle());
}

void BipodLeg::afterOnUpdate() {
    constexpr float kSpeed = 180;
    if (touchedDown) ToggleTouchToOther(head);
    SpringRotate(kSpeed * kFrameTime, wantedAngle());
}
