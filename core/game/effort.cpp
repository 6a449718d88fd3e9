#include "core/game/effort.h"

#include <algorithm>
#include <cmath>

#include "core/game/game_controller.h"
#include "core/mechanisms/fire_control/selector.h"
#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"

namespace {

constexpr float kBack = 0.05f;  // of its way: so near to where it was it is there again

// The leg on which it is: a catch may be up or down in the same state.
int legOf(const DetailController& part) {
    return part.way().isEmpty() ? part.standing() : part.way().current().number;
}

// A cylinder turns where it sits: no way tells how far.
bool hasTurnedInPlace(const DetailController& part, Quat before) {
    constexpr float kFelt = 15;  // degrees
    const bool isOnWay = part.way().isEmpty() || part.way().current().turns != Leg::none;
    return !isOnWay && angleBetween(part.object->localRotation(), before) > kFelt;
}

// A hand has brought it to where it would go on.
bool isRefusedHere(const DetailController& part) {
    const Legs& legs = part.way();
    return std::ranges::any_of(legs.transitions(), [&](const Transition& transition) {
        const bool leadsOn = transition.from == legs.current().number && transition.place == Transition::zone;
        return leadsOn && !legs.isAllowed(transition) && legs.isOverWayIn(transition);
    });
}

}  // namespace

Effort::Effort(DetailController& itsPart, DetailController* pressedOn, DetailController& itsTrigger)
    : part(itsPart),
      seen(pressedOn),
      trigger(itsTrigger),
      leg(legOf(part)),
      travelled(part.travelled()),
      place(part.object->localPosition()),
      turn(part.object->localRotation()) {}

void Effort::follow() {
    moved = std::max(moved, isStoppedAtOnce()    ? 0
                            : legOf(part) == leg ? std::abs(part.travelled() - travelled)
                                                 : 1);
    dragged = std::max(dragged, part.draggedBy());
    push = part.drag();
    const Transition* refused = heldBackFrom == Vec3(0) ? part.way().refusedWayOff() : nullptr;
    if (refused) {
        heldBackAt = push;
        heldBackFrom = DetailController::seenWay(part.way().pushFor(*refused));
    }
    isOverSeat = isLoose(part) && (part.way().isOverSeat() || isRefusedHere(part));
}

bool Effort::isPull() const {
    constexpr float kPull = 0.1f;  // units
    return dragged > kPull;
}

bool Effort::isHeldBack() const {
    constexpr float kClearly = 0.15f;  // units
    return !isLoose(part) && glm::dot(push - heldBackAt, heldBackFrom) > kClearly;
}

bool Effort::hasStayed() const {
    return moved < kBack;
}

bool Effort::hasGoneOn() const {
    return &part != &trigger && legOf(part) != leg && !isCaughtAgain();
}

bool Effort::isMovedAbout() const {
    return isLoose(part) && !hasGoneOn() && !isInVain();
}

bool Effort::hasComeOff() const {
    return !part.way().isEmpty() && isLoose(part) && !part.way().at(leg)->isLoose;
}

bool Effort::isPutOn() const {
    return !isLoose(part) && !part.way().isEmpty() && part.way().at(leg)->isLoose;
}

bool Effort::hasSprungBack() const {
    const Legs& legs = part.way();
    return isPull() && legs.all().size() == 1 && !legs.isPressedIn() &&
           std::abs(part.travelled() - travelled) < kBack;
}

bool Effort::isInVain() const {
    constexpr float kFelt = 0.3f;  // of its way
    // A trigger that lies off the weapon with what carries it is pulled as any other.
    if (isLoose(part)) return ((isOverSeat || moved == 1) && !hasGoneOn()) || (seen == &trigger && !isPull());
    if (hasServed || hasGoneOn()) return false;
    if (part.passesPushOn()) return part.isPushedInVain();
    // What carries the trigger may have given way to a hand that wants a shot.
    return isPullAtTrigger() || &part == &trigger || hasFallenBack() || isCaughtAgain() ||
           (std::max(moved, std::abs(part.travelled() - travelled)) <= kFelt &&
            !hasTurnedInPlace(part, turn));
}

