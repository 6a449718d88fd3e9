#include "core/parts/workbench.h"

#include "core/parts/root_detail.h"

bool Workbench::isForFingers(const DetailController& part) const {
    return part.object->layer() == Layer::touchable || hindrancesFor(part) > 0;
}

bool Workbench::liesTurnedOver() const {
    return rootDetail->isFoundFlipped();
}
