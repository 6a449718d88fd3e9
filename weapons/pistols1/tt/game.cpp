/*
 * Sets the order in which the pistol comes apart and goes together, and which parts a finger may
 * grasp meanwhile. Each step names the condition that completes it and, where needed, what else
 * must hold; each touch rule bars a part while its condition is true. Assembly runs through the
 * steps of stripping in reverse, without the clearing of the chamber.
 */
#include "weapons/pistols1/tt/game.h"

COMPONENT(ttGameCtrl);

void ttGameCtrl::describe() {
    describeSteps();
    describeTouch();
}

void ttGameCtrl::describeSteps() {
    const Condition isStopIn = is(slideStopObj, {ttSlideStop::pushed_by_mag, ttSlideStop::not_pushed_by_mag});
    const Condition isSeated = is(barrelObj, ttBarrel::attached_unmove);
    comesApart({magazineObj, bushingObj, recoilGuideObj, barrelObj, housingObj});
    // The slide, the slide stop and its spring are not in the list above, so their conditions are
    // added by hand. The stop counts as in whether the magazine pushes it or not.
    assembled.insert(assembled.end(), {in(slideStopSpringObj), isStopIn,
                                       !is(slideObj, {ttSlide::predetached, ttSlide::detached})});
    stripped.insert(stripped.end(), {off(slideStopObj), off(slideObj)});

    detachingSteps.step("magazine out")
        .clip("TT_dis_mag")
        .by(off(magazineObj))
        .wants({is(bulletFiredObj, BulletFired::unfired)});
    // Comes after the magazine is out, or the next stroke of the slide could feed another
    // cartridge.
    detachingSteps.step("chamber cleared")
        .clip("TT_dis_check")
        .by(is(BulletEmmiterObj, BulletEmmiter::emmited));
    detachingSteps.step("slide stop out")
        .clip("TT_dis_stoper")
        .by(off(slideStopObj))
        .wants({any(bulletFiredObj), any(slideStopSpringObj), any(bushingObj), !off(slideObj)});
    detachingSteps.step("slide off").clip("TT_dis_slide").by(off(slideObj)).wants({isSeated});
    detachingSteps.step("spring out").clip("TT_dis_recoil").by(off(recoilGuideObj));
    detachingSteps.step("bushing off").clip("TT_dis_bushing").by(off(bushingObj));
    detachingSteps.step("barrel out").clip("TT_dis_barrel").by(off(barrelObj));
    detachingSteps.step("housing out").clip("TT_dis_housing").by(off(housingObj));

    attachingSteps.step("housing in")
        .clip("TT_ass_housing")
        .by(in(housingObj))
        .wants({is(BulletEmmiterObj, BulletEmmiter::emmited)});
    attachingSteps.step("barrel in").clip("TT_ass_barrel").by(isSeated);
    attachingSteps.step("bushing on").clip("TT_ass_bushing").by(in(bushingObj));
    attachingSteps.step("spring in").clip("TT_ass_recoil").by(in(recoilGuideObj));
    attachingSteps.step("slide on").clip("TT_ass_slide").by(!off(slideObj)).wants({!off(barrelObj)});
    attachingSteps.step("slide stop in").clip("TT_ass_stoper").by({isStopIn, in(slideStopSpringObj)});
    attachingSteps.step("magazine in").clip("TT_ass_mag").by(in(magazineObj));
}

void ttGameCtrl::describeTouch() {
    const Condition isBarrelFree =
        off(slideObj) && off(slideStopObj) && off(bushingObj) && off(recoilGuideObj);
    // A barrel that is off can be picked up whatever else is on, hence the first term; one that is
    // in, with the bushing still on, is barred. The rules for bushing, guide and housing begin the
    // same way.
    bar(barrelObj, !off(barrelObj) && !isBarrelFree);
    bar(bushingObj,
        !off(bushingObj) && is(slideObj, {ttSlide::attached_without_barrel, ttSlide::attached_stoper}));
    bar(recoilGuideObj, !off(recoilGuideObj) && !off(slideObj));
    bar(hammerObj, !in(housingObj));
    bar(housingObj, !off(housingObj) && !off(slideObj));
    bar(slideObj, [this] { return slideObj->isFireBack; });
}
