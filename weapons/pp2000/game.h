// The game of the PP-2000 submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/swing_handle.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/pp2000/parts.h"

class pp2000GameCtrl : public GameController {
public:
    PART(pp2000Magazine*, magShortObj, "magazine");
    PART(pp2000Magazine*, magLongObj, "longMagazine");
    FIELD(LatchedPart*, stockRootObj);
    PART(MagazineCatch*, stockLockObj, "stockCatch");  // frees what is in the socket
    FIELD(pp2000Stock*, stockObj);
    FIELD(pp2000Receiver*, receiverObj);
    FIELD(TouchPoint*, receiverLockObj);
    FIELD(pp2000Selector*, selectorObj);
    FIELD(LiftedSlide*, slideObj);
    PART(RailPart*, recoilObj, "recoilSpring");
    PART(SwingHandle*, handlerObj, "chargingHandle");

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeAction();
    void describeSocket();
};
