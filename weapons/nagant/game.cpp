#include "weapons/nagant/game.h"

COMPONENT(NagantGameCtrl);

void NagantGameCtrl::describe() {
    describeSteps();
    describeTouch();
    drumObj->isRodIn = [this] { return ramrodObj->isInDrum(); };
    hammerObj->strikesWhen = in(drumObj) && in(drumAxisObj);
    // Both turn the drum, which can't turn without its axis, round the rod, or with a round that sticks out.
    const Condition isBlocked([this] { return drumObj->isBlocked(); }, "a round or the rod blocks the drum");
    const Condition isDrumStuck = in(drumObj) && (off(drumAxisObj) || isBlocked);
    triggerObj->stoppedWhen = isDrumStuck && !is(hammerObj, DoubleActionHammer::onSear);
    const Condition isRodOut = is(ramrodObj, nagantRamrod::unblockTube);
    const Condition isAxisAside([this] { return drumAxisObj->isOff() || drumAxisObj->travelled() < 0.01f; },
                                "the drum's axis must be in or off");
    ramrodTubeObj->way().also(LockLever::locked, LockLever::open).when(isRodOut);
    ramrodTubeObj->way().also(LockLever::open, LockLever::locked).when(isRodOut).when(isAxisAside);
    drumAxisObj->goesOn().when(is(ramrodTubeObj, LockLever::open));

    drumObj->turnsOnwards = [this] { return triggerObj->triggeredPercent < 0.02f; };
    drumObj->roomToTurn = [this, isFree = !isDrumStuck] {
        constexpr float kPlay = 0.1f;  // in chambers
        constexpr float kRoundTheRod = 0.05f;
        constexpr float kAll = 2;
        return drumObj->isRodIn() ? kRoundTheRod : isFree() ? kAll : kPlay;
    };
}

void NagantGameCtrl::describeSteps() {
    const Condition isRodOut = !is(ramrodObj, {nagantRamrod::attached, nagantRamrod::blockTube});
    const Condition isOpen = is(drumDoorObj, LockLever::open);
    comesApart({drumAxisObj, drumObj});
    assembled.insert(assembled.end(), {in(drumDoorObj), in(ramrodObj), in(ramrodTubeObj)});
    stripped.insert(stripped.end(), {isOpen, isRodOut});

    detachingSteps.step("rod out")
        .clip("nagantDis_ramrod")
        .by(isRodOut)
        .wants({any(drumDoorObj), any(ramrodTubeObj)});
    detachingSteps.step("axis out").clip("nagantDis_axis").by(off(drumAxisObj));
    detachingSteps.step("drum out").clip("nagantDis_drum").by(off(drumObj)).wants({isOpen});

    attachingSteps.step("drum in").clip("nagantAss_drum").by(in(drumDoorObj)).wants({in(drumObj)});
    attachingSteps.step("axis in").clip("nagantAss_axis").by(in(drumAxisObj));
    attachingSteps.step("rod in").clip("nagantAss_ramrod").by(in(ramrodObj));
}

void NagantGameCtrl::describeTouch() {
    bar(drumAxisObj, in(drumAxisObj) && !is(ramrodTubeObj, LockLever::open));
    bar(drumObj, !off(drumObj) && (held(triggerObj) || held(hammerObj)));
    bar(triggerObj, held(drumObj));
    bar(hammerObj, held(drumObj));
    bar(drumDoorObj, held(ramrodObj));
    bar(ramrodObj, held(drumDoorObj));
}
