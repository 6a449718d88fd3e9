// What hands have done with what a tutorial shows: whether they try it in vain.
#pragma once

#include <optional>
#include <vector>

#include "core/game/clip.h"

class MultiTouchController;

class Tries {
public:
    // Something else is shown from now on.
    void forget() { *this = {}; }
    // In every frame, with what has to be done first, if anything.
    void follow(const MultiTouchController& hands, const std::vector<ClipMove>& first);
    // Now and then, with the clip, and with how many of its moves are left.
    void count(const MultiTouchController& hands, const TutorClip& clip, size_t left);

    // So often in a row has a hand taken hold of what the clip moves, and got no further.
    int inVain = 0;
    // So often has the clip been shown anew for that, and has not helped.
    int rounds = 0;
    // The move to be done first that a hand has made last.
    std::optional<ClipMove> followed;

private:
    size_t leftBefore = 0;  // moves of the clip, before a hand took hold
    bool isTrying = false;
};
