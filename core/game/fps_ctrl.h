// The frame rate in the corner of the screen, for those who switched it on.
#pragma once

#include <chrono>

#include "engine/ui/text.h"

// On an object with a Text.
class FPSCtrl : public Component {
public:
    // Smoothed; it goes on from scene to scene.
    static inline float FPS = 60;

    // Take in a frame that lasted so many seconds.
    static void addFrame(float frameTime);

    void sceneStart() override;
    void frameUpdate() override;
    void physicsUpdate() override;

private:
    Text* textFPS = nullptr;
    // Steps of the game always last the same; only a real clock tells how long the user waits for them.
    std::chrono::steady_clock::time_point lastFrame;
};
