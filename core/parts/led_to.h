// Whether a hand that holds a part leads it that way on purpose: one that only leads it on, or holds it,
// trembles.
#pragma once

#include "core/parts/detail_controller.h"
#include "core/parts/hand.h"

inline bool isLedTo(const DetailController& part, Vec3 way) {
    return part.headsFor(way) > kHandHeadsThere &&
           glm::dot(part.drag(), DetailController::seenWay(way)) > kHandTrembles;
}
