#include "weapons/webley4/game.h"

COMPONENT(webleyGameCtrl);

void webleyGameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeCylinder();
    hammerObj->heldUp = [this] { return barrelLockObj->curveOnHammer.at(barrelLockObj->travelled()); };
    hammerObj->strikesWhen = in(barrelObj) && in(cylObj) && !is(barrelLockObj, webleyBarrelLock::pushed);
    gripScrewObj->goesOn().when(in(gripLObj)).when(in(gripRObj));
    cylCamScrewObj->goesOn().when(in(cylObj)).when(is(cylCamLeverObj, LockLever::locked));
}

void webleyGameCtrl::describeSteps() {
    comesApart({cylObj, cylCamScrewObj, gripScrewObj, gripLObj, gripRObj});
    const Condition isOpen = is(barrelObj, HingedReceiver::open);
    assembled.push_back(in(barrelObj));
    stripped.push_back(isOpen);

    detachingSteps.step("unload").by(off(cylObj->round)).triedBy(!isUnfired).wants({isOpen});
    detachingSteps.step("cylinder off").by(off(cylObj)).wants({off(cylCamScrewObj)});
    detachingSteps.step("grips off").by({off(gripLObj), off(gripRObj)}).wants({off(gripScrewObj)});

    attachingSteps.step("grips on").by(in(gripScrewObj)).wants({in(gripLObj), in(gripRObj)});
    attachingSteps.step("cylinder on").by({in(cylCamScrewObj), in(cylObj)});
    attachingSteps.step("barrel closed").by(in(barrelObj));
}

void webleyGameCtrl::describeTouch() {
    for (WorkingPin* grip : {gripLObj, gripRObj})
        bar(grip, !off(grip) && !off(gripScrewObj));
    bar(cylCamLeverObj, !off(cylCamScrewObj));
}

void webleyGameCtrl::describeCylinder() {
    const Question isOpen = [this] { return barrelObj->isBeyondStop(); };
    cylObj->isClosed = in(barrelObj);
    cylObj->roundsMove = [this](int) { return barrelObj->isBeyondStop() || !in(cylObj)(); };
    cylObj->takesRound = [this](int) {
        return isFiringGame() && (barrelObj->isBeyondStop() || cylObj->isOff());
    };
    cylObj->roundsSlideHome = in(cylObj) && !isOpen;
}
