// The game of the M240B machine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/action/dust_cover.h"
#include "core/mechanisms/action/gas_regulator.h"
#include "core/mechanisms/furniture/barrel_handle.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/machineguns2/m240/action.h"

using m240ButtStock = RailPart;
using m240GripLock = WorkingPin;
using m240Grip = HingedPart;  // the trigger housing
using m240Bipods = Bipod;
using m240BipodL = BipodLeg;
using m240BipodR = BipodLeg;
using m240Barrel = LatchedPart;
using m240BarrelHand = BarrelHandle;
using m240Bolt = RailPart;
using m240Handler = ChargingHandle;
using m240Trigger = OpenBoltTrigger;
using m240Safety = SlidingSwitch;
using m240DirtCover = DustCover;
using m240BoltPin = WorkingPin;
using m240Cover = FeedCover;
using m240CoverPin = WorkingPin;
using m240FeedTray = FeedTray;
using m240GasRegulator = GasRegulator;
using m240GasTube = RailPart;
using m240BarrelHeatCover = RailPart;
using m240Belt = Belt;

// Holds plain pointers to the parts and declares no destructor, so it doesn't delete them itself.
// Most part types here are only other names for shared mechanisms, and the compiler doesn't tell
// such names apart.
class m240GameCtrl : public GameController {
public:
    FIELD(RootDetail*, m240RootDetail);
    // The same type as the bolt, the gas tube and the heat cover, all of them RailPart. Mixing up
    // two of these fields would still compile.
    FIELD(m240ButtStock*, buttStockObj);
    // A WorkingPin, as are the bolt pin and the cover pin; only the field tells which pin is
    // meant.
    FIELD(m240GripLock*, gripLockObj);
    FIELD(m240Grip*, gripObj);
    FIELD(m240Bipods*, bipodsObj);
    // Both legs are of one type, so the side is known by the field alone.
    FIELD(m240BipodL*, bipodLObj);
    FIELD(m240BipodR*, bipodRObj);
    FIELD(m240Barrel*, barrelObj);
    FIELD(m240BarrelHand*, barrelHandObj);
    // Like the types of the recoil and the emmiter, this one isn't named above but comes from an
    // included header.
    FIELD(m240Slide*, slideObj);
    FIELD(m240Bolt*, boltObj);
    FIELD(m240Recoil*, recoilObj);
    FIELD(m240Handler*, handlerObj);
    FIELD(m240Trigger*, triggerObj);
    FIELD(m240Safety*, safetyObj);
    FIELD(m240DirtCover*, dirtCoverObj);
    FIELD(m240BoltPin*, boltPinObj);
    FIELD(m240Cover*, coverObj);
    FIELD(m240CoverPin*, coverPinObj);
    FIELD(m240FeedTray*, feedTrayObj);
    FIELD(m240GasRegulator*, gasRegulatorObj);
    FIELD(m240GasTube*, gasTubeObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(m240BulletEmmiter*, BulletEmmiterObj);
    FIELD(m240Belt*, beltObj);
    FIELD(m240BarrelHeatCover*, heatCoverObj);
    FIELD(Extractor*, extractorObj);
    // The only field of the bare type Object: it offers none of the phases or conditions of a
    // mechanism.
    FIELD(Object*, FrameInnerObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeOrder();
    void describeAction();
    void describeLooks();
};
