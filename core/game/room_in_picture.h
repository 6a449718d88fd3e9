// What has to be in the picture as a game goes on.
#pragma once

#include <vector>

#include "engine/base/maths.h"

class GameController;

// Around each thing that lies on the table now.
std::vector<Box> thingsOnTable(const GameController& game);

// ... and around the ways on which the next step's parts go, as hands follow them. In a game with shots that
// is the step after all that has been taken off.
std::vector<Box> roomInPicture(const GameController& game);

// ... around those ways alone, and the parts that hands then take.
Box roomForNextStep(const GameController& game);
