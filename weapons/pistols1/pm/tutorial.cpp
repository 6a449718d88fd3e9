#include "weapons/pistols1/pm/tutorial.h"

#include "engine/scene/model_view.h"

COMPONENT(PMTutorAnimCtrl);

namespace {

constexpr int kSafetyOnStep = 2;

}  // namespace

void PMTutorAnimCtrl::onStart() {
    details = {ZatvorObj, VozvratObj, MagazinObj, SkobaObj, PerevodchikObj};
    detachingSteps = {{"pm_disMagazin", {MagazinObj}},
                      {"pm_disControl", {ZatvorObj, PerevodchikObj}},
                      {"pm_disSkoba", {SkobaObj}},
                      {"pm_disZatvor", {SkobaObj, ZatvorObj, PerevodchikObj}},
                      {"pm_disSpring", {VozvratObj}}};
    attachingSteps = {{"pm_assSpring", {VozvratObj}},
                      {"pm_assZatvor", {SkobaObj, ZatvorObj}},
                      {"pm_assSafety", {ZatvorObj, PerevodchikObj}},
                      {"pm_assMagazin", {MagazinObj}}};
    TutorialAnimationController::onStart();
}

void PMTutorAnimCtrl::setAttachingStepAnimation(int step) {
    TutorialAnimationController::setAttachingStepAnimation(step);
    // The lever rides on the slide, which itself has nothing to do then.
    ZatvorObj->get<ModelView>()->enabled = step != kSafetyOnStep;
}
