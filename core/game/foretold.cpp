#include "core/game/foretold.h"

#include <utility>

#include "core/mechanisms/fire_control/trigger.h"

Foretold::Foretold(DetailController& itsPart, Legs::Place place, bool isHeld)
    : part(itsPart),
      there(part.way(), place),
      wasHeld(std::exchange(part.touchedDown, isHeld)),
      trigger(dynamic_cast<Trigger*>(&part)) {
    if (trigger)
        pull = std::exchange(trigger->triggeredPercent, place.leg->number == Trigger::pulled ? 1 : 0);
}

Foretold::~Foretold() {
    part.touchedDown = wasHeld;
    if (trigger) trigger->triggeredPercent = pull;
}
