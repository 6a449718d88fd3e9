#include "core/mechanisms/action/slot_carrier.h"

COMPONENT(SlotCarrier);

void SlotCarrier::describe(Legs& legs) {
    Slide::describe(legs);
    legs.also(inside).fallingHome(!handle);  // which goes in only at the rear
    const Condition isHalfOut([this] { return travelled() > 0.5f; }, "it is half out");
    legs.leg(comingOut)
        .named("comingOut")
        .along(PreDetachedBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(1).when(isHalfOut))
        .spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    Transition& out = legs.go(inside, comingOut).held().atEnd().when(later(canLeave));
    out.then([this] {
        if (recoilSpring && !recoilSpring->isOff()) throwOff(*recoilSpring);
    });
    if (handle) {
        out.when(off(handle));
        const Question isMostlyOpen = [this] { return getOpenPercent() > 0.5f; };
        legs.also(inside).spring(Spring::toEnd(1).when(off(handle) && isMostlyOpen));
        // The hand that puts it in comes no further than where the handle goes in.
        static constexpr float kAtSlot = 1;
        legs.also(inside).frontStop(kAtSlot, off(handle) && legs.isPuttingOn());
    }
    legs.go(comingOut, inside).atStart().orFree();
    legs.slidesOff(comingOut, soundOut, soundIn).when(later(canLeave));
}

void SlotCarrier::endRecoil() {
    Slide::endRecoil();
    if (!standsAt(AttachedBounds->child(0)) || !handle || !handle->isOff()) return;
    for (DetailDetachable* part : {recoilSpring, static_cast<DetailDetachable*>(this)}) {
        if (!part->isOff()) throwOff(*part);
    }
}

void SlotCarrier::throwOff(DetailDetachable& part) {
    part.moveDelta = moveDelta;  // they fly off together
    part.blowOff();
    part.way().take(loose);
}
