// What has to be in the picture as a game begins: nobody but the user moves that later.
#pragma once

#include <vector>

#include "engine/base/maths.h"

class GameController;

// Around each thing that lies on the table, and around the ways on which parts go in all steps, as hands
// follow them.
std::vector<Box> roomInPicture(const GameController& game);
