#include "core/game/tutorial_animation_controller.h"

#include <algorithm>
#include <utility>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/game/game_controller.h"
#include "core/game/gui_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "engine/scene/scene.h"

COMPONENT(TutorialAnimationController);

namespace {

const std::string kHint = "hint: ";
constexpr std::string_view kEnd = ". ";  // of a sentence

// The text, with all but that sentence paler.
std::string withOneStandingOut(const std::vector<std::string>& sentences, std::optional<size_t> one) {
    std::string text;
    for (size_t i = 0; i < sentences.size(); ++i)
        text += !one || i == *one ? sentences[i] : "<color=#a09a90>" + sentences[i] + "</color>";
    return text;
}

// What is held already needs no second finger.
const ClipMove* firstToDo(const std::vector<const ClipMove*>& moves) {
    const auto isHeld = [](const ClipMove* move) {
        return move->isHeld && move->part->touchedDown && ClipProgress::isThereNow(*move);
    };
    const auto found = std::ranges::find_if_not(moves, isHeld);
    return found == moves.end() ? nullptr : *found;
}

}  // namespace

void TutorialAnimationController::check(const Complaint& report) {
    const auto look = [&](const std::string& text) {
        std::string mistake;
        TutorClip::parse(object->scene(), text, mistake);
        if (!mistake.empty()) report(mistake);
    };
    std::ranges::for_each(clips, look);
    for (const std::string& hint : {toFire, toOpen, toClose}) {
        if (!hint.empty()) look(kHint + hint);
    }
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

void TutorialAnimationController::show(int step, bool isDetaching) {
    // An earlier step that was to be done again has nothing to do with the one that counts now.
    const bool isOfThisStep = stepAgain() == 0;
    undone->forget();
    const bool hasCountedMore = isOfThisStep && last && last->isDetaching == isDetaching && step > last->step;
    last = {step, isDetaching};
    const std::vector<ClipMove> left = hasCountedMore ? leftToLeadHome() : std::vector<ClipMove>();
    if (left.empty()) return begin(*last);
    coming = last;
    next.moves = left;
    player.play(next, ghostMaterial);
}

void TutorialAnimationController::begin(Shown step) {
    coming.reset();
    looksInVain = 0;
    detour->forget();
    followed.reset();
    leftBefore = 0;
    isTrying = false;
    triesInVain = 0;
    isToldToTurn = false;
    next = stepAgain() > 0 ? undone->clip() : clipAfter(step.step, step.isDetaching);
    player.play(next, ghostMaterial);
    told = step;
    readText();
}

void TutorialAnimationController::readText() {
    const auto kind = told.isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach;
    isToldTurned = game->rootDetail && game->rootDetail->isFlipped;
    sentences = sentencesOf(
        i18nController::GetWeaponTutors(PrefsController::currentWeapon, kind, told.step, isToldTurned));
    marked.reset();
    say(withOneStandingOut(sentences, marked));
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
        const Legs& way = part.way();
        const std::vector<Legs::Place> toHome = way.wayTo(way.place(), (*move)->leg, (*move)->fraction);
        if (toHome.empty()) continue;
        const Legs::Place home = toHome.back();
        const auto isHome = [&](const Legs::Place& place) {
            return place.leg == home.leg &&
                   (place.fraction == Legs::kAtRest || std::abs(place.fraction - home.fraction) < kNear);
        };
        const bool staysThere = (*move)->stays || isHome(way.wayToRest(home).back());
        if (staysThere && !isHome(way.wayToRest(way.place()).back())) all.push_back(**move);
    }
    return all;
}

void TutorialAnimationController::say(const std::string& text) {
    said = text;
    if (player.ledFirst().empty()) game->guiCtrl->setTutorString(isToldToTurn ? toldToTurn() : text);
}

void TutorialAnimationController::tellToTurn(bool isOnWrongSide) {
    if (std::exchange(isToldToTurn, isOnWrongSide) != isOnWrongSide) say(said);
}

