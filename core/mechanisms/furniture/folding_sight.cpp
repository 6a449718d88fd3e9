#include "core/mechanisms/furniture/folding_sight.h"

COMPONENT(FoldingSight);

void FoldingSight::describe(Legs& legs) {
    constexpr float kSpeed = 360;
    const auto rest = [&](State is, const char* name, const Vec3& angles) {
        legs.leg(is).named(name).lever(axis, fromAngle, toAngle).spring(Spring::turnTo(angles, kSpeed));
    };
    rest(up, "up", fromAngle);
    rest(folded, "folded", toAngle);
    legs.go(up, folded).held().beyond(0.5f).letGo().sound(soundDown);
    legs.go(folded, up).held().below(0.5f).letGo().sound(soundUp);
}
