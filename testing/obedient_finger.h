// Somebody who does what the tutorial's ghosts show, and nothing else.
#pragma once

#include <string>

#include "testing/finger.h"

// Do whatever the ghosts show until that step is counted. Empty when it is; else what has been done in
// vain.
std::string followGhosts(GameController& game, Finger& finger, int step);
// ... until the game is won.
std::string followGhostsToTheEnd(GameController& game, Finger& finger);
