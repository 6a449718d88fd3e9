#include "weapons/coltsaa/game.h"

COMPONENT(coltsaaGameCtrl);
COMPONENT(coltsaaEjector);

void coltsaaEjector::describe(Legs& legs) {
    constexpr float kTurn = 360;
    PushRod::describe(legs);
    legs.also(out).pose(toAngle);
    legs.also(pressed).pose(toAngle);
    legs.leg(stowed)
        .named("stowed")
        .standing(moveBoundsObj)
        .pose(fromAngle)
        .whileHeld(Spring::turnTo(toAngle, kTurn))
        .spring(Spring::turnTo(fromAngle, kTurn));
    const Condition isTurnedOut(
        [this] { return angleBetween(object->localRotation(), fromEuler(toAngle)) < 1; },
        "it must be turned out");
    legs.go(stowed, out).held().onwards().when(isTurnedOut);
    legs.go(out, stowed).notHeld().atStart().anyPush();
}

void coltsaaEjector::afterOnUpdate() {
    PushRod::afterOnUpdate();
    const bool isStopped = touchedDown && way().isAtRearStop();
    if (isStopped && !wasStopped) soundCtrl->PlaySound(soundHitAmmo);
    wasStopped = isStopped;
}

void coltsaaGameCtrl::describe() {
    const Condition isOpen = is(doorObj, LockLever::open);
    comesApart({cylRodObj, cylObj});
    assembled.push_back(in(doorObj));
    stripped.push_back(isOpen);

    detachingSteps.step("unload").by(off(cylObj->round)).triedBy(!isUnfired).wants({isUnfired, any(doorObj)});
    detachingSteps.step("base pin out").by(off(cylRodObj)).wants({any(BulletFiredObj)});
    detachingSteps.step("cylinder out").by(off(cylObj)).wants({isOpen});

    attachingSteps.step("cylinder in").by(in(cylObj)).wants({any(doorObj)});
    attachingSteps.step("base pin in").by({in(cylRodObj), in(doorObj)});

    bar(cylRodObj, in(cylRodObj));
    bar(doorObj, is(cylObj, Cylinder::comingOff));
    cylRodObj->way()
        .also(LatchedPart::unlatched, LatchedPart::latched)
        .when(!is(cylObj, Cylinder::comingOff));

    doorObj->way().also(LockLever::open, LockLever::locked).then([this] {
        if (!cylObj->isOff()) cylObj->renewRounds();
    });

    // No pin, no shot.
    hammerObj->strikesWhen = in(cylRodObj) && in(cylObj);
    cylObj->isRodIn = [this] { return ejectorObj->travelled() > rodStop + 0.01f; };
    const Condition isInTheWay(
        [this] {
            const int chamber = cylObj->chamberAt(cylObj->gatePlace);
            return !cylObj->isOff() && (chamber < 0 || (cylObj->atGate() < 0 && cylObj->roundIn(chamber)));
        },
        "no free chamber stands before it");
    ejectorObj->way()
        .also(PushRod::out)
        .rearStop(rodStop, isInTheWay)
        .rearStop(gateStop, is(doorObj, LockLever::locked));
    // At half cock the stop is withdrawn.
    cylObj->turnsOnwards = [this] {
        return hammerObj->CockedState == coltsaaHammer::halfCock && !cylObj->isBlocked() &&
               !cylObj->isPinOut();
    };
}
