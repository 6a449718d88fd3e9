// The game of the AK-74M: that of the AK, with a muzzle brake, a folding stock that can be exchanged, and a
// grenade launcher.
#pragma once

#include "core/mechanisms/feeding/grenade.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "weapons/ak/game.h"

// Snaps on under the barrel. Its sight stands up while it is there.
class ak74Launcher : public SnapOnPart {
public:
    PART(DetailController*, SightsObj, "launcherSight");  // from folded to raised

protected:
    void afterOnUpdate() override;
};

class AK74MGameController : public AKGameController {
public:
    PART(MuzzleDevice*, DTKObj, "muzzleBrake");  // muzzle brake
    PART(MuzzleDevice*, TGPObj, "silencer");     // silencer
    FIELD(ak74Launcher*, LauncherObj);
    PART(ReleaseButton*, LauncherUnloaderObj, "ejector");
    FIELD(Trigger*, LauncherTriggerObj);
    PART(Grenade*, Vog25Obj, "grenade");  // grenade
    PART(ClampedSight*, OpticsObj, "opticalSight");
    PART(SnapOnPart*, ButtstockPinObj, "stockPin");
    PART(SideFoldingStock*, ButtstockPlasticObj, "stock");
    PART(SideFoldingStock*, ButtstockMetalObj, "strutStock");
    // How far the stock that is freed pushes in the trap of the cleaning kit.
    FIELD(float, unfoldingJolt, 0.6f, kShare);

protected:
    void describe() override;

private:
    void describeStocks();
    void describeMuzzle();
    void describeLauncher();
};
