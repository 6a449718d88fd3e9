#include "core/mechanisms/takedown/push_rod.h"

COMPONENT(PushRod);

void PushRod::describe(Legs& legs) {
    constexpr float kReleased = 0.9f;
    for (const State each : {out, pressed}) {
        Leg& leg = legs.leg(each)
                       .named(each == out ? "out" : "pressed")
                       .along(moveBoundsObj)
                       .pose(fromAngle)
                       .spring(Spring::toStart(returnSpeed));
        if (pushSpeed > 0) leg.whileHeld(Spring::toEnd(pushSpeed));
    }
    legs.go(out, pressed).held().atEnd().sound(soundPush);
    legs.go(pressed, out).below(kReleased).orFree().sound(soundRelease);
}
