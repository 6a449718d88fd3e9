/*
 * Finds out which parts were moved too early and which should have gone first when a step was
 * wrong, and tells it for the latest misstep or for the whole game. note() asks the conditions of
 * the weapon as it lies now, so it has to run before the parts are put elsewhere; it keeps the
 * outcome as one Misstep. last() reads the newest of these, while all() looks, separately for
 * taking apart and putting together, for the least blame that explains them.
 */
#include "core/game/missteps.h"

#include <algorithm>

#include "core/game/firing_guide.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/loose_parts.h"

namespace {

bool isAmong(const DetailController* part, const Missteps::Parts& all) {
    return std::ranges::count(all, part) > 0;
}

// Keeps the order in which parts first came and drops nulls, so a caller may pass a mover that
// wasn't found.
void addOnce(Missteps::Parts& all, const Missteps::Parts& more) {
    for (const DetailController* part : more)
        if (part && !isAmong(part, all)) all.push_back(part);
}

}  // namespace

void Missteps::note(int step) {
    Misstep& its = missteps.emplace_back();
    its.isDetaching = game.isDetachingGame();
    its.mover = moverOf(step);
    const Steps& steps = game.stepsOf(its.isDetaching);
    const std::vector<int>& doneAt = game.sequenceOf(its.isDetaching);
    const auto isDone = [](int time) { return time != 0; };
    // Then that one was the wrong step.
    const bool isLate = std::any_of(doneAt.begin() + step + 1, doneAt.end(), isDone);
    std::map<int, Parts> missing;
    for (const Condition& wanted : steps.wantedIn(step)) {
        const DetailController* part = wanted.looksAt();
        if (!part || wanted()) continue;
        // A shot in the way has one cause, the trigger, so whatever was gathered before is dropped
        // and the other conditions aren't looked at.
        if (part == game.BulletFiredObj) {
            const auto* guide = game.object->scene().findOne<FiringGuide>();
            its.tooEarly.clear();
            addOnce(its.tooEarly, {guide ? guide->trigger : game.mtCtrl->lastHeld()});
            return;
        }
        // The latest step up to this one that leaves the part somewhere: if step 3 does and 4 and
        // 5 don't, a fault in step 5 is put down to step 3. It is 0 when there is none.
        int asked = step;
        while (asked > 0 && !steps.leftBy(asked, *part))
            --asked;
        // A part short of its place still has that step to do; one that is past it was moved too
        // early.
        if (!isFurtherOn(*part, wanted, asked, step)) {
            missing[asked].push_back(part);
        } else if (!isLate) {
            its.tooEarly.push_back(part);
        }
    }
    // Goes back over the steps left out just before this one and stops at the first that is done.
    // Entry 0 has to count as done, as nothing else ends the loop there.
    for (int before = step - 1; !isDone(doneAt[static_cast<size_t>(before)]); --before)
        addOnce(missing[before], missingFor(before));
    for (const auto& [before, parts] : missing)
        if (!parts.empty()) its.toDo[before] = firstOf(parts, before);
    leaveOutFollowers(its.tooEarly);
    // What only follows from an earlier one needs no words of its own.
    const bool isFirst = std::ranges::count(missteps, its.isDetaching, &Misstep::isDetaching) == 1;
    // With nothing else to blame, the part that was moved is named itself. This misstep is already
    // in the list, so a count of 1 means the first in its direction.
    if (its.toDo.empty() && its.tooEarly.empty() && isFirst) addOnce(its.tooEarly, {its.mover});
}

bool Missteps::isFurtherOn(const DetailController& part, const Condition& wanted, int asked, int step) const {
    const bool isDetaching = game.isDetachingGame();
    const Steps& steps = game.stepsOf(isDetaching);
    const Condition* before = asked > 0 ? steps.leftAfter(asked - 1, part) : nullptr;
    // It still lies as the step before left it, so it hasn't moved on at all.
    if (before && !before->isLifting() && (*before)()) return false;
    const bool hasBeenThere = asked < step && game.sequenceOf(isDetaching)[static_cast<size_t>(asked)] != 0;
    for (int later = step + 1; later <= steps.count(); ++later) {
        const Condition* left = steps.leftBy(later, part);
        if (!left) continue;
        if (left->isLifting()) return hasBeenThere;
        // The two conditions differ on whether the part may be at home, so it has to move between
        // them.
        const bool isToMove = left->allows(part, part.home()) != wanted.allows(part, part.home());
        if ((*left)() || (hasBeenThere && isToMove)) return true;
    }
    return false;
}

// Those parts of the step that aren't yet where it leaves them.
Missteps::Parts Missteps::missingFor(int step) const {
    const Steps& steps = game.stepsOf(game.isDetachingGame());
    Parts parts = steps.doneBy(step);
    if (parts.empty() && !steps.isDone(step)) return {moverOf(step)};  // any of several would do
    std::erase_if(parts, [&](const DetailController* part) { return (*steps.leftBy(step, *part))(); });
    return parts;
}

// Drops parts that hands don't move, as they only go along with others. If there are no others
// they all stay, so that a list with something in it never becomes empty.
void Missteps::leaveOutFollowers(Parts& parts) const {
    const auto isFollower = [this](const DetailController* part) {
        return part != game.BulletEmmiterObj && game.tutor_animation &&
               !game.tutor_animation->isForHands(*part);
    };
    if (!std::ranges::all_of(parts, isFollower)) std::erase_if(parts, isFollower);
}

