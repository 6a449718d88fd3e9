// A knob on a track, for a number between two others.
#pragma once

#include <functional>

#include "engine/ui/rect.h"

class Slider : public Rect {
public:
    FIELD(float, lowest, 0);
    FIELD(float, highest, 1);
    FIELD(float, step, 0, kFrom0);  // only every so much counts; 0: every value
    // Run at each change, whether the user or the program made it.
    FIELD(std::vector<Action>, actions, std::vector<Action>());

    float value() const { return current; }
    void setValue(float value);
    // Hear of each further change as well.
    void onChange(std::function<void(float)> hear) { listeners.push_back(std::move(hear)); }

    void check(const Complaint& report) override;

    bool isSolid() const override { return true; }
    Press press() const override { return Press::firm; }
    void held(Vec2 point) override;
    void paint(Painter& painter) override;

private:
    float current = declare("value", current, 0.0f);
    std::vector<std::function<void(float)>> listeners;
};
