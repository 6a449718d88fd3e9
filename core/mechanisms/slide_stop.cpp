#include "core/mechanisms/slide_stop.h"

COMPONENT(SlideStop);

void SlideStop::describe(Legs& legs) {
    constexpr float kLeverSpeed = 180;
    legs.leg(lowered)
        .named("lowered")
        .pose(toAngle)
        .spring(Spring::turnTo(toAngle, kLeverSpeed))
        .whileHeld(Spring::turnTo(toAngle, kLeverSpeed));
    legs.leg(raised).named("raised").pose(fromAngle).spring(Spring::turnTo(fromAngle, kLeverSpeed));

    legs.go(lowered, raised).notHeld().when([this] { return isLifted(); }).sound(soundOnSlideStop);
    legs.go(raised, lowered).held().sound(soundPush);
    legs.go(raised, lowered).notHeld().sound(soundPush).when([this] {
        const bool carriesSlide = slide->isWorking() && slide->standsAt(slide->OnSlideStopPoint);
        return !isLifted() && !carriesSlide;
    });
}

bool SlideStop::isLifted() const {
    const bool isPushedUp =
        magazine->isLatched() && magazine->isEmpty() && cartridge->state != BulletEmmiter::magazin;
    return isPushedUp && (!slide->isWorking() || slide->isBehindSlideStop());
}

void SlideStop::onCheckState() {
    DetailFixed::onCheckState();
    slide->isHeldOpen = state == raised && slide->isWorking();
}
