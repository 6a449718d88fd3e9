// What a cartridge in the chamber presses on: the ejector in a bolt's face, or a sign that one sees or feels,
// such as a pin that stands out or a raised extractor.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/mechanisms/followers/followers.h"

// With one in the chamber it stands at `toAngle`, or at the end of its path if it has one.
class PressedByCartridge : public Follower {
public:
    FIELD(BulletEmmiter*, cartridge);

protected:
    void follow() override;
};
