/*
 * Builds on the plain pistol's description and weaves in the tube, stock and silencer. The base
 * describe() has to run first, because also() and before() refer to its steps by name. The slide
 * in turn chooses its forward stop anew on each update, before the base slide moves.
 */
#include "weapons/pistols1/apb/game.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/aps/feed.h"

COMPONENT(APBGameController);
COMPONENT(APB_zatvor);
COMPONENT(APB_vozvrat);

void APBGameController::describe() {
    APSGameController::describe();
    // Locked on the barrel or fixed on the stock counts as on; preattached, priklad_rotate and
    // loose do not.
    const Condition isSilencerOn = is(objGlushak, {APB_glushak::attached, APB_glushak::priklad_attach});
    comesApart({objTrubka, objPriklad});
    assembled.push_back(isSilencerOn);
    stripped.push_back(off(objGlushak));

    detachingSteps.also("magazine out").clip("apb_dis_mag");
    detachingSteps.also("chamber cleared").clip("apb_dis_check");
    detachingSteps.before("slide off", "silencer off")
        .clip("apb_dis_silencer")
        .by(off(objGlushak))
        .wants({any(objBullet), any(objSkoba)});
    // This too goes in directly before "slide off", so it lands after the silencer: silencer,
    // stock, slide.
    detachingSteps.before("slide off", "stock off").clip("apb_dis_stock").by(off(objPriklad));
    detachingSteps.also("slide off").clip("apb_dis_zatvor");
    detachingSteps.also("spring off").clip("apb_dis_vozvrat");
    detachingSteps.step("tube off").clip("apb_dis_tube").by(off(objTrubka));

    attachingSteps.before("spring on", "tube on")
        .clip("apb_ass_tube")
        .by(in(objTrubka))
        .wants({is(BulletEmmiterObj, BulletEmmiter::emmited), any(&safety())});
    attachingSteps.also("spring on").clip("apb_ass_vozvrat");
    attachingSteps.also("slide on").clip("apb_ass_zatvor");
    attachingSteps.also("safety on").clip("apb_ass_predohr");
    attachingSteps.before("magazine in", "stock on").clip("apb_ass_stock").by(in(objPriklad));
    attachingSteps.before("magazine in", "silencer on").clip("apb_ass_silencer").by(isSilencerOn);
    attachingSteps.also("magazine in").clip("apb_ass_mag");

    // While the tube is on, either the spring or the slide still in place bars it. Once it is off,
    // this bar no longer applies.
    bar(objTrubka, !off(objTrubka) && (!off(objVozvrat) || !off(objZatvor)));
}

void APB_zatvor::onUpdate() {
    const Object* end =
        weapon().objGlushak->isOnBarrel() ? weapon().objGlushak->ZatvorStoporPoint : WithSpringDetachPoint;
    preDetachedBounds->child(0)->setPosition(end->position());
    APS_zatvor::onUpdate();
}
