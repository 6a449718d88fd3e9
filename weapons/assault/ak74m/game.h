// The game of the AK-74M: that of the AK, with a muzzle brake, a folding stock that can be exchanged, and a
// grenade launcher.
#pragma once

#include "core/firing/grenade.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "weapons/assault/ak/game.h"

using ak74Muzzle = MuzzleDevice;
using ak74Optics = ClampedSight;
using ak74Buttstock = SideFoldingStock;
using ak74ButtstockPin = SnapOnPart;
using ak74Slower = RateReducer;
using ak74LauncherTrigger = Trigger;
using ak74LauncherUnloader = LatchButton;
using ak74Vog25 = Grenade;

// Snaps on under the barrel. Its sight stands up while it is there.
class ak74Launcher : public SnapOnPart {
public:
    FIELD(DetailController*, SightsObj);  // from folded to raised

protected:
    void afterOnUpdate() override;
};

class AK74MGameController : public AKGameController {
public:
    FIELD(ak74Muzzle*, DTKObj);  // muzzle brake
    FIELD(ak74Muzzle*, TGPObj);  // silencer
    FIELD(ak74Launcher*, LauncherObj);
    FIELD(ak74LauncherUnloader*, LauncherUnloaderObj);
    FIELD(ak74LauncherTrigger*, LauncherTriggerObj);
    FIELD(ak74Vog25*, Vog25Obj);  // grenade
    FIELD(ak74Optics*, OpticsObj);
    FIELD(ak74ButtstockPin*, ButtstockPinObj);
    FIELD(ak74Buttstock*, ButtstockPlasticObj);
    FIELD(ak74Buttstock*, ButtstockMetalObj);
    FIELD(ak74Slower*, SlowerObj);  // rate reducer
    FIELD(Object*, TGPInnerObj);
    FIELD(Object*, ReceiverInnerObj);
    FIELD(float, unfoldingJolt,
          0.6f);  // how far the stock that is freed pushes in the trap of the cleaning kit

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeStocks();
    void describeMuzzle();
    void describeLauncher();
};
