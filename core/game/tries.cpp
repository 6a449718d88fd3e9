#include "core/game/tries.h"

#include <algorithm>
#include <utility>

#include "core/input/multi_touch_controller.h"
#include "core/parts/detail_controller.h"

void Tries::follow(const MultiTouchController& hands, const std::vector<ClipMove>& first) {
    if (followed && followed->part->touchedDown) return;
    if (hands.holdAnything()) followed.reset();
    if (!first.empty() && first.front().part->touchedDown) followed = first.front();
}

void Tries::count(const MultiTouchController& hands, const TutorClip& clip, size_t left) {
    if (hands.holdAnything()) {
        isTrying |= leftBefore > 0 && std::ranges::any_of(clip.moves, [&](const ClipMove& move) {
                        // A small part that lies over it may have taken the press.
                        return hands.hold(*move.part) || move.part == hands.pressedOn();
                    });
        return;
    }
    // Who has undone something hasn't tried that in vain.
    if (std::exchange(isTrying, false)) inVain = left == leftBefore ? inVain + 1 : 0;
    leftBefore = left;
}
