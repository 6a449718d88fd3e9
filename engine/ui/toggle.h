// Switches that stay on or off, alone or as a choice of one among several.
#pragma once

#include "engine/ui/push_button.h"

// A change runs the actions, whether the user or the program made it. An action that takes yes or no is given
// the toggle's new state.
class Toggle : public Pressable {
public:
    Toggle();

    FIELD(const Picture*, pictureOn, nullptr);  // in place of `picture` while it is on
    // What a press does that can't switch it off, for it is the chosen one of a group.
    FIELD(std::vector<Action>, actionsAgain, std::vector<Action>());

    bool isOn() const { return state; }
    // In a group, switching one on switches the others off, and that is the only way to switch one off.
    void setOn(bool on);

    std::optional<Look> look(LookState shown) const override;
    void paint(Painter& painter) override;

protected:
    void use() override;

private:
    void tell() const;

    bool state = declare("isOn", state, false);
};

// Makes all toggles below its object one choice.
class ToggleGroup : public Component {};
