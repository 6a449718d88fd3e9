// What tells by sight or touch that a cartridge is in the chamber: a pin that stands out, a raised extractor.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/mechanisms/followers/followers.h"

// With one in the chamber it stands at `toAngle`, or at the end of its path if it has one.
class LoadedSign : public Follower {
public:
    FIELD(BulletEmmiter*, cartridge);

protected:
    void follow() override;
};
