#include "core/game/held_for.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <vector>

#include "core/game/detour.h"
#include "core/game/game_controller.h"
#include "core/game/moves.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/parts/legs.h"

namespace {

// A hand that presses the part makes that so, and it is no longer so when that has let go.
bool needsHand(DetailController& pressed, const std::function<bool()>& isSo) {
    const Legs& legs = pressed.way();
    std::vector<Legs::Place> places = {legs.place()};
    for (const Transition& next : legs.transitions()) {
        if (next.from != legs.current().number) continue;
        if (const auto ahead = legs.wayTo(legs.place(), next.to, -1); !ahead.empty())
            places.push_back(ahead.back());
    }
    // A trigger that has just been let go is still squeezed.
    const auto restAfter = [&](Legs::Place held) {
        return pressed.isTrigger() ? Legs::Place{legs.at(Trigger::released), Legs::kAtRest}
                                   : legs.wayToRest(held).back();
    };
    const auto isSoAt = [&](Legs::Place place, bool isHeld) {
        return Foretold::ask(isSo, pressed, place, isHeld);
    };
    return std::ranges::any_of(places, [&](Legs::Place held) {
        const Legs::Place rest = restAfter(held);
        return rest.leg != held.leg && isSoAt(held, true) && !isSoAt(rest, false);
    });
}

// It lifts the stop that is to catch the slide which the other part draws back.
bool isHeldToCatch(DetailController& pressed, const DetailController& other) {
    return std::ranges::any_of(pressed.game->details, [&](const DetailController* part) {
        const SlideRest* stop = part->slideRest();
        const DetailController* slide = stop ? stop->awaited() : nullptr;
        const bool draws = slide && (&other == slide || (other.movesItOn() && other.movesAfter() == slide));
        return draws && needsHand(pressed, [&] { return stop->isLiftedByOthers(); });
    });
}

// The first bit of that move: only what comes within it has the part come up to.
ClipMove beginningOf(const ClipMove& move) {
    constexpr float kBit = 0.15f;  // of the leg
    const Legs& legs = move.part->way();
    const Legs::Place here = legs.place();
    const std::vector<Legs::Place> places = legs.wayTo(here, move.leg, move.fraction);
    if (here.leg->isLoose || places.size() < 2 || places[1].leg != here.leg) return move;
    const float ahead = places[1].fraction - here.fraction;
    if (std::abs(ahead) <= kBit) return move;
    return {
        .part = move.part, .leg = here.leg->number, .fraction = here.fraction + std::copysign(kBit, ahead)};
}

// `isAtOnce`: the other part has come up to where it needs that.
bool isHeldFor(const GameController& game, DetailController& pressed, DetailController& other,
               bool isAtOnce) {
    if (&pressed == &other || !pressed.way().movesWhenHeld() || other.way().isEmpty() || other.isHeldBySear())
        return false;
    const Detour detour(game);
    const std::vector<ClipMove> moves = movesOf(other);
    return isHeldToCatch(pressed, other) || std::ranges::any_of(moves, [&](const ClipMove& move) {
               const ClipMove next = isAtOnce ? beginningOf(move) : move;
               return needsHand(pressed, [&] { return detour.hindrancesTo(next) == 0; });
           });
}

}  // namespace

bool isHeldFor(const GameController& game, DetailController& pressed, DetailController& other) {
    return isHeldFor(game, pressed, other, false);
}

bool isHeldForAnother(const GameController& game, DetailController& pressed) {
    return std::ranges::any_of(game.details, [&](DetailController* other) {
        return other->object->isActive() && game.isForFingers(*other) &&
               isHeldFor(game, pressed, *other, true);
    });
}
