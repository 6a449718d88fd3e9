/*
 * Works out, from how the weapon stands now, the one clip that a hand is shown next. next() serves
 * the wish to move a part first, then asks a row of methods in a fixed order, and the first clip
 * with moves in it wins; an empty clip means that there is nothing to show for that point.
 * Candidates go through firstFor(), which puts in front what the detour finds in their way, and
 * isTried() drops what was done in vain, so that the row can go on. The wish, the detour's memory
 * and a running reassembly last from call to call. leadTo(), noteTried(), noteDone() and
 * hasFired() change them, but so does next() itself: asking it has effects.
 */
#include "core/game/firing_plan.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "core/game/clip_progress.h"
#include "core/game/game_controller.h"
#include "core/game/in_words.h"
#include "core/game/moves.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"

namespace {

// It keeps the weapon from firing.
bool isOnSafeNow(const DetailController& part) {
    // The way may be empty, and then there is no current leg to ask, so that is tested first.
    return !part.way().isEmpty() && part.way().current().isSafe;
}

// To the nearest place at which it doesn't. A lever is turned there, not taken off.
ClipMove moveOffSafe(DetailController& part) {
    // Takes the first transition, in their listed order, that leaves the current leg for one that
    // isn't safe and has the same turns. The way must not be empty: callers ask isOnSafeNow()
    // before.
    const Legs& legs = part.way();
    const auto next = std::ranges::find_if(legs.transitions(), [&](const Transition& transition) {
        const Leg& there = *legs.at(transition.to);
        return transition.from == legs.current().number && !there.isSafe &&
               there.turns == legs.current().turns;
    });
    // Where no such transition leads on, the lever is sent to its first leg.
    return {.part = &part, .leg = next == legs.transitions().end() ? legs.first() : next->to};
}

// A spring takes it away from there again.
bool isCatch(const ClipMove& move) {
    // Follows the part from the far end of the move's leg (fraction 1) to where it comes to rest.
    // If that is on another leg, it doesn't stay where it was pressed; an empty way to rest means
    // that it does.
    const Legs& legs = move.part->way();
    const std::vector<Legs::Place> onwards = legs.wayToRest({legs.at(move.leg), 1});
    return !onwards.empty() && onwards.back().leg->number != move.leg;
}

// What is to be done yet of a clip that opens the weapon. A catch is pressed only for what comes after it.
TutorClip leftOf(TutorClip clip) {
    // Walks from the last move to the first, since a catch is judged by the move after it, which
    // must have been decided before. For a catch and then a slide: if the slide has yet to move,
    // it is kept, and so is the catch. If the slide is there already, the catch goes too, though
    // it has sprung back and looks undone.
    std::vector<ClipMove> left;
    for (auto move = clip.moves.rbegin(); move != clip.moves.rend(); ++move) {
        const bool isFreeing = move != clip.moves.rbegin() && isCatch(*move);
        // In a reverse walk move - 1 is the move that follows in the clip. It is at the front of
        // what is left only if it was kept just now.
        const bool isNeeded =
            isFreeing ? !left.empty() && left.front() == *(move - 1) : !ClipProgress::isAboutThere(*move);
        if (isNeeded) left.insert(left.begin(), *move);
    }
    clip.moves = left;
    return clip;
}

// What that part has to do with the one that was tried, where nothing is in its way.
std::string toldOfDirect(const DetailController& tried, const DetailController& part) {
    if (&part == &tried) return "; it goes this way";
    if (tried.isTrigger()) return "; it fires only after this";
    return part.object->isPartOf(*tried.object) ? "; that itself stays, but this comes off it"
                                                : "; it gives way only after this";
}

// What that clip opens stands open, though not as wide: a barrel falls open only so far by itself.
bool isStillOpen(const TutorClip& opening) {
    // Compares only the number of the leg, not how far along it the part is. An opening that ends
    // on the first leg never counts, as the number alone couldn't tell open from shut there.
    const ClipMove* last = opening.moves.empty() ? nullptr : &opening.moves.back();
    return last && last->leg != last->part->way().first() && last->part->way().current().number == last->leg;
}

// No move gives a clip without moves, so a caller can pass on an optional move unchecked and have
// it read as nothing to do.
TutorClip alone(const std::optional<ClipMove>& move, const std::string& why = "") {
    return move ? TutorClip{"", {*move}, {}, why} : TutorClip();
}

// The new reason goes in front, so reasons read from the outside in: next() puts told() before
// what the single method has found.
TutorClip because(const std::string& why, TutorClip clip) {
    clip.why = why + clip.why;
    return clip;
}

// The first thing that it asks for and isn't so yet.
TutorClip firstOf(const TutorClip& clip) {
    // An action counts as done only when all its moves are there now; with one of two still open,
    // the whole action is returned. When all are done the result has no moves.
    const std::vector<TutorClip> all = clip.actions();
    const auto first = std::ranges::find_if_not(
        all, [](const TutorClip& one) { return std::ranges::all_of(one.moves, ClipProgress::isThereNow); });
    return first == all.end() ? TutorClip() : *first;
}

// The move has to point at an element, not at the end, since the search starts one after it.
bool isLastOfItsPart(const std::vector<ClipMove>& moves, std::vector<ClipMove>::const_iterator move) {
    return std::find_if(move + 1, moves.end(),
                        [&](const ClipMove& later) { return later.part == move->part; }) == moves.end();
}

// An open bolt only has to go forward; what holds a slide open lets it go as that is drawn on a little.
void leaveOutDone(std::vector<ClipMove>& moves) {
    // With a slide drawn to 1 and then let go to 0, and standing at about 1 now, the first move is
    // erased and the second stays. If the drawn move is the last for its part, it stays but is
    // pressed. Whether it is the last has to be known before the erasing, which also gives the
    // iterator to go on with.
    for (auto move = moves.begin(); move != moves.end();) {
        const bool isDrawn = move->fraction > 0.5f && ClipProgress::isAboutThere(*move);
        const bool isLast = isLastOfItsPart(moves, move);
        move->isPressed |= isDrawn && isLast;
        move = isDrawn && !isLast ? moves.erase(move) : move + 1;
    }
}

// A weapon that is loaded and cocked need not be drawn again: what is left to do with it.
void leaveOutDrawing(std::vector<ClipMove>& moves) {
    // Of each part only the last move can stay, if it ends in the nearer half of its leg and isn't
    // done yet. A bolt that goes to 1 and then to 0 keeps only the 0, and if it is at 0 already,
    // nothing. Moves of what sets the fire stay in any case.
    std::vector<ClipMove> left;
    for (auto move = moves.begin(); move != moves.end(); ++move) {
        const bool isNeeded =
            isLastOfItsPart(moves, move) && move->fraction < 0.5f && !ClipProgress::isThereNow(*move);
        if (isNeeded || setsFire(*move->part)) left.push_back(*move);
    }
    moves = left;
}

// It goes on where it stands open, and would slam home from there.
bool goesOnOpen(const ClipMove& home) {
    // Looks along the whole way from where the part is now: it is enough that one place on the
    // first leg lies more than a tenth along.
    constexpr float kOpen = 0.1f;  // of its way
    const Legs& legs = home.part->way();
    return std::ranges::any_of(legs.wayTo(legs.place(), home.leg, home.fraction), [&](Legs::Place place) {
        return place.leg->number == legs.first() && place.fraction > kOpen;
    });
}

// Asks the conditions anew at each call, and no conditions at all count as fulfilled.
bool isAllSo(const std::vector<Condition>& conditions) {
    return std::ranges::all_of(conditions, [](const Condition& holds) { return holds(); });
}

}  // namespace

