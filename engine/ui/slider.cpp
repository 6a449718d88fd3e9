/*
 * Turns a pointer position into a stepped, limited number and draws that number as a partly filled
 * track with a knob. The pointer's path joins the program's in setValue, which tells the actions
 * and then the listeners, but only after a real change. Pointer and drawing both count the travel
 * as the width less one knob, so the knob's centre follows the pointer.
 */
#include "engine/ui/slider.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/painter.h"

COMPONENT(Slider);

namespace {

constexpr float kKnob = 24;
constexpr float kTrack = 6;

}  // namespace

void Slider::setValue(float value) {
    // Steps count from lowest and the limits come last: from 0 to 10 by 4, a 10 rounds to 12 and
    // is cut back to 10.
    if (step > 0) value = lowest + std::round((value - lowest) / step) * step;
    value = std::clamp(value, lowest, highest);
    if (value == current) return;
    current = value;
    for (const Action& action : actions)
        action.run();
    for (const auto& hear : listeners)
        hear(current);
}

void Slider::check(const Complaint& report) {
    Rect::check(report);
    if (lowest >= highest) report("highest has to be above lowest");
}

void Slider::held(Vec2 point) {
    setValue(lowest + (highest - lowest) * clamp01(point.x / (extent().x - kKnob) + 0.5f));
}

void Slider::paint(Painter& painter) {
    Rect::paint(painter);
    const float length = painter.place.extent.x - kKnob;
    const float filled = length * clamp01((current - lowest) / (highest - lowest));
    const auto draw = [&](const char* part, float from, float to, float breadth) {
        const auto drawn = findLook(part, painter.state);
        if (drawn) painter.addBox(*drawn, Vec2((from + to) / 2, 0), Vec2(to - from, breadth));
    };
    draw("track", -length / 2, length / 2, kTrack);
    if (filled > 0) draw("track-filled", -length / 2, filled - length / 2, kTrack);
    draw("knob", filled - (length + kKnob) / 2, filled - (length - kKnob) / 2, kKnob);
}
