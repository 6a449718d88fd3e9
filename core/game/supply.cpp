/*
 * Counts what can still be fired and picks the next move of a hand that feeds or fills the weapon.
 * The constructor gathers the sources and the parts filled by hand once, and watch() remembers
 * which source was last in place. The questions about moves go through the parts of the game and
 * answer with a ClipMove or nothing; they move nothing themselves. Feeding falls back on halfOut()
 * for a loaded source between two places, filling on toCarton() once all is spent.
 */
#include "core/game/supply.h"

#include <algorithm>

#include "core/game/clip_progress.h"
#include "core/game/game_controller.h"
#include "core/game/moves.h"
#include "core/game/refill_sign.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/feeding/hand_filled.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/scene/scene.h"

// Whether that carton fills it.
static bool isFilledOn(const DetailController& part, const Object* carton) {
    // Fields of other types than a pointer to an object are passed over; one that points to the
    // carton is enough.
    return std::ranges::any_of(part.fields(), [&](const Field& field) {
        Object* const* thing =
            std::get_if<Object**>(&field.place) ? *std::get_if<Object**>(&field.place) : nullptr;
        return thing && *thing == carton;
    });
}

// It lies loose, or serves elsewhere on the weapon.
static bool isAway(const DetailController& part) {
    const Legs& legs = part.way();
    // A part that is fixed at the moment is away too when its route back to the first leg passes
    // through a loose one.
    const auto home = legs.route(legs.current().number, legs.first());
    return isLoose(part) || std::ranges::any_of(home, [&](const Transition* transition) {
               return legs.at(transition->to)->isLoose;
           });
}

// A hand can push it home. Where that is hardly a move in the picture, no hand is felt.
static bool hasWayHome(const DetailController& part) {
    constexpr float kFelt = 0.006f;  // of the picture's width
    constexpr float kTurned = 3;     // degrees
    const Legs& legs = part.way();
    const Legs::Spot home = legs.spot(*legs.at(legs.first()), 0);
    // Any one of the three is enough: a leg that turns, a distance that shows on the screen, or an
    // angle of more than 3 degrees.
    return legs.current().turns != Leg::none || part.getToPointScreenPDistance(home.position) > kFelt ||
           angleBetween(part.object->localRotation(), fromEuler(home.angles)) > kTurned;
}

Supply::Supply(const GameController& itsGame) : game(itsGame) {
    const Scene& scene = game.object->scene();
    sign = scene.findOne<RefillSign>();
    for (const auto& other : scene.objects()) {
        if (const auto* filled = other->get<HandFilled>()) filledByHand.push_back(filled);
        if (const auto* source = other->get<CartridgeSource>()) sources.push_back(source);
    }
}

bool Supply::isFood(const DetailController& part) {
    return part.object->get<CartridgeSource>() != nullptr;
}

void Supply::watch() {
    const auto inPlace = std::ranges::find_if(sources, &CartridgeSource::isInPlace);
    // With none in place the old value stays, since nextToFeed() needs it just while the magazine
    // is out.
    if (inPlace != sources.end()) lastIn = *inPlace;
}

int Supply::count() const {
    // A part filled by hand counts as one while it isn't spent, a source with all it holds: two
    // such parts and a magazine of 5 make 7.
    int all = static_cast<int>(
        std::ranges::count_if(filledByHand, [](const HandFilled* one) { return !one->isSpent(); }));
    for (const CartridgeSource* source : sources)
        all += source->count();
    return all;
}

bool Supply::isChambered() const {
    const FeedingEmmiter* cartridge = game.BulletEmmiterObj;
    return cartridge && cartridge->isChambered();
}

bool Supply::isReady() const {
    return game.BulletEmmiterObj && game.BulletEmmiterObj->isLive();
}

bool Supply::hasRound() const {
    const BulletEmmiter* cartridge = game.BulletEmmiterObj;
    return cartridge && cartridge->state != BulletEmmiter::emmited && !cartridge->isFired;
}

