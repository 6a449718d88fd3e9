// The ghosts of the guided stripping and assembling; each weapon adds its steps.
#pragma once

#include "core/game/tutorial_animation_controller.h"

class BlowbackTutorial : public TutorialAnimationController {
public:
    FIELD(Object*, ZatvorObj);       // slide,
    FIELD(Object*, VozvratObj);      // recoil spring,
    FIELD(Object*, MagazinObj);      // magazine,
    FIELD(Object*, SkobaObj);        // trigger guard,
    FIELD(Object*, PerevodchikObj);  // safety lever
};
