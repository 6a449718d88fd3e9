// The drum of the M1928. It slides in from the side, and out again while a finger holds it, always on the
// side that lies up.
#pragma once

#include "core/mechanisms/feeding/magazine.h"

class m1928Magazine : public BoxMagazine {
public:
    FIELD(Object*, TurnedBounds);  // its way out with the weapon turned over
    FIELD(Object*, OwnWay);        // of its cartridges to the chamber

    RULE(Question, isBlocked, toBeSaid);   // the bolt stands over its neck,
    RULE(Question, isWellFree, toBeSaid);  // and nothing else is in its place

    bool isInPlace() const override { return isLatched() && standsAt(AttachedBounds); }
    Object* ownWay() const override { return OwnWay; }

    // Every game begins with the drum beside the weapon.
    void onAllAttach() override { onAllDetach(); }
    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;
    void onTouchUp() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    Object* wayOut = nullptr;  // on the side that lies up now
};
