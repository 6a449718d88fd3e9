// The game of the SPAS-12: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/bolt_handle.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/tube_magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "core/mechanisms/takedown/touch_point.h"
#include "core/mechanisms/takedown/turned_part.h"

// Forward it stands still, and the gas works the action; back it is coupled to that, and works it by hand.
class spas12HandGuard : public SlidingSwitch {
public:
    FIELD(Slide*, action);
    FIELD(Object*, pumpBounds);  // its path again, on the action
    FIELD(FlameEmmiter*, flash);

    bool isPump() const { return state == on; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// No game begins without it.
class spas12StockHook : public TurnedPart {
public:
    void onAllDetach() override { onAllAttach(); }
};

// It locks the action of a cocked weapon, unless that is on safe: who has drawn it so needn't turn this any
// more.
class spas12ActionLock : public LockLever {
public:
    FIELD(Slide*, action);

    bool isAsGoodAsOn(int leg) const override { return leg == open && action->isCaughtOpen(); }
};

class spas12GameCtrl : public GameController {
public:
    FIELD(FoldingStock*, stockObj);
    PART(FoldingStock*, stockButtObj, "shoulderPiece");
    PART(spas12StockHook*, stockHookObj, "hook");
    PART(ScrewedPart*, magCapObj, "cap");
    FIELD(LatchedPart*, barrelObj);
    PART(RailSlide*, pistonObj, "action");  // sleeve and bars of the action
    PART(TouchPoint*, handGuardSelectorObj, "modeButton");
    FIELD(spas12HandGuard*, handGuardObj);
    FIELD(RailPart*, recoilSpringObj);
    FIELD(TurnedPart*, pistonRodObj);
    PART(RailSlide*, slideObj, "boltCarrier");  // bolt carrier
    FIELD(RailPart*, boltObj);
    PART(BoltHandle*, handlerObj, "chargingHandle");
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);
    FIELD(LockLever*, safetyAutoObj);
    FIELD(SlideStop*, carrierLatchObj);
    PART(Trigger*, cutOffBtnObj, "cutOff");
    PART(ShellLifter*, ammoInnerObj, "liftedShell");
    PART(TubeMagazine*, magBulletsObj, "shells");
    FIELD(TubePort*, tubePortObj);

protected:
    void describe() override;

private:
    void describeAction();
    void describeFeeding();
    void describeSteps();
    void describeOrder();
    void describeStock();
    void describeTouch();
    // How far the action is open, from 0 to 1; 0 while it is off.
    float opened() const { return pistonObj->isInside() ? pistonObj->getOpenPercent() : 0; }

    const float lockPlay = 0.015f;  // of the locked action
    const float lifted = 0.9f;      // nearer to the rear it waits for a shell that comes up
    const float hookInWay = 0.3f;   // so far the hook turns on a stock that is folded flat,
    const float buttInWay = 0.2f;   // and the shoulder piece with the hook out
    const float capInWay = 0.3f;    // so far the cap is unscrewed over a full tube
};
