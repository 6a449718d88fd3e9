// The game of the Saiga-12: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/lifted_carrier.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/furniture/folding_stock.h"

class saiga12GameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(GasPlug*, gasRegulatorObj);
    PART(GasPiston*, pistonObj, "gasPiston");
    FIELD(FireSelector*, selectorObj);  // it and the folding stock stand in each other's way
    FIELD(SideFoldingStock*, stockObj);
    PART(CleaningKit*, caseObj, "cleaningKit");
    FIELD(ReceiverCover*, coverObj);
    PART(RecoilRod*, recoilObj, "recoilSpring");
    FIELD(LiftedCarrier*, boltCarrierObj);
    FIELD(RotatingBolt*, boltObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);

    FIELD(Vec3, AngleBlockedByStock);   // so far the selector comes off safe with the stock folded,
    FIELD(Vec3, AngleBlockedBySafety);  // and the stock folds with the selector off safe
    // So far from its end, as a share of its way in, the carrier meets a hammer that is down.
    FIELD(float, hammerInWay, 0.2f, kShare);
    // How far the stock that is freed pushes in the trap of the kit.
    FIELD(float, unfoldingJolt, 0.6f, kShare);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeHammer();
    void describeStock();
    void describeTouch();
};
