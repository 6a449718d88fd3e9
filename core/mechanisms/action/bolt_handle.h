// What sits in a bolt, or rides on it, and comes out of it at one place of its travel: the handle by which it
// is drawn back, the locking piece.
#pragma once

#include "core/mechanisms/action/slide.h"

// At home it passes the finger on to the bolt. Only in an open weapon, and with the bolt at one place of its
// travel, the finger stays with the handle, or comes back to it, and can draw it out; nor does it go in
// anywhere else, and into a closed weapon only where the scene says so. Near that place the bolt comes into
// line by itself as soon as the handle is held.
class BoltHandle : public DetailDetachable {
public:
    enum Phase { seated, drawn };

    FIELD(Object*, AttachedBounds);  // from its seat out of the bolt, on which it rides
    FIELD(Slide*, bolt);
    FIELD(Object*, GapPoint);          // where the bolt stands when the handle can pass
    FIELD(bool, entersClosed, false);  // it goes in also while the weapon is closed
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    RULE(Question, canPass);  // the weapon is open
    float gap = 0;            // where the bolt stands then, as a share of its travel

    DetailController* handsOnTo() const override { return AttachedPhase == seated ? bolt : nullptr; }
    void onTouch(Vec3 touch_position) override;

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override;
    void afterOnUpdate() override;

private:
    bool isLetThrough() const { return canPass() || (entersClosed && isOff()); }
    bool isNearGap() const;
    // It comes out towards the eye, or away from that: over the table no way shows that, and any will do.
    bool comesUpright() const;
    // Whether the finger on that part leads out of the bolt rather than along its travel.
    bool leadsOut(const DetailController& held) const;
};
