#include "core/game/tutorial_animation_controller.h"

#include <algorithm>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/game/detour.h"
#include "core/game/game_controller.h"
#include "core/game/gui_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "engine/scene/scene.h"

COMPONENT(TutorialAnimationController);

namespace {

const std::string kHint = "hint: ";

std::vector<std::string> split(const std::string& text, std::initializer_list<std::string_view> ends) {
    std::vector<std::string> all = {""};
    for (size_t at = 0; at < text.size();) {
        const auto end = std::ranges::find_if(
            ends, [&](std::string_view one) { return text.compare(at, one.size(), one) == 0; });
        const size_t length = end == ends.end() ? 1 : end->size();
        all.back() += text.substr(at, length);
        at += length;
        if (end != ends.end()) all.emplace_back();
    }
    return all;
}

// The text, with all but that piece paler.
std::string withOneStandingOut(const std::vector<std::string>& pieces, std::optional<size_t> one) {
    std::string text;
    for (size_t i = 0; i < pieces.size(); ++i)
        text += !one || i == *one ? pieces[i] : "<color=#a09a90>" + pieces[i] + "</color>";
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
}

void TutorialAnimationController::show(int step, bool isDetaching) {
    const auto kind = isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach;
    const std::string text = i18nController::GetWeaponTutors(PrefsController::currentWeapon, kind, step);
    looksInVain = 0;
    stepText = text;
    pieces.clear();
    asked.clear();
    marked.reset();
    next = clipAfter(step, isDetaching);
    player.play(next, ghostMaterial);
    say(text);
}

void TutorialAnimationController::say(const std::string& text) {
    said = text;
    if (!player.ledFirst()) game->guiCtrl->setTutorString(text);
}

void TutorialAnimationController::helpOn() {
    constexpr int kBetween = 6;  // frames: there is time, and much to be asked
    constexpr int kSurely = 5;   // looks: a spring may yet take it away
    const bool isPlaying = game->gameState <= GameController::playing;
    if (next.moves.empty() || !game->isTutorial() || !isPlaying || --framesToLook > 0) return;
    framesToLook = kBetween;
    const ClipMove* wanted = firstToDo(player.nextInClip());
    const bool isAllDone = player.left().empty();
    // Shown again the clip would have nothing to show.
    const bool isAllThere = isAllDone && std::ranges::all_of(next.moves, &ClipProgress::isThereNow);
    const std::optional<ClipMove> first = wanted       ? Detour(*game).before(*wanted)
                                          : isAllThere ? Detour(*game).toEndStep()
                                                       : std::nullopt;
    looksInVain = first || isAllDone ? looksInVain + 1 : 0;
    // Whoever moves something knows what he wants, or follows the ghost already.
    const bool isHolding = game->mtCtrl->touchedDetail_1 || game->mtCtrl->touchedDetail_2;
    const bool isInNeed = looksInVain >= kSurely && !isHolding;
    if (first ? isInNeed : player.ledFirst().has_value()) showDetour(first);
    if (!isAllDone || !isInNeed || first) return;
    looksInVain = 0;
    player.play(next, ghostMaterial);
    game->countIfDone();
}

void TutorialAnimationController::showDetour(const std::optional<ClipMove>& first) {
    const std::optional<ClipMove> before = player.ledFirst();
    player.leadFirst(first);
    if (first && before && first->part == before->part) return;
    if (!first) return game->guiCtrl->setTutorString(said);
    const Legs& way = first->part->way();
    const auto what = way.current().isLoose         ? i18nController::goesOn
                      : way.at(first->leg)->isLoose ? i18nController::comesOff
                                                    : i18nController::moves;
    game->guiCtrl->setTutorString(
        i18nController::GetTutorDetour(PrefsController::currentWeapon, first->part->object->name, what));
}

void TutorialAnimationController::frameUpdate() {
    player.step();
    helpOn();
    markPiece();
}

std::vector<std::string> TutorialAnimationController::piecesOf(const std::string& text, size_t things) {
    const std::vector<std::string> sentences = split(text, {". "});
    if (sentences.size() == things) return sentences;
    const std::vector<std::string> halves = split(text, {". ", ", and ", " и "});
    return halves.size() == things ? halves : std::vector{text};
}

void TutorialAnimationController::markPiece() {
    // What the step before has left on its way home is no part of this one.
    if (pieces.size() < 2) {
        asked = player.left();
        const bool isBegun = asked.size() < next.moves.size() && split(stepText, {". "}).size() < 2;
        pieces = isBegun ? std::vector{stepText} : piecesOf(stepText, asked.size());
    }
    const std::optional<size_t> now = pieceNow();
    if (now == marked) return;
    marked = now;
    say(withOneStandingOut(pieces, now));
}

std::optional<size_t> TutorialAnimationController::pieceNow() const {
    const std::vector<const ClipMove*> left = player.left();
    if (left.empty() || pieces.size() < 2) return std::nullopt;
    const auto found = std::ranges::find(asked, left.front());
    if (found == asked.end()) return std::nullopt;
    return static_cast<size_t>(found - asked.begin());
}

TutorClip TutorialAnimationController::clipAfter(int step, bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    return step < steps.count() ? clipNamed(steps.clipOf(step + 1)) : TutorClip();
}

bool TutorialAnimationController::uses(const DetailController& part) const {
    const std::optional<ClipMove>& first = player.ledFirst();
    return (first && first->part == &part) ||
           std::ranges::find(next.moves, &part, &ClipMove::part) != next.moves.end();
}

bool TutorialAnimationController::wants(const DetailController& part) const {
    const ClipMove* wanted = firstToDo(player.next());
    return !next.moves.empty() && wanted && wanted->part == &part;
}

bool TutorialAnimationController::isToBeHeld(const DetailController& part) const {
    if (!game->isDetachingGame() && !game->isAttachingGame()) return false;
    const TutorClip clip = clipAfter(game->progress_step, game->isDetachingGame());
    return std::ranges::any_of(clip.moves, [&](const ClipMove& move) {
        // A press on a button may be shorter than its way in.
        const bool isOnItsWay = part.isClick() || dynamic_cast<const ReleaseButton*>(&part);
        return move.isHeld && move.part == &part && (ClipProgress::isThereNow(move) || isOnItsWay);
    });
}

TutorClip TutorialAnimationController::clipNamed(const std::string& name) const {
    for (const std::string& text : clips) {
        std::string mistake;
        TutorClip clip = TutorClip::parse(object->scene(), text, mistake);
        if (clip.name.ends_with(name)) return clip;
    }
    return {};
}

TutorClip TutorialAnimationController::clipOf(const std::string& moves) const {
    std::string mistake;
    return moves.empty() ? TutorClip() : TutorClip::parse(object->scene(), kHint + moves, mistake);
}

std::vector<TutorClip> TutorialAnimationController::clipsOf(bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    std::vector<TutorClip> all;
    for (int step = 1; step <= steps.count(); ++step)
        all.push_back(clipNamed(steps.clipOf(step)));
    return all;
}
