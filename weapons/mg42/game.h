// The game of the MG 42 machine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/roller_bolt.h"
#include "core/mechanisms/feeding/belt.h"
#include "core/mechanisms/feeding/feed_cover.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/takedown/falling_insert.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/mg42/action.h"

// Typed pointers to the gun's parts, through which the tests read phases and places after casting
// the running game to this class. The string in PART is the name by which clips call a part:
// stockObj is "butt" there and slideObj is "boltCarrier". A field without a string goes by its own
// name less the Obj, as barrelDoorObj is "barrelDoor".
class mg42GameCtrl : public GameController {
public:
    FIELD(MuzzleDevice*, flashHiderObj);
    FIELD(FallingInsert*, gasBoosterObj);
    FIELD(WorkingPin*, gripPinObj);
    FIELD(HingedPart*, gripObj);
    PART(mg42BipodsRoot*, bipodsRootObj, "bipodClamp");
    PART(Bipod*, bipodsHeadObj, "bipod");
    PART(BipodLeg*, legLObj, "leftLeg");
    PART(BipodLeg*, legRObj, "rightLeg");
    FIELD(FeedCover*, coverObj);
    FIELD(mg42FeedTray*, feedTrayObj);
    FIELD(WorkingPin*, coverPinObj);
    PART(TurnedPart*, stockObj, "butt");
    // It cannot be taken off while the butt is on.
    FIELD(mg42Buffer*, bufferObj);
    PART(PressedInPart*, recoilObj, "recoilSpring");
    FIELD(mg42CockingSlide*, cockingSlideObj);
    PART(mg42Slide*, slideObj, "boltCarrier");
    FIELD(mg42Barrel*, barrelObj);
    FIELD(RailPart*, barrelBushingObj);
    // The barrel does not come out until this is open, and this does not open while the carrier is
    // 'attached', that is forward.
    FIELD(LockLever*, barrelDoorObj);
    FIELD(RollerBolt*, boltObj);
    FIELD(FallingInsert*, boltLockerObj);
    FIELD(FallingInsert*, firingPinObj);
    FIELD(FallingInsert*, ejectorObj);
    FIELD(RailPart*, boltPusherObj);
    FIELD(FallingInsert*, ejectorBarObj);
    FIELD(OpenBoltTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);
    FIELD(Belt*, beltObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeOrder();
    void describeAction();
};
