/*
 * Lets a held stock slide freely and, once it is let go, draws it to the place it was nearest to.
 * Every pass first moves the lock, whose answer decides whether the hand may turn the stock and
 * then slide it. `state` holds the number of the goal place: written while it slides, read after
 * release.
 */
#include "core/mechanisms/furniture/sliding_stock.h"

#include "engine/scene/scene.h"

COMPONENT(SlidingStock);

// Needs at least two places, as it divides by one less: of 5, place 2 lies at 2 / 4 = 0.5.
float SlidingStock::placeAt(int number) const {
    return static_cast<float>(number) / static_cast<float>(places - 1);
}

// The inverse of `placeAt`: with 5 places a travel of 0.65 gives 2.6, so place 3.
int SlidingStock::placeNear(float travel) const {
    return static_cast<int>(roundEven(travel * static_cast<float>(places - 1)));
}

bool SlidingStock::isTurned() const {
    constexpr float kNearly = 0.1f;  // degrees
    return angleBetween(object->localRotation(), fromEuler(toAngle)) < kNearly;
}

// A lever without a path frees the stock at once; a button must first reach the end of its path.
// It also stays pressed after release until the stock is at its place.
bool SlidingStock::moveLock(bool isAtPlace) {
    constexpr float kLeverSpeed = 180;  // degrees for each second
    constexpr float kButtonSpeed = 12;  // of its way, for each second
    if (!lockObj) return true;
    if (!lockObj->moveBoundsObj) {
        lockObj->SpringRotate(kLeverSpeed * kFrameTime, touchedDown ? lockObj->toAngle : lockObj->fromAngle);
        return true;
    }
    const float goal = touchedDown || !isAtPlace ? 1 : 0;
    const float now = moveTowards(lockObj->travelled(), goal, kButtonSpeed * kFrameTime);
    lockObj->setInCurrentBoundsPercentPosition(now);
    return now == 1;
}

void SlidingStock::afterOnAllAttach() {
    state = startPlace;
    setInCurrentBoundsPercentPosition(placeAt(state));
    // At rest this sound is asked for in every pass, so it stays barred until a hand has really
    // slid the stock.
    soundCtrl->setCanPlay(soundRelease, false);
}

void SlidingStock::afterOnUpdate() {
    constexpr float kSpeed = 2;      // of its travel, for each second
    constexpr float kTurning = 360;  // degrees for each second
    const float travel = getInCurrentBoundsPercentPosition();
    const bool isAtPlace = std::abs(travel - placeAt(state)) < 0.01f;
    const bool isFree = moveLock(isAtPlace);
    if (touchedDown) {
        if (isFree && !isTurned()) SpringRotate(kTurning * kFrameTime, toAngle);
        if (isFree && isTurned()) {
            deltaMove(toAngle);
            state = placeNear(getInCurrentBoundsPercentPosition());
            soundCtrl->setCanPlay(soundRelease, true);
        } else {
            keepHandWaiting();
        }
        soundCtrl->tryPlaySound(soundPush);
    } else {
        setInCurrentBoundsPercentPosition(moveTowards(travel, placeAt(state), kSpeed * kFrameTime));
        soundCtrl->setCanPlay(soundPush, true);
        if (isAtPlace) SpringRotate(kTurning * kFrameTime, fromAngle);
        if (isAtPlace) soundCtrl->tryPlaySound(soundRelease);
    }
}
