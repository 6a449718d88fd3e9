// Numbers as scene files write them.
#pragma once

#include <cmath>
#include <optional>

#include <yaml-cpp/yaml.h>

#include "engine/base/maths.h"

// A number; nothing when it is none, or so large that nobody can have meant it.
inline std::optional<float> readNumber(const YAML::Node& node) {
    constexpr float kLargest = 1e6f;
    float number = 0;
    if (!node.IsScalar() || !YAML::convert<float>::decode(node, number)) return std::nullopt;
    return std::abs(number) <= kLargest ? std::optional(number) : std::nullopt;
}

// Numbers from a list such as [1, 2.5, 0]; missing ones at the end stay as in `otherwise`. Nothing when it is
// no list of numbers or too long.
template <int Count>
std::optional<glm::vec<Count, float>> readNumbers(const YAML::Node& node, glm::vec<Count, float> otherwise) {
    if (!node.IsSequence() || node.size() > Count) return std::nullopt;
    for (size_t i = 0; i < node.size(); ++i) {
        const auto number = readNumber(node[i]);
        if (!number) return std::nullopt;
        otherwise[static_cast<int>(i)] = *number;
    }
    return otherwise;
}
