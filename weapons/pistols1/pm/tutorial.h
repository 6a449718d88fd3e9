// The guided stripping and assembling of the Makarov pistol.
#pragma once

#include "core/game/tutorial_animation_controller.h"

class PMTutorAnimCtrl : public TutorialAnimationController {
public:
    FIELD(Object*, ZatvorObj);       // ghosts: slide,
    FIELD(Object*, VozvratObj);      // recoil spring,
    FIELD(Object*, MagazinObj);      // magazine,
    FIELD(Object*, SkobaObj);        // trigger guard,
    FIELD(Object*, PerevodchikObj);  // safety lever

    void onStart() override;
    void setAttachingStepAnimation(int step) override;
};
