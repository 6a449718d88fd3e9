// What a press makes do something: buttons, and the base of all that is pressed like one.
#pragma once

#include "engine/ui/picture_view.h"

class Pressable : public PictureView {
public:
    FIELD(std::vector<Action>, actions, std::vector<Action>());

    bool isSolid() const override { return true; }
    Press press() const override { return Press::light; }
    void letGo(bool isInside) override;

protected:
    // Pressed and released above it.
    virtual void use() = 0;
};

// Runs its actions when it is pressed and released. Texts on it are children of their own.
class PushButton : public Pressable {
public:
    PushButton();

    // It closes what it is on: Escape presses it as well, and so does a click beside all widgets.
    FIELD(bool, closes, false);

protected:
    void use() override;
};
