#include "weapons/sks/parts.h"

COMPONENT(sksLowered);
COMPONENT(sksPusher);
COMPONENT(sksCoverLever);
COMPONENT(sksTubeLever);
COMPONENT(sksBayonet);

void sksLowered::describe(Legs& legs) {
    constexpr float kFallsShut = 180;
    HingedPart::describe(legs);
    const Condition mayMove([this] { return isFree(); }, "something else holds it");
    legs.also(closed, lifted).when(mayMove);
    legs.also(lifted).spring(Spring::turnTo(toAngle, kFallsShut));
}

bool sksCoverLever::isOut() const {
    constexpr float kNearly = 0.95f;
    return getInCurrentBoundsPercentPosition(moveBoundsObj) > kNearly;
}

void sksCoverLever::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    LockLever::onTouchDown(touch_position, pivot_point, touchIndex);
    staysIn = false;
}

void sksCoverLever::afterOnAllAttach() {
    LockLever::afterOnAllAttach();
    staysIn = false;
    setInCurrentBoundsPercentPosition(0, moveBoundsObj);
}

void sksCoverLever::afterOnAllDetach() {
    LockLever::afterOnAllDetach();
    staysIn = false;
    setInCurrentBoundsPercentPosition(1, moveBoundsObj);
}

void sksCoverLever::afterOnUpdate() {
    constexpr float kStep = 0.1f;
    LockLever::afterOnUpdate();
    const float wanted = state == open && !touchedDown && !staysIn ? 1 : 0;
    const float now = getInCurrentBoundsPercentPosition(moveBoundsObj);
    setInCurrentBoundsPercentPosition(moveTowards(now, wanted, kStep), moveBoundsObj);
}
