#include "weapons/ak107/counter_slide.h"

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(ak107Slide);
COMPONENT(ak107CounterSlideBlock);

// ---- Bolt carrier ----

void ak107Slide::describe(Legs& legs) {
    LiftedCarrier::describe(legs);
    isPushedShut = in(counterSlideBlock);
    legs.also(inside).rearStop(counterStop, in(counterSlideBlock));
    legs.also(inside, lifted).when(off(counterSlideBlock));
    legs.also(loose, comingOut).when(off(counterSlideBlock));
}

void ak107Slide::endRecoil() {
    constexpr float kUnbalanced = 2;
    LiftedCarrier::endRecoil();
    if (!in(counterSlideBlock)()) fireShakerObj->Kick(kUnbalanced);
}

// ---- Counter-slide ----

void ak107CounterSlideBlock::describe(Legs& legs) {
    HingedPart::describe(legs);
    const Condition isUncovered = off(coverBack) && off(coverFront);
    const Condition isCarrierShut([this] { return boltCarrier->isOnFirePosition(); },
                                  "the bolt carrier must be closed");
    const Condition isSpringLying = in(recoilSpring) || off(recoilSpring);
    legs.also(closed, lifted).when(isUncovered);
    legs.also(lifted, closed).when(isSpringLying && isCarrierShut);
    legs.also(loose, comingOff).when(isUncovered && isSpringLying && in(boltCarrier) && isCarrierShut);
}

void ak107CounterSlideBlock::Fire() {
    // Nothing runs back then that would strike a rear stop: the rifle twitches at once.
    if (isOff()) return boltCarrier->fireShakerObj->Kick();
    boltCarrier->Fire();
    if (AttachedPhase == closed && coverBack->isOff() && coverFront->isOff()) way().take(lifted);
    if (AttachedPhase == comingOff) blowOff();
}

void ak107CounterSlideBlock::afterOnUpdate() {
    constexpr float kReturnSpeed = 6;  // of its way, for each second
    HingedPart::afterOnUpdate();
    const bool isLinked = AttachedPhase == closed && boltCarrier->isInside();
    const float now = counterSlideObj->getInCurrentBoundsPercentPosition();
    const float gone = isLinked ? clamp01(boltCarrier->getOpenPercent() / boltCarrier->counterStop)
                                : moveTowards(now, 0, kReturnSpeed * kFrameTime);
    counterSlideObj->setInCurrentBoundsPercentPosition(gone);
    gearObj->setFromToAnglePercentRotation(1, gone);
}
