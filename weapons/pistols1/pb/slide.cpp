/*
 * Moves the slide, its lever, the recoil spring and the trigger guard, each of which reads the
 * others' phases. To come off, the slide goes from inside through lifting and slidingOff to loose,
 * and the way back runs through the same legs. It can be lifted only with a bare barrel, an open
 * guard and the lever out. The spring acts on it only through a seated lever and a latched grip.
 */
#include "weapons/pistols1/pb/slide.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/pb/game.h"

COMPONENT(pbSlide);
COMPONENT(pbSlidePusher);
COMPONENT(pbRecoil);
COMPONENT(pbTriggerGuard);

// ---- Slide ----

void pbSlide::describe(Legs& legs) {
    Slide::describe(legs);
    legs.leg(lifting).named("lifting").along(LiftBounds).tilting(1, fromAngle, toAngle);
    legs.leg(slidingOff).named("slidingOff").along(OffBounds).pose(toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    const auto isBarrelBare = [this] { return weapon().isBarrelBare(); };
    legs.go(inside, lifting).held().atEnd().when([this] { return canLift(); }).sound(soundOut1);
    legs.go(lifting, inside).atStart().posed().sound(soundIn2);
    legs.go(lifting, slidingOff).atEnd();
    legs.go(slidingOff, lifting).atStart();
    legs.go(slidingOff, loose).atEnd().sound(soundOut2);
    // Placed at 0.95, just short of the end, where the leg above would let it go again.
    legs.go(loose, slidingOff).held().overZone().when(isBarrelBare).placed(0.95f).sound(soundIn1);
}

bool pbSlide::canLift() const {
    return weapon().isBarrelBare() && weapon().triggerGuardObj->isOpen() &&
           weapon().slidePusherObj->AttachedPhase == loose;
}

void pbSlide::Fire() {
    weapon().silencerObj->DetachByFire();
    Slide::Fire();
}

void pbSlide::endRecoil() {
    Slide::endRecoil();
    // With nothing to stop it at the rear, a recoiling slide runs on into the lifting leg.
    if (canLift()) overrun(lifting, 0.2f);
}

// The whole chain must be in place: grip latched, lever seated and spring home. If one is missing,
// the slide is not sprung.
bool pbSlide::isSprung() const {
    return isWorking() && weapon().gripObj->isLatched() && weapon().slidePusherObj->AttachedPhase == 0 &&
           weapon().recoilObj->AttachedPhase == 0;
}

void pbSlide::afterOnUpdate() {
    Slide::afterOnUpdate();
    // Comes after the base update, so that the limit holds for the position it has set.
    if (isWorking() && weapon().safetyObj->state == DecockingSafety::on)
        keepInBounds(AttachedBounds, OnSafetyPoint);
    // At most kFrameTime of way in each pass, which is one unit a second.
    if (isWorking() && !isFireback && weapon().slidePusherObj->AttachedPhase == pbSlidePusher::halfOut)
        object->setPosition(moveTowards(object->position(), OnPusherDetachPoint->position(), kFrameTime));
    // The striker goes forward only when the hammer is down and the slide is on its normal travel.
    strikerObj->setInCurrentBoundsPercentPosition(weapon().hammerObj->isDown() && isWorking() ? 1 : 0);
}

// ---- Lever ----

void pbSlidePusher::describe(Legs& legs) {
    constexpr float kSpeed = 0.25f;
    const auto isSafetyOff = is(weapon().safetyObj, DecockingSafety::off);
    legs.leg(seated)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(kSpeed))
        .spring(Spring::toStart(kSpeed));
    // Let go here, it returns at 0.5 units a second, twice the speed of the seated leg.
    legs.leg(halfOut)
        .named("halfOut")
        .along(PreAttachedBounds)
        .pose(toAngle)
        .spring(Spring::toStart(2 * kSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // Enters the next leg at 0.05, a little past the start, where it would fall back to seated.
    legs.go(seated, halfOut).held().atEnd().when(isSafetyOff).placed(0.05f).sound(soundOut1);
    legs.go(halfOut, seated).atStart().letGo().sound(soundIn2);
    legs.go(halfOut, loose).held().atEnd().sound(soundOut2);
    legs.go(loose, halfOut)
        .held()
        .overZone()
        .when(isSafetyOff)
        .when([this] { return weapon().gripObj->AttachedPhase == loose && weapon().slideObj->isWorking(); })
        .placed(0.95f)
        .sound(soundIn1);
}

void pbSlidePusher::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == seated && weapon().slideObj->isWorking())
        turnPointTowards(tipPoint, LookToPoint->position());
}

// ---- Recoil spring ----

void pbRecoil::afterOnUpdate() {
    RailPart::afterOnUpdate();
    // Without the full chain of isSprung() the plunger stays out, however far the slide is open.
    const bool isPressed = weapon().slideObj->isWorking() && weapon().slideObj->isSprung();
    plungerObj->setInCurrentBoundsPercentPosition(isPressed ? weapon().slideObj->getOpenPercent() : 0);
}

// ---- Trigger guard ----

void pbTriggerGuard::describe(Legs& legs) {
    // Both legs turn through the same range and differ in where the spring brings the guard to
    // rest.
    legs.leg(closed)
        .named("closed")
        .turning(fromAngle, toAngle)
        .pose(toAngle)
        .spring(Spring::turnTo(toAngle, 270));
    legs.leg(opened)
        .named("opened")
        .turning(fromAngle, toAngle)
        .pose(openedAngle)
        .spring(Spring::turnTo(openedAngle, 180));
    legs.go(closed, opened).held().atStart().letGo().sound(soundOpen);
    // The gas tube stands in its way until it is turned home, and so does the slide while it is lifted.
    legs.go(opened, closed)
        .held()
        .beyond(0.6f)
        .when([this] {
            // Only a tube on its rail blocks the guard; a locked one and a loose one both let it
            // close.
            return weapon().gasTubeObj->AttachedPhase != TurnedPart::onRail &&
                   weapon().slideObj->AttachedPhase != pbSlide::lifting;
        })
        .letGo()
        .sound(soundClose);
}

// A stripped pistol begins with the guard open, as the gas tube needs it to go on. The angle is
// set along with the state so that the two agree.
void pbTriggerGuard::afterOnAllDetach() {
    beginOn(opened);
    object->setLocalEuler(openedAngle);
}
