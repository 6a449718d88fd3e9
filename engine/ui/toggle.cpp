/*
 * Keeps an on/off state and runs actions when it changes. A press and the program both go through
 * setOn, which treats a toggle alone differently from one with a group at its own object or above.
 * In a group all states are changed before any action runs.
 */
#include "engine/ui/toggle.h"

#include "engine/ui/painter.h"

COMPONENT(Toggle);
COMPONENT(ToggleGroup);

namespace {

// The object whose toggles are one choice together with this one, or null.
const Object* groupOf(const Object* object) {
    while (object && !object->get<ToggleGroup>())
        object = object->parent();
    return object;
}

void collectToggles(const Object& object, std::vector<Toggle*>& into) {
    if (auto* toggle = object.get<Toggle>()) into.push_back(toggle);
    for (const Object* child : object.allChildren())
        collectToggles(*child, into);
}

}  // namespace

Toggle::Toggle() {
    box = "toggle";
    margin = 8;
}

void Toggle::setOn(bool on) {
    if (on == state) return;
    const Object* group = groupOf(object);
    if (!group) {
        state = on;
        return tell();
    }
    // A group's chosen toggle refuses to go off; use recognises this by the state being on both
    // before and after.
    if (!on) return;
    // First the new state of all, then the news of it: whoever hears of it finds exactly one on.
    std::vector<Toggle*> all;
    collectToggles(*group, all);
    // Keeps those that were on, as they alone have a change to tell. This toggle is still off
    // here, so it drops out as well.
    std::erase_if(all, [&](const Toggle* toggle) { return !toggle->state; });
    state = true;
    for (Toggle* other : all)
        other->state = false;
    for (Toggle* other : all)
        other->tell();
    tell();
}

void Toggle::use() {
    const bool wasOn = state;
    setOn(!state);
    if (!wasOn || !state) return;
    for (const Action& action : actionsAgain)
        action.run();
}

void Toggle::tell() const {
    // An action's own argument takes precedence; the new state is passed just where that is empty.
    for (const Action& action : actions) {
        action.target->perform(action.operation,
                               action.argument.empty() ? (state ? "true" : "false") : action.argument);
    }
}

std::optional<Look> Toggle::look(LookState shown) const {
    shown.isOn = state;
    return Pressable::look(shown);
}

void Toggle::paint(Painter& painter) {
    Rect::paint(painter);
    // Without a picture of its own for "on", the ordinary one stays.
    const Picture* shown = state && pictureOn ? pictureOn : picture;
    if (shown) PictureView::paint(painter, *shown);
}