void TutorialAnimationController::helpOn() {
    constexpr int kBetween = 6;  // frames: there is time, and much to be asked
    constexpr int kSurely = 5;   // looks: a spring may yet take it away
    const bool isPlaying = game->gameState <= GameController::playing;
    if (!isShowing() || !isPlaying || --framesToLook > 0) return;
    framesToLook = kBetween;
    if (!game->isTutorial()) {
        const ClipMove* hint = firstToDo(player.next());
        return tellToTurn(hint && detour->needsOtherSide(*hint));
    }
    const ClipMove* wanted = firstToDo(player.nextInClip());
    const bool isAllDone = player.left().empty();
    // Shown again the clip would have nothing to show.
    const bool isAllThere = isAllDone && std::ranges::all_of(next.moves, &ClipProgress::isThereNow);
    std::vector<ClipMove> first = wanted                           ? toDoBefore(*wanted)
                                  : isAllThere && stepAgain() == 0 ? detour->toEndStep()
                                                                   : std::vector<ClipMove>();
    watchTries();
    const bool isHindered = wanted && detour->hindrancesTo(*wanted) > 0;
    const bool isBarred = wanted && game->hindrancesFor(*wanted->part) > 0;
    isStuck = triesInVain > 0 || isHindered || isBarred;
    const bool isLost = triesInVain > (isHindered ? 0 : 1);
    const bool isOnWrongSide = first.empty() && wanted && isStuck && detour->needsOtherSide(*wanted);
    tellToTurn(isOnWrongSide);
    if (isOnWrongSide) return;
    if (first.empty() && wanted && (isLost || (isHindered && isBarred))) first = toPutBackFor(*wanted);
    // Something else that the step asks, though its clip doesn't show it.
    if (first.empty() && isLost) first = detour->toEndStep();
    if (first.empty() && isLost) {
        // What has been done too early in it is to be done again.
        triesInVain = 0;
        return showAnew();
    }
    looksInVain = !first.empty() || isAllDone ? looksInVain + 1 : 0;
    // Whoever moves something knows what he wants, or follows the ghost already.
    const bool isHolding = game->mtCtrl->touchedDetail_1 || game->mtCtrl->touchedDetail_2;
    const bool isInNeed = looksInVain >= kSurely && !isHolding;
    if (isInNeed && followed && !first.empty() && first.front().part == followed->part) {
        detour->noteInVain(first.front());
        followed.reset();
        return;
    }
    if (first.empty() ? !player.ledFirst().empty() : isInNeed) showDetour(first);
    if (!isAllDone || !isInNeed || !first.empty()) return;
    looksInVain = 0;
    showAnew();
    game->countIfDone();
}

std::vector<ClipMove> TutorialAnimationController::toDoBefore(const ClipMove& wanted) const {
    const std::vector<ClipMove> first = detour->before(wanted);
    const std::vector<const ClipMove*> left = player.left();
    if (!first.empty() || left.size() != 1 || next.moves.size() == 1 || stepAgain() > 0) return first;
    // Another part may have done its share too early, and has to do it again after this one.
    const std::vector<ClipMove> again = detour->beforeLast(wanted);
    const bool isTooEarly = !again.empty() && std::ranges::any_of(next.moves, [&](const ClipMove& move) {
        return move.part == again.front().part && ClipProgress::isThereNow(move);
    });
    return isTooEarly ? again : first;
}

void TutorialAnimationController::watchTries() {
    const DetailController* held[] = {game->mtCtrl->touchedDetail_1, game->mtCtrl->touchedDetail_2};
    if (held[0] || held[1]) {
        if (std::exchange(isNaming, false)) game->guiCtrl->setTutorString(said);
        hasHeld = true;
        const auto isHeld = [&](const ClipMove& move) { return std::ranges::count(held, move.part) > 0; };
        isTrying |= leftBefore > 0 && std::ranges::any_of(next.moves, isHeld);
        return;
    }
    if (std::exchange(hasHeld, false) && isWrongOne(game->mtCtrl->lastHeld())) {
        isNaming = true;
        game->guiCtrl->setTutorString(game->guiCtrl->toldOfWrongStep());
    }
    const size_t left = player.left().size();
    if (std::exchange(isTrying, false)) triesInVain = left >= leftBefore ? triesInVain + 1 : 0;
    leftBefore = left;
}

bool TutorialAnimationController::isWrongOne(const DetailController* part) const {
    constexpr float kNear = 0.3f;  // units
    const auto isOff = [](const DetailController& one) {
        return !one.way().isEmpty() && one.way().current().isLoose;
    };
    const ClipMove* wanted = firstToDo(player.nextInClip());
    if (!part || !wanted || uses(*part) || !isOff(*part) || !isOff(*wanted->part)) return false;
    const Legs& legs = wanted->part->way();
    const Vec3 way = legs.spot(*legs.at(legs.first()), 0).position - part->object->position();
    return glm::length(Vec2(way.x, way.z)) < kNear;
}

std::vector<ClipMove> TutorialAnimationController::toPutBackFor(const ClipMove& wanted) const {
    for (const ClipMove& back : undone->movedBack()) {
        if (back.part == wanted.part) continue;
        if (const std::vector<ClipMove> first = detour->towards(back); !first.empty()) return first;
    }
    return {};
}

void TutorialAnimationController::showDetour(const std::vector<ClipMove>& moves) {
    player.leadFirst(moves);
    const std::string text = moves.empty() ? said : toldOf(moves.front());
    if (text != game->guiCtrl->txtTutorHelp->text) game->guiCtrl->setTutorString(text);
}

void TutorialAnimationController::showAnew() {
    showDetour({});
    player.play(next, ghostMaterial);
}

void TutorialAnimationController::watchDetour() {
    if (followed && followed->part->touchedDown) return;
    if (game->mtCtrl->touchedDetail_1 || game->mtCtrl->touchedDetail_2) followed.reset();
    const std::vector<ClipMove>& led = player.ledFirst();
    if (!led.empty() && led.front().part->touchedDown) followed = led.front();
}

std::string TutorialAnimationController::toldToTurn() {
    return i18nController::GetTutorDetour(PrefsController::currentWeapon, "", "turnedOver");
}

