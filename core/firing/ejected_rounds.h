// What is thrown out of a weapon comes to rest where it is seen, and cartridges lie neither under nor on
// anything.
#pragma once

#include <vector>

#include "core/parts/flight.h"
#include "engine/scene/component.h"

class Workbench;

// Looks after them, and in games without shots after cases, too. In others those are only thrown where there
// is room: they lie where they fall.
class EjectedRounds : public Component {
public:
    void sceneStart() override;
    void physicsUpdate() override;

private:
    // Where it will lie is known as soon as it flies.
    struct Round {
        Object* object;
        bool isOut = false;  // of the weapon
        bool isFlying = false;
        int thrownFor = 0;  // steps
        Vec3 place{0};      // when it was seen last
        Flight flight{};
    };
    void find();
    // The way over the table by which it comes to lie in the picture, beside all parts, as near as that is to
    // where it would have fallen.
    Vec2 wayToRoom(Object& thing, Vec2 way, float apart) const;
    void throwToRoom(Object& thing) const;
    void watch(Round& round);
    // It flies to the free place that is nearest to that way from where it is.
    void send(Round& round, Vec2 way);

    Workbench* game = nullptr;
    std::vector<Round> rounds;
    int quiet = 0;  // for so many steps no hand has held anything, and nothing has fallen
};
