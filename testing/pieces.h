// What can be put elsewhere in a weapon, at once and whatever would stand in its way: to see who minds.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/game/game_controller.h"

class Leg;

// A part that is put on all its legs, a hand on it, or the game itself.
struct Piece {
    std::string name;
    DetailController* part;
    struct Place {
        std::string name;
        std::function<void()> take;
    };
    std::vector<Place> places;
    std::function<size_t()> now;  // in which it is
    enum Kind { onLegs, inState, other } kind = other;
};

std::vector<Piece> piecesOf(DetailController& part);
// On which side it lies,
Piece sideOf(GameController& game);
// and as which kind of game it is played.
Piece modeOf(GameController& game);

void put(DetailController& part, const Leg& leg, float fraction);
// Undoes what has been done to a part by then; it may be null.
std::function<void()> remember(DetailController* part);
