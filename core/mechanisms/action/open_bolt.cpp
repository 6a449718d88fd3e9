/*
 * Moves a bolt between its closed end, its sear and an optional notch, and fires the cartridge
 * when a spring has driven it shut. Trigger and bolt read each other: the bolt asks whether it is
 * let go, the trigger looks at the bolt's phase to disconnect and at its press on the sear to be
 * pushed along. The sear object only shows this, since the bolt is really held by a front stop on
 * the `onSear` leg. `canFire` carries the state from one update to the next, from drawing back to
 * the shot.
 */
#include "core/mechanisms/action/open_bolt.h"

#include <algorithm>

#include "engine/scene/scene.h"

COMPONENT(OpenBolt);
COMPONENT(OpenBoltTrigger);
COMPONENT(OpenBoltSear);

namespace {

constexpr float kStandsOnSear = 0.001f;  // of its travel: so near it still stands on the sear

}  // namespace

// ---- Trigger ----

Vec3 OpenBoltTrigger::restAngle() const {
    return glm::mix(toAngle, fromAngle, pushedByBolt * bolt->getPressOnSear());
}

Vec3 OpenBoltTrigger::limitAngle() const {
    return isStopped() ? safetyAngle : fromAngle;
}

void OpenBoltTrigger::afterOnUpdate() {
    Trigger::afterOnUpdate();
    const bool isSingle = selector && selector->fireMode() == FireSelector::single;
    const bool was = isDisconnected;
    // With the defaults nothing changes between 0.5 and 0.7 of the pull, so a finger that wavers
    // around 0.7 on single shots gets no second shot before it has come back below 0.5.
    if (triggeredPercent < reconnectBelow) isDisconnected = false;
    if (isSingle && triggeredPercent > releaseAt && bolt->AttachedPhase == OpenBolt::inside)
        isDisconnected = true;
    // A pull that lets no bolt go is heard only as that.
    if (was != isDisconnected && !bolt->isOnFirePosition())
        soundCtrl->PlaySound(isDisconnected ? soundDisconnect : soundConnect);
}

// ---- Sear ----

void OpenBoltSear::follow() {
    const OpenBolt& bolt = *trigger->bolt;
    const float pressed = bolt.isInside() ? curveOnBolt.at(bolt.getOpenPercent()) : 0;
    const float drawn = curveOnTrigger.at(trigger->pullOnSear());
    // The deeper of the two counts, not their sum: pressed 0.4 and drawn 0.3 leave the sear at 0.4
    // of its way down.
    object->setLocalEuler(glm::mix(fromAngle, toAngle, std::max(pressed, drawn)));
}

// ---- Bolt ----

void OpenBolt::describe(Legs& legs) {
    Slide::describe(legs);
    const Condition isLetGo([this] { return isReleased(); }, "the sear must let it go");
    travelLeg(legs, onSear).named("onSear").frontStop(searTravel, !isLetGo);
    legs.go(inside, onSear).past(OnSearPoint).anyPush().then([this] {
        canFire = true;
        if (!trigger->touchedDown) soundCtrl->PlaySound(soundSear);
    });
    legs.go(onSear, inside)
        .below(1)
        .anyPush()
        .when(isLetGo)
        .when({[this] {
                   // A bolt at rest on the sear has a difference of about 0, so without a hand it
                   // changes legs only after it has run more than 0.001 of its travel forward of
                   // it.
                   const bool isToBeLed = way().isForetold() && touchedDown;
                   return travelOf(OnSearPoint) - getOpenPercent() > kStandsOnSear || isToBeLed;
               },
               "it must be past the sear"});
    if (NotchPoint) describeNotch(legs);
}

void OpenBolt::describeNotch(Legs& legs) {
    constexpr float kSnap = 360;
    legs.leg(inNotch)
        .named("notch")
        .standing(NotchPoint)
        .lever(0, fromAngle, notchAngle)
        .spring(Spring::turnTo(notchAngle, kSnap));

    // Drawing it back is not meant to turn it.
    const Condition isLedUp([this] { return isLedTo(object->parent()->rotation() * Z); },
                            "the hand must lead it up");
    legs.go(onSear, inNotch).held().past(NotchPoint).push(Z).when(isLedUp).sound(soundNotch);
    legs.go(inNotch, onSear).held().below(0.1f).posed();
}