bool Supply::isSpent() const {
    if (hasRound() || !std::ranges::all_of(filledByHand, &HandFilled::isSpent)) return false;
    // all_of is true of an empty list, so a weapon without sources is spent only if it has parts
    // filled by hand.
    return sources.empty() ? !filledByHand.empty() : std::ranges::all_of(sources, &CartridgeSource::isEmpty);
}

bool Supply::hasRoom(const DetailController& part) {
    const CartridgeSource* source = part.supply();
    return source && source->room() > 0;
}

std::optional<ClipMove> Supply::nextToFeed() const {
    const std::vector<ClipMove> closing = game.tutor_animation->clipToClose().moves;
    std::optional<ClipMove> off, on;
    for (DetailController* part : game.details) {
        const CartridgeSource* source = part->supply();
        if (!source || !part->object->isActive() || part->way().isEmpty()) continue;
        if (source->isInPlace() && !source->isEmpty()) return std::nullopt;
        const std::optional<ClipMove> out = moveOff(*part);
        // What the closing clip moves is left to that clip.
        if (!out || std::ranges::count(closing, part, &ClipMove::part) > 0) continue;
        if (isAway(*part)) {
            // The first loaded one is taken, unless the one that was in last turns up later in the
            // list and replaces it.
            if (!source->isEmpty() && (!on || source == lastIn)) on = moveHome(*part);
        } else if (source->isEmpty()) {
            off = out;
        } else {
            return halfOut();
        }
    }
    // An empty one comes out first to make room, but just when a loaded one can follow. With
    // nothing to put in, the answer is nothing, and the empty one stays.
    return on && off ? off : on;
}

std::optional<ClipMove> Supply::halfOut() const {
    const std::vector<ClipMove> closing = game.tutor_animation->clipToClose().moves;
    for (DetailController* part : game.details) {
        const CartridgeSource* source = part->supply();
        const bool isLoaded =
            source && part->object->isActive() && !part->way().isEmpty() && !source->isEmpty();
        if (!isLoaded || source->isInPlace() || isAway(*part) ||
            std::ranges::count(closing, part, &ClipMove::part) > 0)
            continue;
        if (const std::optional<ClipMove> out = moveOff(*part))
            return hasWayHome(*part) ? moveHome(*part) : out;
    }
    return std::nullopt;
}

std::optional<ClipMove> Supply::nextToFill() const {
    const bool isOpened = !game.tutor_animation->toOpen.empty();
    const auto away = [](const ClipMove& move) {
        const Legs& legs = move.part->way();
        return glm::distance(legs.spot(*legs.at(move.leg), 0).position, move.part->object->position());
    };
    std::optional<ClipMove> nearest;
    for (const HandFilled* filled : filledByHand) {
        const std::optional<ClipMove> next = filled->nextToFill();
        // Without a clip to open the weapon, a move counts only if it can be made right now.
        const bool isFree = next && (isOpened || ClipProgress::canGoNow(*next));
        // Of several the one whose part is nearest to its goal wins; at equal distance the earlier
        // one stays.
        if (isFree && (!nearest || away(*next) < away(*nearest))) nearest = next;
    }
    return nearest || !isSpent() ? nearest : toCarton();
}

std::optional<ClipMove> Supply::toCarton() const {
    if (!sign) return std::nullopt;
    // When all is spent, a part that the carton fills is taken without asking for room; otherwise
    // it must have some.
    const bool takesAny = isSpent();
    for (DetailController* part : game.details) {
        const bool isMeant = part->object->isActive() && isFilledOn(*part, sign->carton);
        auto off = isMeant && (takesAny || hasRoom(*part)) ? moveOff(*part) : std::nullopt;
        if (!off) continue;
        off->onto = sign->carton;
        return off;
    }
    return std::nullopt;
}
