#include "core/mechanisms/feeding/feed_cover.h"

COMPONENT(FeedTray);
COMPONENT(FeedCover);

namespace {

constexpr float kFallSpeed = 180;

}  // namespace

void FeedTray::describe(Legs& legs) {
    HingedPart::describe(legs);
    legs.also(lifted).frontStop(coverAt, [this] { return isUnderCover(); });
    if (!staysOpen) legs.also(lifted).spring(Spring::turnTo(toAngle, kFallSpeed));
    if (comesOff()) legs.also(lifted, comingOff).orOnwards().when(off(cover));
}

bool FeedTray::isUnderCover() const {
    return cover->AttachedPhase != loose;
}

void FeedTray::shut() {
    if (AttachedPhase == lifted) way().take(closed);
}

void FeedTray::afterOnUpdate() {
    const float open = cover->toAngle.y - cover->object->localEuler().y;
    coverAt = clamp01(1 - open / (toAngle.y - fromAngle.y));
    HingedPart::afterOnUpdate();
    if (AttachedPhase == lifted && isUnderCover() && way().progress() < coverAt)
        setFromToAnglePercentRotation(1, coverAt);
}

void FeedCover::describe(Legs& legs) {
    static constexpr float kAlmostClosed = 0.88f;
    HingedPart::describe(legs);
    const Condition isStopped([this] { return !canClose(); });
    legs.also(lifted).spring(Spring::turnTo(fromAngle, kFallSpeed)).rearStop(kAlmostClosed, isStopped);
    // Closed in one quick movement, it has closed the tray as well before a step is judged by it.
    legs.also(lifted, closed).when(!isStopped).then([this] { tray->shut(); });
    if (comesOff()) legs.also(lifted, comingOff).orOnwards().when([this] { return canComeOff(); });
}
