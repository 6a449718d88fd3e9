// The game of the DP-27 light machine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/turned_part.h"
#include "weapons/dp27/action.h"

// The case in the butt stays there when the weapon is taken apart.
class dp27Penal : public WorkingPin {
public:
    void onAllDetach() override { onAllAttach(); }
    bool isStowed() const override { return true; }
};

// What holds parts of the bipod together: the strap over the barrel, and the hook between the folded legs. It
// swings shut, to `toAngle`, as long as it may, and else open. One that begins open waits until a hand has
// moved what it holds.
class dp27BipodClasp : public DetailFixed {
public:
    enum State { open, shut };

    FIELD(bool, beginsOpen, false);
    FIELD(const Clip*, soundClose, nullptr);
    FIELD(const Clip*, soundOpen, nullptr);

    RULE(Question, mayShut, toBeSaid);

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    bool waits = false;
};

// The weapon lies low on its folded legs, and rises when the lower one is spread: it stands on that then.
class dp27Bipod : public RailPart {
public:
    FIELD(FoldingLeg*, leftLeg);
    FIELD(FoldingLeg*, rightLeg);

    const DetailController* movesAfter() const override { return leftLeg; }  // the later of them

protected:
    void afterOnUpdate() override;
};

class DP27GameCtrl : public GameController {
public:
    PART(MuzzleDevice*, arrestorObj, "flashHider");
    PART(WorkingPin*, gripLockObj, "housingPin");
    PART(RailPart*, gripObj, "triggerHousing");  // the trigger housing with the butt
    FIELD(OpenBoltTrigger*, triggerObj);
    FIELD(BoxMagazine*, magazineObj);
    FIELD(TurnedPart*, barrelObj);
    FIELD(ReleaseButton*, barrelLockObj);
    PART(WorkingPin*, gasAdjustorObj, "gasTubeNut");  // holds the gas tube
    FIELD(dp27GasTube*, gasTubeObj);
    FIELD(dp27BoltCarrier*, boltCarrierObj);
    PART(dp27BoltCarrierFixator*, boltCarrierFixator, "springSleeve");
    FIELD(WorkingPin*, pistonObj);  // the head on the carrier's rod
    PART(RailPart*, recoilObj, "recoilSpring");
    FIELD(RailPart*, bipodObj);
    PART(WorkingPin*, bipodLockObj, "bipodClamp");
    PART(FoldingLeg*, bipodLObj, "leftLeg");
    PART(FoldingLeg*, bipodRObj, "rightLeg");
    PART(dp27BipodClasp*, fixatorObj, "bipodLatch");  // between the legs
    PART(dp27BipodClasp*, upperObj, "bipodStrap");    // the strap
    FIELD(SlidingSwitch*, dustCoverObj);              // open, or slid over where the pan feeds
    FIELD(RailPart*, boltObj);
    PART(RailPart*, firepinObj, "firingPin");
    PART(LockingFlap*, boltLockerRObj, "rightFlap");
    PART(LockingFlap*, boltLockerLObj, "leftFlap");

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeOrder();
    void describeBipod();
    Condition isSearInPlace() const;
};
