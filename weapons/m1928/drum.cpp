/*
 * Slides the drum in and out on the side that lies up, and shows how to cock the action when the
 * bolt alone is in its way. Each update picks the way out from how the weapon is turned, then runs
 * the box magazine's own update and makes room on the bench.
 */
#include "weapons/m1928/drum.h"

#include "core/game/tutorial_animation_controller.h"
#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(m1928Magazine);

void m1928Magazine::describe(Legs& legs) {
    constexpr float kSpeed = 1;
    static constexpr float kPlay = 0.06f;
    // The pointer starts as null and needs a way before the leg below is described with it.
    wayOut = AttachedBounds;
    // A drum already in is stopped by the bolt alone, after 0.06 of its way. To go in, it also
    // needs the frame on and the box off.
    const Condition blocked([this] { return isBlocked(); }, "the bolt stands over it");
    const Condition fits([this] { return isWellFree() && !isBlocked(); }, "the bolt must be back");
    legs.leg(latched)
        .named("attached")
        .along(wayOut)
        .pose(fromAngle)
        .rearStop(kPlay, blocked)
        .whileHeld(Spring::toEnd(kSpeed))
        .spring(Spring::toStart(kSpeed))
        .clicking(soundClipIn2, nullptr);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const auto click = [this] { magLockObj->PushOnce(); };
    // It comes loose beyond 0.9 but is put in at 0.88, so a drum just inserted doesn't drop out
    // again at once.
    legs.go(latched, loose).held().beyond(0.9f).sound(soundClipOut2).then(click);
    legs.go(loose, latched)
        .held()
        .overZone()
        .anyPush()
        .when(fits)
        .placed(0.88f)
        .letGo()
        .sound(soundClipIn1)
        .then(click);
}

void m1928Magazine::afterOnUpdate() {
    wayOut = game->rootDetail->isFlipped ? TurnedBounds : AttachedBounds;
    BoxMagazine::afterOnUpdate();
    if (object->isActive()) game->rootDetail->makeRoomFor(*this);
}

void m1928Magazine::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    BoxMagazine::onTouchDown(touch_position, pivot_point, touchIndex);
    if (isLatched()) soundCtrl->PlaySound(soundClipOut1);
    // It shows how to draw the bolt back.
    auto* ghosts = object->scene().findOne<TutorialAnimationController>();
    // No hint appears while the box is in or the frame is off, since cocking wouldn't let the drum
    // in then.
    if (ghosts && isWellFree() && isBlocked()) ghosts->showHint("m1928_disCheck");
}

void m1928Magazine::onTouchUp() {
    auto* ghosts = object->scene().findOne<TutorialAnimationController>();
    // Reads touchedDown before the base class handles the release.
    if (touchedDown && ghosts) ghosts->hideHint();
    BoxMagazine::onTouchUp();
}
