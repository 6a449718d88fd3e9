#include "core/parts/intent.h"

#include <algorithm>
#include <limits>

#include "core/parts/hand.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"

namespace {

// How far beside another place one is seen.
float seenBeside(Vec3 place, Vec3 one, const Camera& eye) {
    const Ray look = eye.rayThrough(Vec2(eye.toScreen(one)));
    return glm::length(glm::cross(place - look.origin, look.direction));
}

}  // namespace

float Legs::Intent::nearlyThere(const Object& path) {
    const float length = glm::distance(path.position(), path.child(0)->position());
    return glm::clamp(kNearlyThere / path.scene().scale / length, kNearlyThereAtLeast, kNearlyThereAtMost);
}

// The first of these that has a say on that way decides.
bool Legs::Intent::isPushed(const Transition& way) const {
    const Leg::Turning turns = table.current().turns;
    if (needsNoPush(way)) return true;
    if (way.goesOnlyOnwards) return headsInto(way) && pushInto(way) > 0;
    if (!way.pushes.empty()) return isPushedAlongAxes(way);
    if (turns != Leg::none && turnsByItself(way)) return true;
    if (turns == Leg::byFinger && way.needsPush && way.leadsFromAnEnd()) return isTurnedTo(way);
    if (way.goesOnwards) return part.pushAlong(table.pushFor(way)) + pushInto(way) > 0;
    return !isCarriedPast(way) && isPushedAlong(way);
}

bool Legs::Intent::needsNoPush(const Transition& way) const {
    return (way.freeNeedsNoPush && !part.touchedDown) || isDrawnPast(way) || isLedAsideFrom(way);
}

bool Legs::Intent::headsInto(const Transition& way) const {
    return part.headsFor(table.wayInto(*table.at(way.to))) > kHandHeadsThere;
}

float Legs::Intent::pushInto(const Transition& way) const {
    return part.pushAlong(table.wayInto(*table.at(way.to)));
}

bool Legs::Intent::isPushedAlongAxes(const Transition& way) const {
    constexpr float kRounding =
        1e-4f;  // a push along one axis is none along another, whatever that leaves there
    const Vec3 push = part.getLocalMoveDirection();
    const float length = glm::length(push);
    // Two at right angles are kept to as well as can be by going between them.
    Vec3 between(0);
    for (Vec3 axis : way.pushes)
        between += axis;
    if (isJustOff(way) && glm::dot(push, normalised(between)) <= length * kHandInsists) return false;
    return std::ranges::all_of(way.pushes,
                               [&](Vec3 axis) { return glm::dot(push, axis) > length * kRounding; });
}

bool Legs::Intent::turnsByItself(const Transition& way) const {
    if (!part.touchedDown) return true;
    const Spring* pressed = table.acting(table.current().heldSprings);
    if (!pressed || !pressed->angles || !way.leadsFromAnEnd()) return false;
    return *pressed->angles == (way.leadsFromStart() ? *table.current().from : *table.current().to);
}

bool Legs::Intent::isTurnedTo(const Transition& way) const {
    // A hand that turns it back leads a little onwards, too.
    if (way.goesOnwards && headsInto(way)) return true;
    const float turn = part.getTouchRotateDelta() * (table.current().turnsDown() ? -1.0f : 1.0f);
    return way.leadsFromStart() ? turn < 0 : turn > 0;
}

bool Legs::Intent::isJustOff(const Transition& way) const {
    return way.place == Transition::zone && (!table.hand.hasBeenClear() || table.hand.isTakenAway());
}

bool Legs::Intent::isCarriedPast(const Transition& way) const {
    constexpr float kSeenAlong = 0.5f;
    if (way.place != Transition::zone || !table.hand.isTakenAway() || way.to != table.cameFrom) return false;
    // One looks into a way that rises from the table: there no push tells whether the hand wants it back.
    const Vec3 wanted = table.pushFor(way);
    const bool isTellingPush = glm::length(Vec2(wanted.x, wanted.z)) > kSeenAlong;
    // Held still where it came off it only trembles.
    const bool trembles = !table.hand.hasBeenClear() && glm::length(part.moveDelta) < kHandTremblesInAPass;
    return !isTellingPush || trembles || part.headsFor(wanted) < kHandReturns || !isLinedUp(way);
}

