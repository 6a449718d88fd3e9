#include "testing/finger.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "core/firing/bullet_shell.h"
#include "core/game/game_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/feeding/tube_magazine.h"
#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/base/text.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/physics.h"
#include "engine/scene/sight.h"
#include "testing/rounds.h"

namespace {

constexpr float kStep = 0.05f;        // units over the table in one frame
constexpr float kTurnStep = 4;        // degrees
constexpr int kPatience = 400;        // frames for one transition
constexpr int kMostTransitions = 30;  // a part that goes to and fro gets nowhere
constexpr int kMostGrabs = 20;        // ... nor does one that leaves the hand each time

Vec3 flat(Vec3 v) {
    return {v.x, 0, v.z};
}

}  // namespace

Finger::Finger(Scene& itsScene)
    : scene(itsScene), game(scene.findOne<GameController>()), eye(scene.findOne<Camera>()) {
    for (const auto& object : scene.objects()) {
        if (const auto* part = object->get<DetailController>()) layout[part] = toFrame(object->position());
    }
    input() = Input();
    input().handheld = true;
    wait();
}

void Finger::restart() {
    input() = Input();
    input().handheld = true;
    tips[0] = tips[1] = Tip();
    game->Replay();
    wait();
}

// Where a part lies when the weapon is taken apart. The layout goes round with the weapon's frame.
Vec3 Finger::homeOf(const DetailController& part) const {
    const auto home = layout.find(&part);
    if (home == layout.end()) return part.object->position();  // one of the cartridges that came later
    const Object& frame = *scene.find("frame");
    return frame.position() + frame.rotation() * home->second;
}

Vec3 Finger::toFrame(Vec3 place) const {
    const Object& frame = *scene.find("frame");
    return glm::inverse(frame.rotation()) * (place - frame.position());
}

void Finger::wait(int steps) {
    for (int i = 0; i < steps; ++i) {
        input().touches.clear();
        for (int finger = 0; finger < 2; ++finger) {
            Tip& it = tips[finger];
            if (!it.isDown) continue;
            Touch touch;
            touch.fingerId = finger + 1;
            touch.position = it.screen;
            touch.phase = it.isNew ? Touch::began : it.isEnding ? Touch::ended : Touch::moved;
            it.isDown = !it.isEnding;
            it.isNew = false;
            input().touches.push_back(touch);
        }
        scene.step();
        afterEachStep();
        if (isEnough && isEnough()) throw Enough();
    }
    input().touches.clear();
}

void Finger::waitForRest() {
    constexpr int kBetween = 10;
    constexpr int kPatient = 60;
    std::vector<Vec3> before;
    for (int i = 0; i < kPatient; ++i) {
        std::vector<Vec3> now;
        for (const DetailController* part : game->details) {
            if (part->way().isEmpty() || part->way().current().isLoose) continue;
            now.push_back(part->object->localPosition());
            now.push_back(part->object->localEuler());
        }
        const bool isStill = std::ranges::equal(now, before, [](Vec3 a, Vec3 b) { return same(a, b); });
        if (isStill && std::ranges::none_of(game->details, &DetailController::isLanding)) return;
        before = now;
        wait(kBetween);
    }
}

void Finger::letGo() {
    tip().isEnding = true;
    wait();
    tip() = Tip();
}

void Finger::letGoOfAll() {
    for (using_ = 1; using_ >= 0; --using_) {
        if (tip().isDown) letGo();
    }
    using_ = 0;
}

void Finger::clickOn(int times, int down, int up, float slip) {
    const Vec2 place = tip().screen;
    letGo();
    wait(60);
    for (int i = 0; i < times; ++i) {
        tip().screen = place;
        tip().isDown = tip().isNew = true;
        wait();
        tip().screen += Vec2(slip);
        wait(down - 1);
        letGo();
        wait(up - 1);
    }
    wait(60);
}

