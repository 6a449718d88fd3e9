#include "core/game/tutorial_animation_controller.h"

#include <algorithm>
#include <utility>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/game/game_controller.h"
#include "core/game/gui_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

COMPONENT(TutorialAnimationController);

namespace {

const std::string kToFire = "to fire: ";

// What is held already needs no second finger.
const ClipMove* firstToDo(const std::vector<const ClipMove*>& moves) {
    const auto isHeld = [](const ClipMove* move) {
        return move->isHeld && move->part->touchedDown && ClipProgress::isThereNow(*move);
    };
    const auto found = std::ranges::find_if_not(moves, isHeld);
    return found == moves.end() ? nullptr : *found;
}

// It has a second place on the weapon, and is no longer on its way to that one: it would have to come off.
bool sitsElsewhere(const Legs& legs, int leg) {
    const std::vector<const Transition*> route = legs.route(legs.current().number, leg);
    return !legs.current().isLoose &&
           std::ranges::any_of(route, [&](const Transition* way) { return legs.at(way->to)->isLoose; });
}

}  // namespace

void TutorialAnimationController::check(const Complaint& report) {
    const auto look = [&](const std::string& text) {
        std::string mistake;
        TutorClip::parse(object->scene(), text, mistake);
        if (!mistake.empty()) report(mistake);
    };
    std::ranges::for_each(clips, look);
    if (!toFire.empty()) look(kToFire + toFire);
    game = object->scene().findOne<GameController>();
    if (!game) return;
    game->describeOnce();
    for (const bool isDetaching : {true, false}) {
        const Steps& steps = game->stepsOf(isDetaching);
        for (int step = 1; step <= steps.count(); ++step) {
            const std::string wanted = steps.clipOf(step);
            if (clipNamed(wanted).moves.empty())
                report("no clip shows step " + std::to_string(step) + ": none is called '" + wanted + "'");
        }
    }
}

void TutorialAnimationController::onStart() {
    game = object->scene().findOne<GameController>();
    detour.emplace(*game);
    undone.emplace(*game);
}

void TutorialAnimationController::play(const TutorClip& clip) {
    showing = clip;
    leadsHome = false;
    player.play(showing, ghostMaterial);
}

void TutorialAnimationController::show(int step) {
    // An earlier step that was to be done again has nothing to do with the one that counts now.
    const bool hasCountedMore = stepAgain() == 0 && step > asked;
    undone->forget();
    // The next one may be done before what is left of the last one.
    if (!isLeadingHome()) ledHomeAfter = asked;
    asked = step;
    const std::vector<ClipMove> left = hasCountedMore ? leftToLeadHome() : std::vector<ClipMove>();
    if (left.empty()) return begin();
    TutorClip home = showing;
    home.moves = left;
    play(home);
    leadsHome = true;
}

void TutorialAnimationController::begin() {
    looksInNeed = 0;
    detour->forget();
    tries.forget();
    telling = ofStep;
    const int behind = stepsBehind(*game);
    play(stepAgain() > 0 ? undone->clip() : clipAfter(behind, game->isDetachingGame()));
    stepText.read(behind, game->isDetachingGame(), game->isTurnedOver());
    stepText.mark(std::nullopt);
    tell();
}

std::vector<ClipMove> TutorialAnimationController::leftToLeadHome() const {
    constexpr float kNear = 0.02f;
    const std::vector<const ClipMove*> left = player.left();
    std::vector<ClipMove> all;
    for (auto move = left.begin(); move != left.end(); ++move) {
        const DetailController& part = *(*move)->part;
        if (std::find_if(move + 1, left.end(), [&](const ClipMove* later) { return later->part == &part; }) !=
            left.end())
            continue;
        const Legs& legs = part.way();
        const std::vector<Legs::Place> toHome = legs.wayTo(legs.place(), (*move)->leg, (*move)->fraction);
        if (toHome.empty() || sitsElsewhere(legs, (*move)->leg)) continue;
        const Legs::Place home = toHome.back();
        const auto isHome = [&](const Legs::Place& place) {
            return place.leg == home.leg &&
                   (place.fraction == Legs::kAtRest || std::abs(place.fraction - home.fraction) < kNear);
        };
        // Drawn back it stays where its stop catches it.
        const bool staysThere =
            ((*move)->stays && !part.isCaughtOpen()) || isHome(legs.wayToRest(home).back());
        if (staysThere && !isHome(legs.wayToRest(legs.place()).back())) all.push_back(**move);
    }
    return all;
}

void TutorialAnimationController::tell() {
    const ClipMove* now = firstToDo(player.nextInClip());
    // Between two things to do the hand is still at work.
    if (now || player.left().empty())
        stepText.mark(now && stepText.hasSentences() ? std::optional(now->thing) : std::nullopt);
    const std::vector<ClipMove>& first = player.ledFirst();
    const std::string told = !first.empty()                          ? TutorText::toldOf(first.front())
                             : telling == toTurn                     ? TutorText::toldToTurn()
                             : now && now->thing == ClipMove::untold ? TutorText::toldOf(*now)
                                                                     : stepText.shown();
    if (told != game->guiCtrl->txtTutorHelp->text) game->guiCtrl->setTutorString(told);
}

