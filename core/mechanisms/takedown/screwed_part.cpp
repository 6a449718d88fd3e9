#include "core/mechanisms/takedown/screwed_part.h"

COMPONENT(ScrewedPart);

void ScrewedPart::describe(Legs& legs) {
    static constexpr float kPushedHome = 0.01f;  // else nothing holds it any more, once it is unscrewed
    legs.leg(screwed)
        .named("attached")
        .along(AttachedBounds)
        .tilting(axisOf(toAngle - fromAngle), fromAngle, toAngle)
        .whileHeld(Spring::toEnd(speed))
        .spring(Spring::toStart(speed))
        .clicking(nullptr, nullptr, soundOut1);
    legs.leg(unscrewed)
        .named("unscrewed")
        .along(PreAttachedBounds)
        .pose(toAngle)
        .spring(Spring::toStart(1).when([&legs] { return !legs.hasComeFrom(screwed); }))
        .spring(Spring::toEnd(1).when([&legs] { return legs.progress() > kPushedHome; }));
    legs.leg(loose).loose(DetachedBounds).pose(DetachedAngle);

    const Condition canBeScrewed = !keptBarrel ? Condition() : barrelStop ? !off(keptBarrel) : in(keptBarrel);
    legs.go(screwed, unscrewed).held().atEnd().placed(0.03f).sound(soundOut1);
    legs.go(unscrewed, screwed).atStart().when(canBeScrewed).placed(1).letGo().sound(soundIn2);
    if (keptBarrel)
        legs.go(unscrewed, unscrewed)
            .held()
            .atStart()
            .when(!off(keptBarrel) && !canBeScrewed)
            .passTo(keptBarrel);
    legs.go(unscrewed, loose).atEnd().sound(soundOut2);
    legs.go(loose, unscrewed).overZone().placed(0.95f).sound(soundIn1);
}

void ScrewedPart::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (barrelStop && !isOff() && keptBarrel && !keptBarrel->isOff() && !keptBarrel->touchedDown)
        keptBarrel->pushedToStart(barrelStop);
}
