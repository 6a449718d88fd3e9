#include "weapons/dp27/action.h"

#include <algorithm>

#include "engine/scene/rigid_body.h"
#include "engine/scene/scene.h"

COMPONENT(dp27GasTube);
COMPONENT(dp27BoltCarrier);
COMPONENT(dp27Sear);
COMPONENT(dp27BoltCarrierFixator);

namespace {

constexpr float kDrives[] = {1, 0.2f, 0.12f};
constexpr int kSettings = std::size(kDrives);

}  // namespace

float dp27GasTube::drive() const {
    return AttachedPhase == seated ? kDrives[setting] : 0;
}

void dp27GasTube::turnTo(int next) {
    setting = next;
    angle = settingTurn * static_cast<float>(setting);
}

void dp27GasTube::describe(Legs& legs) {
    legs.leg(seated)
        .named("attached")
        .along([this] { return in(barrel)() && AttachedPhase == seated ? SettingBounds : AttachedBounds; })
        .pose(angle)
        .spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(angle);

    legs.go(seated, seated).held().atEnd().when(!off(barrel)).letGo().sound(soundChange).then([this] {
        turnTo((setting + 1) % kSettings);
    });
    legs.go(seated, loose).held().atEnd().when(off(barrel)).sound(soundOut);
    legs.go(loose, seated).held().overZone().when(off(barrel)).placed(0.95f).sound(soundIn);
}

void dp27Sear::follow() {
    const OpenBolt& carrier = *trigger->bolt;
    const float pulled = clamp01(trigger->triggeredPercent / trigger->releaseAt);
    setFromToAnglePercentRotation(std::max(pulled, carrier.isFree() ? 0 : carrier.getPressOnSear()));
}

void dp27BoltCarrierFixator::describe(Legs& legs) {
    constexpr float kSnap = 360;
    const Condition isClosed([this] { return boltCarrier->isClosed(); }, "the carrier must be closed");
    legs.leg(shut)
        .named("attached")
        .standing(FixedBounds)
        .lever(0, fromAngle, toAngle)
        .spring(Spring::turnTo(fromAngle, kSnap));
    legs.leg(open)
        .named("open")
        .standing(UnfixedBounds)
        .on(boltCarrier->object)
        .lever(0, fromAngle, toAngle)
        .spring(Spring::turnTo(toAngle, kSnap));
    legs.leg(sliding).named("sliding").along(UnfixedBounds).on(boltCarrier->object).pose(toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(shut, open).held().beyond(0.5f).when(isClosed).letGo().sound(soundOpen);
    legs.go(open, shut).held().below(0.5f).when(isClosed).letGo().sound(soundClose);
    legs.go(open, sliding).held().push(X).when(later(canSlide));
    legs.go(sliding, open).held().atStart().letGo();
    // What goes on the rod after it pushes it home.
    legs.go(sliding, open).anyPush().when(!later(canSlide)).letGo();
    legs.drawnOff(sliding, soundOut, soundIn).when(later(canSlide));
}