// The count is stored at each call, also when the wish is then refused. Say cartridges were asked
// for at 3, and the trigger is pulled at 5: the count has changed, so filling goes on. Pulled once
// more at 5, nothing was added in between, and the shot is taken as the wish.
void FiringPlan::leadTo(const Wish& its) {
    // That comes after them, unless it is wanted once more with those that are in.
    const int before = std::exchange(countWhenAsked, supply.count());
    const bool hasEnough = !supply.isSpent() && countWhenAsked == before;
    if (its.aim == aShot && wish.aim == cartridges && !hasEnough) return;
    wish = its;
    // Kept for wayToFire(), which compares it with what the sears hold later: if that is the same,
    // nothing has been cocked since.
    if (wish.aim == anotherRound) heldInVain = held();
}

// The list follows the order of game.details, so that two of them can be compared as a whole. The
// notch belongs to it, as a part may be held by another one than before.
std::vector<std::pair<const DetailController*, int>> FiringPlan::held() const {
    std::vector<std::pair<const DetailController*, int>> all;
    for (const DetailController* part : game.details)
        if (part->isHeldBySear()) all.emplace_back(part, part->standing());
    return all;
}

// Measured against all that is wanted to fire, not against needed(), so a part the weapon has
// fired without counts here as well. Putting a part on ends only a wish to move one; taking one
// off ends any wish.
void FiringPlan::noteOwnWay(const DetailController& part, bool isPutOn) {
    // A slide is pushed to and fro.
    const bool isOutOfPlace = !part.isWorked() && isAmiss(part, game.wantedToFire());
    const bool isTakenOff = !isPutOn && (isLoose(part) || isOutOfPlace);
    if (isTakenOff || wish.aim == aMove) wish.aim = nothing;
}