// Any point of the part that the finger's ray reaches first: each time another one, as people do.
bool Finger::findSeenPoint(DetailController& part, Vec2& screen) const {
    constexpr int kCells = 7;
    if (part.object->layer() != Layer::touchable) return false;
    std::vector<std::pair<float, Vec2>> seenPoints;  // by their distance from the pivot
    for (int i = 0; const auto* collider = part.object->get<Collider>(i); ++i) {
        if (!collider->enabled) continue;
        const Box box = collider->bounds();
        for (int cell = 0; cell < kCells * kCells; ++cell) {
            const Vec3 share((0.5f + static_cast<float>(cell % kCells)) / kCells, 0.8f,
                             (0.5f + static_cast<float>(cell / kCells)) / kCells);
            const Vec2 seen = Vec2(eye->toScreen(box.min + box.size() * share));
            if (glm::any(glm::lessThan(seen, Vec2(8))) ||
                glm::any(glm::greaterThan(seen, input().screen - Vec2(8)))) {
                continue;
            }
            const MultiTouchController::Hold hit = fingers().takenAt(seen, 0);
            if (hit.part == &part)
                seenPoints.emplace_back(glm::length(flat(hit.point - part.object->position())), seen);
        }
    }
    if (seenPoints.empty()) return false;
    std::ranges::stable_sort(seenPoints, std::greater(), &std::pair<float, Vec2>::first);
    constexpr float kWhere[] = {0, 0.5f, 0.9f, 0.25f};
    // A lever is pulled at its end.
    const float most = part.way().isEmpty() || part.way().comesOff() ? 1 : 0.5f;
    const float where = most * kWhere[grabs % std::size(kWhere)];
    // Or the next one that has some room around it, and at which nothing beside it is taken in its place.
    const auto first = static_cast<size_t>(where * static_cast<float>(seenPoints.size() - 1));
    std::ranges::rotate(seenPoints, seenPoints.begin() + static_cast<std::ptrdiff_t>(first));
    for (const float room : {4.0f, 2.0f}) {  // pixels
        for (const auto& [arm, point] : seenPoints) {
            const auto isPart = [&](Vec2 aside) { return fingers().takenAt(point + aside, 0).part == &part; };
            if (!isPart({room, 0}) || !isPart({-room, 0}) || !isPart({0, room}) || !isPart({0, -room}) ||
                fingers().takenAt(point).part != &part)
                continue;
            screen = point;
            return true;
        }
    }
    return false;
}

bool Finger::isInReach(const DetailController& part) const {
    constexpr int kCells = 6;
    const Box region = eye->toScreen(scene.sight().boundsOf(*part.object));
    for (int cell = 0; cell < kCells * kCells; ++cell) {
        const Vec2 share = (Vec2(cell % kCells, cell / kCells) + 0.5f) / static_cast<float>(kCells);
        if (fingers().takenAt(Vec2(region.min) + Vec2(region.size()) * share, 0).part == &part) return true;
    }
    return false;
}

// Two free fingers go from so far apart to so far, in widths of the picture: the camera comes nearer, or goes
// back.
void Finger::pinch(float from, float to) {
    const auto isFree = [&](Vec2 share) { return !fingers().takenAt(share * input().screen).part; };
    // They have to come down beside the parts, or they would take hold of them.
    for (const float height : {0.5f, 0.95f, 0.05f, 0.8f, 0.2f}) {
        if (!isFree({0.5f - from / 2, height}) || !isFree({0.5f + from / 2, height})) continue;
        for (int i = 0; i <= 20; ++i) {
            const float apart = glm::mix(from, to, static_cast<float>(i) / 20);
            input().touches.clear();
            for (const int finger : {1, 2}) {
                Touch touch;
                touch.fingerId = finger;
                touch.position = Vec2(0.5f + (finger == 1 ? -apart : apart) / 2, height) * input().screen;
                touch.phase = i == 0 ? Touch::began : i == 20 ? Touch::ended : Touch::moved;
                input().touches.push_back(touch);
            }
            scene.step();
        }
        return wait(5);
    }
}

// The whole table is seen.
void Finger::lookFromAfar() {
    pinch(0.9f, 0.09f);
}

