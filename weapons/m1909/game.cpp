#include "weapons/m1909/game.h"

#include "core/parts/root_detail.h"

COMPONENT(M1909GameCtrl);

void M1909GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeCylinder();
    hammerObj->strikesWhen = in(craneObj);
    hammerObj->rebound = [this] { return 1 - triggerObj->triggeredPercent; };
    gripScrewObj->goesOn().when(in(gripLObj)).when(in(gripRObj));
    const Condition isCraneAside = is(craneObj, {HingedReceiver::closed, DetailDetachable::loose});
    coverObj->goesOn().when(isCraneAside);
    craneLockObj->goesOn().when(is(craneObj, {HingedReceiver::closed, HingedReceiver::open}));
    const Condition isNearlyOff([this] { return craneObj->isNearlyOff(); }, "the crane must be nearly off");
    for (WorkingPin* screw : {coverScrew1Obj, coverScrew2Obj}) {
        for (const int hole : {0, 1})
            screw->goesOn(hole).when(in(coverObj));
        screw->goesOn(0).when(isCraneAside || isNearlyOff);
    }
}

void M1909GameCtrl::describeSteps() {
    comesApart({gripScrewObj, gripLObj, gripRObj, craneLockObj, coverObj});
    assembled.insert(assembled.end(), {!off(craneObj), !off(coverScrew1Obj), !off(coverScrew2Obj)});
    stripped.insert(stripped.end(), {off(craneObj), off(coverScrew1Obj), off(coverScrew2Obj)});

    detachingSteps.step("unload").by(off(cylinderObj->round)).triedBy(!isUnfired);
    detachingSteps.step("grips off").by({off(gripLObj), off(gripRObj)}).wants({off(gripScrewObj)});
    detachingSteps.step("crane off").by(off(craneObj)).wants({off(craneLockObj)});
    detachingSteps.step("side plate off").by(off(coverObj)).wants({off(coverScrew1Obj), off(coverScrew2Obj)});

    attachingSteps.step("side plate on")
        .by({!off(coverScrew1Obj), !off(coverScrew2Obj)})
        .wants({in(coverObj)});
    attachingSteps.step("crane on").by({in(craneLockObj), in(craneObj)});
    attachingSteps.step("grips on").by(in(gripScrewObj)).wants({in(gripLObj), in(gripRObj)});
}

void M1909GameCtrl::describeTouch() {
    for (WorkingPin* grip : {gripLObj, gripRObj})
        bar(grip, !off(grip) && !off(gripScrewObj));
    const Condition isCraneOut = is(craneObj, {HingedReceiver::open, HingedReceiver::slidingOff});
    const Condition isNearlyOff([this] { return craneObj->isNearlyOff(); }, "the crane must be nearly off");
    bar(coverObj, !off(coverObj) && (!off(coverScrew1Obj) || !off(coverScrew2Obj) || isCraneOut));
    for (WorkingPin* screw : {coverScrew1Obj, coverScrew2Obj})
        bar(screw, is(screw, 0) && isCraneOut && !isNearlyOff);
    bar(cylLockBtnObj, !in(coverObj) || held(coverObj));
    const Condition isFiring = in(craneObj) && (held(triggerObj) || held(hammerObj));
    bar(craneObj, isFiring);
    // A tutorial has no use for it. Cocked, it would keep the crane shut until two fingers let it down.
    bar(hammerObj, isGuided);
    bar(cylinderObj, isFiring);
    bar(ejectorObj, !in(craneObj) && !Condition([this] { return craneObj->isBeyondStop(); },
                                                "the crane must be swung out"));
}

void M1909GameCtrl::describeCylinder() {
    const Question isOut = [this] { return craneObj->isBeyondStop(); };
    cylinderObj->isClosed = in(craneObj);
    cylinderObj->turnsBack = in(craneObj);
    cylinderObj->roundsMove = [this](int) { return craneObj->isBeyondStop() && !cylinderObj->touchedDown; };
    cylinderObj->takesRound = [this](int) { return isFiringGame() && craneObj->isBeyondStop(); };
    cylinderObj->roundsSlideHome = !isOut && (held(craneObj) || held(cylinderObj)) && !held(ejectorObj);

    // Off the weapon, or on its way there, the crane is taken hold of anywhere.
    const Condition isComingOff = is(craneObj, {HingedReceiver::slidingOff, DetailDetachable::loose});
    cylinderObj->way()
        .go(Cylinder::inside, Cylinder::inside)
        .held()
        .anyPush()
        .when(isComingOff)
        .passTo(craneObj);
    // The crane is also drawn off by the cylinder.
    const Condition isDrawnOff(
        [this] {
            constexpr float kMostly = 0.7f;
            return cylinderObj->headsFor(-rootDetail->object->right()) > kMostly;
        },
        "it is drawn straight off");
    cylinderObj->way()
        .go(Cylinder::inside, Cylinder::inside)
        .held()
        .anyPush()
        .when(is(craneObj, HingedReceiver::open))
        .when(off(craneLockObj))
        .when(isDrawnOff)
        .passTo(craneObj);
    const auto passOn = [this](const Condition& when) -> Transition& {
        return ejectorObj->way().go(PushRod::out, PushRod::out).held().when(when).passTo(craneObj);
    };
    passOn(isComingOff || in(craneObj)).anyPush();
    passOn(is(craneObj, HingedReceiver::open) && off(craneLockObj)).below(0.01f).push(-DetailController::X);
}
