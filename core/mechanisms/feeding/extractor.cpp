/*
 * Lets a spring turn the claw back to `fromAngle` after Extract().
 */
#include "core/mechanisms/feeding/extractor.h"

COMPONENT(Extractor);

void Extractor::describe(Legs& legs) {
    legs.leg(0).pose(fromAngle).spring(Spring::turnTo(fromAngle, 60).slowed());
}