// A part that is out of reach may have a place at which it is taken hold of.
bool Finger::grabByTouchPoint(DetailController& part) {
    for (DetailController* hold : game->details) {
        if (hold->handsOnTo() != &part) continue;
        grab(*hold);
        wait();
        const bool isToBeDrawn = std::ranges::any_of(hold->way().transitions(), [&](const Transition& next) {
            return next.needsDrawing && hold->way().isAllowed(next);
        });
        for (int i = 0; isToBeDrawn && !part.touchedDown && i < kLongestTap; ++i)
            drag(DetailController::seenWay(part.way().wayOut()) * kHandTrembles);
        tip().part = &part;
        return part.touchedDown;
    }
    return false;
}

bool Finger::grab(DetailController& part) {
    last = &part;
    if (part.object->layer() == Layer::untouchable && grabByTouchPoint(part)) return true;
    if (tip().isDown) letGo();
    Vec2 seen(0);
    bool isSeen = findSeenPoint(part, seen);
    if (!isSeen) {
        lookFromAfar();
        isSeen = findSeenPoint(part, seen);
    }
    // From there a fingertip covers a small part together with what the ghosts lead beside it.
    const bool isTooFar = looksFromNearer && !isSeen && isInReach(part);
    for (int nearer = 0; isTooFar && !isSeen && nearer < 3; ++nearer) {
        pinch(0.2f, 0.3f);
        isSeen = findSeenPoint(part, seen);
    }
    if (isTooFar && !isSeen) lookFromAfar();
    if (!isSeen) {
        if (grabByTouchPoint(part)) return true;
        game->FlipRootDetail();
        wait(2);
        if (!findSeenPoint(part, seen) && !(clearTheWayTo(part) && findSeenPoint(part, seen))) {
            game->FlipRootDetail();
            wait(2);
            // What ghosts lead is taken where they lie over it, though something covers it.
            seen = Vec2(eye->toScreen(solidBounds(*part.object).centre()));
            if (part.object->layer() != Layer::touchable || fingers().takenAt(seen).part != &part)
                return false;
        }
    }
    ++grabs;
    const auto stands = [&part] { return part.way().isEmpty() ? 0 : part.way().current().number; };
    const int before = stands();
    if (comeDownAt(part, seen)) return true;
    // A tap was enough, or it lets go at once or hands the finger on. Or it has moved from under the finger,
    // which took another one.
    const DetailController* taken = using_ == 0 ? fingers().touchedDetail_1 : fingers().touchedDetail_2;
    const bool hasTakenOther = taken && taken != &part && !taken->touchedDownByOther;
    if (stands() != before || (!hasTakenOther && fingers().takenAt(seen).part == &part)) return false;
    // What carries it was still rolling, and may now lie on it.
    letGo();
    wait(60);
    if (!findSeenPoint(part, seen) && !(clearTheWayTo(part) && findSeenPoint(part, seen))) return false;
    return comeDownAt(part, seen);
}

bool Finger::restOn(DetailController& part) {
    const bool isTaken = grab(part);
    using_ = 1;
    return isTaken;
}

// What fits either way round is taken by its other end if it does not go on as it is held.
bool Finger::grabFor(DetailController& part, const Transition& way) {
    constexpr int kPlaces = 4;
    for (int i = 0; i < kPlaces; ++i) {
        if (!grab(part)) return false;
        if (!part.way().current().isLoose || part.way().isAllowed(way)) break;
    }
    return true;
}

// What was just dropped there, or carries the part and lies askew, is laid where it belongs.
bool Finger::clearTheWayTo(const DetailController& part) {
    const Vec2 seen = Vec2(eye->toScreen(solidBounds(*part.object).centre()));
    const DetailController* inTheWay = fingers().takenAt(seen).part;
    if (inTheWay == &part) inTheWay = part.object->parent()->get<DetailController>();
    if (!inTheWay || inTheWay == &part || !liesLoose(*inTheWay)) return false;
    auto& loose = const_cast<DetailController&>(*inTheWay);
    Vec2 hold(0);
    if (!findSeenPoint(loose, hold) || !comeDownAt(loose, hold)) return false;
    layDown(loose);
    letGo();
    wait(30);
    return true;
}

