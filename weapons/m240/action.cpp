/*
 * Lays out how the return spring leaves its latch and the receiver, lets a shot drive it out when
 * the butt is off, and sheds the belt when the cover isn't shut.
 */
#include "weapons/m240/action.h"

COMPONENT(m240Recoil);
COMPONENT(m240Slide);
COMPONENT(m240BulletEmmiter);

void m240Recoil::describe(Legs& legs) {
    legs.leg(latched)
        .named("attached")
        .standing(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::turnTo(fromAngle, 270));
    legs.leg(unlatched)
        .named("unlatched")
        .along(AttachedBounds)
        .pose(turnedAngle)
        .spring(Spring::toEnd(pushSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // Leaving the latch places it at 0.06 of its way, beyond the 0.03 under which it latches
    // again, so it isn't caught at once.
    legs.go(latched, unlatched).held().push(X).placed(0.06f).sound(soundOut1);
    legs.go(unlatched, latched).held().below(0.03f).letGo().sound(soundIn2);
    legs.slidesOff(unlatched, soundOut2, soundIn1);
}

void m240Slide::endRecoil() {
    RearBolt::endRecoil();
    // A spring that is already unlatched or loose keeps its phase.
    if (butt->isOff() && recoilSpring->AttachedPhase == m240Recoil::latched)
        recoilSpring->way().take(m240Recoil::unlatched);
}

void m240BulletEmmiter::OnMagazin() {
    FeedingEmmiter::OnMagazin();
    if (in(cover)()) return;
    returnToMagazine();
    // Pushed out of the tray it is seen to be off.
    belt->setInCurrentBoundsPercentPosition(1, belt->AttachedBounds);
    belt->way().take(Belt::loose);
}
