// The guided stripping and assembling of the M4A1 carbine.
#pragma once

#include "core/game/tutorial_animation_controller.h"

class m4a1TutorAnimationCtrl : public TutorialAnimationController {
public:
    FIELD(Object*, MagazinObj);  // ghosts: magazine,
    FIELD(Object*, LowerObj);    // lower receiver,
    FIELD(Object*, BackPinObj);
    FIELD(Object*, SpringObj);      // buffer,
    FIELD(Object*, HandlerObj);     // charging handle,
    FIELD(Object*, SlideObj);       // bolt carrier,
    FIELD(Object*, StrikerObj);     // firing pin,
    FIELD(Object*, StrikerPinObj);  // what retains it,
    FIELD(Object*, BoltObj);
    FIELD(Object*, BoltPinObj);  // cam pin

    void onStart() override;
};
