/*
 * Moves the carrier and the charging handle, which push one another through marker objects in
 * their updates. Whichever is led by hand goes ahead and the free one follows, both in the
 * receiver and on the way out of it. On top of that the carrier can jam: the end of a recoil may
 * start a jam, the update then holds the carrier open, and the handle or the forward assist clears
 * it.
 */
#include "weapons/m4a1/bolt_carrier.h"

#include "engine/scene/scene.h"
#include "weapons/m4a1/game.h"

COMPONENT(m4a1Slide);
COMPONENT(m4a1Handler);

void m4a1Slide::describe(Legs& legs) {
    Slide::describe(legs);
    legs.also(inside).fallingHome();
    legs.leg(comingOut).named("comingOut").along(PreAttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const Condition isReceiverOpen([this] { return weapon().lowerObj->givesWay(); },
                                   "the receiver must be open");
    const Condition isDrawnOut(
        [this] {
            return weapon().handlerObj->touchedDown &&
                   weapon().handlerObj->AttachedPhase == m4a1Handler::comingOut;
        },
        "the charging handle must draw it out");
    const Condition isPushedIn(
        [this] {
            return weapon().handlerObj->touchedDown &&
                   weapon().handlerObj->AttachedPhase == m4a1Handler::inside;
        },
        "the charging handle must push it in");
    // There are two ways out: the hand draws the carrier itself, or the handle, held and already
    // on its own way out, takes it along. The way in has the same pair.
    legs.go(inside, comingOut).held().atEnd().when(isReceiverOpen);
    legs.go(inside, comingOut).notHeld().atEnd().anyPush().when(isDrawnOut);
    legs.go(comingOut, inside).atStart();
    legs.go(comingOut, inside).notHeld().atStart().anyPush().when(isPushedIn);
    legs.slidesOff(comingOut, soundOut, soundIn)
        .when({[this] { return canAttachTheSlide(); },
               "the receiver must be open, and the bolt's parts in their order"});
}

bool m4a1Slide::isWorking() const {
    return AttachedPhase == inside && weapon().lowerObj->isClosed();
}

bool m4a1Slide::isSprung() const {
    return isWorking() && weapon().recoilObj->AttachedPhase == m4a1Recoil::inside;
}

// The handle goes in first. The bolt may be in or out, but not held by half of its pins.
bool m4a1Slide::canAttachTheSlide() const {
    const int bolt = weapon().boltObj->AttachedPhase;
    const int camPin = weapon().boltLockObj->AttachedPhase;
    const int firingPin = weapon().strikerObj->AttachedPhase;
    // A firing pin that is half out, phase 1, fails both tests, so the carrier stays off until the
    // pin is home or gone.
    const bool isPinned = camPin == 0 && (firingPin == 0 || firingPin == loose);
    const bool isBare = bolt == loose && firingPin == loose;
    return weapon().lowerObj->givesWay() && !weapon().handlerObj->isOff() && (isPinned || isBare);
}

// Putting the carrier on or taking it off clears a jam and starts a new count of shots.
void m4a1Slide::afterOnAllAttach() {
    Slide::afterOnAllAttach();
    InitiateJam(false);
}

void m4a1Slide::afterOnAllDetach() {
    Slide::afterOnAllDetach();
    InitiateJam(false);
}

void m4a1Slide::afterOnUpdate() {
    Slide::afterOnUpdate();
    const m4a1Handler& handle = *weapon().handlerObj;
    const bool isUndriven = !touchedDown && !isSprung() && !isFireback;
    // A hand on the carrier, the recoil spring or a shot takes over from the handle, so the hook
    // is dropped before the handle is looked at.
    isHooked &= isUndriven;
    if (!isOff() && !touchedDown && handle.way().isLed() && !handle.isOff()) {
        const bool isMet = pushedToEnd(handler2SlidePusher) || standsAt(handler2SlidePusher);
        isHooked |= isMet && isUndriven;
        // Hooked, the carrier keeps to the pusher that drew it back and so comes forward with the
        // handle; otherwise the handle can just press it forward.
        pushedToStart(isHooked ? handler2SlidePusher : handler2SlideBackPusher);
    }
    // Comes after the pushes, so that none of them can close a jammed carrier beyond its stop.
    if (!isJamed || AttachedPhase != inside) return;
    if (getOpenPercent() < jamStop) setInCurrentBoundsPercentPosition(jamStop);
    constexpr float kCleared = 0.4f;
    if (handle.touchedDown && getOpenPercent() > kCleared) isJamed = false;
}

void m4a1Slide::endRecoil() {
    Slide::endRecoil();
    // The count must exceed the limit: with 300 the jam comes at the 301st shot. A carrier without
    // its spring doesn't jam.
    if (jamPlace > 0 && jamCondition < weapon().BulletFiredObj->FireCount && isSprung()) InitiateJam(true);
}

void m4a1Slide::InitiateJam(bool isNotFirstTime) {
    Scene& scene = object->scene();
    isJamed = isNotFirstTime;
    jamStop = jamPlace;
    // The limit chosen below counts from here. After a jam it may be 0, and then the very next
    // shot jams again.
    weapon().BulletFiredObj->FireCount = 0;
    jamCondition =
        static_cast<int>(isNotFirstTime ? scene.randomBetween(0, 75) : scene.randomBetween(250, 300));
    if (isNotFirstTime) m4a1GameController::wasJamed = true;
}

void m4a1Slide::PushByForwardAssist(float share) {
    if (isJamed && AttachedPhase == inside) {
        // Lowered before the base class pushes, else the next update would set the carrier back to
        // the old stop. With the stop at 0.2, the carrier at 0.25 and a share of 0.15, 0.05 is
        // left and the jam stays; another such push takes it below 0 and clears it.
        jamStop = std::min(jamStop, getOpenPercent()) - share;
        isJamed = jamStop > 0;
    }
    Slide::PushByForwardAssist(share);
}

void m4a1Handler::describe(Legs& legs) {
    const Condition isReceiverOpen([this] { return weapon().lowerObj->givesWay(); },
                                   "the receiver must be open");
    const Condition isCarrierOff([this] { return weapon().slideObj->isOff(); }, "the carrier must be off");
    const Condition isReceiverClosed([this] { return weapon().lowerObj->isClosed(); },
                                     "the receiver must be closed");
    const auto pusher = [this, isCarrierOff]() -> const DetailController* {
        return isCarrierOff() ? nullptr : weapon().slideObj;
    };
    legs.leg(inside).named("attached").along(AttachedBounds).pose(fromAngle).pushedBack(pusher);
    legs.leg(comingOut).named("comingOut").along(PreAttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // With the receiver closed the handle can start out if there is no carrier, but coming off
    // altogether needs the receiver open as well.
    legs.go(inside, comingOut).held().atEnd().when(isReceiverOpen || (isReceiverClosed && isCarrierOff));
    legs.go(comingOut, inside).atStart().orFree();
    legs.go(comingOut, loose).held().atEnd().when(isReceiverOpen).when(isCarrierOff).sound(soundOut);
    legs.go(loose, comingOut)
        .held()
        .overZone()
        .when(isReceiverOpen)
        .when(isCarrierOff)
        .placed(0.95f)
        .sound(soundIn);
}

void m4a1Handler::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    // A handle that is led sets the pace itself; following the carrier at the same time would work
    // against the hand.
    if (!way().isLed() && !isOff() && !weapon().slideObj->isOff()) {
        pushedToStart(slide2HandlerPusher);
        if (weapon().slideObj->AttachedPhase == m4a1Slide::comingOut) pushedToEnd(slide2HandlerBackPusher);
    }
    const bool isLifted = touchedDown && AttachedPhase == inside;
    lockObj->SpringRotate(180 * kFrameTime, isLifted ? lockObj->toAngle : lockObj->fromAngle);
}
