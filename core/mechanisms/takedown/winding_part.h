// A part whose way off the weapon bends: it is drawn along one path after the other.
#pragma once

#include "core/parts/detail_detachable.h"

// Such a way: each path begins where the one before has led to.
struct WindingWay {
    std::vector<Object*>& paths;
    // How fast the part slides back by itself on each path, in units for each second: 1 where nothing is
    // said, 0 where it stays, less where it is pushed out.
    std::vector<float> homeSpeeds;
    // On one of the paths, counted from 0, it tips from the first pose to the second.
    const Vec3& before;
    const Vec3& after;
    int tiltingPath = 0;

    // Write a leg for each path into a part's table, from that number on, and how it goes from one to the
    // next and off the weapon. It is for the part to tell how it gets onto the first of them, and where it
    // goes on again. What is returned is the way off.
    Transition& describe(Legs& legs, int firstLeg) const;
};

// One with a `lockedAngle` sits turned to that in its seat, and a finger that holds it turns it free first.
// What else must hold is told in the weapon's tables:
//   recoilObj->goesOn().when(off(gripObj));
class WindingPart : public DetailDetachable {
public:
    enum Phase { seated };  // the paths follow; without a lock the first one is its seat

    FIELD(std::vector<Object*>, AttachedBounds);  // each from where the one before has led to
    FIELD(Vec3, lockedAngle, kNoAngle);
    // One that has to be tilted turns to this on one of its paths: the second, if no other is named.
    FIELD(Vec3, drawnAngle, kNoAngle);
    FIELD(int, tiltingPath, 1, kFrom0);
    // How fast it slides back by itself on each path, in units for each second; 0 where it stays, less where
    // it is pushed out.
    FIELD(std::vector<float>, homeSpeeds, std::vector<float>());
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundLock, nullptr);    // home in its seat,
    FIELD(const Clip*, soundUnlock, nullptr);  // and out of it

    int firstPath() const { return lockedAngle == kNoAngle ? seated : seated + 1; }
    int lastPath() const { return firstPath() + static_cast<int>(AttachedBounds.size()) - 1; }

protected:
    void describe(Legs& legs) override;
};

// A pin, or a lever that is one: turned free it works itself out while a finger holds it. Let go on its way
// it goes back in.
class TurnedPin : public WindingPart {
public:
    FIELD(float, speed, 0.1f, kAbove0);  // units for each second

protected:
    void describe(Legs& legs) override;
};
