#include "weapons/mg42/action.h"

#include "engine/scene/scene.h"

COMPONENT(mg42Buffer);
COMPONENT(mg42Slide);
COMPONENT(mg42Barrel);
COMPONENT(mg42FeedTray);
COMPONENT(mg42CockingSlide);
COMPONENT(mg42BipodsRoot);

void mg42Buffer::onTouchUp() {
    TurnedPart::onTouchUp();
    if (AttachedPhase == onRail && !recoilSpring->isOff()) blowOff();
}

void mg42Slide::endRecoil() {
    RearBolt::endRecoil();
    if (buffer->AttachedPhase == mg42Buffer::locked) return;
    if (buffer->touchedDown) buffer->onTouchUp();
    buffer->blowOff();
    blowOff(takingOut);
}

bool mg42Slide::isRunning() const {
    if (!isInside() || isLed() || way().isForetold()) return false;  // a hand will lead it
    const bool isFiring =
        cartridge->state == BulletEmmiter::zatvor && (cartridge->isFired || trigger->letsGo());
    const bool isCaught = AttachedPhase == onSear && !trigger->letsGo() && !isFree();
    return isFireback || isFiring || (isSprung() && !isCaught && !standsAt(AttachedBounds));
}

void mg42Barrel::describe(Legs& legs) {
    const Condition isFree = is(barrelDoor, LockLever::open);
    legs.leg(seated)
        .named("attached")
        .along(RecoilBounds)
        .driven([this] { return bolt->getUnlocked(); }, [this] { return isLocked; })
        .spring(Spring::toStart(returnSpeed).slowed().when([this] { return boltCarrier->isRunning(); }))
        .spring(Spring::toStart(1))
        .clicking(soundUnlock, nullptr);
    legs.leg(comingOut).named("comingOut").along(AttachedBounds).pose(toAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(DetachAngle);

    legs.go(seated, comingOut).held().anyPush().when(isFree).placed(0.1f).sound(soundOut1);
    legs.go(comingOut, seated).atStart().placed(0).letGo().sound(soundIn2);
    legs.go(comingOut, loose).held().atEnd().orLedAside().sound(soundOut2);
    legs.go(loose, comingOut).held().overZone().when(isFree).placed(0.95f).sound(soundIn1);
}

void mg42Barrel::afterOnUpdate() {
    constexpr float kLocking = 0.02f;
    const bool wasLocked = isLocked;
    const float unlocked = AttachedPhase == seated && boltCarrier->isInside() ? bolt->getUnlocked() : 1;
    isLocked = unlocked < (wasLocked ? 1 : kLocking);
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase != seated) return;
    // A fast bolt has left it behind within one pass.
    if (wasLocked && !isLocked) setInCurrentBoundsPercentPosition(1, RecoilBounds);
    setFromToAnglePercentRotation(barrelDoor->travelled());
}

void mg42FeedTray::describe(Legs& legs) {
    FeedTray::describe(legs);
    legs.also(lifted)
        .spring(Spring::turnTo(RemovePinAngle, 180).when([this] { return isAtPin(); }))
        .spring(Spring::turnTo(toAngle, 90).when([this] { return way().progress() > fallsBeyond; }));
}

void mg42FeedTray::afterOnUpdate() {
    if (AttachedPhase == closed && !touchedDown && isAtPin()) way().take(lifted);
    FeedTray::afterOnUpdate();
}

void mg42CockingSlide::describe(Legs& legs) {
    const Condition isFree = later(canLeave);
    legs.leg(inSlot)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .pushedBack([this] { return boltCarrier->isInside() ? boltCarrier : nullptr; })
        .clicking(soundForward, soundBack);
    legs.leg(comingOff)
        .named("comingOff")
        .along(PreAttachedBounds)
        .tilting(0, fromAngle, toAngle)
        .spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inSlot, comingOff).held().atEnd().when(isFree);
    legs.go(comingOff, inSlot).atStart().orFree();
    legs.drawnOff(comingOff, soundOut, soundIn).when(isFree);
}

void mg42CockingSlide::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    DetailDetachable::onTouchDown(touch_position, pivot_point, touchIndex);
    if (AttachedPhase == inSlot && standsAt(AttachedBounds)) soundCtrl->PlaySound(soundHandleGet);
}

void mg42CockingSlide::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == inSlot && boltCarrier->isInside() && !way().isLed()) pushedToStart(handlePusher);
    constexpr float kTurning = 270;
    const bool isUsed = AttachedPhase == inSlot && (touchedDown || !standsAt(AttachedBounds));
    const bool wasOut = handleObj->travelled() > 0;
    handleObj->SpringRotate(kTurning * kFrameTime, isUsed ? handleObj->toAngle : handleObj->fromAngle);
    if (wasOut && handleObj->travelled() == 0) soundCtrl->PlaySound(soundHandleRelease);
}

void mg42BipodsRoot::describe(Legs& legs) {
    const auto mount = [&](Phase is, const char* name, Object*& path) {
        legs.leg(is).named(name).along(path).tilting(1, fromAngle, toAngle).spring(Spring::toStart(1));
    };
    mount(inFront, "attached", AttachedFBounds);
    mount(atRear, "atRear", AttachedRBounds);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    for (const Phase place : {inFront, atRear}) {
        legs.drawnOff(place, soundOut, soundIn);
    }
}