void FiringPlan::hasFired() {
    wish.aim = nothing;
    // What was in vain before the shot may help after it, so the detour starts afresh.
    detour.forget();
    // The round that was in the chamber goes off without much; the next one tells what can be done without.
    const std::vector<const DetailController*> before = std::exchange(missingAtShot, missing());
    // Only parts missing at this shot and at the one before are done without. If a stock is
    // missing at the first shot, the list stays empty; if it is still missing at the second, it is
    // in. If it is back on at the third, it drops out again.
    doneWithout.clear();
    std::ranges::copy_if(missingAtShot, std::back_inserter(doneWithout),
                         [&](const auto* part) { return std::ranges::count(before, part) > 0; });
}

// Conditions that look at no part are passed over, so the list holds no null pointers.
std::vector<const DetailController*> FiringPlan::missing() const {
    std::vector<const DetailController*> all;
    for (const Condition& one : game.wantedToFire())
        if (one.looksAt() && !one()) all.push_back(one.looksAt());
    return all;
}

// Since doneWithout holds no null, a condition that looks at no part can't be erased here, and is
// always asked for.
std::vector<Condition> FiringPlan::needed() const {
    std::vector<Condition> all = game.wantedToFire();
    std::erase_if(all,
                  [&](const Condition& one) { return std::ranges::count(doneWithout, one.looksAt()) > 0; });
    return all;
}

void FiringPlan::noteDone(const TutorClip& shown) {
    // Once something shown has been done, the round in the chamber is no longer held to be dead,
    // and the plain way to a shot applies.
    if (wish.aim == anotherRound) wish.aim = aShot;
    // A catch may be back already that a hand has pressed.
    const bool isMoved = wish.aim == aMove && !wish.move.onto && shown.moves.back() == wish.move;
    if (isMoved) wish.aim = nothing;
    if (reassembly) reassembly->hasDone(shown);
}

std::string FiringPlan::told() const {
    // Without a part that was tried only the cartridges can have led here; all below relies on
    // that pointer.
    if (!wish.tried) return supply.isSpent() ? "no cartridge is left" : "a hand reaches for the cartridges";
    const std::string part = inEnglish(*wish.tried);
    // Named only where the move is of another part than the one tried, or the sentence would tell
    // the same thing twice.
    const std::string first = wish.move.part && wish.move.part != wish.tried
                                  ? ", for which one has to " + inEnglish(wish.move)
                                  : "";
    return wish.tried->isTrigger() ? part + " was pulled in vain, so a shot is wanted"
           : wish.aim == aMove     ? "a hand couldn't move " + part + first
                                   : "a hand was at " + part + " in vain: perhaps a shot is wanted";
}

