/*
 * Moves the carrier, belt, loose cartridge and feed parts of the PKM, tied together by one shared
 * value: how far the carrier is open. With the carrier home the inserter takes a cartridge from
 * the belt; as the carrier goes back that cartridge is drawn from its link, then drops onto the
 * tray, where the carrier finds it on its way forward. Pawls and ejection door follow the same
 * travel, and the cover asks the inserter how far to raise its pusher. The rules that tie the
 * parts together, such as canLeave and isShut, are filled in by the game.
 */
#include "weapons/pkm/action.h"

#include <cmath>

#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(pkmSlide);
COMPONENT(pkmBolt);
COMPONENT(pkmBoxMag);
COMPONENT(pkmBelt);
COMPONENT(pkmBulletInserter);
COMPONENT(pkmCockingSlide);
COMPONENT(pkmCover);
COMPONENT(pkmPawls);

namespace {

// How far something gives way that a link or cartridge passes: most when that is half past it.
float bump(float passed) {
    // 0 gives 0, 0.25 about 0.71, 0.5 gives 1, and 1 is back at 0. Without the clamp a value above
    // 1 would turn the sine negative.
    return std::sin(glm::radians(180 * clamp01(passed)));
}

// One call goes a single frame's step, so the callers repeat it in every update until the flap
// arrives.
void swing(DetailController& flap, bool isOpen) {
    constexpr float kSpeed = 180;
    flap.SpringRotate(kSpeed * kFrameTime, isOpen ? flap.toAngle : flap.fromAngle);
}

}  // namespace

// ---- Bolt carrier ----

