// The guided stripping and assembling of the TT pistol.
#pragma once

#include "core/game/tutorial_animation_controller.h"

class ttAnimCtrl : public TutorialAnimationController {
public:
    // Ghosts.
    FIELD(Object*, slideObj);
    FIELD(Object*, barrelObj);
    FIELD(Object*, bushingObj);
    FIELD(Object*, recoilObj);  // the recoil spring with its guide
    FIELD(Object*, magazineObj);
    FIELD(Object*, slideStopSpringObj);
    FIELD(Object*, slideStopObj);
    FIELD(Object*, housingObj);
    FIELD(Object*, hammerObj);

    void onStart() override;
};
