/*
 * Ties the parts of the M1911A1 together for stripping and reassembly. describe() lists the steps
 * of both ways first, then the conditions under which a part moves, comes off or goes on. The
 * steps judge the player's progress while the conditions decide what the hand can do, so a change
 * to the order of the steps must remain one the conditions allow. Two callbacks share the flag
 * closesSlide: seating the slide stop raises it, and the question behind the slide's spring lowers
 * it.
 */
#include "weapons/m1911a1/game.h"

COMPONENT(m1911GameCtrl);

void m1911GameCtrl::describe() {
    describeSteps();
    describeTakeDown();

    keepOnPin(safetyObj, !in(recoilPlugObj));
    // Only a cocked hammer makes room for the safety.
    safetyObj->stopAt(safetyObj->singleAngle, !is(hammerObj, DoubleActionHammer::onSear));
}

void m1911GameCtrl::describeSteps() {
    comesApart({magObj, slideObj, slideStopObj, barrelObj, barrelBushingObj, recoilObj, recoilSpringObj,
                recoilPlugObj});
    // True in the one phase beside the plug, so neither a locked bushing nor one on its rail
    // counts. Reassembly waits for this phase too, since the plug goes on only past a bushing
    // turned aside.
    const Condition isAside = is(barrelBushingObj, m1911BarrelBushing::released);

    detachingSteps.step("magazine out")
        .clip("m1911a1_dis_mag")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").clip("m1911a1_dis_check").by(isChamberEmpty);
    detachingSteps.step("plug released")
        .clip("m1911a1_dis_plug")
        .by({isAside, !in(recoilPlugObj)})
        .wants({any(BulletFiredObj)});
    detachingSteps.step("slide stop out").clip("m1911a1_dis_stoper").by(off(slideStopObj));
    detachingSteps.step("slide off").clip("m1911a1_dis_slide").by(off(slideObj));
    // The plug has no step of its own for coming off. This step asks for it, as the guide lies
    // under the plug.
    detachingSteps.step("spring guide out")
        .clip("m1911a1_dis_recoil")
        .by(off(recoilObj))
        .wants({off(recoilPlugObj), any(barrelBushingObj)});
    detachingSteps.step("spring off its guide").clip("m1911a1_dis_spring").by(off(recoilSpringObj));
    detachingSteps.step("bushing out").clip("m1911a1_dis_bush").by(off(barrelBushingObj));
    detachingSteps.step("barrel out").clip("m1911a1_dis_barrel").by(off(barrelObj));

    attachingSteps.step("barrel in").clip("m1911a1_ass_barrel").by(in(barrelObj)).wants({isChamberEmpty});
    attachingSteps.step("bushing in").clip("m1911a1_ass_bush").by(isAside);
    attachingSteps.step("spring on its guide").clip("m1911a1_ass_spring").by(in(recoilSpringObj));
    attachingSteps.step("spring guide in").clip("m1911a1_ass_recoil").by(in(recoilObj));
    attachingSteps.step("slide on").clip("m1911a1_ass_slide").by(in(slideObj)).wants({any(recoilPlugObj)});
    attachingSteps.step("slide stop in").clip("m1911a1_ass_stoper").by(in(slideStopObj));
    // Locked too early, the plug can wait for the slide stop.
    attachingSteps.step("plug locked")
        .clip("m1911a1_ass_plug")
        .by({in(recoilPlugObj), in(slideStopObj)})
        .wants({in(barrelBushingObj)});
    attachingSteps.step("magazine in").clip("m1911a1_ass_mag").by(in(magObj));
}

void m1911GameCtrl::describeTakeDown() {
    slideObj->sprungWhen = in(recoilObj) && in(recoilPlugObj);
    slideObj->goesOn().when(in(barrelObj));
    // The safety's tooth keeps it on.
    slideObj->way().also(RailSlide::inside, RailSlide::onRails).when(is(safetyObj, FireSelector::single));
    bar(slideObj, slideObj->drivenBack());

    // Together these give the order of stripping: plug, then guide, then spring, and the barrel
    // after both bushing and guide.
    barrelObj->liesUnder(barrelBushingObj);
    barrelObj->liesUnder(recoilObj);
    recoilObj->liesUnder(recoilPlugObj);
    recoilObj->goesOn().when(in(barrelObj)).when(in(recoilSpringObj));
    recoilSpringObj->liesUnder(recoilObj);

    barrelBushingObj->goesOn().when(in(barrelObj));
    recoilPlugObj->goesOn().when(in(recoilObj)).when(is(barrelBushingObj, m1911BarrelBushing::released));
    // The plug is pressed in against the closed slide alone.
    const Condition isOpen([this] { return slideObj->getOpenPercent() > barrelObj->lockedTravel; },
                           "the bolt is open");
    // A slide that is off doesn't count as open, so the plug can be locked before the slide goes
    // on.
    const Condition isSlideOpen = !off(slideObj) && isOpen;
    recoilPlugObj->way().also(m1911RecoilPlug::released, m1911RecoilPlug::locked).when(!isSlideOpen);
    // Without its spring the slide stays where it is left: the hand on the plug closes it, and so does the
    // one that has put in the slide stop, and drawn the slide back for that.
    const Question isPushedByPlug = is(recoilPlugObj, m1911RecoilPlug::released) && held(recoilPlugObj);
    slideStopObj->way().also(SlideStop::comingOut, SlideStop::seated).then([this] { closesSlide = true; });
    // Asking this also updates the flag. Once the stop is seated it stays true while the slide
    // runs forward untouched; a touch, or arrival at the fire position, makes it false until the
    // stop is seated again.
    const Question isClosed = [this] {
        return closesSlide = closesSlide && !slideObj->touchedDown && !slideObj->isOnFirePosition();
    };
    slideObj->way().also(RailSlide::inside).spring(Spring::toStart(1).when(isPushedByPlug || isClosed));
    // While the plug is out the bushing is barred, because locking the plug is what turns it back.
    // A bushing already off the gun can still be picked up.
    bar(barrelBushingObj, !off(barrelBushingObj) && (is(recoilPlugObj, m1911RecoilPlug::released) ||
                                                     (is(slideObj, RailSlide::inside) && isOpen)));
    bar(recoilPlugObj, !off(recoilPlugObj) && in(barrelBushingObj));
}
