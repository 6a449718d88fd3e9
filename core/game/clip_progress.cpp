#include "core/game/clip_progress.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/game/game_controller.h"
#include "core/parts/hand.h"
#include "core/parts/legs.h"

namespace {

// Let go where it is, the part doesn't stay.
bool isSprungBack(const ClipMove& move) {
    constexpr float kNear = 0.1f;
    const Legs& legs = move.part->way();
    const Legs::Place here = legs.place(), rest = legs.wayToRest(here).back();
    return !move.stays && rest.fraction != Legs::kAtRest &&
           (rest.leg != here.leg || std::abs(rest.fraction - here.fraction) > kNear);
}

// What goes onto it next, as a handle into its bolt, finds it wherever on its travel a hand has left that.
bool carries(const DetailController& part, const ClipMove& next) {
    const Leg& home = *part.way().at(part.way().first());
    const bool isOnWayOff = home.path && home.path() != part.moveBoundsObj;
    return !isOnWayOff && next.part->carrierOn(*next.part->way().at(next.leg)) == part.object;
}

}  // namespace

bool ClipProgress::isThereNow(const ClipMove& move) {
    if (move.turnedOn != Vec3(0)) return false;
    constexpr float kNear = 0.1f;
    constexpr float kAtEnd = 0.02f;  // there a cartridge comes out, or the next part goes in
    const float near = move.fraction == 0 || move.fraction == 1 ? kAtEnd : kNear;
    if (!move.isExact && move.part->isAsGoodAsOn(move.leg)) return true;
    if (move.part->stopsOnWayTo(move.leg) > 0) return false;
    const Legs& legs = move.part->way();
    return legs.current().number == move.leg &&
           (move.fraction < 0 || std::abs(legs.progress() - move.fraction) < near);
}

bool ClipProgress::canGoNow(const ClipMove& move) {
    const Legs& legs = move.part->way();
    if (legs.current().number == move.leg) return true;
    const auto route = legs.route(legs.current().number, move.leg);
    return !route.empty() && legs.isAllowed(*route.front());
}

bool ClipProgress::leadsForward(const ClipMove& move) {
    const Legs& legs = move.part->way();
    const Legs::Place here = legs.place();
    const std::vector<Legs::Place> ahead = legs.wayTo(here, move.leg, move.fraction);
    return ahead.size() > 1 && ahead[1].leg == here.leg && ahead[1].fraction < here.fraction;
}

void ClipProgress::begin(const TutorClip& clip) {
    moves.clear();
    for (const ClipMove& move : clip.moves)
        moves.push_back({&move, isThereNow(move)});
    // What stands there already, and has to go away and come back, has only that to do.
    for (size_t i = 0; i < moves.size(); ++i)
        moves[i].isDone = moves[i].isThere && comesBack(i);
}

void ClipProgress::watch() {
    for (auto one = moves.begin(); one != moves.end(); ++one) {
        const bool wasThere = one->isThere;
        one->isThere = isThereNow(*one->move);
        const bool isItsTurn = std::none_of(moves.begin(), one, [&](const Watched& earlier) {
            return earlier.move->part == one->move->part && !earlier.isDone;
        });
        const bool isHeld = one->move->part->touchedDown;
        // Twice the same way has to be gone twice.
        const bool isStillEarlier = std::any_of(moves.begin(), one, [&](const Watched& earlier) {
            return earlier.move->part == one->move->part && earlier.isFresh;
        });
        one->isFresh = one->isThere && !wasThere && isItsTurn && !isStillEarlier;
        const auto other = one + 1;
        const int leg = other == moves.end() ? 0 : other->move->part->way().current().number;
        if (one->isFresh) {
            one->isDone = true;
            one->otherOn = leg;
        }
        const bool wasHeld = std::exchange(one->isHeld, isHeld);
        const bool isLedAway = isHeld && (!wasHeld || !one->isThere);
        one->isBrought = one->isFresh || (one->isBrought && !isLedAway);
        const bool isCarrier = other != moves.end() && carries(*one->move->part, *other->move);
        const bool isLost = one->isDone && !one->isThere && !isHeld && !one->isBrought && !isCarrier;
        if (isLost && isLedPast(*one->move)) one->isDone = false;
        // It would have stayed, but a hand has moved it away, and not to where it goes next. It may have lost
        // it there.
        const bool isTouched = isHeld || wasHeld || one->move->part->isInHand();
        const bool isMovedAway = !one->isThere && wasThere && isTouched && one->hasRested;
        if (isMovedAway && !goesOnNext(static_cast<size_t>(one - moves.begin()))) one->isDone = false;
        // It has slipped out of the hand before the part for which it is held there has set out.
        const bool isForOther =
            one->move->isHeld && other != moves.end() && !other->isDone && leg == one->otherOn;
        if (isForOther && !one->isThere && !isHeld && !other->move->part->touchedDown) one->isDone = false;
        if (isTakenBack(*one->move, other)) one->isDone = false;
        one->hasRested = one->isThere && (one->hasRested || (!isHeld && !isSprungBack(*one->move)));
    }
}

