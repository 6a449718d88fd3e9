// The crane that carries the cylinder. It swings out to the left when the latch is drawn back, and slides off
// forward when its lock is out.
#pragma once

#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/parts/part_of.h"

class M1909GameCtrl;

class m1909crane : public PartOf<M1909GameCtrl, HingedReceiver> {
public:
    FIELD(Vec3, pressedAngle);  // open, with the weapon lying on it

    // It no longer covers the front screw of the side plate.
    bool isNearlyOff() const { return AttachedPhase == slidingOff && travelled() > 0.6f; }

protected:
    void describe(Legs& legs) override;
    void onAttachPhase(int nextPhase) override;
    void afterOnUpdate() override;

private:
    bool isHandDown() const;
    // How the cylinder goes as this turns from one angle to another.
    Vec3 wayOfCylinder(Vec3 from, Vec3 to) const;
    void followCylinder();
    void noteWhichWay();

    float farthest = 1;          // so far the hand that holds it has had it open,
    bool isBroughtHome = false;  // ... which has closed it from there, if not all the way
};
