#include "weapons/m1909/crane.h"

#include <algorithm>

#include "core/parts/root_detail.h"
#include "engine/scene/scene.h"
#include "weapons/m1909/game.h"

COMPONENT(m1909crane);

void m1909crane::describe(Legs& legs) {
    HingedReceiver::describe(legs);
    const Condition isFree([this] { return isHandDown(); }, "the trigger is pulled");
    stopsWhen = {[this] { return !weapon().cylinderObj->areRoundsSeated(); }, "a round stands out"};
    // By itself only while nothing latches it, and when the latch is drawn.
    legs.also(closed, open).when(off(weapon().coverObj)).when(isFree);
    legs.go(closed, open)
        .anyPush()
        .when(is(weapon().cylLockBtnObj, PushRod::pressed))
        .when(isFree)
        .placed(0.05f)
        .sound(soundOpen);
    legs.go(closed, open)
        .notHeld()
        .anyPush()
        .when(off(weapon().coverObj) && held(weapon().cylinderObj))
        .when({[this] {
                   constexpr float kMostly = 0.7f;
                   return weapon().cylinderObj->headsFor(wayOfCylinder(fromAngle, toAngle)) > kMostly;
               },
               "the hand must lead the cylinder out"})
        .when(isFree)
        .placed(0.05f)
        .sound(soundOpen);
    legs.also(open, closed).when(isFree);
    legs.go(open, closed)
        .notHeld()
        .below(0.01f)
        .when(held(weapon().cylinderObj))
        .when(isFree)
        .placed(0)
        .sound(soundClose);
    // Let go on its way home it goes on by itself.
    legs.also(open).spring(Spring::turnTo(preOpenedAngle, swingSpeed).when([this] { return isBroughtHome; }));
    legs.go(open, closed)
        .notHeld()
        .below(0.01f)
        .when({[this] { return isBroughtHome; }, "a hand must bring it home"})
        .when(isFree)
        .placed(0)
        .sound(soundClose);
    constexpr float kOpen = 0.8f;  // a hand that draws it off trembles, and thereby swings it a little
    legs.also(open, slidingOff).beyond(kOpen).push(-X).when(off(weapon().craneLockObj));
    legs.go(slidingOff, open).notHeld().atStart().anyPush();
    // Turned over, the weapon lies on the open cylinder, and presses it back.
    const Question isLainOn =
        !held(weapon().cylinderObj) && game->isTurnedOver && Question([this] { return !isBroughtHome; });
    legs.also(open).spring(Spring::turnTo(pressedAngle, swingSpeed).when(isLainOn));
    swingsOpen = !held(weapon().cylinderObj) && !isLainOn && Question([this] { return !isBroughtHome; });
}

bool m1909crane::isHandDown() const {
    constexpr float kAtRest = 0.02f;
    // A cocked hammer, which keeps the trigger back, doesn't raise it while the cylinder is out.
    const bool isResting = AttachedPhase == open && !weapon().triggerObj->touchedDown;
    return isResting || weapon().triggerObj->triggeredPercent < kAtRest;
}

void m1909crane::onAttachPhase(int nextPhase) {
    Cylinder& cylinder = *weapon().cylinderObj;
    if (AttachedPhase == closed && nextPhase == open) cylinder.open();
    if (AttachedPhase != open || nextPhase != closed) return;
    cylinder.close();
    cylinder.renewRounds();
    // It pushes the latch aside.
    PushRod& latch = *weapon().cylLockBtnObj;
    if (in(weapon().coverObj)()) latch.setInCurrentBoundsPercentPosition(1);
}

Vec3 m1909crane::wayOfCylinder(Vec3 from, Vec3 to) const {
    const Vec3 arm =
        glm::inverse(object->rotation()) * (weapon().cylinderObj->object->position() - object->position());
    return object->parent()->rotation() * (fromEuler(to) * arm - fromEuler(from) * arm);
}

// Whoever pushes the open cylinder swings it.
void m1909crane::followCylinder() {
    const Cylinder& cylinder = *weapon().cylinderObj;
    if (AttachedPhase != open || touchedDown || !cylinder.touchedDown) return;
    const Vec3 shut = stopsWhen() ? stopAngle : preOpenedAngle;
    const Vec3 way = wayOfCylinder(shut, toAngle);
    const float turned = cylinder.pushAlong(way) / glm::length(way);
    setFromToAnglePercentRotation(0, shut, toAngle,
                                  clamp01(getFromToAnglePercentRotation(0, shut, toAngle) + turned));
}

void m1909crane::noteWhichWay() {
    constexpr float kClosing = 0.2f;  // a hand trembles
    const float now = AttachedPhase == open ? way().progress() : AttachedPhase == closed ? 0 : 1;
    const bool isHeld = touchedDown || weapon().cylinderObj->touchedDown;
    farthest = isHeld && AttachedPhase == open ? std::max(farthest, now) : now;
    if (isHeld) isBroughtHome = now < farthest - kClosing;
    isBroughtHome &= AttachedPhase == open;
}

void m1909crane::afterOnUpdate() {
    HingedReceiver::afterOnUpdate();
    followCylinder();
    noteWhichWay();
    game->rootDetail->makeRoomFor(*this);
}
