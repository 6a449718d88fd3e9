// What has to be in the picture as a game begins: nobody but the user moves that later.
#pragma once

#include <vector>

#include "engine/base/maths.h"

class GameController;
class Object;

// Around each thing that lies on the table, and around the ways on which parts go in all steps, as hands
// follow them.
std::vector<Box> roomInPicture(const GameController& game);
// Around the thing and all that belongs to it, as it lies now.
std::vector<Box> roomOf(const Object& thing);
