// What the weapon must be like for each step to be right: a row for each step, a column for each thing looked
// at.
#pragma once

#include <climits>
#include <vector>

class StepTable {
public:
    static constexpr int any = INT_MIN;  // not looked at in this step
    static constexpr int allBut(int value) { return kAllBut + value; }
    static constexpr int either(int one, int other) { return kEither + one * kStates + other; }

    StepTable() = default;
    StepTable(std::vector<const int*> lookedAt, std::vector<std::vector<int>> wanted)
        : columns(std::move(lookedAt)), rows(std::move(wanted)) {}

    // Steps count from 1. A step without a row is never right.
    bool holds(int step) const;

private:
    // States are small numbers; far below them lie those that are not wanted, far above them the pairs.
    static constexpr int kStates = 256;
    static constexpr int kAllBut = INT_MIN / 2;
    static constexpr int kEither = INT_MAX / 2;
    static bool isMet(int wanted, int found);

    std::vector<const int*> columns;
    std::vector<std::vector<int>> rows;
};
