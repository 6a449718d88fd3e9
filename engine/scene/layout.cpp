#include "engine/scene/layout.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kGap = 0.12f;
constexpr float kRounding = 0.001f;
constexpr float kTableShape = 1.64f;  // width to depth
// What a place costs: for each unit that the whole layout becomes deeper, for each unit that the part lies
// from where it belongs, and for standing in line with nothing beside it.
constexpr float kSpread = 1;
constexpr float kDistance = 0.35f;
constexpr float kOutOfLine = 0.06f;

}  // namespace

void Layout::occupy(Vec2 low, Vec2 high) {
    taken.push_back({low, high});
}

// The depth of a table that holds it all.
float Layout::sizeWith(const Area& area) const {
    Vec2 low = area.low;
    Vec2 high = area.high;
    for (const Area& other : taken) {
        low = glm::min(low, other.low);
        high = glm::max(high, other.high);
    }
    const float width = 2 * std::max(high.x - pivot.x, pivot.x - low.x);
    return std::max(width / kTableShape, high.y - low.y);
}

bool Layout::isFree(const Area& area) const {
    const Vec2 gap(kGap - kRounding);
    return std::none_of(taken.begin(), taken.end(), [&](const Area& other) {
        return glm::all(glm::lessThan(area.low, other.high + gap)) &&
               glm::all(glm::lessThan(other.low - gap, area.high));
    });
}

Vec2 Layout::findPlace(Vec2 size, Vec2 home) {
    const Vec2 half = size / 2.0f;
    Area best{home - half, home + half};
    float least = INFINITY;
    const auto consider = [&](Vec2 middle, bool isInLine) {
        const Area area{middle - half, middle + half};
        const float cost =
            kSpread * sizeWith(area) + kDistance * glm::length(middle - home) + (isInLine ? 0 : kOutOfLine);
        if (cost < least - kRounding && isFree(area)) {
            least = cost;
            best = area;
        }
    };
    // Beside, above or below each thing: in line with one of its edges, its middle, or the part's own place.
    for (const Area& other : taken) {
        for (const int across : {0, 1}) {
            const int along = 1 - across;
            const float lines[] = {other.low[along] + half[along], other.middle()[along],
                                   other.high[along] - half[along], home[along]};
            for (const float beside :
                 {other.low[across] - kGap - half[across], other.high[across] + kGap + half[across]}) {
                for (const float& line : lines) {
                    Vec2 middle;
                    middle[across] = beside;
                    middle[along] = line;
                    consider(middle, &line != &lines[3]);
                }
            }
        }
    }
    taken.push_back(best);
    return best.middle();
}

Vec2 Layout::wayToMiddle() const {
    float low = INFINITY;
    float high = -INFINITY;
    for (const Area& area : taken) {
        low = std::min(low, area.low.y);
        high = std::max(high, area.high.y);
    }
    return {-pivot.x, -(low + high) / 2};
}