std::string TutorialAnimationController::toldOf(const ClipMove& move) {
    const Legs& way = move.part->way();
    const Leg& target = *way.at(move.leg);
    const bool slidesThere = target.number == way.first() && target.turns == Leg::none;
    const bool isPin = dynamic_cast<const TakeDownPin*>(move.part);
    const std::string how = way.current().isLoose      ? "fitted"
                            : target.isLoose           ? "removed"
                            : isPin                    ? "pressed"
                            : move.turnedOn != Vec3(0) ? "turned"
                            : !slidesThere             ? target.name
                            : move.fraction > 0        ? "drawn"
                                                       : "home";
    return i18nController::GetTutorDetour(PrefsController::currentWeapon, move.part->object->name, how);
}

bool TutorialAnimationController::isAbout(const DetailController& part) const {
    const ClipMove* now = firstToDo(player.nextInClip());
    return now && now->part == &part;
}

std::string TutorialAnimationController::toldBefore(const DetailController* part) const {
    const std::vector<ClipMove>& first = player.ledFirst();
    if (!first.empty() && first.front().part != part) return toldOf(first.front());
    const ClipMove* now = firstToDo(player.nextInClip());
    if (now && now->thing == ClipMove::untold) return toldOf(*now);
    std::string sentence;
    for (size_t i = 0; i < sentences.size(); ++i)
        sentence += !marked || i == *marked ? sentences[i] : "";
    if (marked && now && i18nController::GoesOnFromAnother(sentence)) return toldOf(*now);
    if (marked && sentence.ends_with(kEnd)) sentence.resize(sentence.size() - kEnd.size());
    return i18nController::GetWantedStep(sentence);
}

void TutorialAnimationController::frameUpdate() {
    if (undone->look(isStuck)) begin({stepsBehind(*game), game->isDetachingGame()});
    player.step();
    watchDetour();
    if (coming && leftToLeadHome().empty()) {
        begin(*coming);
        player.step();
    }
    helpOn();
    if (game->isTutorial() && game->rootDetail && game->rootDetail->isFlipped != isToldTurned) readText();
    markSentence();
}

std::vector<std::string> TutorialAnimationController::sentencesOf(const std::string& text) {
    std::vector<std::string> all;
    for (size_t from = 0, end = 0; end != std::string::npos; from = end) {
        end = text.find(kEnd, from);
        if (end != std::string::npos) end += kEnd.size();
        all.push_back(text.substr(from, end - from));
    }
    return all;
}

void TutorialAnimationController::markSentence() {
    const ClipMove* now = firstToDo(player.nextInClip());
    // Between two of them the hand is still at work.
    if (!now && !player.left().empty()) return;
    const bool isUntold = now && now->thing == ClipMove::untold;
    const std::optional<size_t> its =
        isUntold || (now && sentences.size() > 1) ? std::optional(now->thing) : std::nullopt;
    if (its == marked) return;
    marked = its;
    say(isUntold ? toldOf(*now) : withOneStandingOut(sentences, its));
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
    return isIn(next) || (coming && isIn(clipAfter(coming->step, coming->isDetaching)));
}

bool TutorialAnimationController::uses(const DetailController& part) const {
    return std::ranges::count(player.ledFirst(), &part, &ClipMove::part) > 0 ||
           std::ranges::count(next.moves, &part, &ClipMove::part) > 0 ||
           std::ranges::count(hinted.moves, &part, &ClipMove::part) > 0;
}

bool TutorialAnimationController::wants(const DetailController& part) const {
    const ClipMove* wanted = firstToDo(player.next());
    return isShowing() && wanted && wanted->part == &part;
}

bool TutorialAnimationController::isToBeHeld(const DetailController& part) const {
    const bool isStep = game->isDetachingGame() || game->isAttachingGame();
    std::vector<ClipMove> moves = player.ledFirst();
    // What opens the weapon stays open while something is shown that goes in there.
    const bool isMovedNext = std::ranges::any_of(
        hinted.moves, [&](const ClipMove& move) { return move.part == &part && !move.isHeld; });
    const TutorClip opening = hinted.moves.empty() || isMovedNext ? TutorClip() : clipToOpen();
    const TutorClip clip = isStep ? clipAfter(stepsBehind(*game), game->isDetachingGame()) : opening;
    moves.insert(moves.end(), clip.moves.begin(), clip.moves.end());
    moves.insert(moves.end(), hinted.moves.begin(), hinted.moves.end());
    return std::ranges::any_of(moves, [&](const ClipMove& move) {
        // A press on a button may be shorter than its way in.
        const bool isOnItsWay = part.isClick() || dynamic_cast<const ReleaseButton*>(&part);
        return move.isHeld && move.part == &part && (ClipProgress::isThereNow(move) || isOnItsWay);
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

TutorClip TutorialAnimationController::clipOf(const std::string& moves) const {
    std::string mistake;
    return moves.empty() ? TutorClip() : TutorClip::parse(object->scene(), kHint + moves, mistake);
}

std::vector<TutorClip> TutorialAnimationController::clipsFor(bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    std::vector<TutorClip> all;
    for (int step = 1; step <= steps.count(); ++step)
        all.push_back(clipNamed(steps.clipOf(step)));
    return all;
}
