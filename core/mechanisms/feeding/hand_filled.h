// What a hand fills with the cartridges that lie ready, in place of changing a magazine.
#pragma once

#include <optional>

#include "core/parts/clip_move.h"

class HandFilled {
public:
    virtual ~HandFilled() = default;

    // No live cartridge is in it.
    virtual bool isSpent() const = 0;
    // What a hand does next to fill it, in a weapon that is open; nothing when enough is in for it to fire,
    // or none lies ready.
    virtual std::optional<ClipMove> nextToFill() const = 0;
};
