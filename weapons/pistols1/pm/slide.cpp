/*
 * Adjusts the slide where the guard has a say in its movement, and describes the guard itself. The
 * guard's state decides the end of a shot: when it is shut the base finishes the recoil, otherwise
 * the slide is left tilted. The guard in turn carries its pin along in its updates.
 */
#include "weapons/pistols1/pm/slide.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/pm/game.h"

COMPONENT(PM_zatvor);
COMPONENT(PM_skoba);

void PM_zatvor::beforeCheck() {
    // With the spring out nothing draws the slide along when the guard frees it.
    const bool isPushedByGuard =
        state == attached_zaderzka && !touchedDown && weapon().objSkoba->touchedDown && !hasSpring();
    const Vec3 stop = attachedZaderzkaBounds->position();
    // Put back on the stop before the base makes its own check of the slide.
    if (isPushedByGuard && getLocalRelativePosition(object->position(), stop).x < 0)
        object->setPosition(stop);
    BlowbackSlide::beforeCheck();
}

void PM_zatvor::endRecoil() {
    if (weapon().objSkoba->state == PM_skoba::close) return BlowbackSlide::endRecoil();
    // Until the slide reaches preDetachedBounds nothing is changed. The base's ending is skipped
    // on this path, so the recoil has to be stopped here.
    if (!standsAt(preDetachedBounds)) return;
    way().take(preattached_rotate);
    returnCartridge();
    object->setLocalEuler(wrongFireAngle);
    stopRecoil();
}

void PM_skoba::describe(Legs& legs) {
    closeAngle = fromAngle;
    legs.leg(close)
        .named("close")
        .turning(closeAngle, openAngle)
        .pose(closeAngle)
        .spring(Spring::turnTo(closeAngle, 360));
    legs.leg(open)
        .named("open")
        .turning(closeAngle, openAngle)
        .pose(stateChangeAngle)
        .spring(Spring::turnTo(stateChangeAngle, 180));

    // Whatever it was before, where it is let go decides.
    for (const int from : {close, open}) {
        // With stateChangeAngle at 20, letting go at 25 opens the guard and at 15 closes it, from
        // either state.
        legs.go(from, open).onRelease().turnedTo(stateChangeAngle).sound(SoundOpen);
        legs.go(from, close).onRelease().turnedShortOf(stateChangeAngle).sound(SoundClose);
    }
}

void PM_skoba::onUpdate() {
    BlowbackGuard::onUpdate();
    objSkobaPin->object->setPosition(SkobaPinPusher->position());
    objSkobaPin->keepInBounds();
}
