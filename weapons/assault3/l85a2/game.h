// The game of the L85A2 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/carrier_group.h"
#include "core/mechanisms/action/dust_cover.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/slot_carrier.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/parts/root_detail.h"
#include "weapons/assault3/l85a2/parts.h"

using l85a2Susat = RailSight;
using l85a2Mag = BoxMagazine;
using l85a2MagLock = MagazineCatch;
using l85a2GasPusher = TurnedPart;
using l85a2Recoil = LatchedPart;
using l85a2Slide = SlotCarrier;
using l85a2Handler = BoltHandle;
using l85a2Bolt = RotatingBolt;
using l85a2BoltPin = WorkingPin;     // cam pin
using l85a2StrikerPin = WorkingPin;  // retains the firing pin
using l85a2Striker = CarriedStriker;
using l85a2DustCover = DustCover;
using l85a2Hammer = SearedHammer;
using l85a2SearAuto = AutomaticSear;
using l85a2Trigger = HookedTrigger;
using l85a2Safety = SlidingSwitch;  // a cross bolt
using l85a2Sear = Disconnector;
using l85a2Selector = FireSelector;
using l85a2SlideStop = SlideStop;
using l85a2BulletEmmiter = FeedingEmmiter;

// The parts are held as raw pointers, and this class itself frees none of them. Several aliases
// above name one and the same type, so the compiler can't tell such parts apart: boltPinObj and
// strikerPinObj are both WorkingPin pointers, and one passes where the other is meant.
class l85a2GameCtrl : public GameController {
public:
    FIELD(RootDetail*, receiverObj);
    FIELD(l85a2Susat*, susatObj);
    FIELD(l85a2Mag*, magObj);
    FIELD(l85a2MagLock*, magLockObj);
    FIELD(TakeDownPin*, pinCObj);  // at the front of the housing
    FIELD(l85a2Pin*, pinRObj);
    FIELD(l85a2Lower*, lowerObj);  // the trigger housing
    FIELD(l85a2GasTubeCover*, gasTubeCoverObj);
    FIELD(l85a2GasPusher*, gasPusherObj);
    FIELD(l85a2GasPiston*, gasPistonObj);
    FIELD(l85a2GasPort*, gasPortObj);
    FIELD(l85a2Recoil*, recoilObj);
    FIELD(l85a2Slide*, slideObj);
    FIELD(l85a2Handler*, handlerObj);
    FIELD(l85a2Bolt*, boltObj);
    FIELD(l85a2StrikerPin*, strikerPinObj);
    FIELD(l85a2Striker*, strikerObj);
    FIELD(l85a2BoltPin*, boltPinObj);
    FIELD(l85a2DustCover*, dustCoverObj);
    FIELD(l85a2Hammer*, hammerObj);
    FIELD(l85a2SearAuto*, searAutoObj);
    FIELD(l85a2Trigger*, triggerObj);
    FIELD(l85a2Safety*, safetyObj);
    FIELD(l85a2Sear*, searObj);
    FIELD(l85a2Selector*, selectorObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(l85a2BulletEmmiter*, BulletEmmiterObj);
    FIELD(l85a2SlideStop*, slideStopObj);
    FIELD(Extractor*, extractorObj);
    FIELD(Object*, BarrelObj);
    FIELD(Object*, GripObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    // The values are matched by position, not by name: carrier, bolt, cam pin, striker, then the
    // striker's pin. The fields above are declared in another order, so that order must not be
    // copied here, and swapping the two pins would still compile. The group is built anew on each
    // call from the pointers as they stand, so it is of use once the fields are filled.
    CarrierGroup carrierGroup() const { return {slideObj, boltObj, boltPinObj, strikerObj, strikerPinObj}; }
    // These three are private and not virtual. A derived game can't replace one of them by itself;
    // it has to override describe().
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
