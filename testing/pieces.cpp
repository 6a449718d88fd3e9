/*
 * Describes what can be set on a weapon as pieces, each with named places, a function that puts it
 * into each place, and one that tells the index of the place it is in now. piecesOf() chooses by
 * the type of a part what its pieces are, while sideOf() and modeOf() do the same for the game
 * itself. The functions refer to the live parts and fields, so they mustn't be called once these
 * are gone. remember() gives a way back to the state before such changes.
 */
#include "testing/pieces.h"

#include <algorithm>
#include <utility>

#include "core/firing/bullet_emmiter.h"
#include "core/firing/bullet_fired.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/recoiling_barrel.h"
#include "core/mechanisms/feeding/tube_magazine.h"
#include "core/mechanisms/fire_control/striker.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/parts/legs.h"
#include "engine/scene/scene.h"

namespace {

// A lever that rests in a pose has that as its only place.
bool hasTravel(const Leg& leg) {
    // A leg that turns has two ends unless it is held; one that slides needs a path with a child
    // on it, and mustn't be loose.
    if (leg.turns != Leg::none) return !leg.held;
    return !leg.isLoose && leg.path && leg.path()->child(0);
}

// Makes one place of a leg without travel, and two, its start and its end, of a leg with it. The
// leg's number is noted once for each place, so that numbers and places share their indices.
Piece legsOf(DetailController& part) {
    Piece piece{part.object->name, &part, {}, {}, Piece::onLegs};
    const Legs& legs = part.way();
    std::vector<int> numbers;
    for (const Leg& leg : legs.all()) {
        for (const float fraction : {0.0f, 1.0f}) {
            if (fraction > 0 && !hasTravel(leg)) continue;
            const char* end = !hasTravel(leg) ? "" : fraction > 0 ? " 100%" : " 0%";
            piece.places.push_back({leg.name + end, [&part, &leg, fraction] { put(part, leg, fraction); }});
            numbers.push_back(leg.number);
        }
    }
    piece.now = [&legs, numbers] {
        const Legs::Place here = legs.place();
        const auto start = std::ranges::find(numbers, here.leg->number) - numbers.begin();
        // Finds the first place of the current leg, and goes one on when the part is past the
        // middle. With numbers 0, 1, 1, 2 and leg 1 at 0.7, that is 1 + 1 = 2, the place "100%".
        return static_cast<size_t>(start) + (hasTravel(*here.leg) && here.fraction > 0.5f ? 1 : 0);
    };
    return piece;
}

Piece pullOf(Trigger& trigger) {
    Piece piece{trigger.object->name,
                &trigger,
                {},
                [&trigger] { return static_cast<size_t>(trigger.state); },
                Piece::inState};
    // The trigger's state serves as the index above, so the places have to be added in the order
    // of its values: released, then pulled.
    for (const Trigger::State state : {Trigger::released, Trigger::pulled}) {
        const Leg& leg = *trigger.way().at(state);
        piece.places.push_back({leg.name, [&trigger, &leg, isPulled = state == Trigger::pulled] {
                                    const bool slides = leg.turns == Leg::none;
                                    // A leg that slides is pulled at 1 and released at 0; on one
                                    // that turns it is the other way round, pulled at 0 and
                                    // released at 1.
                                    put(trigger, leg, isPulled == slides ? 1 : 0);
                                    trigger.triggeredPercent = isPulled ? 1 : 0;
                                    // This comes after put(), which sets touchedDown back to what
                                    // it was before the call.
                                    trigger.touchedDown = isPulled;
                                }});
    }
    return piece;
}

// What is written into a field: of these values, by their names.
template <class Value>
Piece fieldOf(DetailController* part, Value& field, const std::vector<std::pair<const char*, Value>>& values,
              Piece::Kind kind = Piece::other) {
    // Without a part the name stays empty, and the caller has to fill it in.
    Piece piece{part ? part->object->name : "", part, {}, {}, kind};
    for (const auto& [name, value] : values)
        piece.places.push_back({name, [&field, value = value] { field = value; }});
    piece.now = [&field, values] {
        const auto found = std::ranges::find(values, field, &std::pair<const char*, Value>::second);
        // A value that isn't in the list counts as the last one. So a tube with ammo_size 5, of
        // the values 0 and 1, is "loaded".
        return static_cast<size_t>(std::min(found, values.end() - 1) - values.begin());
    };
    return piece;
}

}  // namespace

