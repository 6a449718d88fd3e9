// The base of parts that never leave the weapon: triggers, hammers, levers, catches.
#pragma once

#include "core/parts/legs.h"

class DetailFixed : public DetailController {
public:
    void onStart() override;
    // Unlike other parts it is not put back where it lay at first: its own hook places it.
    void onAllDetach() override { afterOnAllDetach(); }
    void onAllAttach() override { afterOnAllAttach(); }
    void onUpdate() override;

protected:
    virtual void afterOnStart() {}
    virtual void afterOnAllDetach() {}
    virtual void afterOnAllAttach() {}
    virtual void onCheckState() {}   // every pass: changes of state
    virtual void afterOnUpdate() {}  // every pass, before it: the part's motion
};
