#include "core/mechanisms/action/thrown_carrier.h"

COMPONENT(DrawnStock);
COMPONENT(DrawnSpring);
COMPONENT(ThrownCarrier);

void DrawnStock::describe(Legs& legs) {
    constexpr float kNearlyIn = 0.2f;
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle);
    legs.leg(comingOff)
        .named("comingOff")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(flight())
        .slidingHome(homeSpeed);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const auto isFree = [this] { return !isPinned(); };
    legs.go(seated, comingOff)
        .held()
        .beyond(0.01f)
        .when(Condition(isFree, "its pins must be out"))
        .placed(kNearlyIn + 0.05f)
        .sound(soundOut1);
    legs.go(seated, comingOff)
        .notHeld()
        .anyPush()
        .when({[this] { return !isPinned() && isPushedOut(); },
               "nothing may hold it, and a shot must drive it"})
        .placed(kNearlyIn + 0.05f)
        .sound(soundOut1);
    legs.go(comingOff, seated).held().below(kNearlyIn).placed(0).letGo().sound(soundIn2);
    if (homeSpeed > 0) legs.go(comingOff, seated).notHeld().atStart().orFree().sound(soundIn2);
    legs.slidesOff(comingOff, soundOut2, soundIn1);
}

void DrawnStock::onShot() {
    const bool isLooseInSeat = AttachedPhase == seated && !isPinned();
    if (AttachedPhase == comingOff || (isLooseInSeat && leavesAtOnce)) blowOff();
    if (isLooseInSeat) way().take(comingOff);
}

void DrawnSpring::describe(Legs& legs) {
    constexpr float kSpeed = 2;
    const auto isPressed = [this] { return getInCurrentBoundsPercentPosition() < relaxed; };
    legs.leg(inside)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(flight())
        .spring(Spring::toEnd(kSpeed).when(isPressed))
        .spring(Spring::toStart(kSpeed))
        .slippingOff();
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.slidesOff(inside, soundOut, soundIn).when(off(stock));
}

void DrawnSpring::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == inside && !stock->isOff()) pushedToStart(stockPusher);
}

void ThrownCarrier::describe(Legs& legs) {
    Slide::describe(legs);
    legs.also(inside).fallingHome();
    legs.leg(comingOut).named("comingOut").along(PreAttachedBounds).pose(fromAngle).spring(flight());
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const Condition isOpen = off(stock) && off(recoilSpring) && later(canLeave);
    legs.go(inside, comingOut).held().atEnd().when(isOpen);
    legs.go(comingOut, inside).held().atStart();
    legs.slidesOff(comingOut, soundOut, soundIn).when(isOpen);
}

void ThrownCarrier::endRecoil() {
    Slide::endRecoil();
    if (!standsAt(AttachedBounds->child(0))) return;  // something has stopped it before
    const bool isClosed = stock->AttachedPhase == DrawnStock::seated;
    stock->onShot();
    if ((isClosed && !stock->isFlying()) || !canLeave()) return;
    if (recoilSpring) recoilSpring->blowOff();
    blowOff(comingOut);
}
