/*
 * Moves the toggle, the links and bolt that hang on it, and the side plate. After its base update,
 * the toggle ends a finished recoil, lets the frame's ramps lift it, and settles the hold-open
 * catch. Only then does it pose link, bolt and companion levers, because they follow from its
 * final angle. A shot merely sets isFireback; the springs declared in describe() turn that flag
 * into movement.
 */
#include "weapons/p08/toggle.h"

#include "core/mechanisms/followers/chain.h"
#include "engine/scene/scene.h"

COMPONENT(p08Toggle);
COMPONENT(p08Cover);

void p08Toggle::created() {
    DetailDetachable::created();
    // Measured once, from the pose in which the parts are built; poseLinks() relies on this length
    // for as long as the toggle exists.
    linkLength = glm::distance(linkObj->getPivot(), boltObj->getPivot());
    // Multiplied from hinge to bolt, since rotations don't commute. The product is the bolt's
    // closed rotation relative to the extension.
    for (const DetailController* each :
         std::initializer_list<const DetailController*>{this, linkObj, boltObj})
        boltTurn = boltTurn * fromEuler(each->fromAngle);
}

void p08Toggle::describe(Legs& legs) {
    static constexpr float kShut = 0;
    constexpr float kFallSpeed = 360;
    // The small margin keeps a closed toggle closed: at 0.03 open it isn't propped, at 0.1 it is.
    const auto isPropped = [this] { return proppedWhen() && getOpenPercent() > 0.05f; };
    legs.leg(hinged)
        .named("attached")
        .standing(AttachedBounds)
        .turning(fromAngle, toAngle)
        .rearStop(kShut, !later(isPinned))
        .frontStop(heldOpenAt, {[this] { return isHeldOpen; }, "it is held open"})
        .spring(Spring::turnTo(toAngle, openingSpeed).slowed().when([this] { return isFireback; }))
        .spring(Spring::turnTo(fromAngle, closingSpeed).slowed().when([this] { return isWorking(); }))
        .spring(Spring::turnTo(proppedAngle, kFallSpeed).when(isPropped))
        .spring(Spring::turnTo(fromAngle, kFallSpeed).when([this] { return fallsShutWhen(); }))
        .clicking(soundForward, soundBack);
    legs.leg(comingOut).named("comingOut").along(AttachedBounds).pose(fromAngle).slidingHome(1);
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    // Enters at 0.06 while the way back needs less than 0.03, so the toggle can't flip between the
    // two legs in one place.
    legs.go(hinged, comingOut).held().push(X).when(!later(isPinned)).placed(0.06f).sound(soundOut1);
    legs.go(comingOut, hinged).below(0.03f).sound(soundIn2);
    legs.go(comingOut, loose).held().atEnd().sound(soundOut2).then([this] { isFolded = true; });
    // Placed at 0.95, just short of the end, so that it isn't at once taken off again by the rule
    // for the end of the leg.
    legs.go(loose, comingOut).held().overZone().placed(0.95f).sound(soundIn1);
}

float p08Toggle::getOpenPercent() const {
    // Away from its hinge the toggle counts as fully open, whatever its angle.
    return isInside() ? getFromToAnglePercentRotation(1) : 1;
}

void p08Toggle::afterOnUpdate() {
    if (isFireback && touchedDown) onTouchUp();  // no hand holds it against a shot
    DetailDetachable::afterOnUpdate();
    // A toggle that has left its hinge can't finish a recoil, so the flag must not outlive the
    // move.
    isFireback &= isInside();
    if (isInside()) {
        // The flag drives the opening spring, so it is cleared at the rear stop; otherwise that
        // spring would go on pushing against the one that closes.
        if (isFireback && way().isAtRearStop()) endRecoil();
        const float lifted = in(barrel)() ? curveOnBarrel.at(barrel->travelled()) : 0;
        // The ramps only push up. With a lift of 0.3, a toggle at 0.1 is raised to 0.3 and one at
        // 0.5 stays.
        if (getOpenPercent() < lifted) setFromToAnglePercentRotation(1, lifted);
    }
    catchOpen();
    poseLinks();
}

void p08Toggle::endRecoil() {
    isFireback = false;
    fireShakerObj->Kick();
}

void p08Toggle::catchOpen() {
    constexpr float kBehind = 0.01f;
    const bool isEmpty = cartridge->isSourceEmpty() && cartridge->state != BulletEmmiter::magazin;
    // The catch may move only while the toggle doesn't bear on it. If it holds at 0.8, the toggle
    // must be beyond 0.81 before the catch rises or drops; one that isn't working frees it at any
    // angle.
    const bool isFree = !isWorking() || getOpenPercent() > heldOpenAt + kBehind;
    if (isFree && isHeldOpen != (isEmpty && isWorking())) {
        isHeldOpen = !isHeldOpen;
        soundCtrl->PlaySound(soundOnStop);
    }
    catchObj->object->setLocalEuler(isHeldOpen ? catchObj->toAngle : catchObj->fromAngle);
}

void p08Toggle::poseLinks() {
    constexpr float kFoldSpeed = 360;
    // Pinned in, the link hangs on the toggle's own parent and is aimed afresh in each update;
    // otherwise it hangs on the toggle and folds with it. Its position is set after the change of
    // parent, so it stays on the joint.
    linkObj->object->setParent(isInside() && isPinned() ? object->parent() : object);
    linkObj->object->setPosition(joint->position());
    if (isInside()) {
        const Vec3 closed = boltBounds->position();
        const Vec3 open = boltBounds->child(0)->position();
        // A share of 1 puts the link's end at the closed point and 0 at the open one. The clamp
        // keeps the bolt within its travel.
        const float share = clamp01(shareOnLink(linkObj->getPivot(), linkLength, open, closed));
        linkObj->turnPointTowards(boltObj->object, glm::mix(open, closed, share));
        // Set from the extension, not from the link, so the bolt stays straight while the link
        // that carries it tilts.
        boltObj->object->setRotation(object->parent()->rotation() * boltTurn);
    } else {
        for (DetailController* each : {linkObj, boltObj})
            each->SpringRotate(kFoldSpeed * kFrameTime,
                               isOff() && isFolded ? each->toAngle : each->fromAngle);
    }
    for (Collider* foot : {object->get<Collider>(3), boltObj->object->get<Collider>(1)})
        foot->enabled = isOff();
    // Without a working toggle the companions return to their start, even if the toggle itself
    // still stands open.
    for (DetailController* each : takenAlong)
        each->setFromToAnglePercentRotation(isWorking() ? getOpenPercent() : 0);
}

void p08Cover::describe(Legs& legs) {
    constexpr float kSpeed = 0.8f;
    legs.leg(seated)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(flight())
        .spring(Spring::toStart(kSpeed));
    legs.leg(lifting)
        .named("lifting")
        .along(LiftBounds)
        .tipping(fromAngle, tippedAngle)
        .whileHeld(Spring::toEnd(kSpeed))
        .spring(flight())
        .spring(Spring::toStart(kSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // The plate has to be slid all the way along the first leg before it can tip, and be let go at
    // the start of the second to settle back.
    legs.go(seated, lifting).atEnd();
    legs.go(lifting, seated).notHeld().atStart();
    legs.slidesOff(lifting, soundOut, soundIn).anyPush().onceMovedAway().placed(1).letGo();
}

void p08Cover::afterOnUpdate() {
    // Without the check for flight, a plate already thrown would be blown off anew in each update
    // for as long as the condition holds.
    if (!isOff() && !isFlying() && knockedOffWhen()) blowOff();
    DetailDetachable::afterOnUpdate();
}
