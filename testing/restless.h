// Watches what lies on the table: a part or a cartridge that has come to rest stays until a hand takes it, or
// until something comes to lie over it.
#pragma once

#include <map>
#include <string>

#include "core/game/game_controller.h"

class Restless {
public:
    explicit Restless(const GameController& itsGame) : game(itsGame) {}

    // After each step of the game.
    void watch();
    // What has flown off by itself, and from where; empty when nothing has.
    const std::string& told() const { return all; }

private:
    struct Rest {
        Vec3 place{0};
        int steps = 0;
        int freeSteps = 0;  // ... while no hand held anything
    };
    const GameController& game;
    std::map<const Object*, Rest> rests;
    std::string all;
};