// Puts a part at a fraction of the way along one of its legs. The leg is taken first, if the part
// isn't on it in that leg's state already, and only then is the place on it set.
void put(DetailController& part, const Leg& leg, float fraction) {
    Legs& legs = part.way();
    const bool wasHeld = std::exchange(part.touchedDown, true);  // else it looks for room on the table
    // Some change their state by themselves, and stay on their leg.
    if (legs.current().number != leg.number || part.standing() != leg.state) legs.take(leg.number);
    legs.begin(leg.number, fraction);
    part.touchedDown = wasHeld;
}

// The first chain gives a part at most one main piece. Types with a state of their own come before
// the general case, so they are described by that state and not by their legs; a part with a
// single leg and no travel gets none there. The checks after it stand alone, and each may add a
// further piece to the same part.
std::vector<Piece> piecesOf(DetailController& part) {
    std::vector<Piece> pieces;
    const Legs& legs = part.way();
    if (auto* bullet = dynamic_cast<BulletFired*>(&part)) {
        pieces.push_back(
            fieldOf<int>(&part, bullet->FireCount, {{"unfired", 0}, {"fired", 1}}, Piece::inState));
    } else if (auto* cartridge = dynamic_cast<BulletEmmiter*>(&part)) {
        pieces.push_back(fieldOf<int>(&part, cartridge->state,
                                      {{"on the magazine", BulletEmmiter::magazin},
                                       {"in the chamber", BulletEmmiter::zatvor},
                                       {"gone", BulletEmmiter::emmited}},
                                      Piece::inState));
    } else if (auto* tube = dynamic_cast<TubeMagazine*>(&part)) {
        pieces.push_back(fieldOf<int>(&part, tube->ammo_size, {{"empty", 0}, {"loaded", 1}}, Piece::inState));
    } else if (auto* trigger = dynamic_cast<Trigger*>(&part)) {
        pieces.push_back(pullOf(*trigger));
    } else if (legs.all().size() > 1 || (!legs.isEmpty() && hasTravel(legs.current()))) {
        pieces.push_back(legsOf(part));
    }
    if (auto* striker = dynamic_cast<Striker*>(&part))
        pieces.push_back(fieldOf<bool>(&part, striker->isCocked, {{"down", false}, {"cocked", true}}));
    // The flag is passed on by reference, so the piece writes into the part's own field and still
    // works after this helper is gone.
    const auto addDriven = [&](bool& isDriven) {
        pieces.push_back(fieldOf<bool>(&part, isDriven, {{"still", false}, {"driven by a shot", true}}));
    };
    if (auto* slide = dynamic_cast<Slide*>(&part)) addDriven(slide->isFireback);
    if (auto* barrel = dynamic_cast<RecoilingBarrel*>(&part)) addDriven(barrel->isFireback);
    if (auto* piston = dynamic_cast<GasPiston*>(&part)) addDriven(piston->isOnFire);
    if (part.object->scene().findOne<GameController>()->isForFingers(part))
        pieces.push_back(fieldOf<bool>(&part, part.touchedDown, {{"let go", false}, {"in hand", true}}));
    return pieces;
}

Piece sideOf(GameController& game) {
    Piece piece =
        fieldOf<bool>(nullptr, game.rootDetail->isFlipped, {{"upright", false}, {"turned over", true}});
    piece.name = "the weapon";
    return piece;
}

Piece modeOf(GameController& game) {
    Piece piece =
        fieldOf<GameController::GameMode>(nullptr, game.gameMode,
                                          {{"attaching", GameController::attaching},
                                           {"detaching", GameController::detaching},
                                           {"detaching first", GameController::detaching_attaching1},
                                           {"attaching after that", GameController::detaching_attaching2},
                                           {"free firing", GameController::firing}});
    piece.name = "a game of";
    return piece;
}

// Copies the part's place, parent and local pose now, and returns a function that brings them
// back. For no part that function does nothing.
std::function<void()> remember(DetailController* part) {
    if (!part) return [] {};
    Object& object = *part->object;
    const Legs::Place place = part->way().isEmpty() ? Legs::Place{nullptr, 0} : part->way().place();
    return [=, &object, parent = object.parent(), position = object.localPosition(),
            angles = object.localEuler(), wasHeld = part->touchedDown] {
        part->touchedDown = wasHeld;
        // A part without legs has no leg to go back to. For the others this comes before the
        // parent and pose are written, so the saved values have the last word over whatever put()
        // changes. The parent goes first among them, as position and angles are relative to it.
        if (place.leg) put(*part, *place.leg, place.fraction);
        object.setParent(parent);
        object.setLocalPosition(position);
        object.setLocalEuler(angles);
    };
}
