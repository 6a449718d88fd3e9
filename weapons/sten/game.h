// The game of the Sten submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "weapons/sten/bolt.h"
#include "weapons/sten/controls.h"

class stenGameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    PART(stenStock*, stock1Obj, "stock");
    PART(stenStock*, stock2Obj, "loopStock");  // the other two are there to be tried when one fires
    PART(stenStock*, stock3Obj, "woodenStock");
    FIELD(ScrewedPart*, barrelSleeveObj);
    FIELD(ScrewedBarrel*, barrelObj);
    PART(stenMagReceiver*, magReceiverObj, "housing");
    PART(ReleaseButton*, magReceiverLockObj, "housingLock");
    PART(stenRecoilCap*, recoilCapObj, "endCap");
    PART(stenRecoil*, recoilObj, "recoilSpring");
    FIELD(stenBolt*, boltObj);
    PART(stenBoltHandler*, boltHandlerObj, "chargingHandle");

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
