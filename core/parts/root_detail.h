// The weapon's frame. It lies on the table and can be turned over, with all that is on it.
#pragma once

#include "core/parts/detail_controller.h"

class RootDetail : public DetailController {
public:
    bool isFlipped = false;

    // The pose is turned over, or back, at once.
    void Flip();

    void onAllDetach() override { turnTo(false); }
    void onAllAttach() override { turnTo(false); }

private:
    void turnTo(bool flipped);
};
