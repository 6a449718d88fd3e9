#include "core/game/room_in_picture.h"

#include <algorithm>

#include "core/firing/bullet_shell.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/loose_parts.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

namespace {

constexpr float kHand = 0.15f;  // it goes on a little

// What is not there in this game takes no room, nor does a cartridge that has been thrown out. What is still
// coming down is seen where it will lie.
void addBoundsNow(const Object& thing, bool isBegin, std::vector<Box>& all) {
    if (!thing.isActive() || (!isBegin && thing.get<BulletShell>() && thing.get<RigidBody>())) return;
    const auto* loose = thing.get<DetailDetachable>();
    if (const Box there = loose ? loose->glidesTo() : Box(); !there.isEmpty()) return all.push_back(there);
    for (int i = 0; const auto* collider = thing.get<Collider>(i); ++i) {
        if (collider->shape() && thing.layer() != Layer::zone) all.push_back(collider->bounds());
    }
    for (const Object* child : thing.allChildren())
        addBoundsNow(*child, isBegin, all);
}

Box middleOf(const Box& thing) {
    return {thing.centre(), thing.centre()};
}

// Where a hand finds it.
Box middleOf(const DetailController& part) {
    const auto* loose = part.object->get<DetailDetachable>();
    const Box there = loose ? loose->glidesTo() : Box();
    return middleOf(there.isEmpty() ? solidBounds(*part.object) : there);
}

// What the part fills now, as it is there.
Box boundsAt(const DetailController& part, const Legs::Place& place, const Box& now) {
    const Legs::Spot spot = part.way().spot(*place.leg, std::max(place.fraction, 0.0f));
    const Quat turn = part.carrierOn(*place.leg)->rotation() * fromEuler(spot.angles) *
                      glm::inverse(part.object->rotation());
    Box there;
    for (const Vec3 corner : now.corners())
        there.add(spot.position + turn * (corner - part.object->position()));
    return there;
}

enum class Seen { whole, middle };

// Around a part on its way there, and the hand that pushes it; where its ghost is shown, around that, too.
Box roomOnWay(const ClipMove& move, bool isShown, bool isBegin, Seen seen = Seen::whole) {
    const DetailController& part = *move.part;
    const Legs& legs = part.way();
    const Box now = solidBounds(*part.object);
    const Box held = seen == Seen::whole ? now : middleOf(now);
    // With what is only drawn on it, as a barrel may be. The first view has room for that around it.
    Box whole = held;
    if (!isBegin && seen == Seen::whole) whole.add(part.object->scene().sight().boundsOf(*part.object));
    Box room;
    if (now.isEmpty() || !part.object->isActive()) return room;
    Vec3 before = part.object->position();
    Vec3 handAside(0);  // what rises is pushed away
    std::optional<Legs::Place> last;
    for (const Legs::Place& place : legs.wayTo(legs.place(), move.leg, move.fraction)) {
        if (place.leg->isLoose && !(last && isShown)) continue;
        const bool isOff = place.leg->isLoose;
        const Legs::Place& on = isOff ? *last : place;
        const Vec3 position = legs.spot(*on.leg, std::max(on.fraction, 0.0f)).position;
        const Vec3 direction = position - before;
        const bool isPushed = !legs.current().isLoose && on.leg->turns == Leg::none;
        if (isPushed)
            handAside += DetailController::seenWay(direction) * glm::length(direction) -
                         Vec3(direction.x, 0, direction.z);
        before = position;
        // What has come off goes on, and its ghost is seen whole.
        const Vec3 onwards = isOff ? ClipPlayer::wayOff(part, on) : handAside;
        const float hand = isOff || seen == Seen::middle ? 0 : kHand;
        const Box there = boundsAt(part, on, isOff ? whole : held);
        room.add(there.min + onwards - Vec3(hand, 0, hand));
        room.add(there.max + onwards + Vec3(hand, 0, hand));
        last = on;
    }
    return room;
}

// The step that comes after all that has been taken off.
int stepsTakenApart(const GameController& game) {
    int done = 0;
    for (int step = 0; step < game.detach_towin_step; ++step) {
        const auto isOff = [](const ClipMove& move) {
            return move.part->way().at(move.leg)->isLoose && move.part->way().current().isLoose;
        };
        if (std::ranges::any_of(game.tutor_animation->clipAfter(step, true).moves, isOff)) done = step + 1;
    }
    return done;
}

// Of the next step; in a game with shots of the one after all that has been taken off.
std::vector<ClipMove> nextMoves(const GameController& game) {
    if (!game.tutor_animation) return {};
    const int done = game.isFiringGame() ? stepsTakenApart(game) : stepsBehind(game);
    return game.tutor_animation->clipAfter(done, !game.isAttachingGame()).moves;
}

}  // namespace

std::vector<Box> roomInPicture(const GameController& game) {
    const bool isBegin = game.gameState == GameController::waiting_start;
    std::vector<Box> room;
    for (const auto& thing : game.object->scene().objects()) {
        if (thing->tag == Workbench::kShown) addBoundsNow(*thing, isBegin, room);
    }
    Box way;
    for (const ClipMove& move : nextMoves(game)) {
        if (move.part->object->isActive()) way.add(solidBounds(*move.part->object));
        way.add(roomOnWay(move, game.isTutorial(), isBegin));
    }
    if (!way.isEmpty()) room.push_back(way);
    // What lies beside the weapon, as a bayonet does, may be put on.
    for (const DetailController* part : game.details) {
        const bool isBeside = liesLoose(*part) && !part->way().isEmpty();
        if (isBegin && game.isFiringGame() && isBeside)
            room.push_back(
                boundsAt(*part, {part->way().at(part->way().first()), 0}, solidBounds(*part->object)));
    }
    return room;
}

std::vector<Box> seenNext(const GameController& game) {
    std::vector<Box> all;
    for (const ClipMove& move : nextMoves(game)) {
        if (!move.part->object->isActive()) continue;
        all.push_back(middleOf(*move.part));
        all.push_back(roomOnWay(move, game.isTutorial(), false, Seen::middle));
    }
    // Who plays freely may take whatever lies about.
    for (const DetailController* part : game.details) {
        if (game.isFiringGame() && liesLoose(*part) && !part->object->get<BulletShell>())
            all.push_back(middleOf(*part));
    }
    return all;
}
