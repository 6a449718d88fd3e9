// Compares two lists that are mostly alike.
#pragma once

#include <utility>
#include <vector>

// Everything in either list with its like in the other one, or with null when it has none there. Quick where
// both have about the same order.
template <class T, class Alike>
std::vector<std::pair<const T*, T*>> pairsOf(const std::vector<T>& before, std::vector<T>& now,
                                             Alike isAlike) {
    std::vector<std::pair<const T*, T*>> pairs;
    std::vector<bool> isTaken(before.size());
    size_t expected = 0;
    for (T& thing : now) {
        const T* found = nullptr;
        for (size_t i = 0; i < before.size() && !found; ++i) {
            const size_t at = (expected + i) % before.size();
            if (isTaken[at] || !isAlike(before[at], thing)) continue;
            found = &before[at];
            isTaken[at] = true;
            expected = at;
        }
        ++expected;
        pairs.emplace_back(found, &thing);
    }
    for (size_t at = 0; at < before.size(); ++at) {
        if (!isTaken[at]) pairs.emplace_back(&before[at], nullptr);
    }
    return pairs;
}
