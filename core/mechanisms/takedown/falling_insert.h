// A small part that sits in a larger one, and that nothing holds there once that is off the weapon. Put down,
// the larger part lets it slide out and fall; picked up again, it has it back.
#pragma once

#include "core/parts/detail_detachable.h"

class FallingInsert : public DetailDetachable {
public:
    enum Phase { inside };

    FIELD(Object*, AttachedBounds);  // from its seat to where it falls out
    FIELD(DetailDetachable*, host);

    DetailController* handsOnTo() const override { return host; }
    const DetailController* movesAfter() const override { return host; }
    bool hangsOut() const override;

    void onAllDetach() override { onAllAttach(); }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
