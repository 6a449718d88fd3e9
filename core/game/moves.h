// Moves that a part can make whatever a clip says.
#pragma once

#include <vector>

#include "core/game/clip.h"

// All that a hand may try with it from where it is, though something may keep it from that.
std::vector<ClipMove> movesOf(DetailController& part);