void TutorialAnimationController::helpOn() {
    constexpr int kBetween = 6;  // frames: there is time, and much to be asked
    constexpr int kSurely = 5;   // looks: a spring may yet take it away
    const bool isPlaying = game->gameState <= GameController::playing;
    if (!isShowing() || !isPlaying || --framesToLook > 0) return;
    framesToLook = kBetween;
    const MultiTouchController& hands = *game->mtCtrl;
    tries.count(hands, showing, player.left().size());
    // Whoever moves something knows what he wants, or follows the ghost already.
    const bool isHolding = hands.holdAnything();
    looksFree = isHolding ? 0 : looksFree + 1;
    const ClipMove* wanted = firstToDo(player.nextInClip());
    const bool isAllDone = player.left().empty();
    // Shown again the clip would have nothing to show.
    const bool isAllThere = isAllDone && std::ranges::all_of(showing.moves, &ClipProgress::isThereNow);
    TutorClip first = wanted                           ? toDoBefore(*wanted)
                      : isAllThere && stepAgain() == 0 ? detour->toEndStep()
                                                       : TutorClip();
    const bool isHindered = wanted && detour->hindrancesTo(*wanted) > 0;
    const bool isBarred = wanted && game->hindrancesFor(*wanted->part) > 0;
    if (!isHolding && std::exchange(wasHindered, isHindered) && !isHindered)
        tries.inVain = 0;  // that was why
    const bool isOnWrongSide = wanted && detour->needsOtherSide(*wanted);
    isStuck = tries.inVain > 0 || isHindered || isBarred || isOnWrongSide;
    const bool isLost = tries.inVain > (isHindered ? 0 : 1);
    if (first.moves.empty() && isOnWrongSide) {
        telling = toTurn;
        return;
    }
    if (telling == toTurn || isHolding) telling = ofStep;
    const bool isShutOut = isHindered && isBarred;
    if (first.moves.empty() && wanted && (isLost || isShutOut)) first = toDoWhenLost(*wanted);
    if (first.moves.empty() && isLost) {
        // What has been done too early in it is to be done again.
        tries.inVain = 0;
        ++tries.rounds;
        return showAnew();
    }
    const bool hasToBeginAnew =
        isShutOut && ClipProgress::leftToEnd(showing).moves.size() > player.left().size();
    looksInNeed = !first.moves.empty() || isAllDone || hasToBeginAnew ? looksInNeed + 1 : 0;
    const bool isInNeed = looksInNeed >= kSurely && !isHolding;
    constexpr int kGoneOver = 3;  // looks: a lever that has been clicked on goes over by itself
    if (tries.followed && looksFree >= kGoneOver) {
        const ClipMove done = *std::exchange(tries.followed, std::nullopt);
        if (ClipProgress::isThereNow(done)) {  // what was in vain before may help now
            detour->forget();
            tries.inVain = tries.rounds = 0;
        }
        if (isInNeed && !first.moves.empty() && first.moves.front().part == done.part) {
            detour->noteInVain(first.moves.front());
            return;
        }
    }
    const bool isNoneFirst = first.moves.empty();
    if (isNoneFirst || isInNeed) player.leadFirst(std::move(first));
    if (!isInNeed || !isNoneFirst) return;
    looksInNeed = 0;
    showAnew();
    if (!isAllDone) return;
    undone->goOn();
    game->countIfDone();
}

TutorClip TutorialAnimationController::toDoBefore(const ClipMove& wanted) const {
    const TutorClip first = detour->before(wanted);
    const std::vector<const ClipMove*> left = player.left();
    if (!first.moves.empty() || left.size() != 1 || showing.moves.size() == 1 || stepAgain() > 0)
        return first;
    // Another part may have done its share too early, and has to do it again after this one.
    const TutorClip again = detour->beforeLast(wanted);
    const bool isTooEarly =
        !again.moves.empty() && std::ranges::any_of(showing.moves, [&](const ClipMove& move) {
            return move.part == again.moves.front().part && ClipProgress::isThereNow(move);
        });
    return isTooEarly ? again : first;
}

