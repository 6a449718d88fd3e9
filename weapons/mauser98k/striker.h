// The striker of the Karabiner 98k, with all that sits on it: it is screwed into the bolt, and taken apart on
// the table.
#pragma once

#include "core/mechanisms/action/turn_bolt.h"
#include "core/mechanisms/fire_control/striker.h"
#include "core/mechanisms/takedown/turned_part.h"

// Held on a bolt that is out, it screws itself out of it; let go, in again.
class mauser98kStriker : public Striker {
public:
    enum Phase { inside, unscrewing, slidingOut };

    FIELD(Object*, UnscrewBounds);  // from where an open bolt holds it back to where its thread ends
    FIELD(Object*, RemoveBounds);   // and on out of the bolt
    FIELD(Vec3, UnScrewAngle);
    FIELD(TurnBolt*, bolt);
    FIELD(const Clip*, soundScrew);

protected:
    void describe(Legs& legs) override;
};

// The wing at the rear of the bolt. Upright it holds the striker back; turned over to the right it also locks
// the bolt.
class mauser98kSafety : public DetailDetachable {
public:
    enum Phase { fire, middle, safe, comingOff };

    // At fire it lies at `fromAngle`, on safe at `toAngle`; between them it stands upright.
    FIELD(Object*, AttachedBounds);  // its seat on the sleeve, and the way off it
    FIELD(TurnBolt*, bolt);
    FIELD(Striker*, striker);
    FIELD(DetailDetachable*, sleeve);
    FIELD(const Clip*, soundToggle);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    // How far it draws the striker back: upright as far as it can, turned over a little less.
    float getDrawing() const;

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override {}

private:
    // How far it turns: while the striker is not cocked, and while the bolt is open.
    static constexpr float kBlocked = 0.02f;
    static constexpr float kUpright = 0;

    Vec3 upright{0};
};

// The sleeve that closes the bolt at its rear. It sits on the striker, but stands still while that moves. On
// a bolt that is out, it is the place at which the striker is taken hold of; and when that is out, the
// cocking piece.
class mauser98kSleeve : public DetailDetachable {
public:
    enum Phase { seated, pushedIn };

    FIELD(Object*, AttachedBounds);  // forward as far as the striker goes back
    FIELD(Object*, RemoveBounds);    // from where the cocking piece is free off the striker
    FIELD(TurnBolt*, bolt);
    FIELD(Striker*, striker);
    FIELD(TurnedPart*, cockingPiece);
    FIELD(mauser98kSafety*, safety);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    DetailController* handsOnTo() const override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
