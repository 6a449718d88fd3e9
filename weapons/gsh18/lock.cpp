#include "weapons/gsh18/lock.h"

#include "engine/scene/scene.h"

COMPONENT(gsh18Barrel);
COMPONENT(gsh18Bolt);

void gsh18Barrel::describe(Legs& legs) {
    SlideInsert::describe(legs);
    constexpr float kHomeSpeed = 1;
    const Condition isPressedHome([this] { return waitsForBolt && bolt->isLocked(); },
                                  "the bolt must press it home");
    legs.leg(ahead)
        .named("ahead")
        .along(OutBounds)
        .pose(droppedAngle)
        .spring(Spring::toStart(kHomeSpeed).when(isPressedHome));
    legs.go(inside, ahead).held().atStart().placed(0.1f).when(off(slide)).sound(soundOutPos);
    // Without a bolt behind it, it is let go where that needs it, and then goes home with that.
    legs.go(inside, ahead).notHeld().atStart().placed(0.1f).when(off(slide)).when(off(bolt));
    legs.go(ahead, inside)
        .atStart()
        .orFree()
        .when(held(this) || isPressedHome)
        .sound(soundOnPos)
        .then([this] { waitsForBolt = false; });
}

void gsh18Barrel::afterOnUpdate() {
    SlideInsert::afterOnUpdate();
    waitsForBolt |= AttachedPhase == ahead && bolt->isOff();
}

void gsh18Bolt::describe(Legs& legs) {
    constexpr float kReturnSpeed = 180;
    constexpr float kHomeSpeed = 1;
    const auto isNearlyIn = [this] { return way().progress() < 0.3f; };
    legs.leg(seated)
        .named("attached")
        .standing(AttachedBounds)
        .turning(limit, toAngle)
        .spring(Spring::turnTo(toAngle, kReturnSpeed));
    legs.leg(comingOut)
        .named("comingOut")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(kHomeSpeed).when(isNearlyIn));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    legs.go(seated, comingOut)
        .held()
        .atStart()
        .when(later(isFree))
        .placed(0.05f)
        .sound(soundOutPos)
        .orDrawnOut();
    legs.go(comingOut, seated).atStart().sound(soundOnPos);
    legs.drawnOff(comingOut, soundOut, soundIn);
}

void gsh18Bolt::afterOnUpdate() {
    limit = isFree() ? fromAngle : blockedAngle;
    DetailDetachable::afterOnUpdate();
}

bool gsh18Bolt::isLocked() const {
    constexpr float kPlay = 2;  // degrees
    return AttachedPhase == seated && std::abs(object->localEuler().y - toAngle.y) < kPlay;
}