bool Finger::grabAt(DetailController& part, Vec3 place) {
    if (tip().isDown) letGo();
    return comeDownAt(part, Vec2(eye->toScreen(place)));
}

bool Finger::comeDownAt(DetailController& part, Vec2 seen) {
    Tip& it = tip();
    const Ray ray = eye->rayThrough(seen);
    it.isDown = it.isNew = true;
    it.screen = seen;
    it.table = ray.at(Plane({0, -1, 0}, Vec3(0)).distanceAlong(ray));
    it.part = &part;
    wait();
    return part.touchedDown;
}

void Finger::moveTo(Vec3 tablePoint) {
    tip().table = flat(tablePoint);
    tip().screen = Vec2(eye->toScreen(tip().table));
}

void Finger::drag(Vec3 way) {
    const int frames = std::max(1, static_cast<int>(glm::length(way) / kStep));
    for (int i = 0; i < frames; ++i) {
        moveTo(tip().table + way / static_cast<float>(frames));
        wait();
    }
}

void Finger::slideTo(const DetailController& part, Vec3 place, Vec3 push) {
    const Vec3 way = place - part.object->position();
    const bool isCarried = !part.way().isEmpty() && part.way().current().isLoose;
    const float length = glm::length(isCarried ? flat(way) : way);
    const bool isThere = length <= 1e-4f;
    const Vec3 wanted = isThere ? push : way;
    const Vec3 seen = isCarried ? normalised(flat(wanted)) : DetailController::seenWay(wanted);
    moveTo(tip().table + seen * (isThere ? kStep : glm::clamp(length, 0.01f, kStep)));
}

void Finger::turnBy(const DetailController& part, float degrees) {
    const Vec3 up = part.object->parent()->up();
    const Vec3 lever = flat(part.heldLever());
    moveTo(tip().table + aroundAxis(kUp, std::copysign(1.0f, up.y) * degrees) * lever - lever);
}

Vec3 Finger::seenOver(const DetailController& part, Vec3 place) const {
    const Ray look = eye->rayThrough(Vec2(eye->toScreen(place)));
    return look.at((part.object->position().y - look.origin.y) / look.direction.y);
}

// Where that transition takes the part on.
Vec3 Finger::gateOf(const DetailController& part, const Transition& way) const {
    const Legs& legs = part.way();
    const Leg& leg = legs.current();
    if (leg.isLoose && way.place == Transition::zone) {
        return seenOver(part, legs.zoneOf(way)->object->position());
    }
    const bool isAtStart = way.place == Transition::start || way.place == Transition::lessThan;
    return legs.spot(leg, isAtStart ? 0 : 1).position;
}

