// The crane that carries the cylinder. It swings out to the left when the latch is drawn back, and slides off
// forward when its lock is out.
#pragma once

#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/parts/part_of.h"

class M1909GameCtrl;

class m1909crane : public PartOf<M1909GameCtrl, HingedReceiver> {
public:
    FIELD(Vec3, BlockedByBulletAngle);  // a round that sticks out of the cylinder stops it here

    // It is out so far that rounds find their way past the frame.
    bool givesWayToRounds() const;

protected:
    void describe(Legs& legs) override;
    void onAttachPhase(int nextPhase) override;
    void afterOnUpdate() override;

private:
    bool isHandDown() const;
    float blockedAt() const;  // as a share of its swing
    void followCylinder();

    float roundsStop = 0;
};
