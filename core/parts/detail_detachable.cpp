/*
 * Takes a part off the weapon, lets it lie loose on the table and puts it back. AttachedPhase says
 * which leg of way() it is on, or that it is loose, and parent and rigid body are switched along
 * with it. In each update the way moves the part and is then checked; changeLeg turns a new leg
 * into Detach or AttachPhase. When a loose part is let go, onTouchUp hands it to landing, which
 * physicsUpdate carries on step by step.
 */
#include "core/parts/detail_detachable.h"

#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "core/parts/table_room.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

namespace {

constexpr float kDragRecovery = 3;  // for each second
constexpr int kSlidesOff = 60;      // steps: so long after the hand has drawn it, that still lays it down

// What lies loose itself, and carries the part.
Object* looseCarrierOf(const DetailController& part) {
    // The search begins at the parent, so a loose part is never its own carrier; the nearest loose
    // one wins.
    for (Object* one = part.object->parent(); one; one = one->parent()) {
        const auto* carrier = one->get<DetailController>();
        if (carrier && liesLoose(*carrier)) return one;
    }
    return nullptr;
}

}  // namespace

void DetailDetachable::created() {
    DetailController::created();
    if (!DetachedBounds && !staysOn) DetachedBounds = object->scene().find(TableRoom::name);
}

void DetailDetachable::onStart() {
    DetailController::onStart();
    // A parent that was set beforehand is kept; otherwise the one at the start is where the part
    // returns to.
    if (!parentObj) parentObj = object->parent();
    startDetachedTurn = object->rotation();
    if (const RigidBody* rigid = body()) {
        // RagDollSwitch removes the body and later adds a new one, so its mass and drag are
        // remembered here.
        mass = rigid->mass;
        maxAngularDrag = rigid->angularDrag;
    }
    afterOnStart();
}

void DetailDetachable::liesUnder(const DetailController* cover) {
    // The bar holds only while both parts are on. Once this one is off, the next line keeps it off
    // until the cover is off too.
    game->bar(this, !off(this) && !off(cover));
    goesOn().when(off(cover));
}

void DetailDetachable::onAllDetach() {
    object->setParent(parentObj);
    DetailController::onAllDetach();
    // Whatever carries it on the weapon may stand otherwise now.
    if (!same(object->rotation(), startDetachedTurn)) object->setRotation(startDetachedTurn);
    RagDollSwitch(true, false);
    layDown();
    forgetHand();
    AttachedPhase = loose;
    if (way().at(loose)) way().begin(loose, 0);
    afterOnAllDetach();
}

void DetailDetachable::onAllAttach() {
    beginOn(0);
    afterOnAllAttach();
}

void DetailDetachable::beginOn(int phase, float fraction) {
    Attach();
    forgetHand();
    // Attach has just set the phase to 0, so the real one must be written after it.
    AttachedPhase = phase;
    if (way().at(phase)) way().begin(phase, fraction);
}

void DetailDetachable::forgetHand() {
    landing = Landing();
    isBlownOff = false;
    sinceHeld = 0;
    forgetDrag();
}

void DetailDetachable::Attach() {
    object->setParent(parentObj);
    RagDollSwitch(false, true);
    AttachedPhase = 0;
}

void DetailDetachable::AttachPhase(int nextPhase) {
    // The hook runs first, while the old parent and phase still stand.
    onAttachPhase(nextPhase);
    Attach();
    AttachedPhase = nextPhase;
    if (way().at(nextPhase)) way().enter(nextPhase);
}

void DetailDetachable::Detach() {
    onDetach();
    // The body has to exist before it can come out of the carrier or be given a speed. In a hand
    // it is kinematic and follows the finger.
    RagDollSwitch(true, touchedDown);
    if (const Object* carrier = looseCarrierOf(*this)) body()->comeOutOf(carrier);
    AttachedPhase = loose;
    if (way().at(loose)) way().enter(loose);
    // With no hand on it, nobody will let it go later, so the release is run at once. It needs the
    // loose phase set above to lay the part down.
    if (!touchedDown) onTouchUp();
    if (isBlownOff) body()->setVelocity(normalised(moveDelta) * blowOffSpeed);
}

void DetailDetachable::blowOff(int leg) {
    blowOff();
    // The call above may leave the part where it is; then no leg is taken.
    if (!isBlownOff) return;
    way().take(leg);
    way().move();
}

Spring DetailDetachable::flight() const {
    // The condition holds a pointer to this part, so the spring must not outlive it.
    return Spring::toEnd(blowOffSpeed).when([this] { return isBlownOff; });
}