TutorClip TutorialAnimationController::toDoWhenLost(const ClipMove& wanted) {
    if (isLoose(*wanted.part)) {
        // With nothing in the way the hand has only missed its place.
        if (detour->hindrancesTo(wanted) == 0 && game->hindrancesFor(*wanted.part) == 0) return {};
        // What is to go on again may lie under something that has to come off for it, though it was right
        // there.
        if (const TutorClip first = detour->towards(wanted); !first.moves.empty()) return first;
    }
    // There may be something else that the step asks, though its clip doesn't show it. What would keep out
    // the wanted part comes after that; and while an earlier step is done again, what follows it comes last.
    TutorClip first = detour->toEndStep();
    // The last one is that for which the first, a catch, is held: that a hand at the part does, too.
    const bool isWantedItself = !first.moves.empty() && first.moves.back().part == wanted.part &&
                                first.moves.back().leg == wanted.leg;
    if (isWantedItself || (!first.moves.empty() && detour->wouldHinder(first.moves.front(), wanted)))
        first = {};
    if (!first.moves.empty() && stepAgain() == 0 && !detour->wasInVain(first.moves.front())) return first;
    // Nothing tells what is in the way: what a hand has moved goes back.
    for (const ClipMove& back : undone->movedBack()) {
        TutorClip undoing = detour->towards(back);
        undoing.name = "nothing tells what is in the way: what was moved unasked goes back";
        if (!undoing.moves.empty() && undoing.moves.front().part != wanted.part) return undoing;
    }
    constexpr int kRounds = 2;
    return tries.rounds >= kRounds ? first : TutorClip();
}

std::string TutorialAnimationController::whyShown() const {
    if (telling == toTurn) return "the weapon has to be turned over";
    if (!player.ledFirst().empty()) return player.whyFirst();
    if (isLeadingHome()) return "it is left of step " + std::to_string(ledHomeAfter + 1);
    const std::string step = "step " + std::to_string(stepsBehind(*game) + 1);
    return step + (stepAgain() > 0 ? " has to be done again" : " is next");
}

void TutorialAnimationController::showAnew() {
    const bool wasLeadingHome = leadsHome;
    play(TutorClip(showing));
    leadsHome = wasLeadingHome;
}

void TutorialAnimationController::frameUpdate() {
    if (game->gameState > GameController::playing) return;  // there is a menu before it
    if (!game->isTutorial()) return player.step();
    if (undone->look(isStuck)) begin();
    player.step();
    tries.follow(*game->mtCtrl, player.ledFirst());
    if (isLeadingHome() && leftToLeadHome().empty()) {
        begin();
        player.step();
    }
    helpOn();
    if (!isShowing()) return;
    // What is left of the last step is told as that was.
    stepText.read(isLeadingHome() ? ledHomeAfter : stepsBehind(*game), game->isDetachingGame(),
                  game->isTurnedOver());
    tell();
}

TutorClip TutorialAnimationController::clipAfter(int step, bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    return step < steps.count() ? clipNamed(steps.clipOf(step + 1)) : TutorClip();
}

bool TutorialAnimationController::isInClip(const DetailController& part) const {
    const auto isIn = [&](const TutorClip& clip) {
        return std::ranges::count(clip.moves, &part, &ClipMove::part) > 0 ||
               std::ranges::count(clip.shownToo, part.object, &ShownToo::object) > 0;
    };
    return isIn(showing) || (isLeadingHome() && isIn(clipAfter(stepsBehind(*game), game->isDetachingGame())));
}

bool TutorialAnimationController::uses(const DetailController& part) const {
    return std::ranges::count(player.ledFirst(), &part, &ClipMove::part) > 0 ||
           std::ranges::count(showing.moves, &part, &ClipMove::part) > 0;
}

std::optional<int> TutorialAnimationController::legWantedOf(const DetailController& part) const {
    const ClipMove* wanted = firstToDo(player.next());
    return isShowing() && wanted && wanted->part == &part ? std::optional(wanted->leg) : std::nullopt;
}

bool TutorialAnimationController::isToBeHeld(const DetailController& part) const {
    const bool isStep = game->isDetachingGame() || game->isAttachingGame();
    if (!isStep) return false;
    std::vector<ClipMove> moves = player.ledFirst();
    const TutorClip clip = clipAfter(stepsBehind(*game), game->isDetachingGame());
    moves.insert(moves.end(), clip.moves.begin(), clip.moves.end());
    return std::ranges::any_of(moves, [&](const ClipMove& move) {
        return move.isHeld && move.part == &part && ClipProgress::isThereNow(move);
    });
}

TutorClip TutorialAnimationController::clipNamed(const std::string& name) const {
    if (parsed.empty()) {
        std::string mistake;
        for (const std::string& text : clips)
            parsed.push_back(TutorClip::parse(object->scene(), text, mistake));
    }
    const auto found =
        std::ranges::find_if(parsed, [&](const TutorClip& clip) { return clip.name.ends_with(name); });
    return found == parsed.end() ? TutorClip() : *found;
}

TutorClip TutorialAnimationController::clipToFire() const {
    std::string mistake;
    return toFire.empty() ? TutorClip() : TutorClip::parse(object->scene(), kToFire + toFire, mistake);
}

bool TutorialAnimationController::isForHands(const DetailController& part) const {
    return std::ranges::any_of(clipsFor(game->isDetachingGame()), [&](const TutorClip& clip) {
        return std::ranges::count(clip.moves, &part, &ClipMove::part) > 0;
    });
}

std::vector<TutorClip> TutorialAnimationController::clipsFor(bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    std::vector<TutorClip> all;
    for (int step = 1; step <= steps.count(); ++step)
        all.push_back(clipNamed(steps.clipOf(step)));
    return all;
}
