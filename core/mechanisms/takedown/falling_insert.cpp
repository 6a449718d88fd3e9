#include "core/mechanisms/takedown/falling_insert.h"

COMPONENT(FallingInsert);

bool FallingInsert::hangsOut() const {
    constexpr float kSeen = 0.05f;  // of its way
    return travelled() > kSeen;
}

void FallingInsert::describe(Legs& legs) {
    const Condition isLetGo = off(host) && !held(host);
    legs.leg(inside)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(0.5f).when(isLetGo))
        .spring(Spring::toStart(1));
    if (!DetachedBounds) return;

    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(inside, loose).notHeld().atEnd().anyPush().when(isLetGo);
    legs.go(loose, inside).anyPush().when(held(host)).placed(1);
}

void FallingInsert::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (touchedDown) ToggleTouchToOther(host);
}
