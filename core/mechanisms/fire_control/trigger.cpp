/*
 * Turns touches into pulls. Each press is owed to the trigger's Squeeze, which times it and tells
 * the springs set up in describe() whether to pull, to hold or to let the trigger come forward. An
 * update has a fixed order: the subclass is asked for the angles, the squeeze follows the finger,
 * the springs move the part, and triggeredPercent is measured where it then stands. So the springs
 * act on this pass's squeeze, and a subclass that calls afterOnUpdate() first reads a fresh share.
 */
#include "core/mechanisms/fire_control/trigger.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/parts/fingers.h"
#include "core/parts/hand.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(Trigger);

namespace {

constexpr float kReturnSpeed = 180;  // degrees for each second
constexpr float kSlidesBack = 0.5f;  // units for each second
constexpr float kHalf = 0.5f;

}  // namespace

void Squeeze::begin() {
    constexpr int kMostOwed = 3;  // it doesn't go on for long when the finger has stopped
    owed = std::min(owed + 1, kMostOwed);
    down = 0;
}

bool Squeeze::waits(const DetailController& trigger, float pass) {
    constexpr float kFires = 0.05f;       // seconds, until a shot moves the action,
    constexpr float kTakesHold = 0.015f;  // ... and until the sear holds again
    if (owed == 0) return false;
    const bool isPulling = lasts() > 0 && pressed < kPatience + whole && pulledFor < kFires;
    if (!isPulling) pressed = 0;
    if (isPulling || resetFor < kTakesHold) return true;
    --owed;
    if (owed > 0) {
        // A later press is owed still, so this one needs no patience: lasts() is above 0 at once.
        pressed = kPatience + pass;
    } else if (trigger.touchedDown) {
        // The time that the finger has already lain there counts, but no further than the
        // patience, so that the squeeze still starts from 0.
        pressed = std::min(down, kPatience);
    } else {
        pressed = trigger.isClick() ? kPatience : 0;
    }
    hasPulled = !trigger.touchedDown;
    return owed > 0;
}

void Squeeze::follow(const DetailController& trigger, Vec3 way, bool isPulled, bool isAtRest, bool isUseful,
                     bool isBurst) {
    constexpr float kDrawn = 0.01f;  // units
    constexpr float kMoved = 0.05f;
    constexpr float kClick = kLongestClick * kFrameTime;
    const float pass = kFrameTime / static_cast<float>(trigger.game->UpdateMultiplier);
    const auto* cartridge = trigger.object->scene().findOne<FeedingEmmiter>();
    const bool isActionMoving = cartridge && cartridge->isBoltMoving();
    // Where a pull can let nothing go, presses don't pile up: at most the last one stays owed.
    if (!isUseful) owed = std::min(owed, 1);
    whole = isBurst ? kTapForBurst : kTap;
    // Once it pulls, game time counts: a tap lasts until the hammer has fallen, also in slow motion.
    const float slowed = lasts() > 0 && isUseful ? pass * trigger.game->TimeScale : pass;
    pulledFor = isPulled ? pulledFor + slowed : 0;
    const bool isByHand =
        trigger.game->fingers()->touchedDetail_1 && trigger.game->fingers()->touchedDetail_2;
    resetFor = isAtRest && (!isActionMoving || isByHand) ? resetFor + pass : 0;
    // waits() decides by pulledFor and resetFor, so both have to be renewed before it.
    const bool isWaiting = waits(trigger, pass);
    const bool hasFired = cartridge && cartridge->state == BulletEmmiter::zatvor && cartridge->isFired;
    hasPulled |= (isPulled || hasFired) && !isWaiting;

    const float drawn = glm::dot(trigger.drag(), DetailController::seenWay(way));
    const bool isHeld = trigger.touchedDown && isPulled && !isWaiting;
    // Without a hold it falls to the lowest value, so that the next hold measures from its own
    // farthest point and not from an old one.
    farthest = isHeld ? std::max(farthest, drawn) : std::numeric_limits<float>::lowest();
    keeps = isHeld && farthest - drawn < kHandTrembles;

    // A hasty click slips a little, and draws the trigger by that: it is a whole pull, too.
    const bool isClicked = !trigger.touchedDown && trigger.isClick() && down < kClick;
    // exchange() is reached only when the other two conditions hold, so it marks the press as
    // pulled just when the click is used, and the click is not used again in the next pass.
    if (isClicked && !isWaiting && !std::exchange(hasPulled, true)) pressed = std::max(pressed, kPatience);
    const bool isStill = trigger.draggedBy() < (lasts() > 0 ? kMoved : kDrawn);
    // A tap goes on without the finger until 0.05 + 0.07 = 0.12 seconds, or 0.25 where a burst is
    // counted.
    const bool isTapped = pressed > 0 && pressed < kPatience + whole;
    if (trigger.game->fingers()->isTapInVain(trigger)) {
        pressed = 0;
    } else if (isWaiting ? lasts() > 0 : trigger.touchedDown ? isStill : isTapped) {
        pressed += slowed;
    } else {
        pressed = 0;
    }
    if (trigger.touchedDown) down += pass;
}

