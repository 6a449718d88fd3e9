/*
 * Moves the DP-27's gas tube, sear, bolt lockers and the fixator of its carrier. Most of them go
 * by another part: the tube by the barrel, the sear by the trigger and the carrier, the lockers by
 * the carrier and by each other. The fixator only changes between shut and open while the carrier
 * is closed.
 */
#include "weapons/machineguns/dp27/action.h"

#include <algorithm>

#include "engine/scene/rigid_body.h"
#include "engine/scene/scene.h"

COMPONENT(dp27GasTube);
COMPONENT(dp27BoltCarrier);
COMPONENT(dp27Sear);
COMPONENT(dp27BoltLocker);
COMPONENT(dp27BoltCarrierFixator);

namespace {

// One entry for each setting; the number of settings follows from the length of this table.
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

    // Each full pull goes one setting on and ends the grip, and the spring draws the tube back.
    // After the last, 2, comes (2 + 1) % 3 = 0, the full drive.
    legs.go(seated, seated).held().atEnd().when(!off(barrel)).letGo().sound(soundChange).then([this] {
        turnTo((setting + 1) % kSettings);
    });
    legs.go(seated, loose).held().atEnd().when(off(barrel)).sound(soundOut);
    // Placed a little short of the end, since at the end the tube would come loose again.
    legs.go(loose, seated).held().overZone().when(off(barrel)).placed(0.95f).sound(soundIn);
}

void dp27Sear::follow() {
    const OpenBolt& carrier = *trigger->bolt;
    const float pulled = clamp01(trigger->triggeredPercent / trigger->releaseAt);
    // The stronger of the two wins, so a trigger let go can't lift the sear through a carrier that
    // still presses on it.
    setFromToAnglePercentRotation(std::max(pulled, carrier.isFree() ? 0 : carrier.getPressOnSear()));
}

void dp27BoltLocker::describe(Legs& legs) {
    RailPart::describe(legs);
    // The two lockers go in and out as a pair: whichever changes its phase puts the other into the
    // same one.
    for (const auto& [from, to] : {std::pair<int, int>{inside, loose}, {loose, inside}})
        legs.also(from, to).then([this, next = to] { other->way().take(next); });
    // Whichever of the two is held, and on whichever side the bolt lies: both go on.
    legs.also(loose, inside).anyPush().letGo();
}

void dp27BoltLocker::onTouchUp() {
    // Gives the other locker back to physics, which `takeOtherAlong` had taken it from. Without
    // this it would hang in the air.
    if (touchedDown && AttachedPhase == loose && other->body()) other->body()->setKinematic(false);
    RailPart::onTouchUp();
}

void dp27BoltLocker::afterOnUpdate() {
    RailPart::afterOnUpdate();
    if (AttachedPhase == inside && !touchedDown) spread();
    if (AttachedPhase == loose && touchedDown && other->body()) takeOtherAlong();
}

void dp27BoltLocker::spread() {
    constexpr float kSpread = 0.1f;  // of the carrier's travel
    // Closed gives 0 and the locked angle; 5% open gives 0.5, halfway; from 10% on, or with the
    // carrier out, it is fully at `fromAngle`.
    const float open = boltCarrier->isInside() ? clamp01(boltCarrier->getOpenPercent() / kSpread) : 1;
    setFromToAnglePercentRotation(lockedAngle, fromAngle, open);
}

void dp27BoltLocker::takeOtherAlong() {
    constexpr Vec3 kBeside{0, 0, -0.09f};
    // Kinematic, so that gravity and collisions don't pull it from its place beside the held one.
    other->body()->setKinematic(true);
    other->object->setPosition(object->position() + kBeside);
    other->object->setRotation(object->rotation());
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

    // Shut, it stands at a place of its own; open, it rides on the carrier. It changes between the
    // two only with the carrier closed, so that it isn't carried off to wherever the carrier
    // stands.
    legs.go(shut, open).held().beyond(0.5f).when(isClosed).letGo().sound(soundOpen);
    legs.go(open, shut).held().below(0.5f).when(isClosed).letGo().sound(soundClose);
    legs.go(open, sliding).held().push(X).when(canSlide);
    legs.go(sliding, open).held().atStart().letGo();
    // What goes on the rod after it pushes it home.
    legs.go(sliding, open).anyPush().when([this] { return !canSlide(); }).letGo();
    legs.go(sliding, loose).held().atEnd().sound(soundOut);
    legs.go(loose, sliding).held().overZone().when(canSlide).placed(0.95f).sound(soundIn);
}
