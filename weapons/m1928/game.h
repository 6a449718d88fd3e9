// The game of the M1928 submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/bolt_handle.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/m1928/actuator.h"
#include "weapons/m1928/drum.h"
#include "weapons/m1928/frame.h"

class m1928GameCtrl : public GameController {
public:
    FIELD(RailPart*, StockObj);
    FIELD(ReleaseButton*, stockButtonObj);
    PART(m1928Frame*, FrameObj, "gripFrame");
    FIELD(ReleaseButton*, frameCatchObj);
    PART(m1928Magazine*, MagazineObj, "drum");
    PART(BoxMagazine*, MagazineBoxObj, "magazine");
    PART(RailPart*, RecoilObj, "recoilSpring");
    PART(m1928Acturator*, ActuratorObj, "actuator");
    PART(BoltHandle*, BoltLockerObj,
         "boltLock");  // it and the bolt come off the actuator at one end of its travel
    FIELD(BoltHandle*, BoltObj);
    FIELD(m1928FrameTrigger*, TriggerObj);
    FIELD(m1928FrameSafety*, SafetyObj);
    FIELD(m1928FrameSelector*, SelectorObj);

protected:
    void describe() override;
    // Either magazine will do.
    bool CheckAllAttached() override;

private:
    void describeSteps();
    void describeTouch();
};