void Trigger::describe(Legs& legs) {
    // What the mouse has left pulled, for another part, it keeps pulled all the way.
    const Question isSqueezed = [this, isOn = squeeze.isOn()] {
        return isOn() || (state == pulled && game->fingers()->keeps(*this));
    };
    const Question isLetOut = squeeze.isLetOut();
    for (const State each : {released, pulled}) {
        Leg& leg = legs.leg(each).named(each == released ? "released" : "pulled");
        if (slides()) {
            const Spring letOut = Spring::toStart(Squeeze::kSlideSpeed).when(isLetOut);
            const Spring pull = Spring::toEnd(Squeeze::kSlideSpeed).when(isSqueezed);
            leg.along(moveBoundsObj).rearStop(mostPull, {}).whileHeld(letOut).whileHeld(pull);
            leg.spring(letOut).spring(pull).spring(Spring::toStart(kSlidesBack));
        } else {
            const Spring letOut = Spring::turnTo(rest, Squeeze::kTurnSpeed).when(isLetOut);
            const Spring pull = Spring::turnTo(squeezed, Squeeze::kTurnSpeed).when(isSqueezed);
            leg.turning(limit, rest).whileHeld(letOut).whileHeld(pull);
            leg.spring(letOut).spring(pull).spring(Spring::turnTo(rest, kReturnSpeed));
        }
    }
    // A hinged trigger rests at the end of its way and is fully pulled at the start; one on a path
    // does the reverse, hence the swapped tests. Release asks for half the way back, so a small
    // tremble at the limit doesn't flip the state.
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
            // Where safeWhen has no answer for a place, that place is not marked as safe.
            return isSelector ? place == FireMode::safe : safeWhen.get().allows(*part, place).value_or(false);
        });
    }
}

bool Trigger::hasToLetGo() const {
    return std::ranges::any_of(game->details, &DetailController::isHeldBySear);
}

void Trigger::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    DetailFixed::onTouchDown(touch_position, pivot_point, touchIndex);
    squeeze.begin();
}

bool Trigger::isAtRest() const {
    constexpr float kAlmost = 0.1f;  // degrees
    return slides() ? standsAt(moveBoundsObj) : std::abs(object->localEuler().y - rest.y) < kAlmost;
}

// Looks at each FireMode among the parts, not only at `selector`; a single one on burst makes a
// tap last longer.
bool Trigger::isOnBurst() const {
    return std::ranges::any_of(game->details, [](const DetailController* part) {
        const auto* lever = dynamic_cast<const FireMode*>(part);
        return lever && lever->fireMode() == FireMode::burst;
    });
}

void Trigger::afterOnAllAttach() {
    squeeze.reset();
    rest = toAngle;
    limit = fromAngle;
    beginOn(released, slides() ? 0 : 1);
    triggeredPercent = 0;
    // This is above kOnItsWay, so a press counts as useless until there has been something to let
    // go.
    idle = 1;
}

void Trigger::afterOnUpdate() {
    rest = restAngle();
    limit = limitAngle();
    mostPull = limitPull();
    const Vec3 way = slides() ? alongPath(moveBoundsObj) : leverWay(toAngle, fromAngle);
    constexpr float kOnItsWay = 0.15f;  // what it has let go, until a shot moves the action
    const auto* cartridge = object->scene().findOne<FeedingEmmiter>();
    // An action that comes home stops some triggers meanwhile.
    const bool isActing = isReadyToPull() || (cartridge && cartridge->isBoltMoving());
    // Counted in game time, so in slow motion the 0.15 seconds in which a press still counts after
    // the last release grow longer with the action.
    idle = isActing ? 0 : idle + kFrameTime / static_cast<float>(game->UpdateMultiplier) * game->TimeScale;
    squeeze.follow(*this, way, state == pulled, isAtRest(), !isOnSafe() && idle < kOnItsWay, isOnBurst());
    squeezed = squeeze.lasts() > 0 ? squeezedAngle(squeeze.lasts()) : limit;
    DetailFixed::afterOnUpdate();
    triggeredPercent = slides() ? clamp01(getInCurrentBoundsPercentPosition())
                                : getFromToAnglePercentRotation(1, toAngle, fromAngle);
}