// One frame's move of the finger that brings the part nearer to that transition.
void Finger::towards(DetailController& part, const Transition& way) {
    const Legs& legs = part.way();
    const Leg& leg = legs.current();
    const Vec3 push =
        DetailController::seenWay(way.needsDrawing ? way.takesOver->way().wayOut() : legs.pushFor(way));
    if (leg.isLoose) {
        const Vec3 entry = gateOf(part, way);
        if (!legs.mayGoOn(way)) {
            const Vec3 outwards = push == Vec3(0) ? -kForward : -push;
            return slideTo(part, entry + outwards * 0.6f, push);
        }
        const Vec3 offset = flat(part.object->position() - entry);
        // Come from outside, as far as the table reaches, then cross the zone the way it is to be pushed.
        const Vec3 outside = entry - push * 0.3f;
        const auto* table = leg.path() ? leg.path()->get<Collider>() : nullptr;
        const Vec3 farthest = table ? table->bounds().nearestPoint(outside) : outside;
        const float near = std::max(-0.05f, glm::dot(farthest - entry, push) + 0.02f);
        const bool isLinedUp = glm::length(offset - push * glm::dot(offset, push)) < 0.05f;
        const bool isOutside = glm::dot(offset, push) < near && glm::dot(offset, push) > -0.5f;
        // Where that ends beyond the entry the part is pushed on from there.
        const float past = std::max(0.0f, glm::dot(offset, push)) + 0.1f;
        return slideTo(part, isLinedUp && isOutside ? entry + push * past : outside, push);
    }
    if (leg.turns == Leg::none) return slideTo(part, gateOf(part, way), push);
    // Turn towards the end of the travel at which the transition lies.
    bool isUpwards = way.place != Transition::start && way.place != Transition::lessThan &&
                     way.place != Transition::beforePose;
    const bool hasArrived = roundEven(part.object->localEuler()[leg.axis]) ==
                            roundEven((isUpwards ? *leg.to : *leg.from)[leg.axis]);
    if (way.place == Transition::anywhere) {
        // Between two rests: towards the pose of the other one.
        const Leg& next = *legs.at(way.to);
        isUpwards = legs.entryPose(next, 0)[leg.axis] > part.object->localEuler()[leg.axis];
    } else if (hasArrived && push != Vec3(0)) {
        return slideTo(part, part.object->position(), push);
    } else if (leg.turnsDown() && way.place != Transition::beforePose &&
               way.place != Transition::beyondPose) {
        isUpwards = !isUpwards;
    }
    if (leg.turns == Leg::byPush) {
        const bool isRising = (*leg.to)[leg.axis] > (*leg.from)[leg.axis];
        const bool isTowardsEnd = way.place == Transition::anywhere ? isUpwards == isRising : isUpwards;
        const Vec3 wayThere = part.leverWay(*leg.from, *leg.to) * (isTowardsEnd ? 1.0f : -1.0f);
        return slideTo(part, part.object->position(), wayThere);
    }
    turnBy(part, isUpwards ? kTurnStep : -kTurnStep);
}

std::string Finger::unseen(const DetailController& part) const {
    const Box box = solidBounds(*part.object);
    const Vec3 place = box.centre();
    const Vec2 seen = Vec2(eye->toScreen(place));
    const DetailController* inFront = fingers().takenAt(seen).part;
    std::string refusals = game->refusalOf(part);
    for (const DetailController* hold : game->details) {
        if (hold->handsOnTo() == &part) refusals += game->refusalOf(*hold);
    }
    return part.object->name + " can't be grasped at " + std::to_string(place.x) + " " +
           std::to_string(place.y) + " " + std::to_string(place.z) + ", seen at " + std::to_string(seen.x) +
           " " + std::to_string(seen.y) +
           (part.object->layer() == Layer::untouchable ? ", where it is untouchable" : "") +
           (inFront ? ", behind " + inFront->object->name : "") + refusals;
}

std::string Finger::explain(DetailController& part, const Transition& way) const {
    const Legs& legs = part.way();
    const Vec3 push = part.getLocalMoveDirection();
    const float missing = glm::distance(part.object->position(), gateOf(part, way)) * scene.scale;
    return part.object->name + " does not go from '" + legs.at(way.from)->name + "' to '" +
           legs.at(way.to)->name + "': " + (part.touchedDown ? "held" : "not held") + ", " +
           toText(std::round(missing * 10) / 10) + " mm from its place, at " +
           std::to_string(legs.progress()) + ", turned to " + std::to_string(part.object->localEuler().y) +
           ", pushed " + std::to_string(push.x) + " " + std::to_string(push.y) + " " +
           std::to_string(push.z) + legs.refusal(way);
}

