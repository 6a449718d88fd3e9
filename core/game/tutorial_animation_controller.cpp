#include "core/game/tutorial_animation_controller.h"

#include <algorithm>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/game/game_controller.h"
#include "core/game/gui_controller.h"
#include "engine/scene/scene.h"

COMPONENT(TutorialAnimationController);

namespace {

const std::string kBetween = ". ";
const std::string kToFire = "toFire: ";

std::vector<std::string> sentencesOf(const std::string& text) {
    std::vector<std::string> all;
    size_t begin = 0;
    for (size_t end = 0; (end = text.find(kBetween, begin)) != std::string::npos;
         begin = end + kBetween.size())
        all.push_back(text.substr(begin, end - begin));
    all.push_back(text.substr(begin));
    return all;
}

// The text, with all but that sentence paler.
std::string withOneStandingOut(const std::vector<std::string>& sentences, std::optional<size_t> one) {
    std::string text;
    for (size_t i = 0; i < sentences.size(); ++i) {
        const std::string sentence = sentences[i] + (i + 1 < sentences.size() ? kBetween : "");
        text += !one || i == *one ? sentence : "<color=#a09a90>" + sentence + "</color>";
    }
    return text;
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
}

void TutorialAnimationController::show(int step, bool isDetaching) {
    const auto kind = isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach;
    const std::string text = i18nController::GetWeaponTutors(PrefsController::currentWeapon, kind, step);
    game->guiCtrl->setTutorString(text);
    sentences = sentencesOf(text);
    asked.clear();
    marked.reset();
    next = clipAfter(step, isDetaching);
    player.play(next, ghostMaterial);
}

void TutorialAnimationController::frameUpdate() {
    player.step();
    if (sentences.size() > 1) markSentence();
}

void TutorialAnimationController::markSentence() {
    // What the step before has left on its way home is no part of this one.
    if (asked.size() != sentences.size()) asked = player.left();
    const std::optional<size_t> now = sentenceNow();
    if (now == marked) return;
    marked = now;
    game->guiCtrl->setTutorString(withOneStandingOut(sentences, now));
}

std::optional<size_t> TutorialAnimationController::sentenceNow() const {
    const std::vector<const ClipMove*> left = player.left();
    if (left.empty() || asked.size() != sentences.size()) return std::nullopt;
    const auto found = std::ranges::find(asked, left.front());
    if (found == asked.end()) return std::nullopt;
    return static_cast<size_t>(found - asked.begin());
}

TutorClip TutorialAnimationController::clipAfter(int step, bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    return step < steps.count() ? clipNamed(steps.clipOf(step + 1)) : TutorClip();
}

bool TutorialAnimationController::uses(const DetailController& part) const {
    return std::ranges::find(next.moves, &part, &ClipMove::part) != next.moves.end();
}

bool TutorialAnimationController::wants(const DetailController& part) const {
    // What is held already needs no second finger.
    const auto isHeld = [](const ClipMove* move) {
        return move->isHeld && move->part->touchedDown && ClipProgress::isThereNow(*move);
    };
    const auto wanted = std::ranges::find_if_not(player.next(), isHeld);
    return !next.moves.empty() && wanted != player.next().end() && (*wanted)->part == &part;
}

bool TutorialAnimationController::isToBeHeld(const DetailController& part) const {
    if (!game->isDetachingGame() && !game->isAttachingGame()) return false;
    const TutorClip clip = clipAfter(game->progress_step, game->isDetachingGame());
    return std::ranges::any_of(clip.moves, [&](const ClipMove& move) {
        return move.isHeld && move.part == &part && ClipProgress::isThereNow(move);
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

TutorClip TutorialAnimationController::clipToFire() const {
    std::string mistake;
    return toFire.empty() ? TutorClip() : TutorClip::parse(object->scene(), kToFire + toFire, mistake);
}

std::vector<TutorClip> TutorialAnimationController::clipsOf(bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    std::vector<TutorClip> all;
    for (int step = 1; step <= steps.count(); ++step)
        all.push_back(clipNamed(steps.clipOf(step)));
    return all;
}
