// Cartridges that are thrown out of a weapon come to rest where they are seen, and lie neither under nor on
// anything.
#pragma once

#include <vector>

#include "core/parts/flight.h"
#include "engine/scene/component.h"

class Workbench;

// Looks after them, and in games without shots after cases, too; in others those lie where they fall.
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
        Vec3 place{0};  // when it was seen last
        Flight flight{};
    };
    void find();
    void watch(Round& round);
    // It flies to the free place that is nearest to that way from where it is.
    void send(Round& round, Vec2 way);

    Workbench* game = nullptr;
    std::vector<Round> rounds;
    int quiet = 0;  // for so many steps no hand has held anything, and nothing has fallen
};