std::string Finger::bring(const ClipMove& move) {
    DetailController& part = *move.part;
    Legs& legs = part.way();
    int patience = kPatience;
    int transitions = 0;
    int grabsInVain = 0;  // since the last one
    while (legs.current().number != move.leg) {
        // Nobody can touch it any more; what is left of the way it goes by itself.
        if (game->gameState == GameController::win) {
            letGoOfAll();
            return {};
        }
        const std::vector<const Transition*> route = legs.route(legs.current().number, move.leg);
        if (route.empty()) return part.object->name + " has no way to '" + legs.at(move.leg)->name + "'";
        const Transition& next = *route.front();
        const int here = legs.current().number;
        if (part.touchedDown) using_ = part.touchFingerIndex - 1;  // it may have been handed over
        if (const Vec3 way = legs.pushFor(next); way != Vec3(0)) lastPush[&part] = way;
        // Where nothing takes it there, a hand has to lead it first.
        const bool isToBeLed = next.place == Transition::lessThan && legs.progress() >= next.fraction &&
                               legs.wayToRest(legs.place()).back().leg == &legs.current();
        if (next.hold == Transition::onlyFree && !isToBeLed && legs.isAllowed(next)) {
            // It goes on by itself once it is let go.
            if (tip().isDown) letGo();
            wait();
        } else if (!part.touchedDown && (++grabsInVain, !grabFor(part, next))) {
            letGo();  // a tap may be enough
            if (legs.current().number == here) return unseen(part) + legs.refusal(next);
            if (++transitions > kMostTransitions) return explain(part, next);
            continue;
        } else if (next.isOnRelease) {
            const bool isUpwards = next.place == Transition::beyondPose;
            const auto isThere = [&] {
                if (!next.limit) return true;  // a touch is enough
                const float y = part.object->localEuler().y;
                return isUpwards ? y >= next.limit->y + 1 : y <= next.limit->y - 1;
            };
            for (; !isThere() && patience > 0; --patience) {
                towards(part, next);
                wait();
            }
            letGo();
        } else {
            towards(part, next);
            wait();
        }
        if (!part.object->isActive()) return {};  // a cartridge that has gone into the magazine
        if (legs.current().number != here) {
            patience = kPatience;
            grabsInVain = 0;
            ++transitions;
        }
        if (--patience <= 0 || transitions > kMostTransitions || grabsInVain > kMostGrabs) {
            const std::string why = explain(part, next);
            letGo();
            return why;
        }
    }
    if (legs.current().isLoose) {
        if (!dropsAtOnce) layDown(part);
        if (!legs.current().isLoose) {
            // Its place was beyond what it has come off, and it went on again: it is left beside that.
            const bool didDrop = std::exchange(dropsAtOnce, true);
            const std::string trouble = bring(move);
            dropsAtOnce = didDrop;
            return trouble;
        }
    } else if (move.turnedOn != Vec3(0)) {
        if (!part.touchedDown && !grab(part)) return unseen(part);
        const Vec3 turn = glm::radians(part.object->rotation() * move.turnedOn);
        drag(glm::cross(turn, kUp) * solidBounds(*part.object).size().y / 2.0f);
    } else if (move.fraction >= 0) {
        if (const std::string trouble = bringOn(part, move.fraction); !trouble.empty()) return trouble;
    } else if (part.touchedDown) {
        bringOn(part, legs.pushedOn(legs.place()));
    }
    if (move.isHeld) {
        using_ = 1;
    } else {
        if (tip().isDown) letGo();
        wait(dropsAtOnce ? 80 : 20);  // springs do their part
    }
    return {};
}

