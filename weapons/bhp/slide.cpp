#include "weapons/bhp/slide.h"

#include <algorithm>
#include <cmath>

COMPONENT(bhpSlide);

void bhpSlide::describe(Legs& legs) {
    constexpr float kMeant = 0.04f;
    RailSlide::describe(legs);
    const Condition isSafe = is(safety, FireSelector::safe);
    const Condition isOver([this] { return way().isForetold() || isOverNotch(); },
                           "its notch must be over the safety");
    legs.leg(notched)
        .countsAs(inside)
        .named("notched")
        .along(AttachedBounds)
        .pose(fromAngle)
        .frontStop(takeDownMark, {})
        .spring(Spring::toStart(springSpeed).slowed());

    legs.go(inside, notched)
        .held()
        .push(Z)
        .when(isOver)
        .when({[this] { return way().isForetold() || pushedUp > kMeant; }, "the hand must push it up"})
        .letGo()
        .sound(soundNotch)
        .then([this] {
            setInCurrentBoundsPercentPosition(std::max(getOpenPercent(), takeDownMark));
            safety->way().take(FireSelector::safe);
        });
    // The hand that has held it back for the safety lets it go: only resting in the notch it frees its stop.
    legs.go(inside, notched).anyPush().when(isOver).when(isSafe).then([this] { onTouchUp(); });
    legs.go(notched, inside).anyPush().when(!isSafe);
}

void bhpSlide::afterOnUpdate() {
    RailSlide::afterOnUpdate();
    constexpr float kRises = 0.3f;  // so steeply a hand may go that still draws
    const Vec3 push = getLocalMoveDirection();
    const bool isThere = touchedDown && isOverNotch();
    pushedUp = isThere ? std::max(0.0f, pushedUp + push.z - kRises * std::abs(push.x)) : 0;
}
