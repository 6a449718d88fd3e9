#include "core/mechanisms/action/carrier_group.h"

void CarrierGroup::describeOrder() const {
    camPin->goesOn().when(in(bolt) && off(striker) && off(carrier));
    striker->goesOn().when(in(camPin));
    strikerPin->goesOn().when(in(striker) && off(carrier));
}

Condition CarrierGroup::isReady() const {
    return (in(camPin) && (in(strikerPin) || off(striker))) || (off(bolt) && off(striker));
}

std::vector<std::pair<DetailController*, Condition>> CarrierGroup::barred() const {
    const Condition isCarrierIn = !off(carrier);
    return {{strikerPin, !off(strikerPin) && isCarrierIn},
            {striker, !off(striker) && (isCarrierIn || !off(strikerPin))},
            {camPin, !off(camPin) && (isCarrierIn || !off(striker))},
            {bolt, !off(bolt) && (isCarrierIn || !off(striker))}};
}
