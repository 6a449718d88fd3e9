// Moves that a part can make whatever a clip says: home, and off the weapon.
#pragma once

#include <optional>
#include <vector>

#include "core/game/clip.h"

// All that a hand may try with it from where it is, though something may keep it from that.
std::vector<ClipMove> movesOf(DetailController& part);
ClipMove moveHome(DetailController& part);
// Nothing where it doesn't come off.
std::optional<ClipMove> moveOff(DetailController& part);
// To the other place at which a hand can leave it on the weapon, if there is one.
std::optional<ClipMove> moveAside(DetailController& part);
