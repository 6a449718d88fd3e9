#include "weapons/ak74m/game.h"

#include "core/parts/root_detail.h"
#include "engine/scene/scene.h"

COMPONENT(AK74MGameController);
COMPONENT(ak74Launcher);

void AK74MGameController::describe() {
    AKGameController::describe();
    // A silencer does as well as the brake, and either stock.
    assembled.insert(assembled.end(),
                     {in(DTKObj) || in(TGPObj),
                      in(ButtstockPinObj) && !(off(ButtstockPlasticObj) && off(ButtstockMetalObj))});
    stripped.insert(stripped.end(), {off(DTKObj), off(TGPObj)});
    detachingSteps.also("magazine out")
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor), in(DTKObj)});
    detachingSteps.also("cleaning kit and rod out").by({off(penalObj), off(ramrodObj), off(DTKObj)});
    attachingSteps.also("cleaning kit and rod in").by({in(penalObj), in(ramrodObj), in(DTKObj)});
    describeStocks();
    describeMuzzle();
    describeLauncher();
}

// The two stocks change places on one hinge, when its pin is out.
void AK74MGameController::describeStocks() {
    const Condition isNoneFolding = (in(ButtstockPlasticObj) || off(ButtstockPlasticObj)) &&
                                    (in(ButtstockMetalObj) || off(ButtstockMetalObj));
    for (SideFoldingStock* stock : {ButtstockPlasticObj, ButtstockMetalObj}) {
        stock->way().also(SideFoldingStock::unfolded, SideFoldingStock::swinging).when(in(ButtstockPinObj));
        stock->way().also(SideFoldingStock::unfolded, SideFoldingStock::comingOff).when(off(ButtstockPinObj));
        stock->stopAt(stock->blockByOpticsAngle, !off(OpticsObj));
        bar(stock, !isFiringGame || (is(stock, SideFoldingStock::folded) && !isTurnedOver));
    }
    ButtstockPlasticObj->way().also(SideFoldingStock::folded, SideFoldingStock::swinging).then([this] {
        penalObj->jolt(unfoldingJolt);
    });
    ButtstockPinObj->goesOn().when(off(coverObj) && (in(ButtstockPlasticObj) || in(ButtstockMetalObj)));
    bar(ButtstockPinObj, !isFiringGame);
    bar(ButtstockPinObj, !off(ButtstockPinObj) && (!off(coverObj) || !isNoneFolding));

    // The sight stands over the cover, and in the way of a stock.
    coverObj->way().also(ReceiverCover::closed, ReceiverCover::lifted).when(off(OpticsObj));
    OpticsObj->goesOn().when(in(coverObj) && isNoneFolding && !held(ButtstockPlasticObj) &&
                             !held(ButtstockMetalObj));
}

// The cleaning rod passes under the muzzle, the bayonet over the brake.
void AK74MGameController::describeMuzzle() {
    const Condition isRodDrawn = is(ramrodObj, CleaningRod::drawn);
    TGPObj->goesOn().when(!isRodDrawn);
    ramrodObj->liesUnder(TGPObj);
    bayonetObj->goesOn().when(in(DTKObj) && off(LauncherObj));
    bar(DTKObj, !off(DTKObj) && (!off(bayonetObj) || isRodDrawn));
}

void AK74MGameController::describeLauncher() {
    LauncherObj->goesOn().when(off(bayonetObj));
    LauncherTriggerObj->way().also(Trigger::released, Trigger::pulled).then([this] { Vog25Obj->tryFire(); });
    bar(LauncherTriggerObj, off(LauncherObj));
    bar(LauncherObj, {[this] { return Vog25Obj->isFlying(); }, "it flies"});
}

void ak74Launcher::afterOnUpdate() {
    SnapOnPart::afterOnUpdate();
    SightsObj->SpringRotate(180 * kFrameTime, isOn() ? SightsObj->toAngle : SightsObj->fromAngle);
}
