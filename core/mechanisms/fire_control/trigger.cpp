#include "core/mechanisms/fire_control/trigger.h"

#include <limits>

#include "core/game/game_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/hand.h"
#include "engine/scene/scene.h"

COMPONENT(Trigger);

namespace {

constexpr float kReturnSpeed = 180;  // degrees for each second
constexpr float kSlidesBack = 0.5f;  // units for each second
constexpr float kHalf = 0.5f;

}  // namespace

void Squeeze::follow(const DetailController& trigger, Vec3 way, bool isPulled) {
    constexpr float kWhole = 0.1f;   // seconds
    constexpr float kDrawn = 0.01f;  // units
    constexpr float kMoved = 0.05f;
    const float drawn = glm::dot(trigger.drag(), DetailController::seenWay(way));
    const bool hasPulled = trigger.touchedDown && isPulled;
    farthest = hasPulled ? std::max(farthest, drawn) : std::numeric_limits<float>::lowest();
    keeps = hasPulled && farthest - drawn < kHandTrembles;

    const bool isStill = trigger.draggedBy() < (lasts() > 0 ? kMoved : kDrawn);
    const bool isTapped = pressed > 0 && pressed < kPatience + kWhole;
    if (trigger.game->mtCtrl->isTapInVain(trigger)) {
        pressed = 0;
    } else if (trigger.touchedDown ? isStill : isTapped) {
        // Once it pulls, game time counts: a tap lasts until the hammer has fallen, also in slow motion.
        const float pace = lasts() > 0 ? trigger.game->TimeScale : 1;
        pressed += pace * kFrameTime / static_cast<float>(trigger.game->UpdateMultiplier);
    } else {
        pressed = 0;
    }
}

void Trigger::describe(Legs& legs) {
    const Question isSqueezed = squeeze.isOn();
    for (const State each : {released, pulled}) {
        Leg& leg = legs.leg(each).named(each == released ? "released" : "pulled");
        if (slides()) {
            const Spring pull = Spring::toEnd(Squeeze::kSlideSpeed).when(isSqueezed);
            leg.along(moveBoundsObj).rearStop(mostPull, {}).whileHeld(pull);
            leg.spring(pull).spring(Spring::toStart(kSlidesBack));
        } else {
            const Spring pull = Spring::turnTo(squeezed, Squeeze::kTurnSpeed).when(isSqueezed);
            leg.turning(limit, rest).whileHeld(pull);
            leg.spring(pull).spring(Spring::turnTo(rest, kReturnSpeed));
        }
    }
    Transition& pull = legs.go(released, pulled).anyPush().when(isWorked()).sound(soundPushed);
    Transition& release = legs.go(pulled, released).orFree().sound(soundPushed);
    if (slides()) {
        pull.atEnd();
        release.below(kHalf);
    } else {
        pull.atStart();
        release.beyond(kHalf);
    }
}

void Trigger::onStart() {
    DetailFixed::onStart();
    for (DetailController* part : game->details) {
        const bool isSelector = selector && dynamic_cast<const FireMode*>(part) == selector;
        part->way().markSafe([&](int place) {
            return isSelector ? place == FireMode::safe : safeWhen.get().allows(*part, place).value_or(false);
        });
    }
}

void Trigger::afterOnAllAttach() {
    rest = toAngle;
    limit = fromAngle;
    beginOn(released, slides() ? 0 : 1);
    triggeredPercent = 0;
}

void Trigger::afterOnUpdate() {
    rest = restAngle();
    limit = limitAngle();
    mostPull = limitPull();
    const Vec3 way = slides() ? alongPath(moveBoundsObj) : leverWay(toAngle, fromAngle);
    squeeze.follow(*this, way, state == pulled);
    squeezed = squeeze.lasts() > 0 ? squeezedAngle(squeeze.lasts()) : limit;
    DetailFixed::afterOnUpdate();
    triggeredPercent = slides() ? clamp01(getInCurrentBoundsPercentPosition())
                                : getFromToAnglePercentRotation(1, toAngle, fromAngle);
}
