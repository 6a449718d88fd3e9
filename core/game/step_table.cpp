/*
 * Compares the current values behind the column pointers with one row; a single mismatch makes the
 * step wrong.
 */
#include "core/game/step_table.h"

#include <cstddef>

bool StepTable::holds(int step) const {
    if (step < 1 || step > static_cast<int>(rows.size())) return false;
    const std::vector<int>& row = rows[static_cast<size_t>(step - 1)];
    for (size_t i = 0; i < columns.size(); ++i) {
        if (!isMet(row[i], *columns[i])) return false;
    }
    return true;
}

bool StepTable::isMet(int wanted, int found) {
    if (wanted == any) return true;
    if (wanted < kAllBut / 2) return found != wanted - kAllBut;
    if (wanted < kEither) return found == wanted;
    // either(1, 2) adds 258 to kEither: 258 / 256 is 1, 258 % 256 is 2.
    return found == (wanted - kEither) / kStates || found == (wanted - kEither) % kStates;
}
