#include "core/game/moves.h"

#include <algorithm>

#include "core/parts/detail_controller.h"
#include "core/parts/legs.h"

ClipMove moveHome(DetailController& part) {
    return {.part = &part, .leg = part.way().first()};
}

std::optional<ClipMove> moveOff(DetailController& part) {
    const Legs& legs = part.way();
    const auto& ways = legs.transitions();
    const auto off =
        std::ranges::find_if(ways, [&](const Transition& way) { return legs.at(way.to)->isLoose; });
    return off == ways.end() ? std::nullopt : std::optional(ClipMove{.part = &part, .leg = off->to});
}

std::optional<ClipMove> moveAside(DetailController& part) {
    const Legs& legs = part.way();
    const auto other = std::ranges::find_if(legs.all(), [&](const Leg& leg) {
        if (leg.number == legs.current().number || leg.isLoose) return false;
        const std::vector<Legs::Place> way = legs.wayTo(legs.place(), leg.number, -1);
        return !way.empty() && legs.wayToRest(way.back()).back().leg == &leg;
    });
    return other == legs.all().end() ? std::nullopt
                                     : std::optional(ClipMove{.part = &part, .leg = other->number});
}
