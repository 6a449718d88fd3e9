// The slide of the Browning Hi-Power, which its safety also holds drawn back.
#pragma once

#include "core/mechanisms/action/rail_slide.h"
#include "core/mechanisms/fire_control/fire_selector.h"

// Drawn back it stands at its take-down mark while the safety is on. Whoever has drawn it turns that on with
// the thumb, by pushing up.
class bhpSlide : public RailSlide {
public:
    static constexpr int notched = onRails + 1;  // the leg on which the safety holds it; it counts as inside

    FIELD(FireSelector*, safety);
    FIELD(const Clip*, soundNotch);

    bool takesSafety() const override { return RailSlide::takesSafety() || isOverNotch(); }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool isOverNotch() const { return isInside() && getOpenPercent() > takeDownMark - 0.01f; }

    float pushedUp = 0;  // by the hand that holds it there
};
