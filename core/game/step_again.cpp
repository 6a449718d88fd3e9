#include "core/game/step_again.h"

#include <algorithm>
#include <cmath>

#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/foretold.h"

int stepsBehind(const GameController& game) {
    const int again = game.tutor_animation ? game.tutor_animation->stepAgain() : 0;
    return again > 0 ? again - 1 : game.progress_step;
}

static bool moves(const TutorClip& clip, const DetailController& part) {
    return std::ranges::count(clip.moves, &part, &ClipMove::part) > 0;
}

void StepAgain::forget() {
    again = looks = inVain = 0;
    rest.clear();  // what the hand still holds has been moved by the step
    if (game.progress_step == 0) moved.clear();
    if (game.progress_step > 0) forgetMovesOf(game.progress_step);
}

void StepAgain::forgetMovesOf(int step) {
    const TutorClip done = clipOf(step);
    const Steps& steps = game.stepsOf(game.isDetachingGame());
    std::erase_if(moved, [&](const Moved& one) {
        // Of parts that go on together the clip moves one; a hand may have taken the other.
        if (steps.isDoneBy(step, *one.part)) return true;
        const auto isThere = [&](const ClipMove& move) {
            return move.part == one.part && move.leg == one.part->way().current().number;
        };
        return std::ranges::any_of(done.moves, isThere);
    });
}

void StepAgain::watchHands() {
    const DetailController* held[] = {game.mtCtrl->touchedDetail_1, game.mtCtrl->touchedDetail_2};
    constexpr int kSettled = 3;  // looks: a lever that clicks over is out of the hand for a moment
    const bool isFree = !held[0] && !held[1];
    looksFree = isFree ? looksFree + 1 : 0;
    if (isFree) {
        if (looksFree < kSettled) return;
        rest.clear();
        for (DetailController* part : game.details)
            if (!part->way().isEmpty()) rest.push_back({part, part->way().place()});
        return;
    }
    for (const DetailController* part : held) {
        const auto one = std::ranges::find(rest, part, &Moved::part);
        if (one == rest.end()) continue;
        const auto known = std::ranges::find(moved, part, &Moved::part);
        if (!game.tutor_animation->isHinted(*part)) {
            if (known == moved.end()) moved.push_back(*one);
            continue;
        }
        if (known != moved.end()) moved.erase(known);
        rest.erase(one);  // the ghosts may lead on before the hand lets go
    }
}

std::vector<ClipMove> StepAgain::movedBack() const {
    constexpr float kNear = 0.1f;
    std::vector<ClipMove> back;
    for (auto one = moved.rbegin(); one != moved.rend(); ++one) {
        const auto& [part, before] = *one;
        const Legs::Place now = part->way().place();
        const bool isBack =
            now.leg == before.leg && (now.leg->isLoose || std::abs(now.fraction - before.fraction) < kNear);
        // A pull has let it fall, and where it lies it is in nobody's way.
        const bool isFallen = part->fallsFromSear() && !part->isHeldBySear();
        // Led there it wouldn't stay.
        const Legs::Place end = part->way().wayToRest(before).back();
        const bool stays = end.leg == before.leg && (end.fraction == Legs::kAtRest ||
                                                     std::abs(end.fraction - before.fraction) < kNear);
        if (!isBack && !isFallen && stays && !part->isTrigger())
            back.push_back({.part = part,
                            .leg = before.leg->number,
                            .fraction = now.leg == before.leg ? before.fraction : -1});
    }
    return back;
}

bool StepAgain::look(bool isStuck) {
    constexpr int kBetween = 3;  // frames: there is time, and much to be asked
    constexpr int kSurely = 3;   // looks: a spring may yet take it back
    if (game.gameState != GameController::playing || ++frames % kBetween != 0) return false;
    watchHands();
    const bool isHolding = game.mtCtrl->touchedDetail_1 || game.mtCtrl->touchedDetail_2;
    const int found = isHolding ? again : find(isStuck);
    looks = found == again ? 0 : looks + 1;
    if (looks < kSurely) return false;
    looks = 0;
    if (again > 0 && (found == 0 || found > again)) forgetMovesOf(again);
    again = found;
    return true;
}

TutorClip StepAgain::clipOf(int step) const {
    return game.tutor_animation->clipAfter(step - 1, game.isDetachingGame());
}

// It has to go on again, or comes off from a place that is not on its way from home: the texts of a weapon
// that is taken apart speak of neither.
static bool isOffItsWay(const ClipMove& move) {
    const Legs& legs = move.part->way();
    const Leg& here = legs.current();
    return here.isLoose != legs.at(move.leg)->isLoose &&
           std::ranges::none_of(legs.route(legs.first(), move.leg),
                                [&](const Transition* way) { return way->from == here.number; });
}

TutorClip StepAgain::clip() const {
    TutorClip clip = clipOf(again);
    const auto isToStay = [this](const ClipMove& move) { return isFurtherOn(*move.part); };
    if (!std::ranges::all_of(clip.moves, isToStay)) std::erase_if(clip.moves, isToStay);
    leaveOutClearing(clip.moves);
    if (clip.moves.empty()) return clip;
    for (ClipMove& move : clip.moves)
        if (game.isDetachingGame() && isOffItsWay(move)) move.thing = ClipMove::untold;
    // What is to be drawn back, and stands there without a spring, has to go forward before.
    ClipMove home = clip.moves.front();
    const Legs& legs = home.part->way();
    const Legs::Place end = legs.wayToRest(legs.place()).back();
    const bool isShut = end.leg->number == home.leg && end.fraction < home.fraction / 2;
    const bool isCaught = game.BulletEmmiterObj && game.BulletEmmiterObj->slide->part().isCaughtOpen();
    const bool isOpen = home.fraction > 0.5f && !end.leg->isLoose && !isShut && !isCaught;
    home.fraction = 0;
    home.thing = ClipMove::untold;
    if (isOpen) clip.moves.insert(clip.moves.begin(), home);
    return clip;
}