bool Legs::Intent::isPushedAlong(const Transition& way) const {
    const Vec3 wanted = table.pushFor(way);
    // Carried past its way in at a flat angle it is meant for somewhere else: there it has to be let go.
    const float least = isJustOff(way) ? kHandInsists : way.place == Transition::zone ? kHandLeads : 0;
    return wanted == Vec3(0) || part.pushAlong(wanted) > glm::length(part.moveDelta) * least;
}

bool Legs::Intent::isPushedTo(const Transition& way) const {
    const Object* path = table.current().path();
    const float push = part.pushAlong(part.alongPath(path));
    return way.leadsFromStart() ? push < 0 : push > 0;
}

bool Legs::Intent::isPushedAsideAt(const Transition& way, float end) const {
    constexpr float kAside = 0.5f;
    if (!part.touchedDown || way.pushes.empty()) return false;
    const Quat turn = part.object->parent()->rotation();
    const Vec3 along = glm::inverse(turn) * normalised(part.alongPath(table.current().path()));
    const float back = part.headsFor(turn * along * (end > 0 ? -1.0f : 1.0f));
    const auto isAside = [&](Vec3 push) {
        return std::abs(glm::dot(push, along)) < kAside && part.headsFor(turn * push) > back;
    };
    return std::ranges::all_of(way.pushes, isAside) && std::abs(table.progress() - end) < kAsGoodAsThere;
}

bool Legs::Intent::isLinedUp(const Transition& way) const {
    const Ray look = part.camera().rayThrough(Vec2(part.camera().toScreen(part.object->position())));
    const Vec3 aside = normalised(glm::cross(look.direction, table.pushFor(way)));
    return std::abs(glm::dot(look.origin - table.zoneOf(way)->object->position(), aside)) < kInLine;
}

const Transition* Legs::Intent::wayFree() const {
    const auto frees = [this](const Transition& way) {
        return way.from == table.now &&
               (isDrawnPast(way) || isLedAsideFrom(way) || isLedRoundCornerOf(way)) && table.isAllowed(way);
    };
    const auto found = std::ranges::find_if(table.ways, frees);
    return found == table.ways.end() ? nullptr : &*found;
}

bool Legs::Intent::isDrawnPast(const Transition& frees) const {
    if (!frees.freesWhenDrawn || !part.touchedDown || table.hand.isPuttingOn() ||
        glm::length(part.drag()) < kHandMeansIt)
        return false;
    const auto isDrawn = [drag = normalised(part.drag())](Vec3 way) {
        return glm::dot(drag, DetailController::seenWay(way)) > kHandLeads;
    };
    const auto out = std::ranges::find_if(table.ways, [this](const Transition& way) {
        return !table.at(way.from)->isLoose && table.at(way.to)->isLoose;
    });
    if (out == table.ways.end()) return false;
    const Vec3 place = part.object->position();
    if (!isDrawn(table.spot(*table.at(out->from), table.exitOf(*out, 0)).position - place)) return false;
    // Where it can slide with the hand that does it itself.
    const Leg& leg = *table.at(frees.from);
    const float other = frees.leadsFromStart() ? 1.0f : 0.0f;
    return leg.turns != Leg::none ||
           !isDrawn(table.spot(leg, 1 - other).position - table.spot(leg, other).position);
}