float OpenBolt::travelOf(const Object* point) const {
    return shareOfPath(AttachedBounds, point->position());
}

float OpenBolt::getPressOnSear() const {
    if (!isInside()) return 0;
    const float sear = travelOf(OnSearPoint);
    const float open = getOpenPercent();
    // Behind the sear the press grows with the distance. With the sear at 0.8, a bolt at 0.87
    // gives 0.07 / 0.2 / 0.7 = 0.5, and from 0.94 on it is 1.
    if (AttachedPhase == onSear) return clamp01((open - sear) / (1 - sear) / 0.7f);
    // In front of the sear only the last quarter of the way presses. With the sear at 0.8 that is
    // 0 up to 0.6, 0.5 at 0.7 and 1 at 0.8.
    return clamp01(4 * open / sear - 3);
}

void OpenBolt::afterOnAllAttach() {
    Slide::afterOnAllAttach();
    // Otherwise a bolt that was drawn back before it came off could still be armed when it next
    // closes.
    canFire = false;
}

void OpenBolt::afterOnAllDetach() {
    Slide::afterOnAllDetach();
    canFire = false;
}

void OpenBolt::afterOnUpdate() {
    searTravel = travelOf(OnSearPoint);
    Slide::afterOnUpdate();
    if (!isInside()) return;
    // A hand is stronger than the spring: the sear has to see the bolt where the handle holds it.
    if (isDrawn()) pushedToEnd(drawingPoint);
    fireWhenClosed();
    settle();
}

bool OpenBolt::isDrawn() const {
    constexpr float kAtRest = 0.02f;  // of its travel
    return drawingHandle && drawingHandle->way().isDrawn() && !drawingHandle->isOff() &&
           travelOf(drawingPoint) > kAtRest;
}

void OpenBolt::fireWhenClosed() {
    const float open = getOpenPercent();
    // With `armedAt` at 0.5, a bolt let go at 0.6 stays armed and fires as it closes. One that a
    // hand has led to 0.4 is disarmed, and letting go there does not arm it again.
    if (open > armedAt) canFire = true;
    if (isLed() && open <= armedAt && !firesLedHome) canFire = false;
    const bool isDriven = firesLedHome || (!isLed() && isSprung());
    if (!canFire || !isDriven || isFireback || !standsAt(AttachedBounds)) return;
    if (cartridge->state != BulletEmmiter::zatvor || cartridge->isFired) return;
    // Spent before either branch, so that one closing gives one shot or one misfire and not
    // another on each update.
    canFire = false;
    if (firesWhen()) {
        cartridge->Fire();
    } else {
        misfire();
    }
}

void OpenBolt::settle() {
    constexpr float kBehind = 0.02f;
    const float behind = AttachedPhase == onSear ? getOpenPercent() - searTravel : 0;
    // Two thresholds keep a resting bolt silent: it has to go more than 0.02 behind the sear
    // before coming back within 0.001 of it is heard.
    isBehindSear |= behind > kBehind;
    if (!isBehindSear || behind > kStandsOnSear) return;
    isBehindSear = false;
    if (AttachedPhase == onSear && !isReleased()) soundCtrl->PlaySound(soundOnSear);
}

void RearBolt::describe(Legs& legs) {
    OpenBolt::describe(legs);
    legs.leg(takingOut).named("takingOut").along(TakeOutBounds).pose(fromAngle).spring(flight());
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // The way out starts from `onSear`, so the bolt has to be behind its sear first, and coming
    // back in it is on that leg again, where the sear can hold it.
    legs.go(onSear, takingOut).held().atEnd().when(later(canLeave));
    legs.go(takingOut, onSear).held().atStart();
    legs.slidesOff(takingOut, soundOut, soundIn).when(later(canLeave));
}

void RearBolt::endRecoil() {
    OpenBolt::endRecoil();
    if (canLeave()) blowOff(takingOut);
}
