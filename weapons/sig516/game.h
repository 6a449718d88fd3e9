// The game of the SIG516: that of the M4A1, with a gas piston in place of the gas tube.
#pragma once

#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/furniture/folding_sight.h"
#include "weapons/m4a1/game.h"

class sig516GameCtrl : public m4a1GameController {
public:
    PART(FoldingSight*, sightFrontObj, "frontSight");
    PART(FoldingSight*, sightRearObj, "rearSight");
    PART(GasPlug*, gasKeyObj, "gasPlug");
    PART(GasPiston*, pistonObj, "gasPiston");
    FIELD(float, silencerInWay, kShare);  // so far the piston comes out before it meets a silencer

protected:
    void describe() override;
};

// A hammer it has caught it keeps until the trigger is let go, though the selector is turned meanwhile: then
// it doesn't fire on.
class KeepingDisconnector : public Disconnector {
protected:
    void afterOnUpdate() override;
};
