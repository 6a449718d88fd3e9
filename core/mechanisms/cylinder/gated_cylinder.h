// The cylinder of a revolver with a solid frame. A gate behind it lets rounds pass, one chamber at a time,
// and a rod pushes them out there. It leaves the frame sideways when its pin is out.
#pragma once

#include "core/mechanisms/cylinder/cylinder.h"
#include "core/mechanisms/levers/selector.h"

class GatedCylinder : public Cylinder {
public:
    FIELD(LockLever*, gate);
    FIELD(DetailDetachable*, pin);
    FIELD(float, gatePlace);               // so many chambers on from the barrel
    FIELD(float, pinFree, 1.0f, kShare);   // so far drawn, the pin lets the cylinder go
    FIELD(float, gateTurn, 0.0f, kFrom0);  // so far, in chambers, the open gate holds it on

    // The rod that pushes rounds out is in it.
    RULE(Question, isRodIn, never);

    // The chamber at the open gate; -1 for none.
    int atGate() const;
    // Something is in its way: a round that sticks out, the rod.
    bool isBlocked() const { return isRodIn() || !areRoundsSeated(); }
    bool isPinOut() const;
    std::optional<ClipMove> turnedFor(const Round& round) const override;
    // With the gate open a click on it brings the next chamber there.
    void onTouchUp() override;

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override;
    float hand() const override;
    bool isStopped() const override;
    void onCaught() override { click(); }

private:
    // By one chamber, over and over.
    ClipMove turnedOn() const;
};