bool Effort::isStoppedAtOnce() const {
    constexpr float kTurned = 3;  // degrees
    return legOf(part) != leg && !part.way().isEmpty() && part.way().current().turns != Leg::none &&
           angleBetween(part.object->localRotation(), turn) < kTurned;
}

bool Effort::isCaughtAgain() const {
    constexpr float kApart = 0.01f;  // units,
    constexpr float kTurned = 1;     // and degrees
    return part.isHeldBySear() && legOf(part) != leg &&
           glm::distance(part.object->localPosition(), place) < kApart &&
           angleBetween(part.object->localRotation(), turn) < kTurned;
}

bool Effort::hasFallenBack() const {
    const bool isHome = part.way().isEmpty() || leg == part.way().first();
    return !isHome && dragged > kHandTells && std::abs(part.travelled() - travelled) < kBack;
}

bool Effort::isPullAtTrigger() const {
    // By the trigger a hand also draws on what carries it, once that is on its way off.
    const bool isOnWayOff =
        &part != &trigger && !part.way().isEmpty() && !isLoose(part) && leg != part.way().first();
    return seen == &trigger && !(isOnWayOff && isPull() && !pushesHome(part));
}

DetailController& Effort::meant() const {
    if (isPullAtTrigger()) return trigger;
    if (!isPull()) return part;
    DetailController* barred = nullptr;
    bool isCarried = false;
    for (Object* one = seen ? seen->object : nullptr; one && !isCarried; one = one->parent()) {
        auto* carrier = one->get<DetailController>();
        isCarried = carrier == &part;
        if (!barred && !isCarried && carrier && part.game->hindrancesFor(*carrier) > 0) barred = carrier;
    }
    // What lies beside one that is barred may be taken in its place, too; but a selector has just gone on
    // from under the finger that presses there again.
    const bool isBeside = !isCarried && barred && barred->object == seen->object && !setsFire(part);
    if (!barred || (!isCarried && !isBeside)) return part;
    // A catch that doesn't give is pulled at for what it holds.
    DetailController* const caught = barred->way().isEmpty() ? barred->handsOnTo() : nullptr;
    return caught ? *caught : *barred;
}

bool Effort::pushesTo(const ClipMove& move) const {
    return pushedFor(move) > kStraight;
}

bool Effort::pushesAgainst(const ClipMove& move) const {
    return pushedFor(move) < -kStraight;
}

float Effort::pushedFor(const ClipMove& move) const {
    const Legs& legs = move.part->way();
    const std::vector<const Transition*> route = legs.route(legs.current().number, move.leg);
    const Vec3 wanted = route.empty() ? Vec3(0) : legs.pushFor(*route.front());
    return glm::dot(normalised(wanted), normalised(push));
}

float Effort::pushedOut(const DetailController& one) const {
    const Legs& legs = one.way();
    if (legs.isEmpty()) return 0;
    const Vec3 outwards = legs.spot(legs.current(), 1).position - legs.spot(legs.current(), 0).position;
    return glm::dot(normalised(outwards), normalised(push));
}

bool Effort::leaves(const DetailController& one) const {
    return one.way().isWayOff(-push);
}

bool Effort::followsGhosts() const {
    const auto leadsOff = [](const ClipMove& move) { return move.part->way().at(move.leg)->isLoose; };
    if (hasComeOff() && std::ranges::none_of(led.moves, leadsOff)) return false;
    const auto its = std::ranges::find(led.moves, &part, &ClipMove::part);
    if (its == led.moves.end() || part.way().isEmpty()) return !led.moves.empty();
    const bool isLedHome = its->leg == part.way().first() && its->leg != leg;
    return !isLedHome || isLoose(part) || !isPull() || pushedOut(part) < kStraight;
}
