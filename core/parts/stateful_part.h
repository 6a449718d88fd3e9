// The base of parts with named states. Such a part keeps its body all the time: it falls while it is loose,
// and stands where its rules put it while it is on the weapon.
#pragma once

#include "core/parts/legs.h"

class StatefulPart : public DetailController {
public:
    // The number of the state that the part is in; each class names its own.
    int state = 0;

    int standing() const override { return state; }

    void onStart() override;
    void onTouchUp() override;
    void onUpdate() override;

protected:
    // Begin a game on that leg: at that fraction of its path, or loose in the place where the part lay at
    // first.
    void beginOn(int leg, float fraction = 0);
    void changeLeg(const Leg& next) override;
    // Rules of a class of its own, in every pass between the move and the transitions.
    virtual void beforeCheck() {}
};
