// The base of parts that never leave the weapon: triggers, hammers, levers, catches.
#pragma once

#include "core/parts/legs.h"

// A part with places to rest describes them as legs; the hooks below then do what the table says, and every
// game begins on the first leg.
class DetailFixed : public DetailController {
public:
    // The number of the leg that the part is on; each class names its own.
    int state = 0;

    int standing() const override { return state; }

    void onStart() override;
    // Unlike other parts it is not put back where it lay at first: its own hook places it.
    void onAllDetach() override { afterOnAllDetach(); }
    void onAllAttach() override { afterOnAllAttach(); }
    void onTouchUp() override;
    void onUpdate() override;

protected:
    virtual void afterOnStart() {}
    virtual void afterOnAllDetach() { afterOnAllAttach(); }
    virtual void afterOnAllAttach();
    virtual void onCheckState();   // every pass: changes of state
    virtual void afterOnUpdate();  // every pass, before it: the part's motion

    // Begin a game on that leg.
    void beginOn(int leg, float fraction = 0);
    void changeLeg(const Leg& next) override;
};
