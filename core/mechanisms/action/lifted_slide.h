// A slide, or the bolt of a submachine gun, that is drawn right back and taken out of the weapon there.
#pragma once

#include "core/mechanisms/action/slide.h"

// A weapon tells what must be out of its way:
//   slideObj->way().also(LiftedSlide::inside, LiftedSlide::lifting).when(off(coverObj));
class LiftedSlide : public Slide {
public:
    enum Phase { inside, lifting };  // the numbers of further paths follow

    // From the rear stop out of the weapon, over one path or several. It leaves when a hand leads it the way
    // that the first of them goes.
    FIELD(std::vector<Object*>, LiftBounds);
    FIELD(bool, leavesClosed, false);    // those paths begin where it is closed, not at the rear stop
    FIELD(Vec3, tippedAngle, kNoAngle);  // on the first path it tips from `fromAngle` to this one
    // How far it opens with the safety on, as a share of its travel, and with the hammer down as well, if
    // that stops it earlier; for the weapon to say when.
    FIELD(float, safeStop, 1.0f, kShare);
    FIELD(float, hammerStop, 1.0f, kShare);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);
    // What must hold for it to leave the weapon, or to go back in.
    RULE(Condition, canLeave);

    int lastPath() const { return lifting + static_cast<int>(LiftBounds.size()) - 1; }

protected:
    void describe(Legs& legs) override;
};
