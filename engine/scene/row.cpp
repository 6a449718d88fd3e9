/*
 * Reads what a row says of itself and works out where each of its things sits, by walking from the
 * first one to the wanted index and turning the result about the ring's middle last.
 */
#include "engine/scene/row.h"

namespace {

constexpr int kMost = 500;

// Takes it out of the entry altogether: what stays there is told of each one.
std::optional<SceneValue> takeOut(SceneEntry& entry, std::string_view key) {
    const SceneValue* found = findValue(entry.values, key);
    if (!found) return std::nullopt;
    // A copy, because `found` points into the list that the erase is about to change.
    const SceneValue value = *found;
    std::erase_if(entry.values, [&](const SceneValue& v) { return v.key == key; });
    return value;
}

}  // namespace

Row::Row(SceneEntry& entry, const ValueReader& values) {
    const auto number = takeOut(entry, "count");
    size = values.wholeNumber(number ? &*number : nullptr, 1);
    if (size < 1 || size > kMost) {
        values.complain(*number, "wants a number from 1 to " + std::to_string(kMost));
        size = 1;
    }
    if (const auto value = takeOut(entry, "step")) step = values.vector(&*value, step);
    if (const auto value = takeOut(entry, "zigzag")) zigzag = values.vector(&*value, zigzag);
    if (const auto value = takeOut(entry, "bend")) bend = values.number(&*value, bend);
    if (const auto value = takeOut(entry, "ring")) {
        SceneEntry inner = values.inner(*value);
        ring.emplace();
        ring->middle = values.vector(inner.take("at"), ring->middle);
        ring->turn = values.number(inner.take("turn"), 0);
        const SceneValue* about = inner.take("about");
        const std::string axis = about ? values.name(*about) : "";
        if (axis == "x" || axis == "y" || axis == "z") {
            ring->axis[axis[0] - 'x'] = 1;
        } else {
            values.complain(*value, "wants the axis about which it runs: {at: [0, 0], about: x, turn: 10}");
        }
        values.complainOfUnused(inner);
    }
}

Drawn Row::place(int index, const Drawn& first) const {
    Drawn here = first;
    float turned = 0;
    for (int i = 1; i <= index; ++i) {
        // With a bend of 5 the first step is turned by 5 degrees and the second by 10, so the row
        // curves instead of running straight at a slant.
        const Quat on = aroundAxis(kForward, bend * static_cast<float>(i));
        here.place += on * step;
        here.turn = on * first.turn;
        if (!ring) continue;
        // Nearer to the middle the same way is a larger turn.
        const auto radius = [&](Vec3 place) {
            const Vec3 out = place - ring->middle;
            return glm::length(out - ring->axis * glm::dot(out, ring->axis));
        };
        // With the first one at radius 20 and this one at 10, a turn of 5 adds 10 degrees. A
        // radius below 1 counts as 1, which keeps the quotient finite.
        turned += ring->turn * radius(first.place) / std::max(radius(here.place), 1.0f);
    }
    // Added after the walk, so it shifts indexes 1, 3, 5 and so on without piling up.
    if (index % 2) here.place += zigzag;
    if (!ring) return here;
    const Quat around = aroundAxis(ring->axis, turned);
    return {ring->middle + around * (here.place - ring->middle), around * here.turn};
}
