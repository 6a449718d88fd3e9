// What has to be in the picture as a game goes on.
#pragma once

#include <vector>

#include "engine/base/maths.h"

class GameController;

// Around each thing that lies on the table now, and around the ways on which the next step's parts go, as
// hands follow them. In a game with shots that is the step after all that has been taken off.
std::vector<Box> roomInPicture(const GameController& game);

// What a hand can't do without now: the middles of the parts that it takes next, and of their ways. A part
// may reach out of the picture.
std::vector<Box> seenNext(const GameController& game);
