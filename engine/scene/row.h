// Several things of a kind that are told once: {count: 8, at: [0, 0], step: [0, -10], ...}.
#pragma once

#include <optional>

#include "engine/scene/places.h"

class Row {
public:
    // Takes what the row is like out of the entry, and leaves what each one is like.
    Row(SceneEntry& entry, const ValueReader& values);

    int count() const { return size; }
    // Where the one with that index sits when the first one sits there.
    Drawn place(int index, const Drawn& first) const;

private:
    int size = 0;
    Vec3 step{0};
    Vec3 zigzag{0};  // of every second one
    float bend = 0;  // degrees from one to the next, muzzle up

    // Around a middle, so many degrees from the first to the next.
    struct Ring {
        Vec3 middle{0};
        Vec3 axis{0};
        float turn = 0;
    };
    std::optional<Ring> ring;
};
