// The game of the PPS-43 submachine gun: its parts, and what is its own.
#pragma once

#include "weapons/common/hinged_smg.h"

class pps43GameCtrl : public HingedSmgCtrl {
public:
    FIELD(ReleaseButton*, lowerReleaseObj);

protected:
    void describe() override;
};
