/*
 * Hangs the barrel on its link and lets barrel and bushing come off in turn with the recoil guide
 * and slide. The phase says which part leads: in attached_move the link hangs on the root detail
 * and moves the barrel, in the others it belongs to the barrel. hangLink has to run after a change
 * of phase, as it reads the new one.
 */
#include "weapons/pistols1/tt/barrel.h"

#include "weapons/pistols1/tt/game.h"

#include "core/parts/root_detail.h"

COMPONENT(ttBarrel);
COMPONENT(ttBushing);

// ---- Barrel ----

void ttBarrel::describe(Legs& legs) {
    // The transitions below neither enter nor leave this leg; AttachMove and AttachUnMove switch
    // between the two attached phases.
    legs.leg(attached_move).named("attached_move").along(AttachedBounds).pose(toAngle);
    legs.leg(attached_unmove)
        .named("attached_unmove")
        .along(AttachedBounds)
        .pose(toAngle)
        .spring(Spring::toStart(1));
    legs.leg(predetached).named("predetached").along(PreAttachBounds).pose(toAngle);
    legs.leg(detached).loose(DetachBounds).pose(fromAngle);

    // Placed at 0.05, just clear of the start that would seat the barrel again. On the way back
    // 0.99 keeps it short of the end that would take it off.
    legs.go(attached_unmove, predetached)
        .push(X)
        .when(is(weapon().recoilGuideObj, ttRecoilGuide::detached))
        .placed(0.05f)
        .sound(soundPreDetach);
    legs.go(predetached, attached_unmove).atStart().sound(soundAttach).letGo();
    legs.go(predetached, detached).atEnd().sound(soundDisconnect);
    legs.go(detached, predetached)
        .overZone()
        .onceAway()
        .when(is(weapon().slideObj, ttSlide::detached))
        .placed(0.99f)
        .sound(soundConnect);
}

void ttBarrel::changeLeg(const Leg& next) {
    DetailDetachable::changeLeg(next);
    hangLink();
}

void ttBarrel::AttachMove() {
    AttachPhase(attached_move);
    hangLink();
}

void ttBarrel::AttachUnMove() {
    AttachPhase(attached_unmove);
    hangLink();
}

void ttBarrel::hangLink() {
    const bool isOnAxle = AttachedPhase == attached_move;
    const bool isSeated = AttachedPhase == attached_unmove;
    const Object* lowerEnd = isOnAxle   ? BarrelLinkMovePoint
                             : isSeated ? BarrelLinkUnmovePoint
                                        : BarrelLinkDisconnectPoint;
    // On the axle the link must not be carried by the barrel, because there it is the link that
    // places the barrel.
    BarrelLinkObj->object->setParent(isOnAxle ? game->rootDetail->object : object);
    BarrelLinkObj->object->setPosition(lowerEnd->position());
    BarrelLinkObj->LookToPointRotate(object->position());
}

void ttBarrel::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == attached_move) MoveBarrelByBarrelLink();
}

// Each step reads what an earlier one has set: the point to look at is moved and kept in bounds,
// the link turns to it, the barrel is put at the link's barrel point and then turned itself.
void ttBarrel::MoveBarrelByBarrelLink() {
    BarrelLinkLookToPoint->object->setPosition(BarrelLinkLookToPointMover->position());
    BarrelLinkLookToPoint->keepInBounds();
    BarrelLinkObj->LookToPointRotate(BarrelLinkLookToPoint->object->position());
    object->setPosition(BarrelLinkBarrelPoint->position());
    LookToPointRotate(attachedLookToPoint->position());
}

// ---- Bushing ----

void ttBushing::describe(Legs& legs) {
    legs.leg(attached)
        .named("attached")
        .standing(AttachBounds)
        .pose(AttachedAngle)
        .whileHeld(Spring::turnTo(DetachedAngle, 540))
        .spring(Spring::turnTo(AttachedAngle, 540));
    legs.leg(predetached).named("predetached").along(AttachBounds).pose(DetachedAngle);
    legs.leg(detached).loose(DetachBounds).pose(DetachedAngle);

    // Builds a check that is run later, so it holds its own copy of the phase.
    const auto isGuide = [this](int phase) {
        return [this, phase] { return weapon().recoilGuideObj->AttachedPhase == phase; };
    };
    // The bushing must be held until it has turned to DetachedAngle in whole degrees, so 59.7
    // counts as 60. It then starts at 0.2, clear of the start that could seat it again.
    legs.go(attached, predetached)
        .held()
        .when([this] { return roundEven(object->localEuler().x) == roundEven(DetachedAngle.x); })
        .placed(0.2f)
        .then([this, isGuide] {
            if (isGuide(ttRecoilGuide::attached_on_slide)()) soundCtrl->PlaySound(soundReleaseSpring);
        });
    // The bushing cannot be seated while the guide is in.
    legs.go(predetached, attached)
        .atStart()
        .when(isGuide(ttRecoilGuide::detached))
        .sound(soundAttach)
        .letGo();
    legs.go(predetached, detached).atEnd().sound(soundDisconnect);
    legs.go(detached, predetached)
        .overZone()
        .onceAway()
        .when([this] {
            // Either attached phase will do: the bushing goes on only over a barrel that is in
            // place.
            const int barrel = weapon().barrelObj->AttachedPhase;
            return barrel == ttBarrel::attached_unmove || barrel == ttBarrel::attached_move;
        })
        .sound(soundConnect);
}
