#include "weapons/smg1/pp91kedr/parts.h"

COMPONENT(pp91Selector);
COMPONENT(pp91Cover);

void pp91Selector::describe(Legs& legs) {
    constexpr float kSpeed = 360;
    constexpr float kDrawSpeed = 0.75f;
    halfToSafe = (singleAngle + safeAngle) / 2.0f;
    halfToAutomatic = (singleAngle + autoAngle) / 2.0f;
    const auto restAt = [&](int number, const char* name, const Vec3& angle) {
        legs.leg(number)
            .named(name)
            .standing(AttachedBounds)
            .turning(least, most)
            .pose(angle)
            .spring(Spring::turnTo(angle, kSpeed));
    };
    restAt(automatic, "automatic", autoAngle);
    restAt(single, "single", singleAngle);
    restAt(safe, "safe", safeAngle);
    legs.leg(comingOut)
        .named("comingOut")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(kDrawSpeed))
        .spring(Spring::toStart(kDrawSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    legs.go(safe, single).held().turnedShortOf(halfToSafe).letGo().sound(soundToggle);
    legs.go(single, safe).held().turnedTo(halfToSafe).letGo().sound(soundToggle);
    legs.go(single, automatic).held().turnedShortOf(halfToAutomatic).letGo().sound(soundToggle);
    legs.go(automatic, single).held().turnedTo(halfToAutomatic).letGo().sound(soundToggle);
    legs.go(automatic, comingOut).held().atStart().when(!isCovered);
    legs.go(comingOut, automatic).notHeld().atStart().anyPush();
    legs.go(comingOut, loose).held().atEnd().sound(soundOut);
    legs.go(loose, comingOut).held().overZone().anyPush().onceAway().placed(1).letGo().sound(soundIn);
}

void pp91Selector::onAllAttach() {
    beginOn(automatic);
    afterOnAllAttach();
}

void pp91Selector::afterOnUpdate() {
    least = isCovered() ? autoAngle : fromAngle;
    most = isBoltInWay() ? blockedAngle : toAngle;
    DetailDetachable::afterOnUpdate();
}

void pp91Cover::describe(Legs& legs) {
    legs.leg(latched).named("attached").standing(AttachedBounds).pose(fromAngle);
    legs.leg(unlatched)
        .named("unlatched")
        .standing(AttachedBounds)
        .turning(fromAngle, toAngle)
        .spring(Spring::turnTo(fromAngle, 180));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    legs.go(latched, unlatched).held().push(Z).placed(0.1f).sound(soundClipOut1);
    legs.go(unlatched, latched).below(0.05f).orFree().placed(0).letGo().sound(soundClipIn2);
    legs.go(unlatched, loose).beyond(0.99f).orFree().sound(soundClipOut2);
    legs.go(loose, unlatched).held().overZone(AttachedBounds).push(-Z).placed(0.95f).sound(soundClipIn1);
}