// As far on its leg as it goes, or to that fraction of it.
std::string Finger::bringOn(DetailController& part, float fraction) {
    constexpr float kThere = 0.01f;
    constexpr int kStopped = 5;  // frames in which something keeps it from going on
    const Legs& legs = part.way();
    const Leg& leg = legs.current();
    const auto missing = [&] {
        // What it slides on may move with it.
        const Vec3 way = legs.spot(leg, fraction).position - part.object->position();
        return leg.turns == Leg::none ? glm::length(way) : std::abs(legs.progress() - fraction);
    };
    // Held open there it is drawn on a little, and let go.
    const bool isHeldOpen = missing() < kThere && !part.touchedDown && leg.turns == Leg::none &&
                            legs.wayToRest(legs.place()).back().fraction < fraction / 2;
    if (missing() < kThere && !isHeldOpen) return {};
    if (part.touchedDown) using_ = part.touchFingerIndex - 1;
    if (!part.touchedDown && !grab(part)) return unseen(part);
    Transition towardsEnd;
    towardsEnd.from = towardsEnd.to = leg.number;
    towardsEnd.place = legs.progress() < fraction ? Transition::end : Transition::start;
    for (int i = 0, stopped = 0; i < 60 && stopped < kStopped && (isHeldOpen || missing() > kThere); ++i) {
        const float before = missing();
        if (leg.turns == Leg::none) {
            slideTo(part, legs.spot(leg, fraction).position, Vec3(0));
        } else if (leg.turns == Leg::byFinger) {
            const float degrees = (fraction - legs.progress()) * (leg.to->y - leg.from->y);
            turnBy(part, glm::clamp(degrees, -kTurnStep, kTurnStep));
        } else {
            towards(part, towardsEnd);
        }
        wait();
        // On a path it may have gone over to the next leg, and still be on its way.
        if (legs.current().isLoose || (leg.turns != Leg::none && &legs.current() != &leg)) break;
        stopped = std::abs(missing() - before) < 1e-4f ? stopped + 1 : 0;
    }
    return {};
}

void Finger::layDown(DetailController& part) {
    // First well away from where it came off, or it would go on again on the way.
    const Legs& legs = part.way();
    for (const Transition& back : legs.transitions()) {
        if (back.place != Transition::zone) continue;
        const Vec3 inwards = DetailController::seenWay(legs.pushFor(back));
        const Vec3 home = homeOf(part) - part.object->position();
        const Vec3 aside = normalised(flat(home - inwards * glm::dot(home, inwards))) - inwards * 0.3f;
        int stepsOutside = 0;
        for (int i = 0; i < 60 && stepsOutside < 8; ++i) {
            const Vec3 before = part.object->position();
            moveTo(tip().table + aside * kStep);
            wait();
            // A part that has just come free may still be flying into the hand.
            const bool isInHand = glm::length(flat(part.object->position() - before)) < 2 * kStep;
            stepsOutside = isInHand && !legs.isOverWayIn(back) ? stepsOutside + 1 : 0;
        }
        // Then round the weapon: on the straight way home it might be pushed in.
        carry(part,
              part.object->position() + inwards * glm::dot(homeOf(part) - part.object->position(), inwards));
    }
    carry(part, homeOf(part));
    // What it goes on may have come to lie there: off that, and not into it.
    const bool wouldGoOn = std::ranges::any_of(legs.transitions(), [&](const Transition& back) {
        return back.place == Transition::zone && DetailController::seenWay(legs.pushFor(back)).z > 0.5f;
    });
    for (int i = 0; i < 20 && legs.isOverSeat(); ++i)
        drag({0, 0, wouldGoOn ? -kStep : kStep});
}

void Finger::carry(DetailController& part, Vec3 place) {
    using_ = tips[1].part == &part ? 1 : 0;
    const auto isThere = [&] { return glm::length(flat(place - part.object->position())) < 0.03f; };
    for (int i = 0; i < 240 && part.touchedDown && !isThere(); ++i) {
        slideTo(part, place, Vec3(0));
        wait();
    }
}

std::string Finger::play(const TutorClip& clip) {
    for (const ClipMove& move : clip.moves) {
        if (const std::string trouble = bring(move); !trouble.empty()) return clip.name + ": " + trouble;
    }
    letGoOfAll();
    return {};
}

std::string Finger::playUntil(const std::function<bool()>& holds, const TutorClip& clip) {
    std::string trouble;
    isEnough = holds;
    try {
        trouble = play(clip);
    } catch (const Enough&) {
        isEnough = nullptr;
        letGoOfAll();
        tips[0] = tips[1] = Tip();
    }
    isEnough = nullptr;
    return trouble;
}

