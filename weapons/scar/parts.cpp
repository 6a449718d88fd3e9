/*
 * Defines how the rifle's own parts move. The describe() functions lay out legs, the stretches a
 * part can travel, and the conditions for going from one to the next. The update hooks keep what a
 * single frame can't show: whether the spring is still driving the carrier home, and whether the
 * piston is still following a shot. Those flags are then read by the conditions and drives set up
 * in describe().
 */
#include "weapons/scar/parts.h"

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"

COMPONENT(scarLower);
COMPONENT(scarRecoil);
COMPONENT(scarSlideHandler);
COMPONENT(scarPiston);
COMPONENT(scarStockCheek);

void scarLower::describe(Legs& legs) {
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(tipping).named("tipping").along(PreAttachedBounds).tilting(1, fromAngle, toAngle);
    legs.leg(slidingOff).named("slidingOff").along(PreDetachedBounds).pose(toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // Tipping starts at 0.3 of its leg, above the 0.2 below which the lower receiver goes back to
    // its seat. Placed at 0.1, it would return at once.
    legs.go(seated, tipping).held().push(-Z).placed(0.3f).sound(soundOut1);
    legs.go(tipping, seated).held().below(0.2f).placed(1).letGo().sound(soundIn2);
    legs.go(tipping, slidingOff).held().atEnd();
    legs.go(slidingOff, tipping).held().atStart();
    legs.drawnOff(slidingOff, soundOut2, soundIn1);
}

// ---- Recoil spring ----

void scarRecoil::describe(Legs& legs) {
    LatchedPart::describe(legs);
    const Condition isPushedOut([this] { return isPressed(); }, "it is pushed out");
    legs.also(unlatched).spring(Spring::toEnd(2).when(isPushedOut));
    legs.go(latched, unlatched)
        .notHeld()
        .anyPush()
        .when(isPushedOut && !Condition([this] { return drivesHome; }, "it drives the carrier home"))
        .placed(0.1f)
        .sound(soundClipOut1);
}

void scarRecoil::afterOnUpdate() {
    LatchedPart::afterOnUpdate();
    // Put in with the carrier at 100%, the spring is pressed before it latches, so the flag is set
    // and then keeps itself. When the carrier falls to 80% the flag clears; drawn back again, the
    // carrier meets a latched spring and pushes it out.
    drivesHome = isPressed() && (drivesHome || !isLatched());
}

bool scarRecoil::isPressed() const {
    constexpr float kPressed = 0.8f;
    return boltCarrier->isInside() && boltCarrier->getOpenPercent() > kPressed;
}

// ---- Charging handle ----

void scarSlideHandler::afterOnStart() {
    BoltHandle::afterOnStart();
    // Both sides are saved here because choose() overwrites AttachedBounds and fromAngle, and the
    // first side would be lost.
    bounds[0] = AttachedBounds;
    bounds[1] = otherBounds;
    angles[0] = fromAngle;
    angles[1] = otherAngle;
}

void scarSlideHandler::choose(bool isOther) {
    AttachedBounds = bounds[isOther];
    fromAngle = angles[isOther];
}

void scarSlideHandler::afterOnUpdate() {
    // The side is chosen only while the handle is off, so turning the rifle over later does not
    // move a fitted handle.
    if (isOff()) choose(game->rootDetail->isFlipped);
    BoltHandle::afterOnUpdate();
}

// ---- Gas piston ----

void scarPiston::describe(Legs& legs) {
    legs.leg(seated)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .driven([this] { return getStroke(); }, [this] { return goesAlong; })
        .spring(Spring::toStart(1));
    legs.leg(comingOut).named("comingOut").along(PreAttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const Condition isFree = off(regulator);
    legs.go(seated, comingOut).held().atStart().when(isFree);
    legs.go(comingOut, seated).held().atStart().letGo();
    legs.drawnOff(comingOut, soundOut, soundIn).when(isFree);
}

float scarPiston::getStroke() const {
    const auto length = [](const Object* path) {
        return glm::distance(path->position(), path->child(0)->position());
    };
    // Turns the carrier's share into the piston's, so that both cover the same distance. With
    // paths of 0.1 and 0.05, a carrier 25% open has gone 0.025, which is 50% for the piston.
    return slide->getOpenPercent() * length(slide->AttachedBounds) / length(AttachedBounds);
}

void scarPiston::Fire() {
    // A piston out of its seat passes nothing on, so the carrier stays where it is.
    if (AttachedPhase != seated) return;
    goesAlong = true;
    slide->Fire();
}

void scarPiston::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    // Just after a shot the carrier may still stand closed; isFireback keeps that from being taken
    // for its return.
    if (!goesAlong || slide->isFireback || !slide->isOnFirePosition()) return;
    goesAlong = false;
    if (AttachedPhase != seated || !regulator->isOff()) return;
    // The leg is changed first, since the position that follows is a share of the current one.
    way().take(comingOut);
    setInCurrentBoundsPercentPosition(knockedOut);
}
