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
    legs.go(lowered, raised)
        .held()
        .when([this] { return slide->isWorking() && slide->isBehindSlideStop(); })
        .letGo()
        .sound(soundPush)
        .then([this] { isPushedUp = true; });
    legs.go(raised, lowered).held().sound(soundPush).then([this] { isPushedUp = false; });
    legs.go(raised, lowered).notHeld().sound(soundPush).when([this] {
        return !isLifted() && !carriesSlide() && !isPushedUp;
    });
}

bool SlideStop::isLifted() const {
    const bool isByFollower = cartridge->isSourceEmpty() && cartridge->state != BulletEmmiter::magazin;
    return isByFollower && (!slide->isWorking() || slide->isBehindSlideStop());
}

bool SlideStop::carriesSlide() const {
    return slide->isWorking() && slide->standsAt(slide->OnSlideStopPoint);
}

void SlideStop::check(const Complaint& report) {
    DetailFixed::check(report);
    const Vec3 backwards = slide->AttachedBounds->child(0)->position() - slide->AttachedBounds->position();
    const Vec3 travel = slide->OnSlideStopPoint->position() - slide->object->position();
    const Vec3 face = cartridge->ZatvorBulletPos->position() + travel;
    if (glm::dot(face - cartridge->RightMagazinBounds->position(), backwards) < 0)
        report("it holds the slide ahead of the magazine's lips, where that takes no cartridge along");
}

void SlideStop::onCheckState() {
    isPushedUp = isPushedUp && !carriesSlide();
    DetailFixed::onCheckState();
    slide->isHeldOpen = state == raised && slide->isWorking();
}
