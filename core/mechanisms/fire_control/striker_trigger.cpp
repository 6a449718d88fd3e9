/*
 * Gives the striker its questions at the start: whether the pull lets it go and, on a pistol, how
 * far the pull draws it back. In each update Trigger first moves the part and renews
 * triggeredPercent; from that and the bolt the cut-off is settled, and the sear then takes its
 * state from the striker. On a pistol the place where the finger lands also decides whether the
 * blade is pressed, and so how far the trigger can go.
 */
#include "core/mechanisms/fire_control/striker_trigger.h"

#include "engine/scene/scene.h"

COMPONENT(SearTrigger);
COMPONENT(StrikerTrigger);

// ---- Any weapon's ----

void SearTrigger::afterOnStart() {
    Trigger::afterOnStart();
    // Only a default: a condition that the striker was given before stays.
    if (!striker->isUnderSear.isSaid()) striker->isUnderSear = !off(&slide->part());
    striker->releasedWhen = [this] { return isReleasing(); };
}

void SearTrigger::afterOnAllAttach() {
    Trigger::afterOnAllAttach();
    isDisconnected = false;
    sear = free;
}

int SearTrigger::standing() const {
    if (!striker->way().isForetold()) return sear;
    return striker->isHeldBySear() ? holding : free;
}

int SearTrigger::stopsOnWayTo(int leg) const {
    const bool isSlideOpen = slide->isInside() && !slide->isOnFirePosition();
    return Trigger::stopsOnWayTo(leg) + (leg == pulled && striker->isHeldBySear() && isSlideOpen);
}

Vec3 SearTrigger::limitAngle() const {
    return isStopped() && safetyAngle != kNoAngle ? safetyAngle : fromAngle;
}

bool SearTrigger::isReleasing() const {
    // Else the striker would follow the closing bolt, and have no way to fall.
    const bool isTooEarly = isAutomatic() && !slide->isOnFirePosition();
    const bool isConnected = !isDisconnected && !isStopped() && connectedWhen();
    // The comparison is strict: with releasePull at 0.9 a pull of exactly 0.9 lets nothing go yet.
    return triggeredPercent > releasePull && isConnected && !isTooEarly;
}

void SearTrigger::afterOnUpdate() {
    Trigger::afterOnUpdate();
    const bool isPulled = triggeredPercent >= connectsBelow;
    // Outside automatic fire, a bolt that cuts it off at a pull of 0.5 leaves it disconnected even
    // after closing. It connects again only below 0.2, and only once the bolt no longer cuts it
    // off.
    if (isCutOff() && !isAutomatic()) {
        isDisconnected |= isPulled;
    } else if (isDisconnected && (!isPulled || isAutomatic())) {
        isDisconnected = false;
        soundCtrl->PlaySound(soundConnect);
    }
    const Sear before = sear;
    sear = striker->isCocked ? holding : free;
    if (sear != before) reached(before);
}

// ---- A pistol's ----

void StrikerTrigger::afterOnStart() {
    SearTrigger::afterOnStart();
    striker->drawnBack = [this] {
        return striker->isCocked && !isDisconnected ? draws * triggeredPercent : 0.0f;
    };
}

void StrikerTrigger::afterOnAllAttach() {
    SearTrigger::afterOnAllAttach();
    object->setLocalEuler(fromAngle);
    isBladePressed = true;
}

void StrikerTrigger::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    constexpr float kOnItsFace = 0.01f;
    const Collider* beside = object->get<Collider>(1);
    // Within 0.01 of the second collider the finger misses the blade; without that collider each
    // touch presses it.
    isBladePressed =
        !beside || glm::distance(beside->bounds().nearestPoint(pivot_point), pivot_point) > kOnItsFace;
    Trigger::onTouchDown(touch_position, pivot_point, touchIndex);
}

Vec3 StrikerTrigger::limitAngle() const {
    const bool isBladeOut = blockedAngle != kNoAngle && !isBladePressed;
    // With blockedAngle.y at 10, a trigger at 9.5 is stopped, but one already at 9 or less is past
    // the block and goes on.
    const bool isStopped = isBladeOut && object->localEuler().y > blockedAngle.y - 1;
    return isStopped ? blockedAngle : SearTrigger::limitAngle();
}

void StrikerTrigger::afterOnUpdate() {
    SearTrigger::afterOnUpdate();
    if (!triggerBladeObj) return;
    const bool isIn = triggeredPercent >= connectsBelow || (touchedDown && isBladePressed);
    triggerBladeObj->SpringRotate(360 * kFrameTime,
                                  isIn ? triggerBladeObj->toAngle : triggerBladeObj->fromAngle);
}

void StrikerTrigger::check(const Complaint& report) {
    SearTrigger::check(report);
    if (triggerBladeObj && triggerBladeObj->fromAngle.y < triggerBladeObj->toAngle.y)
        report("its blade is out at 'fromAngle', and pressed in at 'toAngle'");
}
