// The receiver cover of the AK-12 with the lever that locks it.
#pragma once

#include "core/mechanisms/action/lifted_carrier.h"

class ak12Cover;

// Turned all the way it drops down, and is open. It is lifted again only under the seated cover.
class ak12CoverLock : public DetailFixed {
public:
    enum State { closed, turned, open };

    ak12CoverLock() { needs({"moveBoundsObj"}); }  // from its place on the receiver down to where it drops

    FIELD(ak12Cover*, cover);
    FIELD(const Clip*, soundOpen);
    FIELD(const Clip*, soundClose1);  // lifted,
    FIELD(const Clip*, soundClose2);  // and turned home

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(closed); }
    void afterOnAllDetach() override { beginOn(open, 1); }
};

// It slides out of its seat backwards, then tips up on its way off. Once out of its seat it goes on by
// itself.
class ak12Cover : public ReceiverCover {
public:
    FIELD(Object*, PreAttachedBounds);  // from where it has left its seat off the weapon
    FIELD(ak12CoverLock*, coverLock);

    void knock() override;

protected:
    void describe(Legs& legs) override;
};
