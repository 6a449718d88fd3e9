/*
 * Hangs the trigger out of its place while the guard is open, and moves the retarder's weight,
 * which holds back the next shot of a burst. The weight is struck down whenever the slide opens or
 * closes, then rises to its resting depth; the game asks isUp() before it lets the trigger fire
 * on.
 */
#include "weapons/aps/firing_group.h"

#include "engine/scene/scene.h"
#include "weapons/aps/game.h"

COMPONENT(APS_spusk);
COMPONENT(APS_zamedlitel);

void APS_spusk::afterOnStart() {
    seat = object->localPosition();
}

void APS_spusk::afterOnUpdate() {
    // The hanging pose of the last frame is undone first, because the base works from the
    // trigger's seat; it is put on again below if the guard is still open.
    if (isHanging) {
        object->setLocalPosition(seat);
        object->setLocalEuler(toAngle);
    }
    DoubleActionTrigger::afterOnUpdate();
    barEnd->setInCurrentBoundsPercentPosition(isConnected() ? 0 : triggeredPercent);
    isHanging = weapon().triggerGuardObj->isOpen();
    if (!isHanging) return;
    object->setPosition(hangingPlace->position());
    object->setLocalEuler(hangingAngle);
    rodObj->LookToPointRotate(rodLookTo->position());
}

// ---- Retarder ----

const DetailController* APS_zamedlitel::movesAfter() const {
    return weapon().slideObj;
}

void APS_zamedlitel::afterOnAllAttach() {
    struckTo = 0;
    wasOpen = false;
    setInCurrentBoundsPercentPosition(restingDepth());
}

float APS_zamedlitel::restingDepth() const {
    const TippingSlide& slide = *weapon().slideObj;
    const bool isInBurst = slide.isOnFirePosition() && weapon().safetyObj->state == FireMode::automatic;
    // Only a closed slide on automatic, or no slide at all, lets the weight rise to the top;
    // otherwise it stays at singleDepth and isUp() remains false.
    return isInBurst || !slide.isInside() ? 0 : singleDepth;
}

void APS_zamedlitel::afterOnUpdate() {
    const TippingSlide& slide = *weapon().slideObj;
    const bool isOpen = slide.isInside() && !slide.isOnFirePosition();
    // Opening and closing each strike it once; a slide led by hand sends it only to halfDepth.
    if (isOpen != wasOpen) struckTo = slide.touchedDown ? halfDepth : 1;
    wasOpen = isOpen;

    const float goal = struckTo > 0 ? struckTo : restingDepth();
    const float length = glm::distance(moveBoundsObj->position(), moveBoundsObj->child(0)->position());
    // Speeds are in units, depth is a share of the way, hence the division: 2 units a second over
    // a way of 0.5 covers it four times a second.
    const float step = (struckTo > 0 ? downSpeed : upSpeed) * kFrameTime * game->TimeScale / length;
    const float depth = moveTowards(getInCurrentBoundsPercentPosition(), goal, step);
    setInCurrentBoundsPercentPosition(depth);
    // Arrived at the bottom, it turns back; this counts on moveTowards ending exactly on its goal.
    if (depth == struckTo) struckTo = 0;
}
