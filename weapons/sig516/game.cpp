#include "weapons/sig516/game.h"

COMPONENT(sig516GameCtrl);
COMPONENT(KeepingDisconnector);

void sig516GameCtrl::describe() {
    m4a1GameController::describe();

    pistonObj->way().also(GasPiston::comingOut).rearStop(silencerInWay, !off(silencerObj));

    const Condition isPlugIn = is(gasKeyObj, {GasPlug::open, GasPlug::shut});
    assembled.insert(assembled.end(), {isPlugIn, !off(pistonObj)});
    stripped.insert(stripped.end(), {off(gasKeyObj), off(pistonObj)});
    // A shot fired after the chamber was cleared is no mistake here.
    detachingSteps.also("receiver opened").wants({any(pinBackObj), any(pinFrontObj), any(BulletFiredObj)});
    detachingSteps.step("gas piston out").by(off(pistonObj)).wants({off(gasKeyObj)});
    attachingSteps.before("bolt in", "gas plug in").by(isPlugIn).wants({isChamberEmpty, !off(pistonObj)});
    attachingSteps.also("bolt in").wants({in(boltLockObj), in(boltObj)});

    bar(pistonObj, (!off(pistonObj) && !off(gasKeyObj)) ||
                       Condition([this] { return pistonObj->isOnFire; }, "a shot drives it"));
    for (DetailDetachable* part : std::initializer_list<DetailDetachable*>{pistonObj, gasKeyObj, silencerObj})
        bar(part, {[part] { return part->isFlying(); }, "it flies"});
    bar(slideStopObj, !in(lowerObj));
    for (FoldingSight* sight : {sightFrontObj, sightRearObj})
        bar(sight, !isFiringGame);
}

void KeepingDisconnector::afterOnUpdate() {
    if (hammer->CockedState == SearedHammer::onDisconnector) {
        setFromToAnglePercentRotation(1, trigger->triggeredPercent);
    } else {
        Disconnector::afterOnUpdate();
    }
}
