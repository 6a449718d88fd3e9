/*
 * Keeps the program's one Input, built at its first use, and readies it for the next frame.
 */
#include "engine/platform/input.h"

#include <algorithm>

void Input::endFrame() {
    // Before the loop below, which overwrites the phases that mark finished touches.
    std::erase_if(touches,
                  [](const Touch& t) { return t.phase == Touch::ended || t.phase == Touch::cancelled; });
    for (Touch& touch : touches) {
        touch.phase = Touch::stationary;
        touch.delta = Vec2(0);
    }
    for (Button* button : {&left, &right, &middle, &escape})
        button->down = button->up = button->cancelled = false;
    wheel = 0;
    pointerTaken = false;
}

Input& input() {
    static Input only;
    return only;
}
