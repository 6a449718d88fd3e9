/*
 * Leaves it to the frame to tell whether the weapon lies turned over.
 */
#include "core/parts/workbench.h"

#include "core/parts/root_detail.h"

bool Workbench::liesTurnedOver() const {
    return rootDetail->isFoundFlipped();
}
