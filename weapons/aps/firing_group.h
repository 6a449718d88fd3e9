// What differs from other pistols with a double action: the trigger, and the retarder that lets it fire on.
#pragma once

#include "core/mechanisms/fire_control/double_action.h"
#include "core/parts/part_of.h"

class APSGameController;

// It hangs in the guard: with that open it is out of its place, and does nothing.
class APS_spusk : public PartOf<APSGameController, DoubleActionTrigger> {
public:
    FIELD(Object*, hangingPlace);
    FIELD(Vec3, hangingAngle);
    FIELD(DetailController*, barEnd);  // after a shot the rear end of its bar drops clear of the disconnector

protected:
    void afterOnStart() override;
    void afterOnUpdate() override;

private:
    Vec3 seat{0};
    bool isHanging = false;
};

// A weight in the grip. The slide flings it down as it opens and as it closes; in bursts the next shot falls
// only when it has come up again.
class APS_zamedlitel : public PartOf<APSGameController, DetailFixed> {
public:
    APS_zamedlitel() { needs({"moveBoundsObj"}); }  // from its highest place down

    // How far down it goes, as a share of that way: it rests there for single shots,
    FIELD(float, singleDepth, kShare);
    FIELD(float, halfDepth, kShare);   // ... and gets no further when a hand leads the slide
    FIELD(float, downSpeed, kAbove0);  // units for each second
    FIELD(float, upSpeed, kAbove0);

    bool isUp() const { return struckTo == 0 && standsAt(moveBoundsObj); }
    const DetailController* movesAfter() const override;

protected:
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    float restingDepth() const;

    float struckTo = 0;  // on its way down to there
    bool wasOpen = false;
};
