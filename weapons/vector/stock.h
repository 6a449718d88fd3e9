// The stock of the Vector, which folds to the side on which the gun lies.
#pragma once

#include "core/mechanisms/furniture/folding_stock.h"

// Folded it lies under a gun that has been turned back, and holds that up.
class vectorStock : public SideFoldingStock {
protected:
    void afterOnUpdate() override;
};
