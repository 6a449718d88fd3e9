// What hides the part that a tutorial wants next, though the step has no use for it: that is seen through.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/sight.h"

class DetailController;
class GameController;

class Veils {
public:
    explicit Veils(const GameController& itsGame);

    // Once in each step of the physics.
    void watch();
    // The parts that are seen through now, but for others that ride on them.
    const std::vector<Object*>& now() const { return veils; }

private:
    std::vector<Object*> before(const DetailController& part) const;

    const GameController& game;
    const Sight& sight;
    std::vector<Object*> veils;
    int waited = 0;
};
