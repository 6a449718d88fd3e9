// Cartridges that are thrown out of a weapon come to rest where they are seen, and lie neither under nor on
// anything.
#pragma once

#include <map>

#include "engine/scene/component.h"

class GameController;

// Looks after them in all games without shots. In one with shots cases lie where they fall.
class EjectedRounds : public Component {
public:
    void sceneStart() override;
    void physicsUpdate() override;

private:
    // One that lies badly hops to the nearest free place; while a hand is busy only one that isn't seen.
    void tidy(bool isBusy);

    GameController* game = nullptr;
    Vec3 eye{0};
    int still = 0;  // so many steps has the camera stood still,
    int quiet = 0;  // and nothing been held
    std::map<const Object*, int> hops;
};
