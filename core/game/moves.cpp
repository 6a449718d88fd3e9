/*
 * Lists the moves to try with one part: both ends of the leg it is on, unless that is loose, then
 * three fractions of each other leg that a transition leads to.
 */
#include "core/game/moves.h"

#include <algorithm>

#include "core/parts/detail_controller.h"
#include "core/parts/legs.h"

std::vector<ClipMove> movesOf(DetailController& part) {
    const Legs& legs = part.way();
    const int here = legs.current().number;
    std::vector<ClipMove> all;
    if (!legs.current().isLoose)
        all = {{.part = &part, .leg = here, .fraction = 0}, {.part = &part, .leg = here, .fraction = 1}};
    // Several transitions may lead to the same leg, or back to this one, and each leg is to be
    // listed once.
    std::vector<int> seen = {here};
    for (const Transition& next : legs.transitions()) {
        if (std::ranges::count(seen, next.to) > 0) continue;
        seen.push_back(next.to);
        for (const float fraction : {-1, 0, 1})
            all.push_back({.part = &part, .leg = next.to, .fraction = fraction});
    }
    return all;
}