// Where a wish to move a part is still open this returns at once, even with an empty clip when no
// way is known, and the wish stays. Once it is fulfilled, the row below is asked only if the move
// filled something, as that leads on to a shot.
TutorClip FiringPlan::next() {
    if (wish.aim == aMove) {
        const ClipMove& move = wish.move;
        // Filling is repeated with the same move, so its place tells nothing: it is done when no
        // more fits in.
        const bool isThere = move.onto ? !Supply::hasRoom(*move.part) : ClipProgress::isAboutThere(move);
        if (!isThere) {
            TutorClip way = wayTo(move);
            if (way.moves.empty() && move.onto) way = alone(move);
            // Without a reason, or with the wished move as the only one, nothing else comes first,
            // and the words say how that part bears on the one tried.
            const bool isDirect = way.why.empty() || (way.moves.size() == 1 && way.moves.front() == move);
            if (isDirect && wish.tried) way.why = toldOfDirect(*wish.tried, *move.part);
            return because(told(), way);
        }
        wish.aim = move.onto ? aShot : nothing;
    }
    if (wish.aim == nothing) return {};
    // This sticks: after some cartridges are in, the wish is still for cartridges, so that
    // toFill() goes on until leadTo() or the end of the row changes it.
    if (wish.aim == aShot && supply.isSpent()) wish.aim = cartridges;
    // The order is the rule. What stops a loaded and cocked weapon from firing comes before
    // missing parts, and those before filling, feeding, closing and cocking. toPutTogether() and
    // some later ones change what is remembered, so they must not be asked before the earlier ones
    // have nothing to tell.
    for (const auto tell : {&FiringPlan::toFillLoose, &FiringPlan::toFreeBolt, &FiringPlan::toFreeTrigger,
                            &FiringPlan::toPushHome, &FiringPlan::toPutTogether, &FiringPlan::toFill,
                            &FiringPlan::toFeed, &FiringPlan::toClose, &FiringPlan::toCock})
        if (const TutorClip clip = (this->*tell)(); !clip.moves.empty()) return because(told(), clip);
    // Nothing is left to do, so the wish ends, and further calls return at once until leadTo()
    // sets a new one.
    wish.aim = nothing;
    return {};
}

std::optional<ClipMove> FiringPlan::nextOff() const {
    // Only the last move of a clip tells what it takes off or opens. One that ends on the first
    // leg does neither and is skipped, as are the trigger and what feeds the weapon.
    for (const TutorClip& clip : game.tutor_animation->detachingClips()) {
        const ClipMove& last = clip.moves.back();
        const Legs& legs = last.part->way();
        const bool isLeft = !isLoose(*last.part) && legs.current().number != last.leg;
        const bool opensIt = !last.part->isTrigger() && !Supply::isFood(*last.part);
        if (isLeft && last.leg != legs.first() && opensIt) return last;
    }
    return std::nullopt;
}

TutorClip FiringPlan::wayTo(const ClipMove& move) const {
    // alone() gives one move here, so firstFor() can't return an empty clip, and its front may be
    // read.
    const TutorClip next = firstFor(alone(move), Detour::movesAnything);
    // Known means that something else was found to come first, or that nothing hinders the move
    // itself. If the move comes back though it is hindered, the rules have no answer.
    const bool isKnown = next.moves.front() != move || detour.hindrancesTo(move) == 0;
    if (isKnown && !isTried(next)) return next;
    // No rule tells what would help, but the tutorial shows how it comes off: unloaded, where it may fire.
    const auto isIt = [&](const ClipMove& one) {
        return one.part == move.part && one.leg == move.leg && one.fraction == move.fraction;
    };
    for (TutorClip clip : game.tutor_animation->detachingClips()) {
        // The clip is a copy, as it is cut off after the wished move. If only that move were left,
        // nothing before it would help, so the full clip up to it is taken, with its catch. Clips
        // that don't hold the move are of use only to unload.
        const auto its = std::ranges::find_if(clip.moves, isIt);
        const bool isLast = its != clip.moves.end();
        if (isLast) clip.moves.erase(its + 1, clip.moves.end());
        TutorClip left = ClipProgress::leftToEnd(clip);
        if (isLast && left.moves.size() == 1) left = clip;  // a catch has to be pressed anew
        const bool helps = isLast ? left.moves.size() > 1 : supply.hasRound() && !left.moves.empty();
        if (helps)
            return firstFor(
                because("; one can " + inEnglish(move) + " only after some other steps, and this is the next",
                        left),
                Detour::movesAnything);
        // What the tutorial takes off after this part can't be what has to come before it.
        if (isLast) break;
    }
    return {};
}

