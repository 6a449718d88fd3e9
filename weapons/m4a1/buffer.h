// The buffer with the recoil spring, in the tube of the lower receiver.
#pragma once

#include "core/parts/detail_detachable.h"
#include "core/parts/part_of.h"

class m4a1GameController;

class m4a1Recoil : public PartOf<m4a1GameController, DetailDetachable> {
public:
    enum Phase { inside, comingOut };

    FIELD(Object*, Attached2Bounds);  // from the mouth of the tube to where the carrier pushes it
    FIELD(Object*, AttachedBounds);   // from the mouth out of the tube
    PART(DetailController*, lockObj, "bufferRetainer");  // the pin that keeps it in the open tube
    FIELD(DetailController*, SpringEndObj);              // the spring reaches from the buffer to there
    FIELD(Object*, SpringEndPusher);                     // the closed end of the tube
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