bool ClipProgress::isTakenBack(const ClipMove& move, std::vector<Watched>::const_iterator later) const {
    const Legs& legs = move.part->way();
    const auto leadsElsewhere = [&](const ClipMove& one) {
        return legs.at(one.leg)->isLoose != legs.current().isLoose;
    };
    return leadsElsewhere(move) && std::none_of(later, moves.end(), [&](const Watched& one) {
               return one.move->part == move.part && !leadsElsewhere(*one.move);
           });
}

bool ClipProgress::isLedPast(const ClipMove& move) {
    if (move.isHeld || move.stays) return false;
    const Legs& legs = move.part->way();
    const std::vector<Legs::Place> places = legs.wayTo(legs.place(), move.leg, move.fraction);
    return !places.empty() &&
           legs.wayToRest(legs.place()).back().leg != legs.wayToRest(places.back()).back().leg;
}

std::vector<const ClipMove*> ClipProgress::left() const {
    std::vector<const ClipMove*> all;
    for (size_t i = 0; i < moves.size(); ++i) {
        if (isLeft(i)) all.push_back(moves[i].move);
    }
    return all;
}

bool ClipProgress::goesOnNext(size_t index) const {
    const Watched* later = after(index);
    return later &&
           std::all_of(moves.data() + index + 1, later, [](const Watched& one) { return one.isDone; });
}

const ClipProgress::Watched* ClipProgress::after(size_t index) const {
    const auto rest = moves.begin() + static_cast<std::ptrdiff_t>(index) + 1;
    const auto found = std::find_if(
        rest, moves.end(), [&](const Watched& one) { return one.move->part == moves[index].move->part; });
    return found == moves.end() ? nullptr : &*found;
}

bool ClipProgress::isLeft(size_t index) const {
    const Watched& one = moves[index];
    if (one.move->part->hasFreed(one.move->leg)) return false;
    // A pull is wanted as long as there is something to let go, however often it was made.
    const DetailController& part = *one.move->part;
    if (part.isTrigger() && !one.move->isHeld)
        return std::ranges::any_of(part.game->details, &DetailController::isHeldBySear);
    if (one.isDone || (one.isThere && !isStillThere(index))) return false;
    const Watched* later = after(index);
    if (!later) return true;
    // It is there only for the sake of what is done before the part moves on.
    const auto end = static_cast<size_t>(later - moves.data());
    if (end == index + 1) return !later->isDone && isLeft(end);
    for (size_t i = index + 1; i < end; ++i) {
        if (isLeft(i)) return true;
    }
    return false;
}

bool ClipProgress::comesBack(size_t index) const {
    const ClipMove& move = *moves[index].move;
    return std::any_of(moves.data() + index + 1, moves.data() + moves.size(), [&](const Watched& later) {
        return later.move->part == move.part && later.move->leg == move.leg &&
               later.move->fraction == move.fraction;
    });
}

bool ClipProgress::isStillThere(size_t index) const {
    const ClipMove& move = *moves[index].move;
    bool isAwayFirst = false;
    for (size_t i = index; i-- > 0;) {
        const ClipMove& earlier = *moves[i].move;
        if (earlier.part != move.part) continue;
        if (earlier.leg == move.leg && earlier.fraction == move.fraction)
            return isAwayFirst && moves[i].isDone;
        isAwayFirst |= !moves[i].isDone;
    }
    return false;
}
