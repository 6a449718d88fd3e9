// The game of Kalashnikov's submachine gun of 1942: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/striker_trigger.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/screwed_part.h"

class ppk42GameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(ScrewedPart*, ramrodObj);
    FIELD(FoldingStock*, stockObj);
    FIELD(HingedReceiver*, lowerObj);
    FIELD(ReleaseButton*, lowerLockObj);
    FIELD(LiftedSlide*, boltObj);
    FIELD(ScrewedPart*, boltTubeObj);  // turned by the bolt that slides in it
    FIELD(Striker*, strikerObj);
    FIELD(SearTrigger*, triggerObj);

    void frameUpdate() override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeBolt();

    float foldedAt = 0;  // where the folded stock lies under the closed gun
};
