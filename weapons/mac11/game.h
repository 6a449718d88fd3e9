// The game of the MAC-11 submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/mac11/bolt.h"
#include "weapons/mac11/stock.h"

class mac11GameCtrl : public GameController {
public:
    FIELD(mac11Stock*, stockObj);
    PART(ReleaseButton*, stockLockObj, "stockButton");
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(MuzzleDevice*, silencerObj);
    PART(WorkingPin*, pinLockObj, "pinCore");  // the core of the pin
    FIELD(WorkingPin*, pinObj);
    FIELD(HingedPart*, upperObj);
    FIELD(mac11Bolt*, boltObj);
    PART(BoltHandle*, chargeHandleObj, "chargingHandle");
    FIELD(OpenBoltTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
