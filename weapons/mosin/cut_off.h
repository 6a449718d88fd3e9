// The cut-off beside the Mosin's magazine, which throws out the cases as well.
#pragma once

#include "core/mechanisms/action/turn_bolt.h"
#include "core/mechanisms/feeding/built_in_magazine.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"

// When the top cartridge has gone it holds the others down, until the handle of the bolt is turned down or
// another one is pushed in from above. So never two of their rims catch on one another.
class MosinEjector : public DetailController {
public:
    MosinEjector() {
        needs({"moveBoundsObj"});
    }  // from where it lets the cartridges rise to where it holds them

    FIELD(TurnBolt*, bolt);
    FIELD(FeedingEmmiter*, cartridge);
    PART(BuiltInMagazine*, magazine, "cartridges");
    FIELD(const Clip*, soundAmmoRelease);  // the closing handle lets them rise

    bool isHolding = false;

    void onAllDetach() override { onAllAttach(); }
    void onAllAttach() override;
    void onUpdate() override;

private:
    int count = 0;  // of the cartridges when it looked last
};
