// The ejector's rod. It is stowed in the drum's axis, in a tube that swings about the barrel; swung out it
// leads into the chamber at the gate. And the drum itself, which the trigger pushes against the barrel.
#pragma once

#include "core/mechanisms/cylinder/gated_cylinder.h"
#include "core/parts/part_of.h"

class NagantGameCtrl;

class nagantRamrod : public PartOf<NagantGameCtrl, DetailFixed> {
public:
    enum State { attached, blockTube, unblockTube, inDrum };

    // Stowed it lies turned to `toAngle`; a finger turns it free first.
    FIELD(Object*, BlockedBounds);   // from its place in the axis to where its tube can be swung
    FIELD(float, drumStop, kShare);  // there it meets the drum's front: a share of that way
    FIELD(const Clip*, soundAttach);
    FIELD(const Clip*, soundUnblock);

    // It is in a chamber,
    bool isInDrum() const;
    // The rod is in a chamber or in the axis, so that the drum can't pass.
    bool isBlocksDrum() const;

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override;

private:
    Object* drawn = nullptr;  // the end of that way
};

class nagantDrum : public PartOf<NagantGameCtrl, GatedCylinder> {
public:
    FIELD(Object*, ForwardBounds);       // from its rest to where it closes with the barrel
    FIELD(Curve, curveForward, kShare);  // how far, by how far the trigger is pulled

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