// It has left, or something has stopped it.
void DetailDetachable::endFlight() {
    if (AttachedPhase == loose || way().isAtRearStop() || standsAt(moveBoundsObj)) isBlownOff = false;
}

void DetailDetachable::RagDollSwitch(bool TurnOn, bool isKinematic) {
    RigidBody* rigid = body();
    if (!TurnOn) {
        if (rigid) object->remove(rigid);
        return;
    }
    if (!rigid) {
        rigid = object->add<RigidBody>();
        // Only a new body needs the mass; drag and the kinematic state are set on each switch.
        rigid->mass = mass;
    }
    rigid->angularDrag = maxAngularDrag;
    rigid->setKinematic(isKinematic);
}

void DetailDetachable::layDown() {
    object->setParent(DetachedParentObj ? DetachedParentObj : game->rootDetail->object);
}

void DetailDetachable::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    landing.remember(*this);
    DetailController::onTouchDown(touch_position, pivot_point, touchIndex);
    // While held, a loose part hangs under its weapon parent again; onTouchUp puts it back on the
    // table.
    if (AttachedPhase == loose) object->setParent(parentObj);
}

void DetailDetachable::onTouchUp() {
    // Hold and speed are read before the base class ends the touch and clears them.
    const bool wasHeld = touchedDown;
    const Vec3 speed = wasHeld ? thrown() : Vec3(0);
    DetailController::onTouchUp();
    if (AttachedPhase == loose) {
        layDown();
    } else {
        RagDollSwitch(false, true);
    }
    if (wasHeld) way().checkRelease();
    if (wasHeld) sinceHeld = 0;
    const bool isGone = !object->isActive();  // a cartridge has gone into the weapon
    if (AttachedPhase != loose || way().isEmpty() || isGone) return;
    // A part that slides off 59 steps after the release is still laid down; at 60 it falls. One
    // blown off falls unless it is held.
    const bool isLaidDown = wasHeld || (sinceHeld < kSlidesOff && !isBlownOff);
    // Lowering may bring it over the carton, so the next line asks again.
    if (wasHeld && !isOverCarton(*this)) lowerOntoCarton(*this);
    if (isLaidDown && !isOverCarton(*this)) {
        landing.begin(*this, wasHeld ? object->position() : placeMeant(), poseInHand(), speed);
    } else {
        landing.fall();
    }
}

void DetailDetachable::leaveCarton() {
    landing.begin(*this, object->position(), poseInHand());
}

Quat DetailDetachable::poseInHand() const {
    const Vec3* pose = way().current().held;
    // The held pose is given relative to the weapon parent and is turned into a world rotation
    // here.
    return pose ? parentObj->rotation() * fromEuler(*pose) : object->rotation();
}

void DetailDetachable::onUpdate() {
    // It glides over the table, and goes on nowhere on its way.
    const RigidBody* rigid = AttachedPhase == loose && !touchedDown ? body() : nullptr;
    // A loose, unheld part with a kinematic body is still landing, so its way is neither moved nor
    // checked.
    if (rigid && rigid->isKinematic()) return;
    afterOnUpdate();
    onCheckState();
    // The flight ends last, as Detach still needs isBlownOff to give the body its speed.
    if (isBlownOff) endFlight();
}

void DetailDetachable::onContactStay(const Contact& contact) {
    if (AttachedPhase == loose) DetailController::onContactStay(contact);
}

void DetailDetachable::physicsUpdate() {
    DetailController::physicsUpdate();
    ++sinceHeld;
    landing.step(*this);
    // A hand that draws it out of a thing on the table doesn't push that about by it.
    Object* carrier = touchedDown && AttachedPhase != loose ? looseCarrierOf(*this) : nullptr;
    if (carrier) carrier->get<RigidBody>()->comeOutOf(game->rootDetail->object);
    RigidBody* rigid = AttachedPhase == loose ? body() : nullptr;
    if (rigid && rigid->angularDrag < maxAngularDrag) {
        // Drag climbs by 3 a second up to its maximum: from 0 to 6 would take two seconds.
        rigid->angularDrag = moveTowards(rigid->angularDrag, maxAngularDrag, kDragRecovery * kFrameTime);
    }
}

void DetailDetachable::afterOnUpdate() {
    if (!way().isEmpty()) way().move();
}

void DetailDetachable::onCheckState() {
    way().check();
}

void DetailDetachable::changeLeg(const Leg& next) {
    if (next.isLoose) return Detach();
    AttachPhase(next.number);
    // AttachPhase enters the leg by its number and stores that as the phase; the leg's state
    // replaces it, so this must come last.
    AttachedPhase = next.state;
}
