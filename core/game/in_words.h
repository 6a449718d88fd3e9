// Parts and moves in words: as the display calls them, and in English as the log of ghosts tells of them.
#pragma once

#include <string>

#include "core/parts/clip_move.h"

class DetailController;

// As the weapon's drawing calls it in that language. What is written inside a part goes by the name of that.
std::string nameOf(const DetailController& part, const std::string& language);
// "the magazine catch"
std::string inEnglish(const DetailController& part);
// "take the magazine off", from where that is now.
std::string inEnglish(const ClipMove& move);
