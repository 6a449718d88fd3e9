// What the weapon must be like for each step to be right: a row for each step, a column for each thing looked
// at.
#pragma once

#include <climits>
#include <vector>

class StepTable {
public:
    static constexpr int any = INT_MIN;  // not looked at in this step

    StepTable() = default;
    StepTable(std::vector<const int*> lookedAt, std::vector<std::vector<int>> wanted)
        : columns(std::move(lookedAt)), rows(std::move(wanted)) {}

    // Steps count from 1. A step without a row is never right.
    bool holds(int step) const;

private:
    std::vector<const int*> columns;
    std::vector<std::vector<int>> rows;
};
