// A move that a hand makes with a part: to which leg, how far, and whether it then lets go.
#pragma once

#include <cstddef>

#include "engine/base/maths.h"

class DetailController;

struct ClipMove {
    DetailController* part = nullptr;
    int leg = 0;
    float fraction = -1;   // of that leg; -1 for as far as the way leads
    bool isHeld = false;   // the finger stays on it during the next moves; else it lets go
    bool stays = false;    // let go it stays there: by then something holds it that doesn't yet
    bool isExact = false;  // a leg that is as good otherwise won't do
    Vec3 turnedOn{0};      // where it stands it is turned on by these angles, over and over
    size_t thing = 0;      // which of a clip's things to do it belongs to
    bool operator==(const ClipMove&) const = default;
};
