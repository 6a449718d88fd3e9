#include "core/mechanisms/furniture/sliding_stock.h"

#include "engine/scene/scene.h"

COMPONENT(SlidingStock);

void SlidingStock::afterOnAllAttach() {
    state = startPlace;
    setInCurrentBoundsPercentPosition(placeAt(state));
    soundCtrl->setCanPlay(soundRelease, false);
}

void SlidingStock::afterOnUpdate() {
    constexpr float kSpeed = 2;         // of its travel, for each second
    constexpr float kLeverSpeed = 180;  // degrees for each second
    const float travel = getInCurrentBoundsPercentPosition();
    if (touchedDown) {
        deltaMove(fromAngle);
        state = static_cast<int>(roundEven(travel * static_cast<float>(places - 1)));
        soundCtrl->tryPlaySound(soundPush);
        soundCtrl->setCanPlay(soundRelease, true);
    } else {
        setInCurrentBoundsPercentPosition(moveTowards(travel, placeAt(state), kSpeed * kFrameTime));
        soundCtrl->setCanPlay(soundPush, true);
        if (std::abs(travel - placeAt(state)) < 0.01f) soundCtrl->tryPlaySound(soundRelease);
    }
    if (lockObj)
        lockObj->SpringRotate(kLeverSpeed * kFrameTime, touchedDown ? lockObj->toAngle : lockObj->fromAngle);
}
