// The game of the VSS rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_carrier.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/striker_trigger.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/turned_part.h"
#include "weapons/vss/parts.h"

class VSSGameController : public GameController {
public:
    FIELD(MuzzleDevice*, silencerObj);
    FIELD(LatchedPart*, stockObj, nullptr);  // a form of it has one that folds
    PART(ClampedSight*, psoObj, "opticalSight");
    PART(BoxMagazine*, magObj, "magazine");
    PART(LatchedPart*, handGuardObj, "handguard");
    FIELD(ReceiverCover*, coverObj);
    PART(RecoilRod*, recoilObj, "recoilSpring");
    FIELD(RecoilRod*, fireSpringObj);               // drives the striker
    PART(LiftedCarrier*, slideObj, "boltCarrier");  // bolt carrier
    FIELD(RotatingBolt*, boltObj);
    PART(FireSelector*, safetyObj, "selector");  // its lever also stops the carrier
    FIELD(TurnedPart*, gasTubeObj);
    FIELD(vssStriker*, strikerObj);
    FIELD(SearTrigger*, triggerObj);
    PART(FireSelector*, selectorObj, "fireButton");
    FIELD(bool, silencerHoldsHandguard, true);  // that comes off forwards

protected:
    void describe() override;
    // It is off, or not there in this game: a form of the rifle has sight and silencer only to fire it.
    static Condition isGone(const DetailController* part);

private:
    void describeAction();
    void describeOrder();
    void describeSteps();
    void describeTouch();
};
