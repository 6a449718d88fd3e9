#include "core/game/missteps.h"

#include <algorithm>

#include "core/game/firing_guide.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/loose_parts.h"

namespace {

void addOnce(std::vector<const DetailController*>& all, const DetailController* part) {
    if (part && std::ranges::count(all, part) == 0) all.push_back(part);
}

void addAll(Missteps::Told& told, const Missteps::Told& more) {
    for (const DetailController* part : more.tooEarly)
        addOnce(told.tooEarly, part);
    for (const DetailController* part : more.first)
        addOnce(told.first, part);
}

// The steps that were done in their turn, if as few as possible were not: their numbers grow with the time
// `doneAt`. Where it makes no difference the later steps are right, and the earlier ones come too late.
std::vector<int> inTurn(const std::vector<int>& doneAt) {
    const int count = static_cast<int>(doneAt.size());
    std::vector<std::vector<int>> endingOn(doneAt.size());
    std::vector<int> best;
    int most = 0, leftOut = 0;
    for (int step = 1; step < count; ++step) {
        const int time = doneAt[static_cast<size_t>(step)];
        if (time == 0) {
            ++leftOut;
            continue;
        }
        std::vector<int>& its = endingOn[static_cast<size_t>(step)];
        for (int before = 1; before < step; ++before) {
            const std::vector<int>& one = endingOn[static_cast<size_t>(before)];
            if (!one.empty() && doneAt[static_cast<size_t>(before)] < time && one.size() >= its.size())
                its = one;
        }
        its.push_back(step);
        const int right = static_cast<int>(its.size()) - leftOut;
        if (right < most) continue;
        most = right;
        best = its;
    }
    return best;
}

}  // namespace

void Missteps::forget() {
    latest = others = {};
}

void Missteps::note(int step) {
    const bool isDetaching = game.isDetachingGame();
    const std::vector<int>& doneAt = game.sequenceOf(isDetaching);
    const auto isDone = [](int time) { return time != 0; };
    latest = {};
    if (doneAt[static_cast<size_t>(step - 1)] == 0) {
        const auto leftOut = std::ranges::find(doneAt, 0) - doneAt.begin();
        addOnce(latest.tooEarly, moverOf(step, isDetaching));
        addOnce(latest.first, subjectOf(static_cast<int>(leftOut), isDetaching));
    } else if (std::any_of(doneAt.begin() + step + 1, doneAt.end(), isDone)) {
        addOnce(latest.first, subjectOf(step, isDetaching));
    } else {
        const std::optional<Told> spoilt = spoiltBy(step);
        latest = spoilt.value_or(Told());
        if (latest.isEmpty()) addOnce(latest.tooEarly, moverOf(step, isDetaching));
        if (spoilt) addAll(others, latest);
    }
}

std::optional<Missteps::Told> Missteps::spoiltBy(int step) const {
    const bool isDetaching = game.isDetachingGame();
    const Steps& steps = game.stepsOf(isDetaching);
    const std::vector<int>& doneAt = game.sequenceOf(isDetaching);
    Told byFollowers;  // what no hand moves goes along with other parts
    for (const Condition& wanted : steps.wantedIn(step)) {
        const DetailController* part = wanted.looksAt();
        if (!part || wanted()) continue;
        if (part == game.BulletFiredObj) {
            const auto* guide = game.object->scene().findOne<FiringGuide>();
            return Told{{guide ? guide->trigger : game.mtCtrl->lastHeld()}, {}};
        }
        int broughtBy = step;
        while (broughtBy > 0 && !steps.leftBy(broughtBy, *part))
            --broughtBy;
        if (doneAt[static_cast<size_t>(broughtBy)] == 0 && broughtBy < step) return std::nullopt;
        bool isFurtherOn = false;
        for (int later = step + 1; later <= steps.count(); ++later) {
            const Condition* left = steps.leftBy(later, *part);
            isFurtherOn |= left && (*left)();
        }
        const bool isForHands = !game.tutor_animation || game.tutor_animation->isForHands(*part);
        const Told told = isFurtherOn ? Told{{part}, {}} : Told{{}, {part}};
        if (isForHands || part == game.BulletEmmiterObj) return told;
        if (byFollowers.isEmpty()) byFollowers = told;
    }
    return byFollowers;
}

Missteps::Told Missteps::all() const {
    Told told;
    addFromOrder(true, told);
    addFromOrder(false, told);
    addAll(told, others);
    return told.isEmpty() ? latest : told;
}

void Missteps::addFromOrder(bool isDetaching, Told& told) const {
    const std::vector<int>& doneAt = game.sequenceOf(isDetaching);
    const std::vector<int> right = inTurn(doneAt);
    for (int step = 1; step < static_cast<int>(doneAt.size()); ++step) {
        if (std::ranges::count(right, step) > 0) continue;
        const int time = doneAt[static_cast<size_t>(step)];
        const bool isLeftBehind = std::ranges::any_of(right, [&](int other) {
            return other > step && (time == 0 || doneAt[static_cast<size_t>(other)] < time);
        });
        if (isLeftBehind) {
            addOnce(told.first, subjectOf(step, isDetaching));
        } else if (time != 0) {
            addOnce(told.tooEarly, moverOf(step, isDetaching));
        }
    }
}

const DetailController* Missteps::moverOf(int step, bool isDetaching) const {
    const Steps& steps = game.stepsOf(isDetaching);
    const TutorClip clip = game.tutor_animation
                               ? game.tutor_animation->clipsFor(isDetaching)[static_cast<size_t>(step - 1)]
                               : TutorClip();
    const auto isDoneBy = [&](const ClipMove& move) { return steps.isDoneBy(step, *move.part); };
    const auto its = std::ranges::find_if(clip.moves, isDoneBy);
    if (its != clip.moves.end()) {
        // Who takes off what lies over it has begun there.
        const auto isBegun = [&](const ClipMove& move) {
            return move.part->way().at(move.leg)->isLoose && liesLoose(*move.part);
        };
        const auto first = its->part->way().comesOff() ? std::find_if(clip.moves.begin(), its, isBegun) : its;
        return first->part;
    }
    if (!clip.moves.empty()) return clip.moves.back().part;
    const std::vector<const DetailController*> parts = steps.doneBy(step);
    return parts.empty() ? nullptr : parts.front();
}

const DetailController* Missteps::subjectOf(int step, bool isDetaching) const {
    const Steps& steps = game.stepsOf(isDetaching);
    const std::vector<const DetailController*> parts = steps.doneBy(step);
    if (parts.empty()) return moverOf(step, isDetaching);  // any of several would have done
    // Who lets the hammer down does that to see whether the chamber is empty.
    const FeedingEmmiter* cartridge = game.BulletEmmiterObj;
    const bool isClearing =
        isDetaching && cartridge && steps.leftBy(step, *cartridge) && !parts.front()->way().comesOff();
    return isClearing ? cartridge : parts.front();
}
