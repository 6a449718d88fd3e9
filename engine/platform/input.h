// What the user did in this frame: touches, mouse, keys and tilt. The window fills it; a test may do so as
// well.
#pragma once

#include <vector>

#include "engine/base/maths.h"

// Screen positions are in pixels from the bottom left.
struct Touch {
    enum Phase { began, moved, stationary, ended, cancelled };

    int fingerId = 0;
    Vec2 position{0};
    Vec2 delta{0};  // since the last frame
    Phase phase = began;
    bool isTaken = false;  // it came down on a widget: the scene behind must not see it
};

// `down` and `up` hold in the one frame of the change, `held` from the press on until the release.
struct Button {
    bool down = false;
    bool held = false;
    bool up = false;
    bool cancelled = false;  // with `up`: the user has gone to another program, and means no click
};

struct Input {
    std::vector<Touch> touches;
    bool mousePresent = true;
    Vec2 mousePosition{0};
    Button left, right, middle;
    float wheel = 0;
    Button escape;
    Vec3 acceleration{0};  // in g, along the device's axes
    bool handheld = false;
    bool feelsTilt = false;  // ... and tells `acceleration`
    Vec2 screen{1280, 720};
    // A widget has the pointer: the scene behind it must not see the press.
    bool pointerTaken = false;

    // Between frames: what lasts stays, what happened once goes.
    void endFrame();
};

// The input of the running program.
Input& input();
