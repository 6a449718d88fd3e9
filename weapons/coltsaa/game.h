// The game of the Single Action Army: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/cylinder/gated_cylinder.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/push_rod.h"
#include "core/parts/part_of.h"
#include "weapons/coltsaa/hammer.h"

class coltsaaGameCtrl;

// The ejector's rod. A hand turns its head out before it draws it.
class coltsaaEjector : public PartOf<coltsaaGameCtrl, PushRod> {
public:
    enum State { out, pressed, stowed };

    FIELD(const Clip*, soundHitAmmo);  // it meets the cylinder, a round that can't leave, or the gate

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(stowed); }
    void afterOnUpdate() override;

private:
    bool wasStopped = false;
};

class coltsaaGameCtrl : public GameController {
public:
    PART(LockLever*, doorObj, "gate");
    PART(LatchedPart*, cylRodObj, "basePin");
    PART(coltsaaEjector*, ejectorObj, "ejectorRod");
    PART(GatedCylinder*, cylObj, "cylinder");
    FIELD(coltsaaHammer*, hammerObj);
    FIELD(coltsaaTrigger*, triggerObj);
    // There the ejector meets the cylinder, unless a chamber is before it that it may empty,
    FIELD(float, rodStop, kShare);
    FIELD(float, gateStop, kShare);  // ... and there the gate, if that is shut

protected:
    void describe() override;
};
