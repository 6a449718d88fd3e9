// The game of the Mossberg 500: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rail_slide.h"
#include "core/mechanisms/feeding/tube_magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/screwed_part.h"

// Turned out of its seat, it is drawn out of the receiver from below; let go before that it swings up again.
// While the bolt is in, the pump tilts it.
class mos500Elevator : public HingedPart {
public:
    FIELD(Curve, curveOnPump);  // its angle, by how far the pump is back

    RULE(std::function<float()>, pumped, [] { return 0.0f; });
    RULE(Question, isDriven, toBeSaid);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

class mossberg500GameCtrl : public GameController {
public:
    PART(WorkingPin*, pinObj, "housingPin");
    FIELD(HingedPart*, triggerHousingObj);
    FIELD(LatchedPart*, barrelObj);
    FIELD(ReleaseButton*, barrelScrewObj);
    PART(RailSlide*, slideObj, "pump");  // pump
    FIELD(LatchedPart*, boltSlideObj);
    FIELD(RailSlide*, boltObj);
    FIELD(SlidingSwitch*, safetyObj);
    PART(ScrewedPart*, cartInterrObj, "interrupter");  // cartridge interrupter
    PART(ScrewedPart*, cartStopObj, "cartridgeStop");
    FIELD(mos500Elevator*, elevatorObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(ReleaseButton*, actionLockObj);
    PART(ShellLifter*, BulletOnElevatorObj, "liftedShell");
    PART(TubeMagazine*, BulletsOnMagObj, "shells");
    FIELD(TubePort*, tubePortObj);

protected:
    void describe() override;

private:
    void describeAction();
    void describeFeeding();
    void describeSteps();
    void describeOrder();
    void describeTouch();
    // How far the pump is back, from 0 to 1; 0 while it is off.
    float pumped() const { return slideObj->isInside() ? slideObj->getOpenPercent() : 0; }

    const float lockPlay = 0.015f;  // of the locked pump
    const float rearEnd = 0.97f;    // there it waits until a shell lies on the elevator
};