void pkmSlide::describe(Legs& legs) {
    OpenBolt::describe(legs);
    // Put in and let go it drops onto its rails, and goes forward on them.
    constexpr float kSpeed = 4;
    const Question isPutIn = [&legs, isBeingTakenOff = legs.isBeingTakenOff()] {
        return legs.isForetold() || !isBeingTakenOff();
    };
    legs.also(inside).fallingHome();
    // The game sets isFree to the return spring being out. While the carrier is being taken off
    // this pull rests, or it would work against the hand.
    legs.also(onSear).spring(Spring::toStart(kSpeed).when([this, isPutIn] { return isFree() && isPutIn(); }));
    legs.leg(turning)
        .named("turning")
        .along(AttachedBounds1)
        .tilting(1, fromAngle, toAngle)
        .spring(Spring::toStart(1));
    legs.leg(comingOut).named("comingOut").along(AttachedBounds2).pose(toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(onSear, turning).held().atEnd().orOnwards().when(later(canLeave));
    // Unlike the ways out this one asks for no hand, so a carrier let go while turning gets back
    // onto its rails by itself.
    legs.go(turning, onSear).atStart().orOnwards();
    legs.go(turning, comingOut).held().atEnd().orOnwards();
    legs.go(comingOut, turning).held().atStart().orOnwards();
    legs.drawnOff(comingOut, soundOut, soundIn).when(later(canLeave));
}

void pkmSlide::afterOnAllAttach() {
    OpenBolt::afterOnAllAttach();
    beginOn(onSear, travelOf(OnSearPoint));
}

void pkmSlide::afterOnUpdate() {
    OpenBolt::afterOnUpdate();
    const float progress = way().progress();
    // A quarter through turning gives 0.25, a quarter through comingOut 0.75. Both give 1 where
    // the legs meet, so the piston does not jump there.
    const float bent = AttachedPhase == turning ? progress : AttachedPhase == comingOut ? 1 - progress : 0;
    pistonObj->setFromToAnglePercentRotation(1, bent);
    moveDoor();
}

void pkmSlide::moveDoor() {
    constexpr float kClosing = 3;  // for each second
    const float pushed = isInside() ? doorOpening.at(getOpenPercent()) : 0;
    // The carrier pushes the door open at once, but it closes by 3 * kFrameTime a frame at most:
    // about a third of a second from fully open.
    const float open = std::max(pushed, doorObj->travelled() - kClosing * kFrameTime);
    for (DetailController* part : {doorObj, doorLeverObj})
        part->setFromToAnglePercentRotation(open);
}

void pkmCockingSlide::afterOnUpdate() {
    constexpr float kFolding = 90;
    constexpr float kHome = 0.01f;
    ChargingHandle::afterOnUpdate();
    const bool isUsed = touchedDown || getInCurrentBoundsPercentPosition() > kHome;
    handObj->SpringRotate(kFolding * kFrameTime, isUsed ? handObj->toAngle : handObj->fromAngle);
}

void pkmBolt::afterOnUpdate() {
    RailPart::afterOnUpdate();
    // Only a bolt in place and out of the hand follows the carrier: lockedAngle at 0 unlocked,
    // fromAngle at 1.
    if (AttachedPhase != inside || touchedDown) return;
    setFromToAnglePercentRotation(lockedAngle, fromAngle, boltCarrier->getUnlockedPercent());
}

// ---- Belt and its box ----

void pkmBoxMag::describe(Legs& legs) {
    LatchedPart::describe(legs);
    const Condition isToBeFilled([this] { return game->isFiringGame() && belt->count() < belt->capacity(); },
                                 "its belt is to be filled");
    // The two ways on exclude each other. With 50 of 100 cartridges in a game of firing only the
    // second is open, and it goes straight to latched on release.
    legs.also(loose, unlatched).when(!isToBeFilled);
    legs.go(loose, unlatched).overZone().onRelease().anyPush().when(isToBeFilled).then([this] {
        way().take(latched);
    });
}

void pkmBoxMag::afterOnUpdate() {
    constexpr int kPastDoor = 6;
    LatchedPart::afterOnUpdate();
    swing(*doorObj, belt->hangsOn() && belt->count() > kPastDoor);
}

void pkmBoxMag::OnCollision(const Contact& contact) {
    // ReloadAll stands last because it does the filling: any other contact, or another mode, must
    // not reach it. A full belt makes it false, and nothing is heard.
    if (!game->isFiringGame() || contact.other != reloadObject || !belt->ReloadAll()) return;
    leaveCarton();
    soundCtrl->PlaySound(soundReload);
}

void pkmBelt::describe(Legs& legs) {
    constexpr float kHomeSpeed = 0.5f;
    legs.leg(onTray)
        .named("attached")
        .along(AttachedBounds)
        .on(object->parent())
        .pose(fromAngle)
        .spring(Spring::toStart(kHomeSpeed));
    // Here the box is its parent, so the belt goes along when the box is taken off.
    legs.leg(inBox).named("inBox").standing(Bounds2).on(box->object).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(onTray, inBox).held().atEnd().letGo().sound(soundOut);
    legs.go(onTray, inBox).notHeld().anyPush().when(!later(isHeldThere)).sound(soundOut);
    legs.go(inBox, onTray).held().push(Z).when(later(canConnect)).placed(0.9f).letGo().sound(soundIn);
}

const std::vector<Object*>& pkmBelt::currentLine() const {
    return AttachedPhase == inBox ? boxedLine : Belt::currentLine();
}

void pkmBelt::runOut() {
    constexpr float kSpeed = 1.2f;
    Belt::runOut();
    object->setPosition(PreDetachPoint->position());
    body()->setVelocity(PreDetachPoint->forward() * kSpeed);
    soundCtrl->PlaySound(soundBeltOutEmpty);
}

void pkmBelt::onGameStart() {
    Belt::onGameStart();
    if (game->isFiringGame()) Reload(capacity() - 1);  // one more lies on the tray
}

bool pkmBelt::ReloadAll() {
    if (ammo_size == capacity()) return false;
    Reload(capacity());
    object->setActive(true);
    beginOn(inBox);
    return true;
}

// ---- The cartridge between belt and chamber ----

std::string pkmBulletInserter::stateName(int itsState) const {
    return itsState == onTray ? "on the tray" : itsState == drawn ? "half out of the belt" : "gone";
}

void pkmBulletInserter::describe(Legs& legs) {
    const Condition isOpen([this] { return !isShut(); }, "the cover must be open");
    legs.leg(onTray).named("onTray").along(Bounds3).pose(toAngle).spring(Spring::toStart(1));
    // It counts as onTray, so count() is already 1 during the fall, and lifts() has to tell the
    // two apart by their path.
    legs.leg(dropping)
        .countsAs(onTray)
        .named("dropping")
        .along(Bounds1)
        .pose(toAngle)
        .spring(Spring::toEnd(1).slowed());
    legs.leg(drawn).named("drawn").along(Bounds0).pose(fromAngle).driven(
        [this] { return drawing.at(slide->getOpenPercent()); });
    legs.leg(gone).named("gone");
    // The belt takes it along, back into its link.
    legs.go(drawn, gone).notHeld().anyPush().when(is(belt, pkmBelt::inBox)).then([this] {
        belt->giveBack();
    });
    legs.go(drawn, dropping)
        .anyPush()
        .when({[this] { return isShut() && slide->getOpenPercent() > dropsAt; },
               "the cover must be shut, and the carrier drawn back"})
        .placed(0);
    legs.go(dropping, onTray).atEnd().anyPush();
    legs.go(onTray, gone).held().beyond(0.8f).when(isOpen).then([this] { throwOut(); });
}

bool pkmBulletInserter::meetsClaw() const {
    constexpr float kHome = 0.02f;
    return slide->isInside() && slide->getOpenPercent() < kHome && isTrayShut();
}

bool pkmBulletInserter::holdsBelt() const {
    constexpr float kBehindIt = 0.7f;
    // Under an open cover with a cartridge on the tray only the carrier holds the belt: open by
    // 0.8 it does, by 0.5 it does not, and the belt slips into its box.
    return isShut() || state == drawn || (state == gone && meetsClaw()) ||
           slide->getOpenPercent() > kBehindIt;
}

void pkmBulletInserter::throwOut() {
    constexpr float kForce = 0.5f;
    OutDirectionPoint->setPosition(object->position());
    bulletPoolObj->EmmitNext(false, OutDirectionPoint, kForce, kForce, 0);
    if (touchedDown) onTouchUp();
}

float pkmBulletInserter::lifts() const {
    if (state == drawn) return drawing.at(slide->getOpenPercent());
    // The leg for gone names no bounds, so the path is tested before it is called. A quarter
    // through the drop the pusher is still raised by 0.75.
    const bool isDropping = way().current().path && way().current().path() == Bounds1;
    return isDropping ? 1 - way().progress() : 0;
}

void pkmBulletInserter::afterOnUpdate() {
    constexpr float kClearOfLink = 0.72f;  // from there nothing but the cover holds it down
    DetailFixed::afterOnUpdate();
    if (state == drawn && !isShut() && way().progress() > kClearOfLink) {
        way().take(gone);
        throwOut();
    }
    // The belt's count falls here, when the claw grips, and not at the shot. Tray and chamber way
    // must be empty, or a second cartridge would replace the first.
    if (state == gone && meetsClaw() && belt->isInPlace() && !belt->isEmpty()) {
        belt->take();
        way().take(drawn);
    }
    object->setActive(state != gone);
}

// ---- Cover and feed lever ----

void pkmCover::afterOnUpdate() {
    constexpr int kPastDoor = 3;
    FeedCover::afterOnUpdate();
    const bool isShut = AttachedPhase == closed;
    swing(*lockObj, isShut && touchedDown);
    const bool isBeltUnder = isShut && belt->hangsOn() && belt->AttachedPhase == Belt::onTray;
    swing(*doorInObj, isBeltUnder && belt->count() > kPastDoor);
    swing(*doorOutObj, isBeltUnder && belt->count() < belt->capacity());
    bulletPusherObj->setFromToAnglePercentRotation(isShut ? loadedCartridge->lifts() : 0);
}

void pkmPawls::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    const float swung = slide->isInside() ? belt->feed.at(slide->getOpenPercent()) : 1;
    setFromToAnglePercentRotation(swung);
    const float awaited = belt->isInPlace() ? belt->awaited() : 0;
    // With awaited at 0 the belt has nothing left to move, so the lower pawl ducks, deepest at
    // half swing; otherwise it stays up to push.
    const bool isGoingBack = belt->isInPlace() && !belt->isEmpty() && awaited == 0;
    pawlDownObj->setFromToAnglePercentRotation(isGoingBack ? bump(swung) : 0);
    pawlUpObj->setFromToAnglePercentRotation(bump(awaited));
}
