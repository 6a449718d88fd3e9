#include "weapons/l85a2/parts.h"

COMPONENT(l85a2Pin);
COMPONENT(l85a2Lower);
COMPONENT(l85a2GasTubeCover);
COMPONENT(l85a2GasPort);
COMPONENT(l85a2GasPiston);

void l85a2Pin::describe(Legs& legs) {
    TakeDownPin::describe(legs);
    legs.leg(drawn).named("drawn").standing(OutPosition).pose(fromAngle);

    const Condition isSpringIn = in(recoilSpring);
    const Condition liftsSpring = !is(lower, HingedReceiver::closed) && isSpringIn;
    legs.also(closed, open).when(isSpringIn);
    legs.go(closed, drawn).held().when(!isSpringIn).letGo().sound(soundOut);
    legs.also(open, closed).when(!liftsSpring);
    legs.go(open, drawn).held().when(liftsSpring).letGo().sound(soundOut2).then([this] {
        recoilSpring->Unlatch();
    });
    // The spring that comes home pushes it in as far as it was.
    legs.go(drawn, open).notHeld().when(isSpringIn).sound(soundIn);
    legs.go(drawn, closed).held().letGo().sound(soundIn);
}

void l85a2Lower::describe(Legs& legs) {
    HingedReceiver::describe(legs);
    legs.also(closed, open).when(is(pinFrontObj, TakeDownPin::open));
    legs.also(open).fallingHome();
    const Condition isStruck(
        [this] { return boltCarrier->isFireback && boltCarrier->getOpenPercent() > 0.5f; },
        "the carrier must strike it");
    legs.go(closed, open)
        .notHeld()
        .anyPush()
        .when(is(pinFrontObj, TakeDownPin::open) && !is(pinBackObj, TakeDownPin::closed))
        .when(isStruck)
        .placed(0.1f)
        .sound(soundOpen);
}

void l85a2GasPort::describe(Legs& legs) {
    legs.leg(0).named("attached").along(AttachedBounds).pose(fromAngle).spring(flight()).fallingHome();
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.slidesOff(0, soundOut, soundIn);
}

void l85a2GasPort::onShot() {
    constexpr float kFarOut = 0.65f;
    if (AttachedPhase == 0 && getInCurrentBoundsPercentPosition(AttachedBounds) > kFarOut) blowOff();
}

void l85a2GasPiston::describe(Legs& legs) {
    GasPiston::describe(legs);
    // It is lifted out: no hand keeps it from going a little along its stroke meanwhile.
    legs.also(inside, comingOut).below(1).onwards();
}

void l85a2GasPiston::Fire() {
    gasPort->onShot();
    GasPiston::Fire();
}
