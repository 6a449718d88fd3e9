#include "core/mechanisms/takedown/latched_part.h"

COMPONENT(LatchedPart);
COMPONENT(LatchButton);
COMPONENT(ReleaseButton);

void LatchedPart::describe(Legs& legs) {
    legs.leg(latched).named("attached").along(AttachedBounds).pose(fromAngle);
    Leg& rail = legs.leg(unlatched).named("unlatched").along(AttachedBounds).pose(fromAngle);
    if (tippedAngle != kUntipped) rail.tipping(fromAngle, tippedAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(latched, unlatched).beyond(0.02f).placed(unlatchedAt).sound(soundClipOut1);
    legs.go(unlatched, latched).below(latchedBelow()).placed(0).letGo().sound(soundClipIn2);
    legs.go(unlatched, loose).atEnd().sound(soundClipOut2);
    legs.go(loose, unlatched).overZone().placed(0.9f).sound(soundClipIn1);
}

void LatchButton::describe(Legs& legs) {
    constexpr float kSpeed = 0.3f;
    legs.leg(out)
        .named("out")
        .along(moveBoundsObj)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(kSpeed))
        .spring(Spring::toStart(kSpeed));
    legs.leg(pressed).named("pressed").along(moveBoundsObj).pose(fromAngle);

    const Condition isCaught([this] { return part->isLatched(); }, "it has nothing to free");
    legs.go(out, pressed).held().atEnd().when(isCaught).then([this] { part->Unlatch(); }).passTo(part);
    legs.go(pressed, out).when(isCaught);
}

void ReleaseButton::describe(Legs& legs) {
    constexpr float kSpeed = 2;
    legs.leg(out)
        .named("out")
        .along(moveBoundsObj)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(kSpeed))
        .spring(Spring::toStart(kSpeed));
    legs.leg(pressed).named("pressed").along(moveBoundsObj).pose(fromAngle);
    legs.go(out, pressed).held().atEnd().passTo(part);
    legs.go(pressed, out).anyPush().when([this] {
        return !part->touchedDown && (isCaught ? isCaught() : part->standing() == part->home());
    });
}