std::string Finger::play(const std::string& moves) {
    std::istringstream lines(moves);
    for (std::string line; std::getline(lines, line, ';');) {
        std::istringstream words(line);
        std::string name, verb, mistake, trouble;
        int times = 0;
        if (words >> name >> verb >> times; verb == "pushed" || verb == "loaded") {
            auto& part = *scene.find(name)->get<DetailController>();
            for (; times > 0 && trouble.empty(); --times)
                trouble = verb == "pushed" ? push(part) : load(part);
        } else {
            const TutorClip clip = TutorClip::parse(scene, "moves: " + line, mistake);
            // Returned, whoever expects a refusal would be content with it.
            if (!mistake.empty()) throw std::invalid_argument(mistake);
            for (const ClipMove& move : clip.moves) {
                if (trouble.empty()) trouble = bring(move);
            }
        }
        if (!trouble.empty()) return trouble;
    }
    letGoOfAll();
    return {};
}

std::string Finger::push(DetailController& part) {
    constexpr int kPushes = 80;
    const int before = countRounds(scene);
    if (!part.touchedDown && !grab(part)) return unseen(part);
    for (int i = 0; i < kPushes && countRounds(scene) == before; ++i) {
        moveTo(tip().table + DetailController::seenWay(lastPush[&part]) * kStep);
        wait();
    }
    letGo();
    wait(20);
    return countRounds(scene) > before ? "" : "no cartridge goes in by pushing " + part.object->name;
}

std::string Finger::load(DetailController& port) {
    std::string trouble = "there is no cartridge to load";
    const int before = countRounds(scene);
    for (const auto& object : scene.objects()) {
        const auto* shell = object->get<BulletShell>();
        auto* cartridge = object->get<DetailController>();
        if (!shell || shell->isBulletFired || !object->isActive() || !cartridge) continue;
        const Legs& legs = cartridge->way();
        const Transition* nearest = nullptr;
        float gap = std::numeric_limits<float>::max();
        for (const Transition& way : legs.transitions()) {
            if (way.from != legs.current().number || way.place != Transition::zone) continue;
            const Vec3 entry = legs.zoneOf(way)->object->position();
            const float away = glm::distance(entry, port.object->position());
            if (away >= gap) continue;
            nearest = &way;
            gap = away;
        }
        // One that has no way in is in the weapon already.
        if (!nearest || !grab(*cartridge)) continue;
        lastPush[&port] = legs.pushFor(*nearest);
        trouble = bring({cartridge, nearest->to});
        break;
    }
    if (trouble.empty() && port.object->get<TubePort>()) {
        // The finger goes on with it, through the mouth of the tube into that.
        if (port.way().at(TubePort::inMouth)) trouble = bring({&port, TubePort::inMouth, -1, true});
        if (trouble.empty()) trouble = bring({&port, TubePort::idle});
    }
    if (trouble.empty() && countRounds(scene) == before) trouble = push(port);
    letGoOfAll();
    wait(60);  // until it has slid home
    return trouble;
}

std::string Finger::turn(DetailController& part, float fraction) {
    constexpr int kPatience = 10;  // steps in which something stops it
    if (!part.touchedDown && !grab(part)) return unseen(part);
    for (int i = 0, stopped = 0; i < 120 && stopped < kPatience; ++i) {
        const float wanted = part.fromAngle.y + (part.toAngle.y - part.fromAngle.y) * fraction;
        const float missing = wanted - part.object->localEuler().y;
        const bool isEnd = fraction == 0 || fraction == 1;
        if (std::abs(missing) < (isEnd ? 0.01f : 0.5f)) return {};
        // An end is reached by going a little beyond it.
        turnBy(part,
               glm::clamp(missing + std::copysign(isEnd ? 1.0f : 0.0f, missing), -kTurnStep, kTurnStep));
        wait();
        const float left = wanted - part.object->localEuler().y;
        stopped = std::abs(left - missing) < 0.01f ? stopped + 1 : 0;
    }
    return part.object->name + " does not turn to " + std::to_string(fraction) + " of its travel";
}

std::string Finger::drawOut(DetailController& part) {
    const std::string trouble = bring({&part, part.way().last(), 1, true});
    using_ = 0;
    return trouble;
}
