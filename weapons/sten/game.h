// The game of the Sten submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "weapons/sten/bolt.h"
#include "weapons/sten/controls.h"

class stenGameCtrl : public GameController {
public:
    FIELD(BoxMagazine*, magObj);
    FIELD(stenStock*, stock1Obj);
    FIELD(stenStock*, stock2Obj);  // the other two are there to be tried when one fires
    FIELD(stenStock*, stock3Obj);
    FIELD(ScrewedPart*, barrelSleeveObj);
    FIELD(ScrewedBarrel*, barrelObj);
    FIELD(stenMagReceiver*, magReceiverObj);
    FIELD(ReleaseButton*, magReceiverLockObj);
    FIELD(stenRecoilCap*, recoilCapObj);
    FIELD(stenRecoil*, recoilObj);
    FIELD(stenBolt*, boltObj);
    FIELD(stenBoltHandler*, boltHandlerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
