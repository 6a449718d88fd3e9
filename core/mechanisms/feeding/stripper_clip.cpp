/*
 * Holds a row of cartridges that a finger pushes into the magazine one at a time. In its seat,
 * push turns the finger's way into shift, the part of a place by which the row has moved, and at
 * the limit hands one cartridge over and begins the next. layOut then draws the row from ammo_size
 * and shift, so both must be set before it runs.
 */
#include "core/mechanisms/feeding/stripper_clip.h"

#include <algorithm>

#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(StripperClip);

void StripperClip::created() {
    DetailDetachable::created();
    for (const Object* bullet : bullets) {
        places.push_back(bullet->localPosition());
        turns.push_back(bullet->localRotation());
    }
    load(capacity());
}

void StripperClip::describe(Legs& legs) {
    legs.leg(seated).named("seated").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(2));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.drawnOff(seated, soundOut, soundIn)
        .when(twin ? off(twin) : Condition())
        .when(later(goesIn))
        .when({[this] { return !isEmpty(); }, "it must hold cartridges"})
        .then([this] { cartridge->returnToMagazine(); });
    legs.go(seated, loose)
        .anyPush()
        .sound(soundOut)
        .when({[this] { return thrownOutWhen() && isEmpty(); }, "the bolt must throw it out, empty"});
}

std::optional<ClipMove> StripperClip::nextToFill() const {
    auto* clip = object->get<DetailController>();
    // An empty clip in its seat must leave first, before either clip can fill further.
    if (isIn() && isEmpty()) return ClipMove{.part = clip, .leg = loose};
    const bool isOtherIn = twin && twin->isIn();
    if (isEmpty() || isOtherIn || cartridge->room() <= 0) return std::nullopt;
    return ClipMove{.part = clip, .leg = seated, .fraction = 0, .isPressed = isIn()};
}

void StripperClip::onGameStart() {
    DetailDetachable::onGameStart();
    if (reloadObject) reloadObject->setActive(game->isFiringGame());
}

void StripperClip::onDetach() {
    // As one clip leaves, its empty twin is filled, so that the two can take turns.
    if (twin && twin->isEmpty()) twin->refill();
}

void StripperClip::OnCollision(const Contact& contact) {
    if (!reloadObject || contact.other != reloadObject || !(isEmpty() || isToppedUp) || !isToFill()) return;
    load(capacity());
    leaveCarton();
    soundCtrl->PlaySound(soundReload);
}

// Also sets shift back to 0, so a caller that wants the row at rest must set restShift afterwards.
void StripperClip::load(int count) {
    ammo_size = count;
    shift = 0;
    if (auto* row = object->get<Collider>(1)) row->enabled = !isEmpty();
    layOut();
}

void StripperClip::refill() {
    if (!isToFill()) return;
    onAllDetach();
    soundCtrl->PlaySound(soundReload);
}

void StripperClip::afterOnUpdate() {
    if (isIn() && standsAt(AttachedBounds)) push();
    // While the row is pushed, the clip stays in its seat.
    if (!isIn() || shift <= restShift) DetailDetachable::afterOnUpdate();
}

void StripperClip::push() {
    constexpr float kGear = 10;         // cartridges for each unit that the finger goes
    constexpr float kReturnSpeed = 10;  // ... for each second
    const bool hasRoom = cartridge->room() > 0;
    // With a full magazine the row gives only half the way, so a push is felt but no cartridge
    // goes in.
    const float limit = isEmpty() ? 0 : hasRoom ? p_to_add : p_to_add / 2;
    const float pushed =
        touchedDown ? pushAlong(AttachedBounds->position() - AttachedBounds->child(0)->position()) : 0;
    const float rest = std::min(restShift, limit);
    // A finger that goes 0.05 units moves the row by half a place; let go, the row returns to its
    // rest.
    const float wanted =
        touchedDown ? shift + pushed * kGear : moveTowards(shift, rest, kReturnSpeed * kFrameTime);
    shift = glm::clamp(wanted, rest, limit);
    if (shift > 0) cartridge->pressFromAbove(shift / p_to_add);
    // The clamp returns limit itself, so the exact comparison holds. hasRoom also means that a
    // source is in, as room() is 0 without one.
    if (hasRoom && !isEmpty() && pushed > 0 && shift == limit) {
        load(ammo_size - 1);
        shift = isEmpty() ? 0 : restShift;
        cartridge->source()->giveBack();
        soundCtrl->PlaySound(soundAddToMag);
    }
    layOut();
}

// When the lowest cartridge has passed, the row has moved on by one place: the top one is gone from sight,
// the others stand where their lower neighbours stood.
void StripperClip::layOut() {
    for (int i = 0; i < static_cast<int>(bullets.size()); ++i) {
        const auto place = static_cast<size_t>(i);
        // With a capacity of 5 and 3 left, places 0 and 1 are hidden and 2 to 4 shown.
        bullets[place]->setActive(i >= capacity() - ammo_size && i < capacity());
        if (i >= capacity()) continue;
        // Each one moves towards the place after its own, so there must be one more place than the
        // clip's capacity.
        bullets[place]->setLocalPosition(glm::mix(places[place], places[place + 1], shift));
        bullets[place]->setLocalRotation(glm::slerp(turns[place], turns[place + 1], shift));
    }
}
