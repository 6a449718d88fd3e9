#include "weapons/glock17/game.h"

COMPONENT(Glock17_slideLock);
COMPONENT(Glock17GameController);

void Glock17_slideLock::describe(Legs& legs) {
    constexpr float kSpeed = 0.5f;
    constexpr float kReturnSpeed = 0.1f;  // the slide has to pass it meanwhile
    for (const State each : {up, down})
        legs.leg(each)
            .named(each == up ? "up" : "down")
            .along(moveBoundsObj)
            .pose(fromAngle)
            .whileHeld(Spring::toEnd(kSpeed))
            .spring(Spring::toStart(kReturnSpeed));
    legs.go(up, down).held().atEnd().pressedOn();
    legs.go(down, up).notHeld().below(0.9f).anyPush();
}

void Glock17GameController::describe() {
    MovingBarrelPistol::describe(recoilObj, barrelObj);

    const Condition isCocked([this] { return firingPinObj->isHeldBySear(); }, "the striker is cocked");
    const Condition isLockDown = is(slideLockObj, Glock17_slideLock::down);
    Legs& slideWay = slideObj->way();
    slideWay.also(RailSlide::inside, RailSlide::onRails).when(isLockDown);
    // Without its spring it is the hand on the lock that pushes the slide off.
    slideObj->sprungWhen = in(recoilObj) || isLockDown || is(slideObj, RailSlide::onRails);
    // A cocked striker catches on the trigger's bar.
    slideWay.also(RailSlide::onRails).rearStop(slideObj->relaxedAt, isCocked);
    slideObj->drawnHomeWhen = isCocked && !isLockDown;
    firingPinObj->strikesWhen = in(barrelObj) && Condition([this] { return slideObj->isOnFirePosition(); },
                                                           "the slide must be closed");

    detachingSteps.before("barrel and spring out", "spring out")
        .clip("glock17_dis_recoil")
        .by(off(recoilObj));
    detachingSteps.also("magazine out")
        .clip("glock17_dis_mag")
        .wants({is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.also("chamber cleared").clip("glock17_dis_check");
    detachingSteps.also("slide off").clip("glock17_dis_slide").wants({any(BulletEmmiterObj)});
    detachingSteps.also("barrel and spring out").clip("glock17_dis_barrel");
    attachingSteps.before("barrel and spring in", "barrel in")
        .clip("glock17_ass_barrel")
        .by(in(barrelObj))
        .wants({isChamberEmpty});
    attachingSteps.also("slide on").clip("glock17_ass_slide").by(in(slideObj));
    attachingSteps.also("barrel and spring in").clip("glock17_ass_recoil");
    attachingSteps.also("magazine in").clip("glock17_ass_mag");
}
