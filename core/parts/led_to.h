// Whether a hand that holds a part leads it that way on purpose: one that only leads it on, or holds it,
// trembles.
#pragma once

#include "core/parts/detail_controller.h"
#include "core/parts/hand.h"

inline bool isLedTo(const DetailController& part, Vec3 direction) {
    return part.headsFor(direction) > kHandHeadsThere &&
           glm::dot(part.drag(), DetailController::seenWay(direction)) > kHandTrembles;
}
