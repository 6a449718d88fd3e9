/*
 * Moves the buffer with the carrier while that works, lets it spring out of the open receiver, and
 * keeps its retaining pin and visible spring in step with it.
 */
#include "weapons/m4a1/buffer.h"

#include "engine/scene/scene.h"
#include "weapons/m4a1/game.h"

COMPONENT(m4a1Recoil);

void m4a1Recoil::describe(Legs& legs) {
    const Condition isReceiverOpen([this] { return weapon().lowerObj->givesWay(); },
                                   "the receiver must be open");
    // Follows the carrier's opening while the carrier works; otherwise the spring brings it back
    // to the mouth.
    legs.leg(inside)
        .named("attached")
        .along(Attached2Bounds)
        .pose(fromAngle)
        .driven([this] { return weapon().slideObj->getOpenPercent(); },
                [this] { return weapon().slideObj->isWorking(); })
        .spring(Spring::toStart(2));
    legs.leg(comingOut).named("comingOut").along(AttachedBounds).pose(fromAngle).spring(Spring::toEnd(2));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const auto pushLock = [this] { lockObj->setInCurrentBoundsPercentPosition(1); };
    // Placed at 0.12, just past the 0.1 under which it goes back in.
    legs.go(inside, comingOut).held().atStart().placed(0.12f).sound(soundOut1).then(pushLock);
    legs.go(comingOut, inside).below(0.1f).placed(0).letGo().sound(soundIn2).then(pushLock);
    legs.slidesOff(comingOut, soundOut2, soundIn1).when(isReceiverOpen);
}

void m4a1Recoil::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    object->get<Collider>(1)->enabled = isOff();
    const float out = lockObj->getInCurrentBoundsPercentPosition();
    // Each passage knocks the pin to 1, and it creeps back at 2 a second, so in half a second.
    lockObj->setInCurrentBoundsPercentPosition(moveTowards(out, 0, 2 * kFrameTime));
    // Stretched out afresh in each update and then pressed back by the tube's end, so the length
    // always fits the buffer's present place.
    SpringEndObj->setInCurrentBoundsPercentPosition(1);
    if (!isOff()) SpringEndObj->pushedToStart(SpringEndPusher);
}
