// The game of the Benelli M4: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/bolt_handle.h"
#include "core/mechanisms/action/carrier_group.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/tube_magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/sliding_stock.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "core/parts/hand.h"

// It holds the carrier open when no shell has come up. Drawn down with the pin out, it takes the trigger
// group along.
class BenelliM4shellRelease : public SlideStop {
public:
    FIELD(HingedPart*, triggerHousing);

    RULE(Question, frees, toBeSaid);

protected:
    void describe(Legs& legs) override;
};

// Lets the next shell out of the tube. The hammer pushes it as the bolt carrier cocks that.
class BenelliM4shellReleaseLever : public Trigger {
public:
    FIELD(SearedHammer*, hammer);

protected:
    Vec3 restAngle() const override;
};

// Of its three places the middle one lies nearer to the rear.
class BenelliM4stock : public SlidingStock {
protected:
    float placeAt(int number) const override;
    int placeNear(float travel) const override;
};

class BenelliM4GameCtrl : public GameController {
public:
    FIELD(BenelliM4stock*, stockObj);
    FIELD(ScrewedPart*, capObj);
    FIELD(LatchedPart*, barrelObj);
    PART(RailPart*, handGuardRObj, "rightHandguard");
    PART(RailPart*, handGuardLObj, "leftHandguard");
    PART(GasPlug*, gasValueRObj, "rightGasPlug");
    PART(GasPlug*, gasValueLObj, "leftGasPlug");
    PART(GasPiston*, gasPistonRObj, "rightGasPiston");
    PART(GasPiston*, gasPistonLObj, "leftGasPiston");
    PART(RailSlide*, slideObj, "boltCarrier");  // bolt carrier
    PART(BoltHandle*, handleObj, "chargingHandle");
    PART(WorkingPin*, strikerLockObj, "retainingPin");  // retains the firing pin
    PART(CarriedStriker*, strikerObj, "firingPin");
    FIELD(RotatingBolt*, boltObj);
    PART(WorkingPin*, boltLockObj, "camPin");  // cam pin
    PART(TakeDownPin*, triggerGuardPinObj, "housingPin");
    PART(HingedPart*, triggerGuardObj, "triggerHousing");  // trigger group
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);
    FIELD(Trigger*, shellReleaseLeverObj);
    FIELD(BenelliM4shellRelease*, shellReleaseObj);
    PART(ShellLifter*, ammoInnerObj, "liftedShell");
    PART(TubeMagazine*, magBullets, "shells");
    FIELD(TubePort*, tubePortObj);

protected:
    void describe() override;

private:
    CarrierGroup carrierGroup() const { return {slideObj, boltObj, boltLockObj, strikerObj, strikerLockObj}; }
    void describeFeeding();
    void describeSteps();
    void describeOrder();
    void describeTouch();

    // Nearer to the rear, where one is thrown out, the carrier lets the next shell come up and waits for it.
    const float lifted = 1 - kNearlyDrawnBack;
    const float onSafe = 0.08f;  // no further is it drawn with the hammer down
    const float none = 0;
};
