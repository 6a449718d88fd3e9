#include "core/mechanisms/action/turn_bolt.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/parts/hand.h"
#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"

COMPONENT(TurnBolt);
COMPONENT(BoltStop);
COMPONENT(MovesWithBolt);
COMPONENT(UprightOnBolt);
COMPONENT(TurnsWithBolt);

namespace {

constexpr int kAlongBore = 0;
constexpr float kHalfUp = 0.5f;
constexpr float kHandleSpeed = 90;  // degrees for each second

}  // namespace

// ---- Bolt ----

void TurnBolt::describe(Legs& legs) {
    const Condition isStopped = stop ? is(stop, BoltStop::closed) : never;
    const Question isTakenAlong = [this] {
        return stop && stop->isDrawn(AttachedBounds1) && getInCurrentBoundsPercentPosition() > portStop;
    };
    legs.leg(closed)
        .named("closed")
        .lever(kAlongBore, fromAngle, toAngle)
        .cams(AttachedBounds0, curve0)
        .rearStop(blockedLift, later(blockedWhen))
        .spring(Spring::turnTo(fromAngle, kHandleSpeed));
    legs.leg(drawn)
        .named("drawn")
        .along(AttachedBounds1)
        .pose(toAngle)
        .frontStop(portStop, later(obstructedWhen))
        .spring(Spring::toEnd(1).when(isTakenAlong))
        .clicking(soundForward, soundBack);
    // Let go right behind the stop it stands out a little: so one sees that it has passed that.
    const Question isJustOut = legs.isBeingTakenOff() && Question([this] {
                                   constexpr float kClear = 0.12f;
                                   return getInCurrentBoundsPercentPosition() < kClear;
                               });
    legs.leg(comingOut)
        .named("comingOut")
        .along(AttachedBounds2)
        .pose(toAngle)
        .spring(Spring::toEnd(1).when(isJustOut));
    legs.leg(turning)
        .countsAs(closed)
        .named("turning")
        .lever(kAlongBore, fromAngle, toAngle)
        .cams(AttachedBounds0, curve0)
        .fallingHome()
        .spring(Spring::turnTo(toAngle, kHandleSpeed).when([this] { return getLift() > kHalfUp; }))
        .spring(Spring::turnTo(fromAngle, kHandleSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(DetachedAngle);

    legs.go(closed, turning).held().beyond(0.05f);
    legs.go(turning, closed).below(0.04f).orFree().sound(soundDown);
    legs.go(turning, drawn).held().atEnd().orOnwards().sound(soundUp).then([this] {
        catchUp(normalised(alongPath(AttachedBounds1)) * std::exchange(pulled, 0.0f));
    });
    legs.go(drawn, turning).held().atStart().orOnwards().then([this] {
        // A hand that pushes it home aslant has already gone the handle's way down, or some of it.
        const Vec3 down = seenWay(leverWay(toAngle, fromAngle));
        catchUp(down * std::max(glm::dot(drag(), down), 0.0f));
    });
    legs.go(drawn, comingOut).atEnd().when(!isStopped).then([this] {
        if (stop && stop->touchedDown) stop->ToggleTouchToOther(this);
    });
    legs.go(comingOut, drawn).held().atStart();
    legs.drawnOff(comingOut, soundOut, soundIn);
}

float TurnBolt::getLift() const {
    return AttachedPhase == closed ? clamp01(getFromToAnglePercentRotation(kAlongBore)) : 1;
}

bool TurnBolt::isAgainstStop() const {
    constexpr float kTouching = 1e-3f;
    return AttachedPhase == drawn && std::abs(getOpenPercent() - portStop) < kTouching && obstructedWhen();
}

bool TurnBolt::isPortOpen() const {
    constexpr float kTouching = 1e-3f;
    if (foundIn() != drawn) return foundIn() != closed;
    return getInCurrentBoundsPercentPosition(AttachedBounds1) > portStop - kTouching;
}

float TurnBolt::getOpenPercent() const {
    if (foundIn() != drawn) return foundIn() == closed ? 0 : 1;
    return clamp01(getInCurrentBoundsPercentPosition(AttachedBounds1));
}

void TurnBolt::Fire() {
    fireShakerObj->Kick();
}

void TurnBolt::afterOnUpdate() {
    if (way().current().number == turning && touchedDown) {
        liftWithPull();
    } else {
        pulled = 0;
    }
    DetailDetachable::afterOnUpdate();
    const bool wasFree = !std::exchange(wasAgainstStop, isAgainstStop());
    if (wasFree && wasAgainstStop) soundCtrl->PlaySound(soundOnStop);
    // It is a hand that closes it, though one may only just have put it in.
    if (AttachedPhase == drawn && !touchedDown) way().staysHere();
}

// A hand that already draws the bolt back lifts the handle the rest of the way.
void TurnBolt::liftWithPull() {
    constexpr float kTurn = 4;       // of its turn, for each unit of the pull
    constexpr float kRaised = 0.2f;  // so far it has to go up before: a mere pull opens nothing
    const float pull = pushAlong(alongPath(AttachedBounds1));
    pulled = std::max(pulled + pull, 0.0f);
    if (getLift() > kRaised && pull > 0)
        setFromToAnglePercentRotation(kAlongBore, clamp01(getLift() + pull * kTurn));
}

// ---- Bolt stop ----

void BoltStop::describe(Legs& legs) {
    constexpr float kSpeed = 90;
    legs.leg(closed)
        .named("closed")
        .lever(axis, fromAngle, toAngle)
        .whileHeld(Spring::turnTo(toAngle, kSpeed))
        .spring(Spring::turnTo(restAngle, kSpeed));
    legs.leg(open).named("open").lever(axis, fromAngle, toAngle).whileHeld(Spring::turnTo(toAngle, kSpeed));
    legs.go(closed, open).held().beyond(0.8f).anyPush();
    legs.go(open, closed).notHeld().anyPush();
}

bool BoltStop::isDrawn(const Object* path) const {
    return touchedDown && state == open && draggedBy() > kHandDraws && pushAlong(alongPath(path)) > 0;
}

void BoltStop::afterOnUpdate() {
    const bool isPassing = bolt->AttachedPhase == TurnBolt::comingOut;
    if (isPassing && touchedDown) ToggleTouchToOther(bolt);
    const float aside =
        isPassing ? curveOnBolt.at(bolt->getInCurrentBoundsPercentPosition(bolt->AttachedBounds2)) : 0;
    restAngle = glm::mix(fromAngle, toAngle, aside);
    DetailFixed::afterOnUpdate();
}

// ---- What rides on it ----

namespace {

// How it is turned from where its handle is down. Out of the weapon that stays as it was with the handle up.
Quat turnOf(const TurnBolt& bolt) {
    const Vec3 turned = bolt.isOff() ? bolt.toAngle : bolt.object->localEuler();
    return glm::inverse(fromEuler(bolt.fromAngle)) * fromEuler(turned);
}

}  // namespace

void MovesWithBolt::follow() {
    const float gone = curve.at(bolt->getLift() + bolt->getOpenPercent());
    if (moveBoundsObj) setInCurrentBoundsPercentPosition(gone);
    if (fromAngle != toAngle) setFromToAnglePercentRotation(gone);
}

void UprightOnBolt::follow() {
    object->setLocalRotation(glm::inverse(turnOf(*bolt)));
}

void TurnsWithBolt::follow() {
    object->setLocalRotation(turnOf(*bolt));
}
