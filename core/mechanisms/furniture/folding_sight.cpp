#include "core/mechanisms/furniture/folding_sight.h"

COMPONENT(FoldingSight);
