// The ejector in a bolt's face.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/mechanisms/followers/followers.h"

// A pin that springs out and tips the case out; before that the cartridge presses it in.
class EjectorPin : public Follower {
public:
    EjectorPin() { needs({"moveBoundsObj"}); }  // from where it stands out

    FIELD(BulletEmmiter*, cartridge);

protected:
    void follow() override;
};