TutorClip FiringPlan::firstFor(const TutorClip& action, Detour::Freedom freedom) const {
    // An empty action goes back as it is, with its reason, so the methods can pass on their result
    // unchecked.
    if (action.moves.empty()) return action;
    // What is only held for it comes of itself.
    const auto goal = std::ranges::find_if_not(action.moves, &ClipMove::isHeld);
    // With a held catch and then a slide, the slide is the goal that the detour clears the way
    // for. If all moves are held, the first one is.
    const TutorClip first = detour.before(goal == action.moves.end() ? action.moves.front() : *goal, freedom);
    if (first.moves.empty()) return action;
    // The moves are only what comes first; the wished action itself returns in a later call, when
    // its way is free.
    return {"", first.moves, {}, action.why + first.why};
}

bool FiringPlan::isTried(const TutorClip& clip) const {
    // The first move stands for the whole clip, as noteTried() remembers just that one.
    return !clip.moves.empty() && detour.wasInVain(clip.moves.front());
}

TutorClip FiringPlan::toFillLoose() {
    // Only for an empty supply: with a cartridge left anywhere it counts, toFill() and toFeed()
    // decide.
    const auto next = wish.aim == cartridges && supply.isSpent() ? supply.nextToFill() : std::nullopt;
    return next && next->onto && isLoose(*next->part)
               ? firstFor(alone(next, "; it is empty, and filled there"))
               : TutorClip();
}

TutorClip FiringPlan::toFreeBolt() {
    for (DetailController* part : game.details) {
        if (!part->keepsBoltOpen()) continue;
        // Pushing the cartridges down makes sense only when no needed part is missing; otherwise,
        // or when nothing can be pushed, the part itself comes out.
        const std::optional<ClipMove> push = isAllSo(needed()) ? part->nextToFill() : std::nullopt;
        const std::string why = "; " + inEnglish(*part) + " keeps the bolt open";
        const TutorClip next = firstFor(alone(push ? push : moveOff(*part), why), Detour::movesAnything);
        // The first part that keeps the bolt open settles it. If its step was in vain, the result
        // is empty and next() goes on with the row.
        return isTried(next) ? TutorClip() : next;
    }
    return {};
}

TutorClip FiringPlan::toFreeTrigger() {
    // A weapon that isn't ready, or with nothing held by a sear, couldn't fire on the pull anyway.
    if (!supply.isReady() || held().empty()) return {};
    for (DetailController* part : game.details) {
        const TutorClip off =
            isOnSafeNow(*part)
                ? firstFor(alone(moveOffSafe(*part), "; the weapon is on safe"), Detour::movesAnything)
                : TutorClip();
        if (!off.moves.empty() && !isTried(off)) return off;
    }
    // A wish without a tried part ends here, before its pointer is read. The search also yields
    // the pointer that can be changed through, which a move needs.
    const auto tried = std::ranges::find(game.details, wish.tried);
    if (tried == game.details.end() || !wish.tried->isTrigger()) return {};
    const ClipMove pull{.part = *tried, .leg = Trigger::pulled};
    // Without a hindrance there is nothing to put before the pull, and the pull itself isn't
    // shown.
    const TutorClip first =
        detour.hindrancesTo(pull) > 0 ? detour.before(pull, Detour::movesAnything) : TutorClip();
    return first.moves.empty() || isTried(first) ? TutorClip() : first;
}

TutorClip FiringPlan::toPushHome() {
    const auto home = supply.isReady() ? std::nullopt : supply.halfOut();
    const TutorClip next =
        home ? firstFor(alone(home, "; it hangs half out"), Detour::movesAnything) : TutorClip();
    return isTried(next) ? TutorClip() : next;
}