// Takes the part whose move comes first in the step's clip and is still to be made. The list must
// not be empty, because its front is the answer when no move fits.
const DetailController* Missteps::firstOf(Parts parts, int step) const {
    leaveOutFollowers(parts);
    // A slide that is on comes home only with the pin that lies loose.
    const bool isAnyLoose =
        std::ranges::any_of(parts, [](const DetailController* part) { return liesLoose(*part); });
    const auto isNext = [&](const ClipMove& move) {
        const Legs& legs = move.part->way();
        if (!isAmong(move.part, parts) || legs.isEmpty() || legs.current().number == move.leg) return false;
        const bool isToComeHome = move.leg == legs.first() && !legs.current().isLoose;
        return !(isToComeHome && isAnyLoose);
    };
    const std::vector<ClipMove> moves = clipOf(step).moves;
    const auto next = std::ranges::find_if(moves, isNext);
    return next == moves.end() ? parts.front() : next->part;
}

TutorClip Missteps::clipOf(int step) const {
    if (!game.tutor_animation || step == 0) return {};
    // Steps count from 1 and clips from 0, so step 3 has clip 2. Step 0 is the start and has none.
    return game.tutor_animation->clipsFor(game.isDetachingGame())[static_cast<size_t>(step - 1)];
}

Missteps::Told Missteps::last() const {
    if (missteps.empty()) return {};
    const Misstep& its = missteps.back();
    Told told{its.tooEarly, {}};
    if (its.toDo.empty()) return told;
    // The map is sorted by step, so this is the earliest one left out. The mover is blamed as
    // well, unless it is the very part that has to go first.
    told.first = {its.toDo.begin()->second};
    if (!isAmong(its.mover, told.first)) addOnce(told.tooEarly, {its.mover});
    return told;
}

Missteps::Told Missteps::all() const {
    Told told;
    addLeast(true, told);
    addLeast(false, told);
    return told;
}

void Missteps::addLeast(bool isDetaching, Told& told) const {
    std::vector<const Misstep*> its;
    Blame surely;
    for (const Misstep& one : missteps) {
        if (one.isDetaching != isDetaching) continue;
        its.push_back(&one);
        addOnce(surely.tooEarly, one.tooEarly);
    }
    std::optional<Blame> best;
    // The first descent has no best to be measured against and runs to the end, so best is always
    // set afterwards, even without missteps.
    explain(its, 0, surely, best);
    addOnce(told.tooEarly, best->tooEarly);
    // The search gathers the steps in the order of the missteps; the parts are to be told in the
    // order of the steps.
    std::ranges::sort(best->late);
    for (const int step : best->late) {
        for (const Misstep* one : its) {
            const auto late = one->toDo.find(step);
            if (late == one->toDo.end() || isAmong(one->mover, best->tooEarly)) continue;
            // Who was too early may have been in the way of its own step.
            if (!isAmong(late->second, best->tooEarly)) addOnce(told.first, {late->second});
        }
    }
}

// Tries two explanations for each misstep: its left out steps were late, or its mover was early.
// Two missteps of one mover, with steps 2 and 3 to do, take both late steps or just that mover
// once, since the second is then skipped as explained. Lateness is tried first and an equal blame
// is cut off, so it wins a tie.
void Missteps::explain(const std::vector<const Misstep*>& all, size_t from, const Blame& blame,
                       std::optional<Blame>& best) {
    if (best && blame.size() >= best->size()) return;
    while (from < all.size() && (all[from]->toDo.empty() || isAmong(all[from]->mover, blame.tooEarly)))
        ++from;
    if (from == all.size()) {
        best = blame;
        return;
    }
    const Misstep& its = *all[from];
    Blame late = blame;
    for (const auto& [step, parts] : its.toDo)
        if (std::ranges::count(late.late, step) == 0) late.late.push_back(step);
    explain(all, from + 1, late, best);
    // Without a known mover only lateness can explain it.
    if (!its.mover) return;
    Blame early = blame;
    early.tooEarly.push_back(its.mover);
    explain(all, from + 1, early, best);
}

// The part whose move carries out the step, by its clip. If no move of the clip does, the last one
// counts, and without a clip the first part that the step names; null if there is none.
const DetailController* Missteps::moverOf(int step) const {
    const Steps& steps = game.stepsOf(game.isDetachingGame());
    const std::vector<ClipMove> moves = clipOf(step).moves;
    const auto isDoneBy = [&](const ClipMove& move) { return steps.isDoneBy(step, *move.part); };
    const auto its = std::ranges::find_if(moves, isDoneBy);
    if (its != moves.end()) {
        // Who takes off what lies over it has begun there.
        const auto isBegun = [&](const ClipMove& move) {
            return move.part->way().at(move.leg)->isLoose && liesLoose(*move.part);
        };
        // Only for a part that comes off: an earlier move in the clip whose part already lies
        // loose is then taken as the beginning of the step.
        const auto first = its->part->way().comesOff() ? std::find_if(moves.begin(), its, isBegun) : its;
        return first->part;
    }
    if (!moves.empty()) return moves.back().part;
    const Parts parts = steps.doneBy(step);
    return parts.empty() ? nullptr : parts.front();
}
