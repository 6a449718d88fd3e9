// The bolt head of the M82: it is locked into the barrel, and goes back with that after a shot.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/followers/followers.h"

// It stays with the barrel until the carrier, on its way back, has turned it free: from `fromAngle` to
// `toAngle`, over its path.
class m82Bolt : public Follower {
public:
    m82Bolt() { needs({"moveBoundsObj"}); }

    PART(Slide*, carrier, "boltCarrier");
    FIELD(Object*, lockedAt);  // riding on the barrel: where the carrier stands while it is locked

protected:
    void follow() override;
};
