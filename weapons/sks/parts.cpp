#include "weapons/sks/parts.h"

COMPONENT(sksLowered);
COMPONENT(sksPusher);
COMPONENT(sksCoverLever);
COMPONENT(sksTubeLever);
COMPONENT(sksBayonet);

void sksLowered::describe(Legs& legs) {
    constexpr float kFallsShut = 180;
    HingedPart::describe(legs);
    legs.also(closed, lifted).when(later(isFree));
    legs.also(lifted).spring(Spring::turnTo(toAngle, kFallsShut));
}

bool sksCoverLever::isOut() const {
    constexpr float kNearly = 0.95f;
    if (way().isForetold()) return way().current().number == open;  // there it slides out
    return getInCurrentBoundsPercentPosition(OutBounds) > kNearly;
}

void sksCoverLever::describe(Legs& legs) {
    constexpr float kPushedIn = 0.7f, kLocking = 0.35f, kOpening = 0.9f;  // of its turn
    LockLever::describe(legs);
    pushedInAngle = glm::mix(fromAngle, toAngle, kPushedIn);
    lockingAngle = glm::mix(fromAngle, toAngle, kLocking);
    openingAngle = glm::mix(fromAngle, toAngle, kOpening);
    legs.leg(pushedIn)
        .named("pushedIn")
        .turning(fromAngle, toAngle)
        .pose(pushedInAngle)
        .spring(Spring::turnTo(pushedInAngle, 180));
    legs.go(pushedIn, locked).held().turnedShortOf(lockingAngle).orClicked().letGo().sound(soundToggle);
    legs.go(pushedIn, open).held().turnedTo(openingAngle).letGo().sound(soundToggle);
}

void sksCoverLever::slideHome() {
    if (state == open) way().take(pushedIn);
}

void sksCoverLever::afterOnAllAttach() {
    LockLever::afterOnAllAttach();
    setInCurrentBoundsPercentPosition(0, OutBounds);
}

void sksCoverLever::afterOnAllDetach() {
    LockLever::afterOnAllDetach();
    setInCurrentBoundsPercentPosition(1, OutBounds);
}

void sksCoverLever::afterOnUpdate() {
    constexpr float kStep = 0.1f;
    LockLever::afterOnUpdate();
    const float wanted = state == open && !touchedDown ? 1 : 0;
    const float now = getInCurrentBoundsPercentPosition(OutBounds);
    setInCurrentBoundsPercentPosition(moveTowards(now, wanted, kStep), OutBounds);
}
