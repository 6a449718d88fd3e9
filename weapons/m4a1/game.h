// The game of the M4A1 carbine: its parts, its steps and what must hold for each of them.
#pragma once

#include "catalogue/game_start.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/action/dust_cover.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/fire_control/fire_selector.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/sliding_stock.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "weapons/m4a1/bolt.h"
#include "weapons/m4a1/bolt_carrier.h"
#include "weapons/m4a1/buffer.h"

class m4a1Selector : public FireSelector {
public:
    FIELD(Vec3, blockedByHammerAngle);  // it can't be put on safe while the hammer is down
};

class m4a1GameController : public GameController {
public:
    // It has jammed in the user's hands. The menu rewards that.
    static inline bool& wasJamed = MainMenuState::wasJamed;

    PART(SlidingStock*, butstockObj, "stock");
    PART(MuzzleDevice*, flameArrestorObj, "flashHider");  // flash hider
    FIELD(MuzzleDevice*, silencerObj);
    PART(RailSight*, sightsObj, "carryingHandle", nullptr);  // carrying handle with the rear sight
    FIELD(BoxMagazine*, magazineObj);
    FIELD(HingedReceiver*, lowerObj);
    PART(TakeDownPin*, pinBackObj, "rearPin");
    PART(TakeDownPin*, pinFrontObj, "frontPin");
    PART(m4a1Recoil*, recoilObj, "buffer");            // buffer
    PART(m4a1Slide*, slideObj, "boltCarrier");         // bolt carrier
    PART(m4a1Handler*, handlerObj, "chargingHandle");  // charging handle
    FIELD(DustCover*, dustCoverObj);
    FIELD(ForwardAssist*, forwardAssistObj);
    PART(m4a1Striker*, strikerObj, "firingPin");  // firing pin
    FIELD(RotatingBolt*, boltObj);
    PART(WorkingPin*, boltLockObj, "camPin");  // cam pin
    FIELD(m4a1Selector*, selectorObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SearedHammer*, hammerObj);
    PART(SlideStop*, slideStopObj, "boltCatch");

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
