#include "core/mechanisms/action/recoiling_barrel.h"

#include "core/parts/workbench.h"

COMPONENT(RecoilingBarrel);
COMPONENT(LockingBlock);

namespace {

constexpr float kThere = 0.999f;

}  // namespace

void RecoilingBarrel::describe(Legs& legs) {
    const auto isLed = [this] { return !isFireback && (isDrawnByBolt() || drawnToMarkWhen()); };
    legs.leg(seated)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .driven([this] { return nextPlace(); }, isLed)
        .spring(Spring::toEnd(recoilSpeed).slowed().when([this] { return isFireback; }))
        .spring(Spring::toStart(springSpeed).slowed().when([this] { return sprungWhen(); }))
        .clicking(soundFront, soundBack);
    if (OffBounds.empty()) return;

    const WindingWay off{OffBounds, homeSpeeds, fromAngle, tippedAngle == kNoAngle ? fromAngle : tippedAngle,
                         lastPath() - leaving};
    off.describe(legs, leaving).sound(soundOut);
    for (int path = leaving; path <= lastPath(); ++path) {
        const float end = path == lastPath() ? overrunsTo : 1;
        const auto onwards = [this, end] { return way().nextTowards(end, springSpeed * game->TimeScale); };
        legs.also(path).driven(onwards, [this] { return isOverrunning; });
    }
    const Condition isFree([this] { return keptBack() == 0; }, "the open action keeps it back");
    legs.go(seated, leaving).held().atStart().when(isFree);
    legs.go(leaving, seated).atStart();
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(loose, lastPath()).held().overZone().placed(0.95f).sound(soundIn);
}

void RecoilingBarrel::locks(Slide& bolt) {
    static constexpr float kShut = 0;
    lockedBolt = &bolt;
    // A hand that draws the bolt takes the barrel along.
    const auto isLocked = [this, &bolt] { return !isOff() && !isAtRear() && !bolt.way().isForetold(); };
    bolt.way().also(0).rearStop(kShut, Condition(isLocked, "the barrel locks it"));
}

bool RecoilingBarrel::isAtRear() const {
    return AttachedPhase == seated && getInCurrentBoundsPercentPosition(AttachedBounds) > kThere;
}

float RecoilingBarrel::nextPlace() const {
    constexpr float kLedSpeed = 1;
    if (!isDrawnByBolt()) return way().nextTowards(takeDownMark, kLedSpeed);
    const Vec3 back = alongPath(AttachedBounds);
    return way().progress() + lockedBolt->pushAlong(back) / glm::length(back);
}

float RecoilingBarrel::keptBack() const {
    if (curveOnAction.isEmpty() || !action->isInside()) return 0;
    return action->isDriven() ? 1 : curveOnAction.at(action->getOpenPercent());
}

void RecoilingBarrel::onAllDetach() {
    if (OffBounds.empty()) return onAllAttach();
    DetailDetachable::onAllDetach();
}

void RecoilingBarrel::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    isFireback &= AttachedPhase == seated;
    isOverrunning &= !isOff() && !touchedDown;
    if (AttachedPhase == seated) recoil();
    if (isOverrunning) overrun();
}

void RecoilingBarrel::recoil() {
    if (isFireback && way().isAtRearStop()) {
        isFireback = false;
        isOverrunning = overrunsWhen();
        if (isAtRear()) action->Fire();
    }
    if (const float kept = keptBack(); kept > way().progress()) setInCurrentBoundsPercentPosition(kept);
    if (actionPusher && action->isInside() && reachesAction()) action->part().pushedToEnd(actionPusher);
}

void RecoilingBarrel::overrun() {
    const bool isOnLast = AttachedPhase == lastPath();
    const float end = AttachedPhase == seated ? 0 : isOnLast ? overrunsTo : 1;
    if (std::abs(way().progress() - end) > 1 - kThere) return;
    if (isOnLast) {
        isOverrunning = false;
    } else {
        way().take(AttachedPhase + 1);
    }
}

void LockingBlock::afterOnUpdate() {
    fromAngle = glm::mix(raisedAngle, droppedAngle, in(barrel)() ? barrel->travelled() : 0);
    WindingPart::afterOnUpdate();
}