void StepAgain::leaveOutClearing(std::vector<ClipMove>& moves) const {
    const FeedingEmmiter* cartridge = game.BulletEmmiterObj;
    const bool isClear =
        cartridge && cartridge->state == BulletEmmiter::emmited && cartridge->slide->isOnFirePosition();
    const auto isOfSlide = [&](const ClipMove& move) { return move.part == &cartridge->slide->part(); };
    const auto pull = std::ranges::find_if(
        moves, [](const ClipMove& move) { return move.part->isTrigger() && !move.isHeld; });
    if (isClear && pull != moves.end() && std::all_of(moves.begin(), pull, isOfSlide) &&
        std::ranges::any_of(game.details, &DetailController::isHeldBySear))
        moves.erase(moves.begin(), pull);
}

int StepAgain::find(bool isStuck) {
    const Steps& steps = game.stepsOf(game.isDetachingGame());
    const int next = game.progress_step + 1;
    const TutorClip clip = clipOf(next);
    std::vector<Condition> needed = game.wantedInNextStep();
    // Whatever the step itself asks.
    needed.push_back(is(game.BulletEmmiterObj, BulletEmmiter::emmited));
    // A slide that is held open may be no matter, but the trigger drops nothing under it, and it doesn't come
    // off forwards.
    const int closing = leftShut();
    // Let go it doesn't close without its spring; and the next step may take it on from where it is.
    const bool closes = closing > 0 && game.BulletEmmiterObj->slide->isSprung() &&
                        !moves(clip, game.BulletEmmiterObj->slide->part());
    const auto needsItShut = [this](const ClipMove& move) {
        return move.part->isTrigger() ||
               (move.part == &game.BulletEmmiterObj->slide->part() && ClipProgress::leadsForward(move));
    };
    const bool isToBeShut = closing > 0 && ((closes && (isStuck || closing == again)) ||
                                            std::ranges::any_of(clip.moves, needsItShut));
    int first = isToBeShut ? closing : 0;
    bool isStillInVain = false;
    for (const Condition& state : needed) {
        const DetailController* part = state.looksAt();
        if (!part || part == game.BulletFiredObj || state()) continue;
        // ... of what no hand moves by itself.
        const bool isForNext =
            moves(clip, *part) || (steps.isDoneBy(next, *part) && !game.tutor_animation->isForHands(*part));
        int step = isForNext ? 0 : broughtAboutBy(state, isStuck);
        isStillInVain |= step == inVain;
        // Where that leaves a cartridge in the chamber, the one after it that draws the bolt throws it out.
        if (step > 0 && step == inVain && part == game.BulletEmmiterObj) step = clearingAfter(step);
        if (step > 0 && step != inVain && (first == 0 || step < first)) first = step;
    }
    if (!isStillInVain) inVain = 0;
    return first;
}

int StepAgain::clearingAfter(int step) const {
    const DetailController& slide = game.BulletEmmiterObj->slide->part();
    while (++step <= game.progress_step) {
        if (moves(clipOf(step), slide)) return step;
    }
    return 0;
}

int StepAgain::leftShut() const {
    const FeedingEmmiter* cartridge = game.BulletEmmiterObj;
    if (!cartridge || !cartridge->slide->part().isCaughtOpen() || !game.isDetachingGame()) return 0;
    for (int step = 1; step <= game.progress_step; ++step) {
        const Condition* left = game.stepsOf(true).leftBy(step, *cartridge);
        if (left && (*left)()) return std::ranges::any_of(clipOf(step).moves, &ClipMove::stays) ? 0 : step;
    }
    return 0;
}

int StepAgain::broughtAboutBy(const Condition& state, bool isStuck) const {
    const DetailController& part = *state.looksAt();
    const Steps& steps = game.stepsOf(game.isDetachingGame());
    const std::vector<TutorClip> clips = game.tutor_animation->clipsFor(game.isDetachingGame());
    for (int step = game.progress_step; step > 0; --step) {
        const Condition* left = steps.leftBy(step, part);
        if (!game.tutor_animation->isForHands(part)) {
            // A step that allows any state has not brought that about.
            if (left && !(*left)()) return step;
            continue;
        }
        const std::vector<ClipMove>& all = clips[static_cast<size_t>(step - 1)].moves;
        const auto last =
            std::find_if(all.rbegin(), all.rend(), [&](const ClipMove& move) { return move.part == &part; });
        if (last == all.rend()) continue;
        if (left && !(*left)()) return step;
        // It left the part as it liked. Where that stands in the way now, a detour leads round it; who does
        // the step again already is stuck with something else.
        if (left && isStuck && step != again && !part.way().current().isLoose) return 0;
        const Legs& legs = part.way();
        const std::vector<Legs::Place> places = legs.wayTo(legs.place(), last->leg, last->fraction);
        if (places.empty()) return 0;
        const Legs::Place end = last->isHeld ? places.back() : legs.wayToRest(places.back()).back();
        return Foretold::ask(state, part, end) ? step : 0;
    }
    return 0;
}

bool StepAgain::isFurtherOn(const DetailController& part) const {
    const std::vector<Condition> needed = game.wantedInNextStep();
    const bool isNeededHere = std::ranges::any_of(
        needed, [&](const Condition& state) { return state.looksAt() == &part && state(); });
    for (int step = again + 1; isNeededHere && step <= game.progress_step; ++step) {
        if (moves(clipOf(step), part)) return true;
    }
    return false;
}