bool Legs::Intent::isLedAsideFrom(const Transition& out) const {
    if (!out.goesWhenLedAside || !part.touchedDown || table.hand.isPuttingOn()) return false;
    const Vec3 drag = part.drag();
    const Object* path = table.current().path ? table.current().path() : nullptr;
    if (!path) return glm::length(drag) > kHandLeadsAside;
    const Vec3 way = DetailController::seenWay(part.alongPath(path));
    return glm::length(drag - way * glm::dot(drag, way)) > kHandLeadsAside;
}

bool Legs::Intent::isLedRoundCornerOf(const Transition& way) const {
    const Leg& leg = table.current();
    const bool slides = leg.turns == Leg::none && leg.path && leg.path()->child(0);
    const bool isCorner = way.goesOnwards || way.goesOnlyOnwards;
    if (!isCorner || !part.touchedDown || !slides || !way.leadsFromAnEnd()) return false;
    // Where the hand can draw it along this leg it does that.
    const Vec3 along = part.alongPath(leg.path());
    const float left = std::abs(table.exitOf(way, table.progress()) - table.progress());
    const float most =
        std::max(kNearlyAtCorner, kCutsCorner / part.object->scene().scale / glm::length(along));
    const Vec3 onwards = way.pushes.empty() ? table.wayInto(*table.at(way.to)) : table.pushFor(way);
    return left > 0 && left < most && part.headsFor(onwards) > kHandGoesStraight &&
           std::abs(part.headsFor(along)) < kHandLeads;
}

bool Legs::Intent::isStillOverWayIn() const {
    return std::ranges::any_of(table.ways, [this](const Transition& way) {
        return table.at(way.from)->isLoose && way.place == Transition::zone &&
               table.isOverWayIn(way, false, part.placeInHand());
    });
}

std::optional<Legs::Glide> Legs::Intent::goesOn() const {
    // What a hand is putting on goes home by itself until it has been there.
    if (table.hand.isPuttingOn()) return table.hand.isPutOn() ? std::nullopt : nearlyDrawnTo();
    if (const Transition* way = wayOut(table.place())) return Glide{way->leadsFromStart(), way, true};
    const Transition* way = wayTurned();
    if (!way) way = wayToCatch();
    return way ? Glide{way->leadsFromStart(), way} : nearlyDrawnTo();
}

const Transition* Legs::Intent::nextOutwards(const Leg& leg) const {
    const auto off = std::ranges::find_if(table.legs, &Leg::isLoose);
    const bool slides = leg.turns == Leg::none && !leg.isLoose && leg.path && leg.path()->child(0);
    if (!slides || off == table.legs.end()) return nullptr;
    const std::vector<const Transition*> route = table.route(leg.number, off->number);
    const auto leadsOn = [&](const Transition& way) {
        const bool isAside = (!way.pushes.empty() && !way.freeNeedsNoPush) ||
                             way.hold == Transition::onlyFree || way.isOnRelease;
        return way.from == leg.number && way.to == route.front()->to && way.leadsFromAnEnd() && !isAside &&
               table.isAllowed(way);
    };
    const auto found = route.empty() ? table.ways.end() : std::ranges::find_if(table.ways, leadsOn);
    return found == table.ways.end() ? nullptr : &*found;
}

const Transition* Legs::Intent::wayOut(Place from) const {
    const Leg& leg = *from.leg;
    const Transition* way = nextOutwards(leg);
    if (!way) return nullptr;
    const float exit = table.exitOf(*way, from.fraction);
    const float left = std::abs(exit - from.fraction);
    // Where a spring takes it out, that has its own say on how near is near enough.
    {
        const Imagining isThere(table, {&leg, exit});
        const Spring* spring = table.acting(leg.freeSprings);
        if (spring && !spring->angles && (spring->speed < 0) == way->leadsFromStart()) return nullptr;
    }
    const bool isNearlyOff = table.at(way->to)->isLoose && left < nearlyThere(*leg.path());
    const bool isDrawnOn = left < std::abs(exit - table.takenFrom);
    return isNearlyOff || (isDrawnOn && isClearlyOnItsWay(from)) ? way : nullptr;
}

