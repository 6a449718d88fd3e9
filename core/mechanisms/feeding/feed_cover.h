// The top of a belt-fed weapon: its cover, and the tray under it on which the belt lies. Both are hinged at
// their front. Closed they stand at `toAngle`, open at `fromAngle`; closed is the larger angle.
#pragma once

#include "core/mechanisms/takedown/hinged_part.h"

class FeedCover;

// Let go it falls shut, if it does not stay open. It is never more open than the cover, which presses it
// down.
class FeedTray : public HingedPart {
public:
    FIELD(FeedCover*, cover);
    FIELD(bool, staysOpen, false);

    // What else must hold for it to close; otherwise it stops a little before.
    RULE(Condition, canClose);

    void shut();

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    // That is on its hinge.
    bool isUnderCover() const;

    float coverAt = 0;  // the share of its own turn at which it meets the cover
};

// Let go it falls open; one that a hand has led nearly shut goes on and shuts.
class FeedCover : public HingedPart {
public:
    FIELD(FeedTray*, feedTray);

    RULE(Condition, canClose, toBeSaid);  // as that of its tray
    RULE(Condition, canComeOff);          // and what must hold for it to leave its hinge

    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;
    void onTouchUp() override;

protected:
    void describe(Legs& legs) override;

private:
    bool isShutting = false;
    float takenAt = 1;  // the share of its turn, 1 for shut
};
