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
    // One that lies badly hops to the nearest free place.
    void tidy();

    GameController* game = nullptr;
    Vec3 eye{0};
    int quiet = 0;  // so many steps has nothing been held, and the camera stood still
    std::map<const Object*, int> hops;
};
