// What fires the rifle.
#pragma once

#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/fire_control/fire_group.h"

using m4a1BulletEmmiter = FeedingEmmiter;
using m4a1Trigger = HookedTrigger;
using m4a1Hammer = SearedHammer;
using m4a1Sear = Disconnector;
using m4a1AutoSear = AutomaticSear;

class m4a1Selector : public FireSelector {
public:
    FIELD(Vec3, blockedByHammerAngle);  // it can't be put on safe while the hammer is down
};
