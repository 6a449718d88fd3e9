// How long a way looks to the user, over the table.
#pragma once

#include "engine/base/maths.h"

// As a share of its length: a finger that moves a part goes no further than the part seems to.
float seenShare(Vec3 direction);
