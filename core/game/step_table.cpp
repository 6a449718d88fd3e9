#include "core/game/step_table.h"

#include <cstddef>

bool StepTable::holds(int step) const {
    if (step < 1 || step > static_cast<int>(rows.size())) return false;
    const std::vector<int>& row = rows[static_cast<size_t>(step - 1)];
    for (size_t i = 0; i < columns.size(); ++i) {
        if (row[i] != any && row[i] != *columns[i]) return false;
    }
    return true;
}
