/*
 * Adds the tube, the stock and the silencer to the plain pistol's game: what blocks what, when it
 * counts as assembled or stripped, and the extra steps. The base must describe itself first, since
 * the new steps are placed by the names of steps already there.
 */
#include "weapons/apb/game.h"

COMPONENT(APBGameController);

void APBGameController::describe() {
    APSGameController::describe();
    objTrubka->liesUnder(recoilObj);
    objTrubka->liesUnder(slideObj);
    recoilObj->goesOn().when(in(objTrubka));
    slideObj->goesOn().when(in(objTrubka));
    // With the silencer on the barrel the slide stops at slideStop, short of coming off.
    slideObj->way()
        .also(TippingSlide::slidingOff)
        .rearStop(objGlushak->slideStop,
                  {[this] { return objGlushak->isOnBarrel(); }, "the silencer is on the barrel"});

    // Locked on the barrel or fixed on the stock both count; merely turned free on the barrel does
    // not.
    const Condition isSilencerOn = is(objGlushak, {APB_glushak::attached, APB_glushak::priklad_attach});
    comesApart({objTrubka, objPriklad});
    assembled.push_back(isSilencerOn);
    stripped.push_back(off(objGlushak));

    detachingSteps.before("slide off", "silencer off")
        .by(off(objGlushak))
        .wants({any(BulletFiredObj), any(triggerGuardObj)});
    detachingSteps.before("slide off", "stock off").by(off(objPriklad));
    detachingSteps.step("tube off").by(off(objTrubka));

    attachingSteps.before("spring on", "tube on").by(in(objTrubka)).wants({isChamberEmpty, any(safetyObj)});
    attachingSteps.before("magazine in", "stock on").by(in(objPriklad));
    attachingSteps.before("magazine in", "silencer on").by(isSilencerOn);
}