// Goes from the cheapest answer to the longest: a running reassembly or the nearest part home,
// then a safety that may block, then the nearest part with a fresh memory, and at last a full
// reassembly, which is kept until the weapon is whole.
TutorClip FiringPlan::toPutTogether() {
    const std::vector<Condition> wanted = needed();
    const bool wasWhole = std::exchange(isWhole, isAllSo(wanted));
    // Coming together or apart changes what can be moved, so earlier failures no longer count,
    // whichever way it went.
    if (isWhole != wasWhole) detour.forget();
    if (isWhole) {
        reassembly.reset();
        return {};
    }
    const auto isInVain = [&](const TutorClip& clip) {
        return clip.moves.empty() || isTried(clip) || detour.hindrancesTo(clip.moves.front()) > 0;
    };
    // May be called only while there is a reassembly: after the test for one, or after emplace().
    const auto inOrder = [&] { return firstFor(reassembly->next(), Detour::movesAnything); };
    const TutorClip next = reassembly ? inOrder() : nearestHome(wanted);
    // Steps of a reassembly are dropped only when tried, as it has its own order; a nearest part
    // must also have its way free.
    if (reassembly ? !isTried(next) : !isInVain(next)) return reassembly ? next : unloadedFirst(next);
    // It may be in the way only while a hand still holds what it has just put on.
    if (game.mtCtrl->touchedDetail_1 && !next.moves.empty()) return next;
    // What it holds may be all that stands in the way.
    for (DetailController* part : game.details) {
        const TutorClip off =
            isOnSafeNow(*part) ? alone(moveOffSafe(*part), "; the safety may hold a part that is in the way")
                               : TutorClip();
        if (!isInVain(off)) return off;
    }
    // Round and round: somebody may have put on in between what is in the way now, or taken that off.
    if (reassembly) {
        // The memory has to go first, or nearestHome() and the test after it would still turn down
        // the same steps.
        detour.forget();
        reassembly.reset();
        const TutorClip nearest = nearestHome(wanted);
        if (!isInVain(nearest)) return unloadedFirst(nearest);
    }
    reassembly.emplace(game);
    return inOrder();
}

TutorClip FiringPlan::unloadedFirst(const TutorClip& next) const {
    // Needs a clip with moves; callers have sorted out empty ones with isInVain().
    const ClipMove& first = next.moves.front();
    Breech* bolt = game.BulletEmmiterObj ? game.BulletEmmiterObj->slide : nullptr;
    const bool isShooting =
        bolt && bolt->waitsOpen() && first.part == &bolt->part() && isLoose(*first.part) && goesOnOpen(first);
    // Only two kinds of step are dangerous with a magazine in: a loose open bolt that runs home,
    // and a part that comes loose. Any other step goes on as it is.
    if (!isShooting && !first.part->way().at(first.leg)->isLoose) return next;
    for (DetailController* part : game.details) {
        const CartridgeSource* magazine = part->supply();
        if (!magazine || !magazine->isChangedWhole() || !magazine->isInPlace() || magazine->isEmpty())
            continue;
        const std::optional<ClipMove> out = moveOff(*part);
        // The magazine is put first only if nothing hinders its way out; if none can come out, the
        // step stays as it was.
        if (out && detour.hindrancesTo(*out) == 0)
            return alone(out, next.why + "; and a loaded weapon could fire meanwhile");
    }
    return next;
}

TutorClip FiringPlan::nearestHome(const std::vector<Condition>& needed) const {
    const auto isMissing = [&](const ClipMove& move) {
        return isLoose(*move.part) && isAmiss(*move.part, needed);
    };
    // What lies loose goes on in the order in which the weapon is put together.
    for (const TutorClip& step : game.tutor_animation->attachingClips()) {
        // Takes a part that is both loose and amiss, so a loose spare that no condition asks for
        // is passed by.
        const auto move = std::ranges::find_if(step.moves, isMissing);
        if (move != step.moves.end())
            return firstFor(
                alone(whereItFits(*move, needed), "; " + inEnglish(*move->part) + " isn't in its place"),
                Detour::movesAnything);
    }
    // Nothing loose is missing, so what is still on but out of place is moved on. Its reason is
    // replaced only if that part itself is amiss; otherwise it is just in the way.
    TutorClip next = detour.toEndStep();
    if (!next.moves.empty() && isAmiss(*next.moves.front().part, needed))
        next.why = "; " + inEnglish(*next.moves.front().part) + " isn't in its place";
    return next;
}

ClipMove FiringPlan::whereItFits(const ClipMove& home, const std::vector<Condition>& needed) const {
    // The place from the tutorial is preferred, and is also the answer when no other one will do.
    if (detour.hindrancesTo(home) == 0) return home;
    const Legs& legs = home.part->way();
    for (const Transition& transition : legs.transitions()) {
        const ClipMove other{.part = home.part, .leg = transition.to};
        if (transition.from != legs.current().number || detour.hindrancesTo(other) > 0) continue;
        // Must stay alive while isAmiss() is asked, which then judges the part as if it were on
        // that leg already.
        const Foretold there(*home.part, {legs.at(transition.to), 0});
        if (!isAmiss(*home.part, needed)) return other;
    }
    return home;
}

