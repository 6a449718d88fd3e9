#include "weapons/common/screwed_barrel.h"

#include "engine/scene/scene.h"

COMPONENT(ScrewedBarrel);
COMPONENT(BarrelNut);

void ScrewedBarrel::describe(Legs& legs) {
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle);
    legs.leg(unseated).named("unseated").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, unseated).beyond(0.01f).placed(0.03f).sound(soundOut1);
    legs.go(unseated, seated).below(0.015f).orFree().placed(0).letGo().sound(soundIn2);
    legs.go(unseated, loose).atEnd().sound(soundOut2);
    legs.go(loose, unseated).overZone().placed(0.95f).sound(soundIn1);
}

void BarrelNut::describe(Legs& legs) {
    legs.leg(screwed)
        .named("attached")
        .along(AttachedBounds)
        .tilting(0, fromAngle, toAngle)
        .whileHeld(Spring::toEnd(speed))
        .spring(Spring::toStart(speed));
    legs.leg(unscrewed).named("unscrewed").along(PreAttachedBounds).pose(toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(DetachedAngle);

    legs.go(screwed, unscrewed).held().atEnd().placed(0.03f).sound(soundOut1);
    const Condition canBeScrewed = barrelStop ? !off(barrel) : in(barrel);
    legs.go(unscrewed, screwed).atStart().when(canBeScrewed).placed(1).letGo().sound(soundIn2);
    legs.go(unscrewed, unscrewed).held().atStart().when(!off(barrel) && !canBeScrewed).passTo(barrel);
    legs.go(unscrewed, loose).atEnd().sound(soundOut2);
    legs.go(loose, unscrewed).overZone().placed(0.95f).sound(soundIn1);
}

void BarrelNut::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (barrelStop && !off(this)() && !off(barrel)() && !barrel->touchedDown)
        barrel->pushedToStart(barrelStop);
}
