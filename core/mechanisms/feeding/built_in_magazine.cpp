#include "core/mechanisms/feeding/built_in_magazine.h"

#include "engine/scene/scene.h"

COMPONENT(BuiltInMagazine);
COMPONENT(HingedFloorplate);
COMPONENT(MagazineFollower);

void HingedFloorplate::onAllDetach() {
    if (AttachedBounds1) {
        DetailDetachable::onAllDetach();
    } else {
        beginOn(open, 1);
    }
}

void HingedFloorplate::describe(Legs& legs) {
    constexpr int kAcross = 1;
    constexpr float kSwing = 60;  // degrees for each second
    constexpr float kSnap = 360;
    constexpr float kCatch = 4;  // degrees: opened no further than that it is caught again
    const float caught = kCatch / angleBetween(fromEuler(fromAngle), fromEuler(toAngle));
    constexpr float kSwungOpen = 0.97f;
    const Question isLoaded = [this] { return MagazineBulletsObj->ammo_size > 0; };
    const Question hangs = [this] { return isHinged || !AttachedBounds1; };
    const auto hinge = [&](Phase phase, const char* name) -> Leg& {
        return legs.leg(phase).named(name).lever(kAcross, fromAngle, toAngle).cams(AttachedBounds0, evenly);
    };
    hinge(closed, "attached").spring(Spring::turnTo(fromAngle, kSnap));
    hinge(swinging, "swinging").fallingHome().spring(Spring::turnTo(toAngle, kSwing).when(isLoaded || hangs));
    legs.go(closed, swinging).held().beyond(caught).sound(soundOut1);
    legs.go(swinging, closed).below(caught).orFree().placed(0).letGo().sound(soundIn2);
    if (!AttachedBounds1) {
        hinge(open, "open").spring(Spring::turnTo(toAngle, kSwing));
        legs.go(swinging, open).beyond(kSwungOpen).orFree();
        legs.go(open, swinging).held().below(0.9f);
        return;
    }
    legs.leg(open)
        .named("open")
        .along(AttachedBounds1)
        .pose(toAngle)
        .fallingHome()
        .spring(Spring::toStart(1).when(hangs))
        .spring(Spring::toEnd(0.5f).when(isLoaded));
    legs.leg(loose).loose(DetachedBounds).pose(DetachedAngle);

    legs.go(swinging, open).beyond(kSwungOpen).orFree().placed(0);
    legs.go(open, swinging).held().atStart().placed(1);
    legs.drawnOff(open, soundOut2, soundIn1);
}

void MagazineFollower::created() {
    DetailFixed::created();
    drawn = object->localRotation();
}

void MagazineFollower::afterOnUpdate() {
    constexpr float kPressed = 0.5f;
    object->setPosition(FollowerPusher->position());
    object->setLocalRotation(FollowerPusher->localRotation() * drawn);
    keepInBounds();
    if (touchedDown && getInCurrentBoundsPercentPosition() < kPressed)
        setInCurrentBoundsPercentPosition(kPressed);
}

bool MagazineFollower::isBlockingBolt() const {
    constexpr float kHighest = 0.06f;
    return magazine->isInPlace() && magazine->isEmpty() && getInCurrentBoundsPercentPosition() < kHighest;
}
