#include "core/mechanisms/feeding/feed_cover.h"

COMPONENT(FeedTray);
COMPONENT(FeedCover);

namespace {

constexpr float kFallSpeed = 180;
constexpr float kShutSpeed = 360;
// Where it stands when it may not close.
constexpr float kAlmostClosed = 0.88f;

// The words for a hinged part that waits for that.
void closesWhen(Legs& legs, const Condition& canClose) {
    legs.also(HingedPart::lifted).rearStop(kAlmostClosed, !later(canClose));
    legs.also(HingedPart::lifted, HingedPart::closed).when(later(canClose));
}

}  // namespace

void FeedTray::describe(Legs& legs) {
    HingedPart::describe(legs);
    closesWhen(legs, canClose);
    legs.also(lifted).fallingHome(false).frontStop(
        coverAt, {[this] { return isUnderCover(); }, "it lies under its cover"});
    if (!staysOpen) legs.also(lifted).spring(Spring::turnTo(toAngle, kFallSpeed));
    if (comesOff()) legs.also(lifted, comingOff).orOnwards().when(off(cover));
}

bool FeedTray::isUnderCover() const {
    // On its way off, or on, it turns over the tray without touching it.
    return cover->AttachedPhase == closed || cover->AttachedPhase == lifted;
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
    HingedPart::describe(legs);
    closesWhen(legs, canClose);
    legs.also(lifted)
        .fallingHome(false)
        .spring(Spring::turnTo(toAngle, kShutSpeed).when([this] { return isShutting && canClose(); }))
        .spring(Spring::turnTo(fromAngle, kFallSpeed));
    // Closed in one quick movement, it has closed the tray as well before a step is judged by it.
    legs.also(lifted, closed).then([this] { feedTray->shut(); });
    if (comesOff()) legs.also(lifted, comingOff).orOnwards().when(later(canComeOff));
}

void FeedCover::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    HingedPart::onTouchDown(touch_position, pivot_point, touchIndex);
    isShutting = false;
    takenAt = AttachedPhase == lifted ? way().progress() : 1;
}

void FeedCover::onTouchUp() {
    constexpr float kNearlyShut = 0.7f;
    const bool isLetGo = touchedDown && AttachedPhase == lifted;
    const bool isLedOn = way().progress() > kNearlyShut && way().progress() > takenAt;
    HingedPart::onTouchUp();
    isShutting = isLetGo && isLedOn && canClose();  // else what is in its way would shut it as it goes in
}
