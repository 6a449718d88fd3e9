#include "weapons/deagle/barrel.h"

#include "engine/scene/scene.h"

COMPONENT(DEagleBarrel);

void DEagleBarrel::describe(Legs& legs) {
    constexpr float kHomeSpeed = 1;
    constexpr float kCreep = 0.3f;
    const auto isDrawnHome = [this] { return drawnHomeWhen(); };
    const auto isPushedOut = [this] { return pushedOutWhen(); };
    const auto isNearlyOff = [this] { return way().progress() > 0.5f; };
    legs.leg(locked).named("attached").standing(AttachedBounds).pose(fromAngle);
    legs.leg(unlocked)
        .named("unlocked")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toStart(kHomeSpeed).when(isDrawnHome))
        .spring(Spring::toStart(kHomeSpeed).when(isDrawnHome))
        .spring(Spring::toEnd(kCreep).when(isPushedOut));
    legs.leg(lifting)
        .named("lifting")
        .along(AttachedBounds1)
        .tilting(1, fromAngle, toAngle)
        .spring(Spring::toEnd(kCreep).when(isNearlyOff))
        .spring(Spring::toStart(kCreep));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(locked, unlocked).anyPush();
    legs.go(unlocked, locked).atStart().anyPush();
    legs.go(unlocked, lifting).held().atEnd().push(Z);
    legs.go(lifting, unlocked).atStart();
    legs.slidesOff(lifting, soundOut, soundIn);
}

void DEagleBarrel::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    const auto length = [](const Object* path) {
        return glm::distance(path->position(), path->child(0)->position());
    };
    const float forward = AttachedPhase == unlocked ? way().progress() : AttachedPhase == locked ? 0 : 1;
    slideRoom = forward * length(AttachedBounds) / length(slide->RailBounds);
}

bool DEagleBarrel::isSlideTooFar() const {
    constexpr float kTouching = 0.003f;
    return slide->getRailPercent() > slideRoom + kTouching;
}
