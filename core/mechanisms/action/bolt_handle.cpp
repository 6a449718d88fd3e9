#include "core/mechanisms/action/bolt_handle.h"

#include "engine/scene/scene.h"

COMPONENT(BoltHandle);

static constexpr float kNearGap = 0.2f;  // of the bolt's travel

void BoltHandle::describe(Legs& legs) {
    const Condition isAtGap([this] { return isLetThrough() && isNearGap(); },
                            "the bolt must stand at its gap");
    const auto isLedAlong = [this] {  // a hand can also draw it out
        return moveDelta != Vec3(0) && !way().isForetold() && !leadsOut(*this);
    };
    const Condition movesBolt([this, isLedAlong] { return !canPass() || !isNearGap() || isLedAlong(); },
                              "it is not being drawn out at the bolt's gap");
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(drawn).named("drawn").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, seated).held().anyPush().when(movesBolt).placed(0).passTo(bolt);
    legs.go(seated, drawn).held().beyond(0.05f).when(isAtGap);
    legs.go(drawn, seated).below(0.04f).orFree().placed(0).letGo();
    legs.drawnOff(drawn, soundOut, soundIn).when(isAtGap);
}

void BoltHandle::afterOnStart() {
    const Object& travel = *bolt->AttachedBounds;
    gap = glm::distance(GapPoint->position(), travel.position()) /
          glm::distance(travel.child(0)->position(), travel.position());
}

bool BoltHandle::isNearGap() const {
    return bolt->isInside() && std::abs(bolt->getOpenPercent() - gap) < kNearGap;
}

bool BoltHandle::comesUpright() const {
    constexpr float kUpright = 0.9f;
    return std::abs(normalised(alongPath(AttachedBounds)).y) > kUpright;
}

bool BoltHandle::leadsOut(const DetailController& held) const {
    const auto along = [&](const Object* path) { return held.pushAlong(alongPath(path)); };
    const float out = along(AttachedBounds);
    if (!comesUpright()) return out > std::abs(along(bolt->AttachedBounds));
    // A closed bolt that stands at its gap need not be led there.
    return gap < kNearGap || std::abs(out) > std::abs(along(bolt->AttachedBounds));
}

void BoltHandle::onTouch(Vec3 touch_position) {
    DetailDetachable::onTouch(touch_position);
    const bool isDrawnOut =
        AttachedPhase == drawn || (AttachedPhase == seated && canPass() && leadsOut(*this));
    if (!touchedDown || !isDrawnOut || !comesUpright() || way().isPuttingOn()()) return;
    moveDelta = seenWay(alongPath(AttachedBounds)) * glm::dot(moveDelta, normalised(drag()));
}

void BoltHandle::afterOnUpdate() {
    constexpr float kSpeed = 2;  // of the bolt's travel, for each second
    const bool isIn = AttachedPhase == seated;
    if (isIn && bolt->touchedDownByOther && canPass() && isNearGap() && leadsOut(*bolt))
        bolt->ToggleTouchToOther(this);
    // A hand that brings it draws the bolt there from wherever that is.
    const bool isBrought = touchedDown && isOff() && bolt->isInside() && way().isOverSeat();
    if ((touchedDown || AttachedPhase == drawn) && !bolt->touchedDown && isLetThrough() &&
        (isNearGap() || isBrought)) {
        const float step = AttachedPhase == drawn ? 1 : kSpeed * kFrameTime;
        bolt->setInCurrentBoundsPercentPosition(moveTowards(bolt->getOpenPercent(), gap, step),
                                                bolt->AttachedBounds);
    }
    DetailDetachable::afterOnUpdate();
}
