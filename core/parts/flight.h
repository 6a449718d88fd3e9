// How a thing gets through the air to the place where it will lie: up over what lies in between, and at last
// down.
#pragma once

#include "engine/base/maths.h"

class Object;
class RigidBody;

// How far a thing that has been thrown would fly on over the table.
Vec2 wayThrown(const RigidBody& body);

class Flight {
public:
    // From where it is to there, at that height over what it passes. It may turn round on its way, so many
    // degrees more.
    void begin(Object& thing, Vec3 itsEnd, Quat pose, float height, float itsSeconds, float spin = 0);
    // Nothing lies in between.
    void goStraight() { isStraight = true; }
    // It ends exactly there instead.
    void endAt(Vec3 place) { to = place; }
    // One physics step. False when it has arrived.
    bool step(Object& thing);
    // It is at once where it was going, and falls from there, so fast.
    void end(Object& thing, float speed) const;

private:
    Vec3 from{0};
    Vec3 to{0};
    Quat turnedFrom = kNoRotation;
    Quat turnedTo = kNoRotation;
    float top = 0;
    float seconds = 1;
    float spun = 0;
    float share = 0;          // of the way
    bool isStraight = false;  // and ever faster, as it falls
};
