#include "core/mechanisms/action/slide.h"

#include <algorithm>

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(Slide);

void Slide::describe(Legs& legs) {
    travelLeg(legs, 0).named("attached");
}

Leg& Slide::travelLeg(Legs& legs, int number) {
    constexpr float kCreep = 0.3f;
    const float relaxed = homeSpeed > 0 ? homeSpeed / springSpeed : 0.5f;
    // Without its spring it stays where it is left; a little open it would look as if it were shut.
    const auto isNearlyShut = [this] {
        constexpr float kNearly = 0.09f;
        return isWorking() && getOpenPercent() < kNearly;
    };
    return legs.leg(number)
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(recoilSpeed).slowed().when([this] { return isFireback; }))
        .spring(Spring::toStart(springSpeed).slowed().relaxingTo(relaxed).when([this] { return isSprung(); }))
        .spring(Spring::toStart(kCreep).when(isNearlyShut))
        .clicking(soundForward, soundBack);
}

float Slide::getOpenPercent() const {
    return isInside() ? getInCurrentBoundsPercentPosition(AttachedBounds) : 1;
}

bool Slide::isBehindSlideStop() const {
    constexpr float kTouching = 1e-4f;  // it may rest on the stop
    const Vec3 backwards = normalised(alongPath(AttachedBounds));
    return glm::dot(way().position() - OnSlideStopPoint->position(), backwards) >= -kTouching;
}

void Slide::PushByForwardAssist(float share) {
    if (isInside()) setInCurrentBoundsPercentPosition(std::max(0.0f, getOpenPercent() - share));
}

void Slide::afterOnUpdate() {
    const float before = getOpenPercent();
    if (isFireback && touchedDown) onTouchUp();  // no hand holds it against a shot
    DetailDetachable::afterOnUpdate();
    isFireback &= isInside();
    if (!isInside()) return;
    if (isFireback && gas() < 1) {
        const float travel = glm::distance(AttachedBounds->position(), AttachedBounds->child(0)->position());
        const float step = recoilSpeed * gas() * kFrameTime * game->TimeScale / travel;
        setInCurrentBoundsPercentPosition(std::min(getOpenPercent(), before + step), AttachedBounds);
    }
    if (isHeldOpen) pushedToEnd(OnSlideStopPoint);
    if (isFireback && way().isAtRearStop()) endRecoil();
}

void Slide::Fire() {
    isFireback = gas() > 0;
    // What no gas drives back has no rear stop to run against: the weapon twitches at once.
    if (!isFireback) fireShakerObj->Kick();
}

void Slide::endRecoil() {
    isFireback = false;
    fireShakerObj->Kick();
}

void Slide::overrun(int leg, float fraction) {
    way().take(leg);
    const Legs::Spot rest = way().spot(way().current(), fraction);
    object->setPosition(rest.position);
    object->setLocalEuler(rest.angles);
}
