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
    stock2Obj->stopAt(stock2Obj->blockByOpticsAngle, !isGone(psoObj));
    psoObj->goesOn().when(is(stock2Obj, SideFoldingStock::unfolded));
    bar(stock2Obj, is(stock2Obj, SideFoldingStock::folded) && !isTurnedOver);
}
