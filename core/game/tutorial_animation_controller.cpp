#include "core/game/tutorial_animation_controller.h"

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "core/game/game_controller.h"
#include "core/game/gui_controller.h"
#include "engine/scene/model_view.h"
#include "engine/scene/scene.h"

void TutorialAnimationController::check(const Complaint& report) {
    for (const std::string& text : clips) {
        std::string mistake;
        TutorClip::parse(object->scene(), text, mistake);
        if (!mistake.empty()) report(mistake);
    }
}

void TutorialAnimationController::onStart() {
    game = object->scene().findOne<GameController>();
    for (Object* ghost : details)
        ghost->get<Ghost>()->joinOthers(details);
    SetRendersActivity(false);
}

void TutorialAnimationController::SetRendersActivity(bool isDisable) {
    for (Object* ghost : details)
        ghost->setActive(isDisable);
}

void TutorialAnimationController::StopAnimation() {
    SetRendersActivity(false);
    player.stop();
}

void TutorialAnimationController::setDetachingStepAnimation(int step) {
    show(detachingSteps, step, true);
}

void TutorialAnimationController::setAttachingStepAnimation(int step) {
    show(attachingSteps, step, false);
}

void TutorialAnimationController::show(const std::vector<Step>& steps, int step, bool isDetaching) {
    StopAnimation();
    const auto kind = isDetaching ? GameStartMode::tutorial_detach : GameStartMode::tutorial_attach;
    game->guiCtrl->setTutorString(
        i18nController::GetWeaponTutors(PrefsController::currentWeapon, kind, step));
    if (step >= static_cast<int>(steps.size())) return;
    const Step& shown = steps[static_cast<size_t>(step)];
    const auto showAll = [](const std::vector<Object*>& ghosts, bool areSeen) {
        for (Object* ghost : ghosts) {
            ghost->setActive(true);
            if (auto* view = ghost->get<ModelView>()) view->enabled = areSeen;
        }
    };
    showAll(shown.ghosts, true);
    showAll(shown.carriers, false);
    player.play(clipNamed(shown.clip), details);
}

TutorClip TutorialAnimationController::clipNamed(const std::string& name) const {
    for (const std::string& text : clips) {
        std::string mistake;
        TutorClip clip = TutorClip::parse(object->scene(), text, mistake);
        if (clip.name == name) return clip;
    }
    return {};
}

std::vector<TutorClip> TutorialAnimationController::clipsOf(const std::vector<Step>& steps) const {
    std::vector<TutorClip> all;
    for (const Step& step : steps)
        all.push_back(clipNamed(step.clip));
    return all;
}

void TutorialAnimationController::frameUpdate() {
    player.step();
}
