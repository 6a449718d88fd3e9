#include "core/game/room_in_picture.h"

#include <algorithm>

#include "core/firing/bullet_shell.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/detail_detachable.h"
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

// Around a part on its way there, and the hand that pushes it; where its ghost is shown, around that, too.
Box roomOnWay(const ClipMove& move, bool isShown, bool isBegin) {
    const DetailController& part = *move.part;
    const Legs& legs = part.way();
    const Box now = solidBounds(*part.object);
    // With what is only drawn on it, as a barrel may be. The first view has room for that around it.
    Box whole = now;
    if (!isBegin) whole.add(part.object->scene().sight().boundsOf(*part.object));
    Box room;
    if (now.isEmpty() || !part.object->isActive()) return room;
    Vec3 before = part.object->position();
    Vec3 handAside(0);  // what rises is pushed away
    std::optional<Legs::Place> last;
    for (const Legs::Place& place : legs.wayTo(legs.place(), move.leg, move.fraction)) {
        if (place.leg->isLoose && !(last && isShown)) continue;
        const bool isOff = place.leg->isLoose;
        const Legs::Place& on = isOff ? *last : place;
        const Legs::Spot spot = legs.spot(*on.leg, std::max(on.fraction, 0.0f));
        const Quat turn = part.carrierOn(*on.leg)->rotation() * fromEuler(spot.angles) *
                          glm::inverse(part.object->rotation());
        const Vec3 direction = spot.position - before;
        const bool isPushed = !legs.current().isLoose && on.leg->turns == Leg::none;
        if (isPushed)
            handAside += DetailController::seenWay(direction) * glm::length(direction) -
                         Vec3(direction.x, 0, direction.z);
        before = spot.position;
        // What has come off goes on, and its ghost is seen whole.
        const Vec3 onwards = isOff ? ClipPlayer::wayOff(legs, on) : handAside;
        const float hand = isOff ? 0 : kHand;
        for (const Vec3 corner : (isOff ? whole : now).corners()) {
            const Vec3 there = spot.position + turn * (corner - part.object->position()) + onwards;
            room.add(there - Vec3(hand, 0, hand));
            room.add(there + Vec3(hand, 0, hand));
        }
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

}  // namespace

std::vector<Box> thingsOnTable(const GameController& game) {
    const bool isBegin = game.gameState == GameController::waiting_start;
    std::vector<Box> things;
    for (const auto& thing : game.object->scene().objects()) {
        if (thing->tag == Workbench::kShown) addBoundsNow(*thing, isBegin, things);
    }
    return things;
}

std::vector<Box> roomInPicture(const GameController& game) {
    std::vector<Box> room = thingsOnTable(game);
    const Box way = roomForNextStep(game);
    if (!way.isEmpty()) room.push_back(way);
    return room;
}

Box roomForNextStep(const GameController& game) {
    const bool isBegin = game.gameState == GameController::waiting_start;
    Box room;
    if (!game.tutor_animation) return room;
    const int done = game.isFiringGame() ? stepsTakenApart(game) : stepsBehind(game);
    for (const ClipMove& move : game.tutor_animation->clipAfter(done, !game.isAttachingGame()).moves) {
        if (move.part->object->isActive()) room.add(solidBounds(*move.part->object));
        room.add(roomOnWay(move, game.isTutorial(), isBegin));
    }
    return room;
}
