// The guided stripping and assembling of the AK rifle.
#include "core/game/tutorial_animation_controller.h"

// Plays one named animation per step, each paired with the ghost parts it shows. Step order is the
// order of the lists.
class AKTutorialAnimationController : public TutorialAnimationController {
public:
    FIELD(Object*, mag);  // ghosts
    FIELD(Object*, hammer);
    FIELD(Object*, trigger);
    FIELD(Object*, selector);
    FIELD(Object*, penal);   // cleaning kit
    FIELD(Object*, ramrod);  // cleaning rod
    FIELD(Object*, cover);
    FIELD(Object*, recoil);
    FIELD(Object*, slide);  // bolt carrier
    FIELD(Object*, bolt);
    FIELD(Object*, gasTube);
    FIELD(Object*, gasTubeLock);

    void onStart() override;
};

COMPONENT(AKTutorialAnimationController);

void AKTutorialAnimationController::onStart() {
    details = {mag,   hammer, trigger, selector, penal,   ramrod,
               cover, recoil, slide,   bolt,     gasTube, gasTubeLock};
    // A ghost may serve several steps: slide and bolt are shown in ak_dis2 and again in ak_dis5.
    // Any ghost named here must also be in details.
    detachingSteps = {{"ak_dis1", {mag}},           {"ak_dis2", {slide, bolt, selector, trigger, hammer}},
                      {"ak_dis3", {penal, ramrod}}, {"ak_dis4", {cover, recoil}},
                      {"ak_dis5", {slide, bolt}},   {"ak_dis6", {gasTube, gasTubeLock}}};
    // Not an exact mirror of the stripping: the step with the trigger comes before the one with
    // the cleaning kit.
    attachingSteps = {{"ak_ass1", {gasTube, gasTubeLock}}, {"ak_ass2", {slide, bolt}},
                      {"ak_ass3", {cover, recoil}},        {"ak_ass4", {selector, trigger, hammer}},
                      {"ak_ass5", {penal, ramrod}},        {"ak_ass6", {mag}}};
    // Runs last, so the base starts with all three lists filled.
    TutorialAnimationController::onStart();
}
