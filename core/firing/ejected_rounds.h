// What is thrown out of a weapon comes to rest where it is seen, and cartridges lie neither under nor on
// anything.
#pragma once

#include <vector>

#include "core/parts/flight.h"
#include "engine/scene/component.h"

class Workbench;

// Looks after them, and in games without shots after cases, too. In others those are thrown where there is
// room and lie where they fall, unless that is under the weapon, or in it.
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
    bool looksAtCases() const;
    // The way over the table by which it comes to lie in the picture, beside all parts, as near as that is to
    // where it would have fallen.
    Vec2 wayToRoom(Object& thing, Vec2 way, float apart) const;
    // It lies in or under something, or on it.
    bool liesInTheWay(const Object& thing) const;
    void throwToRoom(Object& thing) const;
    void watch(Round& round);
    // It flies to the free place that is nearest to that way from where it is.
    void send(Round& round, Vec2 way);

    Workbench* game = nullptr;
    std::vector<Round> rounds;
    int quiet = 0;            // for so many steps no hand has held anything, and nothing has fallen
    bool isLittered = false;  // with cases that nobody has looked after
    int falling = 0;          // for so many steps more the last of them does
};