TutorClip FiringPlan::toFill() {
    // Once the supply is ready this has nothing more to tell, even if more would fit in.
    if (wish.aim != cartridges || supply.isReady()) return {};
    const auto next = supply.nextToFill();
    const TutorClip open = because("; no cartridge is left, and for new ones the weapon has to stand open",
                                   leftOf(game.tutor_animation->clipToOpen()));
    // Only once old cases have been thrown out new cartridges may lie ready.
    if (!next) return supply.isSpent() ? firstFor(open) : TutorClip();
    // With some in, a weapon that has sunk back a little is still filled as it is, without asking
    // for it to be opened wide again for each cartridge.
    const bool isFilling = !supply.isSpent() && isStillOpen(game.tutor_animation->clipToOpen());
    if (open.moves.empty() || isFilling) {
        const TutorClip fill = firstFor(alone(
            next, supply.isSpent() ? "; no cartridge is left in it"
                                   : "; the weapon is filled before it fires, and more cartridges fit in"));
        if (!isTried(fill)) return fill;
        // Only drawn right back the bolt may throw out what it still holds.
        detour.forget();
        const TutorClip further = firstOf(game.tutor_animation->clipToOpen());
        return further.moves.empty() ? fill : further;
    }
    // Who closes it with some in it wants no more.
    return supply.isSpent() ? firstFor(open) : TutorClip();
}

TutorClip FiringPlan::toFeed() {
    if (supply.isReady()) return {};
    const TutorClip feed = firstFor(alone(supply.nextToFeed(), "; no loaded magazine is in"));
    // An empty feed also goes back here: nothing can be fed, and the row goes on.
    if (feed.moves.empty() || !isTried(feed)) return feed;
    // A bolt that is drawn back may make room for it.
    detour.forget();
    const TutorClip open = toCock();
    return open.moves.empty() ? feed : open;
}

TutorClip FiringPlan::toClose() {
    // When all is closed the clip has a reason but no moves, which next() takes as nothing to do.
    const TutorClip left = ClipProgress::leftToEnd(game.tutor_animation->clipToClose());
    return firstFor(because("; the weapon stands open", firstOf(left)));
}

// Shows just the first open action of the way to fire. The order of the reasons matters: a safety
// is named as such even if the weapon is also uncocked, and the chamber is spoken of only when the
// move doesn't cock.
TutorClip FiringPlan::toCock() {
    TutorClip next = firstOf(wayToFire());
    if (next.moves.empty()) return next;
    const ClipMove& move = next.moves.front();
    const Breech* bolt = game.BulletEmmiterObj ? game.BulletEmmiterObj->slide : nullptr;
    const bool isCocking = move.part->fallsFromSear() || (bolt && bolt->waitsOpen());
    next.why = isOnSafeNow(*move.part) ? "; the weapon is on safe"
               : isCocking             ? "; the weapon isn't cocked"
               : !supply.isChambered() ? "; no round is in the chamber, and this brings one there"
               : move.fraction > 0.5f && wish.aim == anotherRound
                   ? "; the round in the chamber hasn't fired"
                   : "; where it is it keeps the weapon from firing";
    return firstFor(next);
}

void FiringPlan::leaveOutUnlocking(std::vector<ClipMove>& moves) const {
    // Written with i + 1 because size() - 1 would wrap round for an empty list.
    for (size_t i = 0; i + 1 < moves.size(); ++i) {
        // Copies, not references: the erasing below shifts the elements while lock.part is still
        // compared.
        const ClipMove lock = moves[i], next = moves[i + 1];
        const auto back =
            std::ranges::find_if(moves.begin() + static_cast<std::ptrdiff_t>(i) + 1, moves.end(),
                                 [&](const ClipMove& later) { return later.part == lock.part; });
        // The lock stands now as it will at the end, so opening and shutting it would change
        // nothing. With latch open, slide, latch shut, and a slide that moves freely, only the
        // slide is left. It stops after one such lock, as the index no longer fits the shortened
        // list.
        const bool isLocked =
            back != moves.end() && next.part != lock.part && ClipProgress::isThereNow(*back);
        if (!isLocked || detour.hindrancesTo(next) > 0) continue;
        std::erase_if(moves, [&](const ClipMove& one) { return one.part == lock.part; });
        return;
    }
}

