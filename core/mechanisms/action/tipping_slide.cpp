#include "core/mechanisms/action/tipping_slide.h"

#include "engine/scene/rigid_body.h"
#include "engine/scene/scene.h"

COMPONENT(TippingSlide);
COMPONENT(TriggerGuard);

// ---- Slide ----

void TippingSlide::describe(Legs& legs) {
    constexpr float kPushed = 3;  // units for each second
    constexpr float kHalf = 0.5f;
    Slide::describe(legs);
    legs.also(inside).fallingHome().rearStop(rearmost,
                                             {[this] { return rearmost < 1; }, "something stands behind it"});
    const auto isPushedOff = [this] { return pushedOffWhen(); };
    const auto isPushedUp = [this] { return pushedOffWhen() && canTip() && travelled() > kHalf; };
    legs.leg(tipping)
        .named("tipping")
        .along(LiftBounds)
        .tilting(1, fromAngle, toAngle)
        .spring(Spring::toEnd(kPushed).when(isPushedUp));
    legs.leg(slidingOff)
        .named("slidingOff")
        .along(OffBounds)
        .pose(toAngle)
        .spring(Spring::toEnd(kPushed).when(isPushedOff));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    legs.go(inside, tipping).held().atEnd().push(Z).when(later(canTip)).sound(soundOut1);
    legs.go(tipping, inside).atStart().posed().sound(soundIn2);
    legs.go(tipping, slidingOff).atEnd().orOnwards().when(later(canTip));
    // The closed guard holds a slide that a shot has thrown off its rails: pushed forward it drops onto them.
    legs.go(tipping, inside).held().onwards().when(!later(canTip)).placed(1).posed().sound(soundIn2);
    legs.go(slidingOff, tipping).atStart().orOnwards();
    legs.go(slidingOff, loose)
        .atEnd()
        .when({[this] { return touchedDown || thrownOffSpeed > 0; }, "a hand or a shot must drive it"})
        .sound(soundOut2)
        .then([this] {
            if (!touchedDown) body()->setVelocity(normalised(moveDelta) * thrownOffSpeed);
        });
    legs.go(loose, slidingOff).held().overZone().placed(0.95f).sound(soundIn1);
}

void TippingSlide::afterOnUpdate() {
    if (isInside() && getOpenPercent() > rearmost) setInCurrentBoundsPercentPosition(rearmost);
    Slide::afterOnUpdate();
}

void TippingSlide::endRecoil() {
    constexpr float kTipped = 0.2f;
    Slide::endRecoil();
    if (canTip()) overrun(tipping, kTipped);
}

// ---- Guard ----

void TriggerGuard::describe(Legs& legs) {
    constexpr float kPast = 0.05f;
    highest = toAngle;
    legs.leg(closed)
        .named("closed")
        .turning(fromAngle, highest)
        .pose(highest)
        .frontStop(blockedAt, !later(mayOpen))
        .spring(Spring::turnTo(highest, 270));
    legs.leg(opened)
        .named("opened")
        .turning(fromAngle, highest)
        .pose(openedAngle)
        .spring(Spring::turnTo(openedAngle, 180));
    const float rest = (openedAngle.y - fromAngle.y) / (toAngle.y - fromAngle.y);
    legs.go(closed, opened).held().below(opensBelow).when(later(mayOpen)).letGo().sound(soundOpen);
    legs.go(opened, closed)
        .held()
        .beyond(rest + kPast)
        .when({[this] { return onSlideAngle != kNoAngle || !isUnderSlide(); },
               "the slide must not be tipped up"})
        .letGo()
        .sound(soundClose);
}

bool TriggerGuard::isUnderSlide() const {
    return slide->AttachedPhase == TippingSlide::tipping;
}

void TriggerGuard::afterOnAllDetach() {
    beginOn(isOpenWhenStripped ? opened : closed);
}

void TriggerGuard::afterOnUpdate() {
    highest = isUnderSlide() && onSlideAngle != kNoAngle ? onSlideAngle : toAngle;
    DetailFixed::afterOnUpdate();
    if (noseReach == 0) return;
    const float lowered = (object->localEuler().y - toAngle.y) / (onSlideAngle.y - toAngle.y);
    slide->keepForwardOf(lowered > 0 && lowered <= 1 ? 1 - noseReach * lowered : 1);
}