bool Legs::Intent::isClearlyOnItsWay(Place from) const {
    const Leg& leg = *from.leg;
    // What works itself out is held until it has.
    if ((leg.number == table.first() && !leg.slipsOff()) || !leg.heldSprings.empty()) return false;
    const auto out = std::ranges::find_if(table.ways, [this](const Transition& way) {
        return !table.at(way.from)->isLoose && table.at(way.to)->isLoose;
    });
    const Vec3 end = table.spot(*table.at(out->from), table.exitOf(*out, 1)).position;
    const float whole = glm::distance(table.spot(table.legs.front(), 0).position, end);
    const float left = glm::distance(table.spot(leg, from.fraction).position, end);
    const bool fallsBack = leg.fallsHome || table.acting(leg.freeSprings);
    return left < whole * (fallsBack ? kMostLeftWhereItFallsBack : kMostLeftToComeOff);
}

const Transition* Legs::Intent::wayTurned() const {
    if (table.current().turns == Leg::none || !table.comesOff()) return nullptr;
    const auto isNearlyThere = [&](const Transition& way) {
        if (way.from != table.now || !way.leadsFromAnEnd()) return false;
        const bool isAside =
            !way.pushes.empty() || way.hold == Transition::onlyFree || way.isOnRelease || way.goesOnlyOnwards;
        const float exit = table.exitOf(way, table.progress());
        return !isAside && std::abs(exit - table.progress()) < kNearlyTurned &&
               std::abs(exit - table.takenFrom) > kHandHasTurned && table.isAllowed(way);
    };
    const auto found = std::ranges::find_if(table.ways, isNearlyThere);
    return found == table.ways.end() ? nullptr : &*found;
}

const Transition* Legs::Intent::wayToCatch() const {
    const Leg& leg = table.current();
    if (leg.turns != Leg::none || !leg.path || !leg.path()->child(0)) return nullptr;
    const auto isNearlyCaught = [&](const Transition& way) {
        if (way.from != table.now || way.place != Transition::beyondPoint || !way.pushes.empty())
            return false;
        const float here = table.progress();
        const float there = table.exitOf(way, here);
        return here - table.takenFrom > kHandHasDrawn && there - here < kNearlyHeld * there &&
               table.isAllowed(way) &&
               table.wayToRest({table.at(way.to), there}).back().leg == table.at(way.to);
    };
    const auto found = std::ranges::find_if(table.ways, isNearlyCaught);
    return found == table.ways.end() ? nullptr : &*found;
}

std::optional<Legs::Glide> Legs::Intent::nearlyDrawnTo() const {
    constexpr float kStays = 0.99f;
    const Leg& leg = table.current();
    const Object* path = leg.turns == Leg::none && !leg.isLoose && leg.path ? leg.path() : nullptr;
    const bool isPushedBack = leg.pusher && table.restOn({&leg, 1}) < kStays;
    const bool isMovedByOthers =
        table.acting(leg.freeSprings) || (leg.driver && leg.isDriven()) || isPushedBack;
    if (!path || !path->child(0) || isMovedByOthers) return std::nullopt;
    const float drawn = table.progress() - table.takenFrom;
    const float left = drawn > 0 ? 1 - table.progress() : table.progress();
    // It need not go far where it was near already.
    const bool isMeant =
        std::abs(drawn) > kHandHasDrawn || (std::abs(drawn) > kHandNudges && std::abs(drawn) > 2 * left);
    if (!isMeant || left > nearlyThere(*path)) return std::nullopt;
    // A spring that acts there has its own say on how near is near enough.
    const Imagining isThere(table, {&leg, drawn > 0 ? 1.0f : 0.0f});
    return table.acting(leg.freeSprings) ? std::nullopt : std::optional(Glide{drawn < 0});
}

