#include "core/mechanisms/fire_control/carried_striker.h"

COMPONENT(CarriedStriker);

void CarriedStriker::describe(Legs& legs) {
    constexpr float kHome = 0.05f;
    const Condition isCarrierOff = off(&hammer->slide->part());
    legs.leg(inside).named("attached").along(AttachedBounds).pose(fromAngle).driven([this] {
        return hammer->isOnFiringPin() ? 1.0f : 0.0f;
    });
    legs.leg(comingOut)
        .named("comingOut")
        .along(PreAttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, comingOut).held().when(isCarrierOff).placed(2 * kHome);
    legs.go(comingOut, inside).below(kHome).orFree().placed(0).letGo().sound(soundIn);
    legs.go(comingOut, loose).held().atEnd().sound(soundOut);
    legs.go(loose, comingOut).held().overZone().when(isCarrierOff).placed(0.95f);
}
