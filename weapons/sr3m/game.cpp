#include "weapons/sr3m/game.h"

#include "core/parts/root_detail.h"

COMPONENT(SR3MGameController);

void SR3MGameController::describe() {
    VSSGameController::describe();
    describeSteps();
    describeStock();
}

void SR3MGameController::describeSteps() {
    const auto isAccessory = [this](const Condition& condition) {
        return condition.looksAt() == psoObj || condition.looksAt() == silencerObj;
    };
    std::erase_if(assembled, isAccessory);
    std::erase_if(stripped, isAccessory);

    for (const char* step : {"sight off", "silencer off", "stock off"})
        detachingSteps.leaveOut(step);
    detachingSteps.also("cover off").wants({any(triggerObj), any(BulletFiredObj)});

    for (const char* step : {"stock on", "silencer on", "sight on"})
        attachingSteps.leaveOut(step);
    attachingSteps.also("gas tube on").wants({isChamberEmpty});
}

// It folds to the left: onto the table, unless the weapon is turned over, and over the rail of the sight.
void SR3MGameController::describeStock() {
    const Condition isStockOpen = is(stock2Obj, SideFoldingStock::unfolded);
    stock2Obj->stopAt(stock2Obj->blockByOpticsAngle, !isGone(psoObj));
    // On its way off the sight comes nearer to it, and finds no room beside one that is half folded.
    stock2Obj->stopAt(besideDrawnSightAngle, is(psoObj, ClampedSight::onRail));
    psoObj->way().also(ClampedSight::clamped, ClampedSight::onRail).when(isStockOpen);
    psoObj->goesOn().when(isStockOpen);
    bar(stock2Obj, is(stock2Obj, SideFoldingStock::folded) && !isTurnedOver);
}
