#include "engine/scene/row.h"

namespace {

constexpr int kMost = 500;

// Takes it out of the entry altogether: what stays there is told of each one.
std::optional<SceneValue> takeOut(SceneEntry& entry, std::string_view key) {
    const SceneValue* found = findValue(entry.values, key);
    if (!found) return std::nullopt;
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
}

Drawn Row::place(int index, const Drawn& first) const {
    Drawn here = first;
    for (int i = 1; i <= index; ++i) {
        const Quat on = aroundAxis(kForward, bend * static_cast<float>(i));
        here.place += on * step;
        here.turn = on * first.turn;
    }
    if (index % 2) here.place += zigzag;
    return here;
}
