#include "core/game/tutorial_animation_controller.h"

#include <algorithm>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/game/game_controller.h"
#include "core/game/gui_controller.h"
#include "engine/scene/scene.h"

COMPONENT(TutorialAnimationController);

void TutorialAnimationController::check(const Complaint& report) {
    for (const std::string& text : clips) {
        std::string mistake;
        TutorClip::parse(object->scene(), text, mistake);
        if (!mistake.empty()) report(mistake);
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
    game->guiCtrl->setTutorString(
        i18nController::GetWeaponTutors(PrefsController::currentWeapon, kind, step));
    next = clipAfter(step, isDetaching);
    player.play(next, ghostMaterial);
}

TutorClip TutorialAnimationController::clipAfter(int step, bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    return step < steps.count() ? clipNamed(steps.clipOf(step + 1)) : TutorClip();
}

bool TutorialAnimationController::uses(const DetailController& part) const {
    return std::ranges::find(next.moves, &part, &ClipMove::part) != next.moves.end();
}

TutorClip TutorialAnimationController::clipNamed(const std::string& name) const {
    for (const std::string& text : clips) {
        std::string mistake;
        TutorClip clip = TutorClip::parse(object->scene(), text, mistake);
        if (clip.name.ends_with(name)) return clip;
    }
    return {};
}

std::vector<TutorClip> TutorialAnimationController::clipsOf(bool isDetaching) const {
    const Steps& steps = game->stepsOf(isDetaching);
    std::vector<TutorClip> all;
    for (int step = 1; step <= steps.count(); ++step)
        all.push_back(clipNamed(steps.clipOf(step)));
    return all;
}
