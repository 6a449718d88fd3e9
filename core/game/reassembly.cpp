/*
 * Leads a weapon back together in two passes over the tutorial's clips. The first cuts each clip
 * for taking apart down to what makes way for the first missing part; the second takes what is
 * left of those for putting together. next() hands out one clip at a time, and `step` goes on past
 * it when hasDone() gets that same clip, or when nothing of it is left to do.
 */
#include "core/game/reassembly.h"

#include <algorithm>

#include "core/game/clip_progress.h"
#include "core/game/game_controller.h"
#include "core/game/in_words.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/scene/scene.h"

bool isAmiss(const DetailController& part, const std::vector<Condition>& wanted) {
    return std::ranges::any_of(wanted,
                               [&](const Condition& one) { return one.looksAt() == &part && !one(); });
}

Reassembly::Reassembly(const GameController& itsGame)
    : game(itsGame),
      apart(game.tutor_animation->detachingClips()),
      together(game.tutor_animation->attachingClips()),
      needed(game.wantedToFire()) {
    for (const TutorClip& clip : together) {
        for (const ClipMove& move : clip.moves) {
            // A part that is moved again keeps its place but takes the later move: A, B, then A
            // again leaves the second A before B.
            const auto its = std::ranges::find(order, move.part, &ClipMove::part);
            its == order.end() ? order.push_back(move) : void(*its = move);
        }
    }
}

bool Reassembly::isMissing(const DetailController& part) const {
    // Loose parts count only if firing needs them and they are no supply. One that is on counts as
    // well if a condition for firing wants it elsewhere.
    return (liesLoose(part) && part.isNeededToFire() && !part.supply()) || isAmiss(part, needed);
}

std::vector<ClipMove>::const_iterator Reassembly::firstMissing() const {
    return std::ranges::find_if(order, [this](const ClipMove& move) { return isMissing(*move.part); });
}

bool Reassembly::makesWay(const ClipMove& off) const {
    const DetailController& part = *off.part;
    const auto its = std::ranges::find(order, &part, &ClipMove::part);
    // With nothing missing, firstMissing() is the end, so no move makes way and the first pass
    // yields nothing. The missing part itself doesn't make way either.
    if (its == order.end() || its <= firstMissing()) return false;
    // A lever or a lid is opened for it.
    return part.way().at(off.leg)->isLoose ? !liesLoose(part)
                                           : its->leg != off.leg && part.way().current().number != off.leg;
}

TutorClip Reassembly::neededOf(TutorClip clip) const {
    // Cut from the end only: of three moves of which just the second makes way, the first stays
    // too, as it may have to come before.
    while (!clip.moves.empty() && !makesWay(clip.moves.back()))
        clip.moves.pop_back();
    std::erase_if(clip.moves, [](const ClipMove& move) { return liesLoose(*move.part); });
    return clip;
}

TutorClip Reassembly::leftOf(size_t number) const {
    const auto isPutOnBefore = [&](const DetailController* part) {
        return std::any_of(together.begin(), together.begin() + static_cast<std::ptrdiff_t>(number),
                           [&](const TutorClip& earlier) {
                               return std::ranges::count(earlier.moves, part, &ClipMove::part) > 0;
                           });
    };
    const auto isOnBy = [&](const ClipMove& move) {
        const DetailController& part = *move.part;
        return part.way().comesOff() && !liesLoose(part) && !isMissing(part) && !isPutOnBefore(&part);
    };
    TutorClip clip = together[number];
    // The last move whose part is on already stays as the start of the clip, and such moves before
    // it go. With A and B on and C missing, B and C are left. `last` runs backwards, so
    // last.base() - 1 is the same move seen forwards.
    const auto last = std::find_if(clip.moves.rbegin(), clip.moves.rend(), isOnBy);
    if (last == clip.moves.rend()) return clip;
    clip.moves.erase(std::remove_if(clip.moves.begin(), last.base() - 1, isOnBy), last.base() - 1);
    return clip;
}

bool Reassembly::tells(const TutorClip& clip) {
    told = clip.moves.empty() ? clip : ClipProgress::leftToEnd(clip);
    if (told.moves.empty()) return false;
    // In the first pass a clip with moves has one that makes way, which takes a missing part, so
    // firstMissing() can be dereferenced here.
    told.why = isApart ? "; shorter ways didn't help, so all goes on again in the tutorial's order"
                       : "; shorter ways didn't help, so what was put on after " +
                             inEnglish(*firstMissing()->part) + " comes off for it";
    return true;
}

TutorClip Reassembly::next() {
    for (; !isApart && step < apart.size(); ++step) {
        if (tells(neededOf(apart[step]))) return told;
    }
    // Both passes count with `step`, so it starts anew between them. This happens once, as isApart
    // never goes back.
    if (!isApart) step = 0;
    isApart = true;
    for (; step < together.size(); ++step) {
        const auto isLeft = [this](const ClipMove& move) { return isMissing(*move.part); };
        if (std::ranges::any_of(together[step].moves, isLeft) && tells(leftOf(step))) return told;
    }
    return {};
}