bool Legs::Intent::isPutDownFor(const Transition& way) const {
    // One that is only touched stays where it lies, though the grasp may move it towards its place.
    const Handling& hand = table.hand;
    const float carried = glm::length(part.drag());
    if (carried < kHandTrembles) return false;
    const bool isCarried = !hand.isTakenAway() && carried > kHandMeansIt;
    // A cartridge may have lain right beside: whoever carries it there wants it in.
    const bool isCartridge = isCarried && part.object->tag == "bulletShell";
    return isPutInSeat(way) || ((hand.isBrought() || isCartridge) && table.isReached(way)) ||
           (isCarried && hand.isBroughtTo(besideWayHome(way)));
}

float Legs::Intent::besideNearestSeat() const {
    float nearest = std::numeric_limits<float>::max();
    for (const Transition& way : table.ways) {
        if (way.from == table.now && way.place == Transition::zone)
            nearest = std::min(nearest, besideSeatOf(way));
    }
    return nearest;
}

float Legs::Intent::besideSeatOf(const Transition& way) const {
    constexpr float kNowhere = std::numeric_limits<float>::max();
    if (table.legs.front().isLoose) return kNowhere;  // a cartridge has no seat of its own
    const std::vector<const Transition*> home = table.route(way.to, table.first());
    const bool isElsewhere =
        std::ranges::any_of(home, [this](const Transition* next) { return table.at(next->to)->isLoose; });
    const Leg& seat = isElsewhere ? *table.at(way.to) : table.legs.front();
    if (!seat.path && !seat.pivot) return kNowhere;
    return seenBeside(table.spot(seat, 0).position, part.object->position(), part.camera());
}

float Legs::Intent::besideWayHome(const Transition& way) const {
    constexpr int kPlaces = 8;
    float nearest = std::numeric_limits<float>::max();
    std::vector<const Transition*> home = table.route(way.to, table.first());
    home.insert(home.begin(), &way);
    // A cartridge is home as far in as it goes.
    for (const Transition& next : table.ways) {
        if (table.legs.front().isLoose && next.from == home.back()->to) home.push_back(&next);
    }
    for (const Transition* next : home) {
        const Leg& leg = *table.at(next->to);
        if (leg.isLoose) break;
        if (leg.turns != Leg::none || !leg.path || !leg.path()->child(0)) continue;
        for (int place = 0; place <= kPlaces; ++place) {
            const Vec3 there = table.spot(leg, static_cast<float>(place) / kPlaces).position;
            for (Vec3 one : {part.object->position(), part.touchPivotObj->position()})
                nearest = std::min(nearest, seenBeside(there, one, part.camera()));
        }
    }
    return nearest;
}

Handling::Look Legs::Intent::look() const {
    constexpr float kHome = 0.01f;
    Handling::Look seen{.isHeld = part.isInHand(), .isLoose = table.current().isLoose, .fromHome = -1};
    if (!seen.isLoose) {
        const bool glidesHome =
            table.current().turns == Leg::none && table.current().path && table.current().path()->child(0);
        seen.isHome = table.now == table.first() && !(glidesHome && table.progress() > kHome);
        return seen;
    }
    const Vec3 place = part.object->position();
    seen.isOverWayIn =
        !table.hand.hasBeenClear() && std::ranges::any_of(table.ways, [this](const Transition& way) {
            return way.from == table.now && way.place == Transition::zone && table.isOverWayIn(way, false);
        });
    if (!seen.isHeld) return seen;
    seen.fromExit = seenBeside(table.cameOffAt, place, part.camera());
    seen.fromHome = table.legs.front().isLoose
                        ? std::numeric_limits<float>::max()
                        : seenBeside(table.spot(table.legs.front(), 0).position, place, part.camera());
    for (const Transition& way : table.ways) {
        if (way.from != table.now || way.place != Transition::zone) continue;
        const Vec3 entry = table.zoneOf(way)->object->position();
        seen.fromHome = std::min(seen.fromHome, seenBeside(entry, place, part.camera()));
    }
    seen.fromSeat = besideNearestSeat();
    return seen;
}
