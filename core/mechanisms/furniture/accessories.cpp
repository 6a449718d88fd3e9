#include "core/mechanisms/furniture/accessories.h"

#include <algorithm>

#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(MuzzleDevice);
COMPONENT(RailSight);
COMPONENT(ClampedSight);
COMPONENT(SnapOnPart);

void Accessory::onAllDetach() {
    beginOnOrOff(isOnAtStart && !isStrippedOff);
}

void Accessory::onAllAttach() {
    beginOnOrOff(isOnAtStart);
}

void Accessory::beginOnOrOff(bool startsOn) {
    if (startsOn) {
        beginOn(0);
    } else {
        DetailDetachable::onAllDetach();
    }
}

void MuzzleDevice::describe(Legs& legs) {
    Leg& thread = legs.leg(onThread)
                      .named("attached")
                      .along(AttachedBounds)
                      .tilting(0, fromAngle, toAngle)
                      .whileHeld(Spring::toEnd(speed))
                      .clicking(nullptr, nullptr, soundOut);
    if (!SlideBounds) thread.spring(flight());
    thread.spring(Spring::toStart(speed));
    if (SlideBounds) legs.leg(unscrewed).named("unscrewed").along(SlideBounds).pose(toAngle).spring(flight());
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    if (!SlideBounds) {
        legs.go(onThread, loose).atEnd().sound(soundOut);
        legs.go(loose, onThread).overZone().when(off(other)).placed(1).letGo().sound(soundIn);
        return;
    }
    legs.go(onThread, unscrewed).held().atEnd().placed(0.1f).sound(soundOut);
    legs.go(unscrewed, onThread).held().atStart().placed(1).letGo().sound(soundIn);
    legs.go(unscrewed, loose).atEnd();
    legs.go(loose, unscrewed).held().overZone().when(off(other)).placed(0.95f);
}

void MuzzleDevice::onShot() {
    const bool isLoose =
        SlideBounds ? AttachedPhase == unscrewed : isScrewedOn() && !standsAt(AttachedBounds);
    if (!isLoose) return;
    blowOff();
    onTouchUp();
}

Vec3 RailSight::away() const {
    // Where the axes of a cover lean they lead along the rail, too.
    const Vec3 up = object->parent()->rotation() * (isBelow ? -Z : Z);
    const Vec3 along = normalised(alongPath(AttachedBounds));
    return normalised(up - along * glm::dot(up, along));
}

void RailSight::check(const Complaint& report) {
    constexpr float kAslant = 0.7f;  // the axes of a cover lean by up to 40 degrees
    Accessory::check(report);
    // Led off it by a slow hand, it would stay in the air.
    if (std::abs(glm::dot(normalised(alongPath(AttachedBounds)), object->parent()->forward())) > kAslant)
        report("'AttachedBounds' has to lead along the rail");
}

void RailSight::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    Accessory::onTouchDown(touch_position, pivot_point, touchIndex);
    if (isOn()) soundCtrl->PlaySound(soundScrew);
}

void RailSight::onTouchUp() {
    if (touchedDown && isOn()) soundCtrl->PlaySound(soundScrew);
    Accessory::onTouchUp();
}

void RailSight::describe(Legs& legs) {
    constexpr float kQuickPush = 0.9f;  // units a second
    legs.leg(0).named("attached").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    const Vec3 push = isBelow ? -Z : Z;
    const Condition isJerked(
        [this] {
            const float passesASecond = static_cast<float>(game->UpdateMultiplier) / kFrameTime;
            const float pulled = pushAlong(away()) * passesASecond;
            return pulled > kQuickPush || way().isForetold();  // a hand can do that
        },
        "it must be pulled off quickly");
    legs.go(0, loose).held().push(push).when(isJerked).sound(soundOut);
    legs.go(loose, 0).overZone().push(-push).when(off(other)).placed(0).sound(soundIn);
}

void RailSight::afterOnUpdate() {
    constexpr float kMost = 4;        // millimetres
    constexpr float kFollows = 0.2f;  // of the way that the hand goes
    constexpr float kSpeed = 0.5f;
    if (isOn()) setInCurrentBoundsPercentPosition(shareOfPath(AttachedBounds, getPivot()), AttachedBounds);
    DetailDetachable::afterOnUpdate();
    if (isOn()) {
        const float pulled = touchedDown ? kFollows * glm::dot(drag(), seenWay(away())) : 0;
        const float wanted = glm::clamp(pulled, 0.0f, kMost / object->scene().scale);
        lifted = moveTowards(lifted, wanted, kSpeed * kFrameTime);
        object->setPosition(getPivot() + away() * lifted);
    }
    for (DetailController* screw : screws)
        screw->SpringRotate(720 * kFrameTime, isOn() && !touchedDown ? screw->fromAngle : screw->toAngle);
}

void ClampedSight::describe(Legs& legs) {
    const Condition isFree(
        [this] { return isLeverOpen() || way().isForetold(); },  // a hand that takes it opens that first
        "its lever must be open");
    legs.leg(clamped)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .rearStop(kHome, !isFree)
        .spring(Spring::toStart(1));
    legs.leg(onRail).named("onRail").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(clamped, onRail).held().beyond(0.01f).when(isFree).placed(0.1f);
    legs.go(onRail, clamped).below(0.05f).placed(0).letGo();
    legs.slidesOff(onRail, soundOut, soundIn);
}

void ClampedSight::afterOnUpdate() {
    const bool isShut = AttachedPhase == clamped && !touchedDown;
    LockObj->SpringRotate(360 * kFrameTime, isShut ? LockObj->fromAngle : LockObj->toAngle);
    // A hand that goes ahead while that opens doesn't draw the sight off by it.
    if (touchedDown && AttachedPhase == clamped && !isLeverOpen()) leadAnew();
    DetailDetachable::afterOnUpdate();
}

bool ClampedSight::isLeverOpen() const {
    return same(LockObj->object->localRotation(), fromEuler(LockObj->toAngle));
}

void SnapOnPart::describe(Legs& legs) {
    legs.leg(0)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(0.3f))
        .clicking(soundSeat, nullptr, soundUnseat);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.drawnOff(0, soundOut, soundIn).placed(0.99f).letGo();
}
