// An upright rectangle of pixels, counted from the bottom left.
#pragma once

#include <climits>

#include "engine/base/maths.h"

struct Area {
    // These defaults make an empty area that the first `add` replaces whole: min(INT_MAX, 3) is 3.
    glm::ivec2 from{INT_MAX};
    glm::ivec2 to{INT_MIN};  // the first pixel beyond

    bool isEmpty() const { return from.x >= to.x || from.y >= to.y; }
    int pixels() const { return isEmpty() ? 0 : (to.x - from.x) * (to.y - from.y); }
    void add(const Area& other) {
        if (other.isEmpty()) return;
        from = glm::min(from, other.from);
        to = glm::max(to, other.to);
    }
    // Areas that don't meet give a `from` at or beyond `to` on some axis, which counts as empty.
    Area within(const Area& other) const { return {glm::max(from, other.from), glm::min(to, other.to)}; }
    bool contains(const Area& other) const { return other.isEmpty() || other.within(*this) == other; }

    bool operator==(const Area&) const = default;
};
