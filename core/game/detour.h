// What the tutorial shows first where a part can't go as its clip leads it: another one has to be pushed
// home, switched over, put on or taken off before.
#pragma once

#include <optional>
#include <vector>

#include "core/game/clip.h"
#include "core/parts/legs.h"

class GameController;

class Detour {
public:
    explicit Detour(const GameController& itsGame) : game(itsGame) {}

    // With which move of another part to begin, so that this one can be made, and its step be right. None
    // when nothing stands in its way, or nothing is known to help.
    std::optional<ClipMove> before(const ClipMove& wanted) const;
    // ... so that the step is right where all that its clip shows has been done.
    std::optional<ClipMove> toEndStep() const;

private:
    struct Way {
        ClipMove move;
        Legs::Place end;
        bool isHeld;      // there; else it has been let go
        size_t legs;      // that it leads over
        bool isNear;      // to where it is
        int missing = 0;  // what then still stands in the way
    };
    std::optional<ClipMove> before(const ClipMove& wanted, std::vector<const DetailController*> asked) const;
    // How much keeps a hand from that move; nothing where it is none.
    int hindrancesTo(const ClipMove& move) const;
    // Where a hand can take that part, other than to where it is.
    std::vector<Way> waysOf(DetailController& part) const;

    const GameController& game;
};
