/*
 * Carries a press through to its actions: letting go inside calls use(), which runs them in their
 * order, and letting go elsewhere does nothing.
 */
#include "engine/ui/push_button.h"

COMPONENT(PushButton);

void Pressable::letGo(bool isInside) {
    if (isInside) use();
}

PushButton::PushButton() {
    box = "button";
    margin = 10;
}

void PushButton::use() {
    for (const Action& action : actions)
        action.run();
}
