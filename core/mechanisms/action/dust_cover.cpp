#include "core/mechanisms/action/dust_cover.h"

COMPONENT(DustCover);
COMPONENT(ForwardAssist);

void DustCover::describe(Legs& legs) {
    constexpr int kAxis = 2;
    const auto isSlideOpen = [this] { return slide->getOpenPercent() > 0.1f; };
    const auto turning = [&](State is, const char* name, const Vec3& rest, float speed) {
        legs.leg(is).named(name).lever(kAxis, fromAngle, toAngle).spring(Spring::turnTo(rest, speed));
    };
    turning(closed, "closed", fromAngle, 360);
    turning(open, "open", toAngle, 720);
    legs.go(closed, open).when(isSlideOpen).letGo().sound(soundOpen);
    legs.go(closed, open).held().beyond(0.1f).sound(soundOpen);
    legs.go(open, closed)
        .held()
        .below(0.5f)
        .when([isSlideOpen] { return !isSlideOpen(); })
        .letGo()
        .sound(soundClose);
}

void ForwardAssist::describe(Legs& legs) {
    enum { armed, pressed };
    legs.leg(armed).named("armed").along(moveBoundsObj).pose(toAngle).spring(Spring::toStart(1));
    legs.leg(pressed).named("pressed").along(moveBoundsObj).pose(toAngle).spring(Spring::toStart(1));
    legs.go(armed, pressed).atEnd().sound(soundPush).then([this] { slide->PushByForwardAssist(push); });
    legs.go(pressed, armed).atStart();
}
