#include "core/mechanisms/action/dust_cover.h"

COMPONENT(DustCover);
COMPONENT(ForwardAssist);

void DustCover::describe(Legs& legs) {
    constexpr int kAxis = 2;
    const Condition isPassing([this] { return isSlidePassing(); }, "the slide is passing");
    const auto turning = [&](State is, const char* name, const Vec3& rest, float speed) {
        legs.leg(is).named(name).lever(kAxis, fromAngle, toAngle).spring(Spring::turnTo(rest, speed));
    };
    turning(closed, "closed", fromAngle, 360);
    turning(open, "open", toAngle, 720);
    legs.go(closed, open).when(isPassing).letGo().sound(soundOpen);
    legs.go(closed, open).held().beyond(0.1f).sound(soundOpen);
    // The hand that opens it may tremble.
    const Condition isShut([this] { return wasWideOpen || way().isForetold() || travelled() < 0.1f; },
                           "it has stood open, or is nearly shut");
    legs.go(open, closed).held().below(0.5f).when(!isPassing).when(isShut).letGo().sound(soundClose);
}

void DustCover::afterOnAllDetach() {
    beginOn(open, 1);
    wasSlideBehind = isSlideBehind();
}

void DustCover::afterOnAllAttach() {
    beginOn(isOpenAtStart ? open : closed, isOpenAtStart ? 1.0f : 0.0f);
    wasSlideBehind = false;
}

void DustCover::onCheckState() {
    DetailFixed::onCheckState();
    wasSlideBehind = isSlideBehind();
    constexpr float kWide = 0.9f;
    wasWideOpen = state == open && (wasWideOpen || travelled() > kWide);
}

bool DustCover::isSlideBehind() const {
    constexpr float kPassed = 0.45f;
    return slide->getOpenPercent() > kPassed;
}

// A shot may drive it past in one go.
bool DustCover::isSlidePassing() const {
    constexpr float kMeets = 0.1f;
    const bool isBehind = isSlideBehind();
    return isBehind != wasSlideBehind || (!isBehind && slide->getOpenPercent() > kMeets);
}

void ForwardAssist::describe(Legs& legs) {
    enum { armed, pressed };
    legs.leg(armed).named("armed").along(moveBoundsObj).pose(toAngle).spring(Spring::toStart(1));
    legs.leg(pressed).named("pressed").along(moveBoundsObj).pose(toAngle).spring(Spring::toStart(1));
    legs.go(armed, pressed).atEnd().sound(soundPush).then([this] {
        constexpr float kReach = 0.8f;  // a slide that is further open it doesn't touch
        if (slide->getOpenPercent() < kReach) slide->PushByForwardAssist(push);
    });
    legs.go(pressed, armed).atStart();
}
