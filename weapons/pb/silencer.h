// What makes the pistol silent: the pierced barrel carries a roll of wire mesh between two rings, in a tube
// that catches the gas, and before that the silencer. All of it comes off forward.
#pragma once

#include "core/mechanisms/takedown/turned_part.h"
#include "core/parts/part_of.h"

class PBGameCtrl;

class pbSilencer : public PartOf<PBGameCtrl, TurnedPart> {
public:
    // A shot blows it off unless it is locked.
    void DetachByFire();

protected:
    void describe(Legs& legs) override;
};

// It goes on and off only with the trigger guard open.
class pbGasTube : public PartOf<PBGameCtrl, TurnedPart> {
protected:
    void describe(Legs& legs) override;
};
