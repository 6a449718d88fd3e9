#include "core/mechanisms/takedown/hinged_receiver.h"

COMPONENT(TakeDownPin);
COMPONENT(HingedReceiver);

void TakeDownPin::describe(Legs& legs) {
    legs.leg(closed).named("closed").along(moveBoundsObj).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(open).named("open").along(moveBoundsObj).pose(fromAngle).spring(Spring::toEnd(1));
    legs.go(closed, open).held().letGo().sound(soundOut);
    legs.go(open, closed).held().letGo().sound(soundIn);
}

void TakeDownPin::afterOnAllDetach() {
    if (isOutAtStart) {
        beginOn(open, 1);
    } else {
        beginOn(closed);
    }
}

void HingedReceiver::onAllDetach() {
    if (isOffAtStart) {
        DetailDetachable::onAllDetach();
    } else {
        beginOn(open, 1);
    }
}

void HingedReceiver::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    constexpr float kWide = 0.3f;
    hasSwung = AttachedPhase == open && (hasSwung || way().progress() > kWide);
}

bool HingedReceiver::isStopped() const {
    constexpr float kRounding = 1e-3f;
    return AttachedPhase == open && way().progress() < stopAt + kRounding && stopsWhen();
}

bool HingedReceiver::isBeyondStop() const {
    constexpr float kTouching = 0.02f;
    return AttachedPhase != closed && (AttachedPhase != open || way().progress() > stopAt + kTouching);
}

void HingedReceiver::describe(Legs& legs) {
    const int axis = axisOf(toAngle - fromAngle);
    const auto swinging = [&](Phase is, const char* name, const Vec3& least, const Vec3& most) -> Leg& {
        Leg& leg = legs.leg(is).named(name);
        return axis == 1 ? leg.turning(least, most) : leg.lever(axis, least, most);
    };
    Leg& shut = swinging(closed, "closed", fromAngle, blockedAngle);
    shut.spring(Spring::turnTo(fromAngle, 3600));
    Leg& hanging = swinging(open, "open", preOpenedAngle, toAngle);
    const Question isShortOfRest = [this, axis] {
        const float whole = toAngle[axis] - preOpenedAngle[axis];
        return way().progress() < (restAngle[axis] - preOpenedAngle[axis]) / whole;
    };
    // Let go when it is nearly shut, it goes the rest by itself.
    const auto isNearlyShut = [this] {
        constexpr float kNearlyShut = 0.12f;
        return hasSwung && way().progress() < kNearlyShut && !stopsWhen();
    };
    hanging.spring(Spring::turnTo(preOpenedAngle, 2 * swingSpeed).when(isNearlyShut));
    const auto swings = [this, isNearlyShut] { return swingsOpen() && !isNearlyShut(); };
    if (restAngle == kNoAngle) {
        hanging.spring(Spring::turnTo(toAngle, swingSpeed).when(swings));
    } else {
        hanging.spring(Spring::turnTo(restAngle, swingSpeed).when(swings && isShortOfRest));
    }
    if (stopAngle != kNoAngle) {
        stopAt = (stopAngle[axis] - preOpenedAngle[axis]) / (toAngle[axis] - preOpenedAngle[axis]);
        hanging.frontStop(stopAt, later(stopsWhen));
    }

    legs.go(closed, open).held().beyond(0.9f).placed(0.03f).sound(soundOpen);
    legs.go(open, closed).below(0.01f).when(!later(stopsWhen)).placed(0).letGo().sound(soundClose);
    if (pinBackObj) legs.also(closed, open).when(!is(pinBackObj, TakeDownPin::closed));
    if (!AttachedBounds) return;

    shut.standing(AttachedBounds);
    hanging.standing(AttachedBounds);
    legs.leg(slidingOff).along(AttachedBounds).pose(toAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    Transition& out = legs.go(open, slidingOff).held().beyond(0.99f);
    if (pinFrontObj) out.when(is(pinFrontObj, TakeDownPin::open));
    legs.go(slidingOff, open).held().atStart();
    legs.drawnOff(slidingOff, soundOut, soundIn).placed(0.99f);
}
