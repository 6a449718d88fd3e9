// The dust cover of the Type 38, a bent sheet that rides on the bolt and rattles with it.
#pragma once

#include "core/mechanisms/action/turn_bolt.h"
#include "core/mechanisms/takedown/turned_part.h"

class arisaka38BoltCover : public TurnedPart {
public:
    FIELD(TurnBolt*, bolt);
    FIELD(const Clip*, soundOnBolt);  // where that arrives: handle down, handle up, drawn back

protected:
    void afterOnUpdate() override;

private:
    bool isBoltThere = true;
};
