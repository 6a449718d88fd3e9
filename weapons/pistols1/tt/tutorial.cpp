/*
 * Fills the lists of ghosts and steps that the base controller plays for stripping and assembling
 * the TT. Each step pairs a clip's name with the ghosts that belong to it.
 */
#include "weapons/pistols1/tt/tutorial.h"

COMPONENT(ttAnimCtrl);

void ttAnimCtrl::onStart() {
    details = {slideObj,  barrelObj,          magazineObj, slideStopObj, bushingObj,
               recoilObj, slideStopSpringObj, housingObj,  hammerObj};
    const std::vector<Object*> slideWithAll = {slideObj, barrelObj, bushingObj, recoilObj};
    detachingSteps = {{"TT_dis_mag", {magazineObj}},
                      {"TT_dis_check", {slideObj, housingObj, hammerObj}},
                      {"TT_dis_stoper", {slideStopObj, slideStopSpringObj}},
                      {"TT_dis_slide", slideWithAll},
                      {"TT_dis_recoil", slideWithAll},
                      {"TT_dis_bushing", {slideObj, barrelObj, bushingObj}},
                      {"TT_dis_barrel", {slideObj, barrelObj}},
                      {"TT_dis_housing", {housingObj}}};
    // Assembly runs the stripping steps backwards, except for TT_dis_check, which has no
    // counterpart here.
    attachingSteps = {{"TT_ass_housing", {housingObj}},
                      {"TT_ass_barrel", {slideObj, barrelObj}},
                      {"TT_ass_bushing", {slideObj, barrelObj, bushingObj}},
                      {"TT_ass_recoil", slideWithAll},
                      {"TT_ass_slide", slideWithAll},
                      {"TT_ass_stoper", {slideStopObj, slideStopSpringObj}},
                      {"TT_ass_mag", {magazineObj}}};
    // Comes last, so that the base class starts with the lists already filled.
    TutorialAnimationController::onStart();
}
