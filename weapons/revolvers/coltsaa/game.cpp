#include "weapons/revolvers/coltsaa/game.h"

COMPONENT(coltsaaGameCtrl);

void coltsaaGameCtrl::describe() {
    const Condition isOpen = is(doorObj, LockLever::open);
    comesApart({cylRodObj, cylObj});
    assembled.push_back(in(doorObj));
    stripped.push_back(isOpen);

    detachingSteps.step("unload")
        .by(off(cylObj->round))
        .triedBy(!is(BulletFiredObj, BulletFired::unfired))
        .wants({is(BulletFiredObj, BulletFired::unfired), any(doorObj)});
    detachingSteps.step("base pin out").by(off(cylRodObj)).wants({any(BulletFiredObj)});
    detachingSteps.step("cylinder out").by(off(cylObj)).wants({isOpen});
    detachingSteps.numberClips("coltsaa_dis");

    attachingSteps.step("cylinder in").by(in(cylObj)).wants({any(doorObj)});
    attachingSteps.step("base pin in").by({in(cylRodObj), in(doorObj)});
    attachingSteps.numberClips("coltsaa_ass");

    bar(cylRodObj, in(cylRodObj));
    bar(doorObj, is(cylObj, Cylinder::comingOff));
    cylRodObj->way()
        .also(LatchedPart::unlatched, LatchedPart::latched)
        .when(!is(cylObj, Cylinder::comingOff));

    // No pin, no shot.
    hammerObj->strikesWhen = in(cylRodObj) && in(cylObj);
    cylObj->isRodIn = [this] { return ejectorObj->travelled() > rodStop + 0.01f; };
    const Condition isInTheWay = [this] { return !off(cylObj)() && cylObj->atGate() < 0; };
    ejectorObj->way().also(PushRod::out).rearStop(rodStop, isInTheWay);
    // At half cock the stop is withdrawn.
    cylObj->turnsOnwards = [this] {
        return hammerObj->CockedState == coltsaaHammer::halfCock && !cylObj->isBlocked() &&
               !cylObj->isPinOut();
    };
}
