// The game of the GSh-18: its steps, and what keeps its slide on.
#pragma once

#include "core/mechanisms/fire_control/striker_trigger.h"
#include "core/parts/root_detail.h"
#include "weapons/common/moving_barrel_pistol.h"
#include "weapons/pistols3/gsh18/lock.h"

// It also tells whether its sear holds the striker.
class gsh18Trigger : public StrikerTrigger {
public:
    enum Sear { free, holding };

    int standing() const override { return sear; }

protected:
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    Sear sear = free;
};

class gsh18GameCtrl : public MovingBarrelPistol {
public:
    FIELD(RootDetail*, gsh18Frame);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(gsh18Bolt*, boltObj);
    FIELD(Striker*, firepinObj);
    FIELD(gsh18Trigger*, triggerObj);
    FIELD(Object*, ejectorObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeSlide();
};
