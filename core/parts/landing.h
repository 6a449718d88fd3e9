// How a part that has come off comes to lie: seen, and covering nothing.
#pragma once

#include <optional>

#include "core/parts/flight.h"

class DetailController;

// What a hand lets go comes down where it is seen, as the hand has carried it, flat on the table. What would
// come to lie on the weapon or on another part there, or beyond the picture's edge, glides to the nearest
// free place. Then it stays.
class Landing {
public:
    // A hand takes hold of it: where it lies now it goes back to if that only clicks.
    void remember(const DetailController& part);
    // It is to lie where it would be seen at that place, in that pose, as a hand that has let it go meant it;
    // a little farther if that has thrown it, in units for each second.
    void begin(DetailController& part, Vec3 place, Quat pose, Vec3 speed = Vec3(0));
    // It has come off by itself: it falls where it may, and then glides.
    void fall();
    // It is thrown out, and on its way turns aside to where it will lie.
    void flyOut(DetailController& part);
    // What glides is at once where it was going.
    void arrive(DetailController& part);
    // Once in each physics step.
    void step(DetailController& part);
    // It lies still. Once no hand is at work it may yet glide aside from there.
    bool isOver() const;
    // Around it where it is going to lie, while it glides there; else empty.
    Box glidesTo() const { return now == gliding ? room : Box(); }

private:
    enum Path { straight, overOthers };
    void glide(DetailController& part, Vec2 shift, Quat pose, Path path, float spin = 0);

    enum { done, gliding, falling } now = done;
    struct Lying {
        Vec3 place;
        Quat turn;
    };
    std::optional<Lying> lay;  // when a hand took hold of it
    bool isPutBack = false;    // to there, exactly
    bool isLaidDown = false;   // by a hand: what has fallen out of it goes elsewhere
    Flight flight;
    Box room;  // around it where that ends
    Vec3 lain{0};
    int still = 0;  // so many steps has it lain there
    int glides = 0;
    int age = 0;  // steps since it came off, or since others have moved
};
