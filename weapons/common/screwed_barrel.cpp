#include "weapons/common/screwed_barrel.h"

#include "engine/scene/scene.h"

COMPONENT(ScrewedBarrel);

void ScrewedBarrel::describe(Legs& legs) {
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle);
    legs.leg(unseated).named("unseated").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, unseated).beyond(0.01f).placed(0.03f).sound(soundOut1);
    legs.go(unseated, seated).below(0.015f).orFree().placed(0).letGo().sound(soundIn2);
    legs.go(unseated, loose).atEnd().sound(soundOut2);
    legs.go(loose, unseated).overZone().placed(0.95f).sound(soundIn1);
}
