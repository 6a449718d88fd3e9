// The game of the AUG assault rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/rail_slide.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/thrown_carrier.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/rail_part.h"

// It leaves its loose receiver forwards. In the weapon it drives out what nothing holds behind it.
class augSlide : public RailSlide {
public:
    FIELD(DrawnStock*, butt);
    FIELD(LatchedPart*, hammerGroup);

protected:
    void endRecoil() override;
};

// Of a stripped rifle it stands in its notch, where it was to be when the receiver came off.
class augChargingHandle : public ChargingHandle {
protected:
    void afterOnAllDetach() override { beginOn(inNotch, 1); }
};

class augGameCtrl : public GameController {
public:
    FIELD(ReleaseButton*, barrelLockObj);
    FIELD(LuggedPart*, barrelObj);
    FIELD(LatchedPart*, receiverObj);
    FIELD(ReleaseButton*, receiverLockObj);
    FIELD(BoxMagazine*, magazineObj);
    FIELD(LimitedTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);
    PART(ChargingHandle*, reloaderObj, "chargingHandle");
    PART(augSlide*, slideObj, "boltCarrier");  // bolt carrier
    PART(WorkingPin*, usmLockObj, "buttLatch");
    FIELD(DrawnStock*, buttObj);
    PART(LatchedPart*, usmObj, "hammerGroup");  // hammer group
    FIELD(PulledHammer*, hammerObj);
    FIELD(GasPiston*, gasPistonObj);
    FIELD(SlideStop*, boltCatchObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
