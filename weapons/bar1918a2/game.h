// The game of the M1918A2 automatic rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "weapons/bar1918a2/action.h"
#include "weapons/bar1918a2/bipod.h"
#include "weapons/bar1918a2/fire_control.h"

// The trigger housing hangs on its rear end; the magazine and a pin keep its front up.
class barGrip : public HingedPart {
public:
    RULE(Question, isFree, toBeSaid);

protected:
    void describe(Legs& legs) override;
};

// Up, at `fromAngle`, or folded down beside the barrel, as every game begins.
class barHandler : public Selector {
public:
    enum State { down, up };

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(down, 1); }
};

// The plate of the butt with its shoulder rest, shut at `fromAngle`.
class barStockTail : public Selector {
public:
    enum State { shut, open };

protected:
    void describe(Legs& legs) override;
};

class bar1918a2GameCtrl : public GameController {
public:
    PART(MuzzleDevice*, muzzleObj, "flashHider");  // screwed on, it holds the bipod
    PART(barBipodRoot*, bipodRootObj, "bipod");
    PART(barBipod*, bipodL, "leftLeg");
    PART(BoxMagazine*, magObj, "magazine");
    PART(barGrip*, gripObj, "triggerHousing");
    PART(MagazineCatch*, magBtnObj, "magazineCatch");
    PART(TurnedPin*, pinCObj, "housingPin");  // of the trigger housing
    PART(TurnedPin*, pinFObj, "gasTubePin");  // of the gas tube
    FIELD(barGasTube*, gasTubeObj);
    PART(WindingPart*, recoilObj, "recoilSpring");
    PART(barCharger*, chargerObj, "chargingHandle");
    FIELD(barSlide*, slideObj);
    PART(barPinHammer*, pinHammerObj, "hammerPin");
    FIELD(barBolt*, boltObj);
    FIELD(WindingPart*, hammerObj);
    FIELD(barBuffer*, bufferObj);
    FIELD(barGasRegulator*, gasRegulatorObj);
    FIELD(barSelector*, selectorObj);
    FIELD(barTrigger*, triggerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeOrder();
};