TutorClip FiringPlan::wayToFire() const {
    // The clip is narrowed by the state: levers that are off go out, and those on safe that it
    // lacks go to the front. Then a ready weapon gets only what closes it, one with a slide to let
    // go gets that push, and the rest get the drawing, without what is done.
    TutorClip clip = game.tutor_animation->clipToFire();
    // A lever that is off already need not stand just there.
    std::erase_if(clip.moves,
                  [](const ClipMove& move) { return setsFire(*move.part) && !isOnSafeNow(*move.part); });
    for (DetailController* part : game.details) {
        if (isOnSafeNow(*part) && std::ranges::count(clip.moves, part, &ClipMove::part) == 0)
            clip.moves.insert(clip.moves.begin(), moveOffSafe(*part));
    }
    leaveOutUnlocking(clip.moves);
    // A copy, since the full clip is still needed to draw again, or to load where no round is
    // before the bolt.
    TutorClip closing = clip;
    leaveOutDrawing(closing.moves);
    if (supply.isReady()) {
        // Cocked since then, it may fire.
        const bool isDead = wish.aim == anotherRound && supply.isChambered() && held() == heldInVain;
        // Drawn again only if nothing is left to close, or the hand would be told to throw out a
        // round that may still fire.
        return closing.moves.empty() && isDead ? clip : closing;
    }
    if (const auto letGo = toLetSlideGo(clip)) {
        // The push replaces the drawing but not the safety, which still has to go off before it.
        std::erase_if(clip.moves, [](const ClipMove& move) { return !setsFire(*move.part); });
        clip.moves.push_back(*letGo);
        return clip;
    }
    // With a round before it already the bolt only has to be closed.
    if (supply.hasRound() && !closing.moves.empty()) return closing;
    leaveOutDone(clip.moves);
    return clip;
}

std::optional<ClipMove> FiringPlan::toLetSlideGo(const TutorClip& drawing) const {
    // The clip may be empty, so that is tested before its last move is read.
    const bool isDrawnInVain = !drawing.moves.empty() && detour.wasInVain(drawing.moves.back());
    for (DetailController* part : game.details) {
        const SlideRest* stop = part->slideRest();
        const bool isFree = stop && part->object->layer() == Layer::touchable && stop->letsSlideGo();
        // Without a source to feed from, the slide would close on an empty chamber, so the stop is
        // left alone.
        if (!isFree || !game.BulletEmmiterObj->source()) continue;
        // Where it lies on the other side the slide is drawn on, as long as that helps.
        if (game.mtCtrl->isInReach(*part) || isDrawnInVain) return moveHome(*part);
    }
    return std::nullopt;
}

bool FiringPlan::isOnSafe() const {
    return std::ranges::any_of(game.details, [](const auto* part) { return isOnSafeNow(*part); });
}

bool FiringPlan::isTogether() const {
    // What closes the weapon may include a magazine to put in, and its absence is no missing part
    // here.
    const std::vector<ClipMove> fed = game.tutor_animation->clipToClose().moves;
    return std::ranges::all_of(needed(), [&](const Condition& one) {
        return one() || std::ranges::count(fed, one.looksAt(), &ClipMove::part) > 0;
    });
}

bool FiringPlan::works(const DetailController& part) const {
    // Asked first, as a selector counts even when the weapon is in pieces.
    if (setsFire(part)) return true;
    const TutorialAnimationController& told = *game.tutor_animation;
    const TutorClip clips[] = {told.clipToFire(), told.clipToOpen(), told.clipToClose()};
    const bool isMoved = std::ranges::any_of(clips, [&](const TutorClip& clip) {
        return std::ranges::count(clip.moves, &part, &ClipMove::part) > 0;
    });
    // A part counts if it is worked by nature or moves in one of the three clips, but not if it
    // feeds the weapon, and not while a needed part is missing.
    return (part.isWorked() || isMoved) && !Supply::isFood(part) && isTogether();
}
