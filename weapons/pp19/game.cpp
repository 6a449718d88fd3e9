#include "weapons/pp19/game.h"

#include "core/parts/root_detail.h"

COMPONENT(pp19GameCtrl);

void pp19GameCtrl::describe() {
    describeSteps();
    describeFalling();
    describeTouch();

    SelectorObj->stopAt(SelectorObj->autoAngle, pp19SliderObj->drawnBack());

    // The sight stands over the cover, and in the way of the stock.
    const Condition isSightOff = off(pp19OpticsObj);
    pp19RecieverCloserObj->way().also(ReceiverCover::closed, ReceiverCover::lifted).when(isSightOff);
    pp19RecieverCloserObj->goesOn().when(isSightOff);
    pp19OpticsObj->goesOn().when(is(pp19StockObj, SideFoldingStock::unfolded) &&
                                 (in(pp19RecieverCloserObj) || off(pp19RecieverCloserObj)));
    pp19StockObj->stopAt(pp19StockObj->blockByOpticsAngle, !isSightOff);
}

void pp19GameCtrl::describeSteps() {
    comesApart({pp19MagazineObj, pp19HandGuardObj, pp19SliderObj, pp19RecoilObj, pp19RecieverCloserObj});
    // A silencer does as well.
    assembled.push_back(in(pp19MuzzleObj) || in(pp19SilencerObj));
    stripped.insert(stripped.end(), {off(pp19MuzzleObj), off(pp19SilencerObj)});

    detachingSteps.step("magazine out")
        .clip("pp19_disMag")
        .by(off(pp19MagazineObj))
        .wants({is(BulletEmmiterObj, BulletEmmiter::zatvor), in(pp19MuzzleObj)});
    detachingSteps.step("chamber cleared")
        .clip("pp19_disCheck")
        .by(is(HammerObj, SearedHammer::free))
        .wants({isChamberEmpty});
    detachingSteps.step("muzzle device off")
        .clip("pp19_disDulnik")
        .by(off(pp19MuzzleObj))
        .wants({any(HammerObj)});
    detachingSteps.step("cover off").clip("pp19_disKryshka").by(off(pp19RecieverCloserObj));
    detachingSteps.step("spring out").clip("pp19_disVozvrat").by(off(pp19RecoilObj));
    detachingSteps.step("carrier out").clip("pp19_disSlider").by(off(pp19SliderObj));
    detachingSteps.step("handguard off").clip("pp19_disKojuh").by(off(pp19HandGuardObj));

    attachingSteps.step("handguard on")
        .clip("pp19_assKojuh")
        .by(in(pp19HandGuardObj))
        .wants({isChamberEmpty});
    attachingSteps.step("carrier in").clip("pp19_assSlider").by(in(pp19SliderObj));
    attachingSteps.step("spring in").clip("pp19_assVozvrat").by(in(pp19RecoilObj));
    attachingSteps.step("cover on").clip("pp19_assKryshka").by(in(pp19RecieverCloserObj));
    attachingSteps.step("on safe")
        .clip("pp19_assUSM")
        .by(is(SelectorObj, FireSelector::safe))
        .wants({is(HammerObj, SearedHammer::free)});
    attachingSteps.step("muzzle device on").clip("pp19_assDulnik").by(in(pp19MuzzleObj));
    attachingSteps.step("magazine in").clip("pp19_assMag").by(in(pp19MagazineObj));
}

// Nothing holds magazine, cover and carrier half-way: let go there they slide off, and fall beside the gun.
void pp19GameCtrl::describeFalling() {
    pp19MagazineObj->fallOutWhenLetGo();
    pp19RecieverCloserObj->way().go(ReceiverCover::lifted, ReceiverCover::comingOff).onRelease().anyPush();
    pp19SliderObj->way().go(LiftedCarrier::lifted, LiftedCarrier::comingOut).onRelease().anyPush();
    // The handguard does so only when it is far out.
    const auto isFarOut = [this] {
        constexpr float kFar = 0.4f;
        return pp19HandGuardObj->travelled() > kFar;
    };
    pp19HandGuardObj->way()
        .also(LatchedPart::unlatched)
        .spring(Spring::toEnd(1).when(isFarOut))
        .spring(Spring::toStart(1));
}

void pp19GameCtrl::describeTouch() {
    const Condition isCarrierBack = pp19SliderObj->drawnBack();
    pp19RecoilObj->liesUnder(pp19RecieverCloserObj);
    bar(pp19RecieverCloserObj, in(pp19RecieverCloserObj) && isCarrierBack);
    bar(pp19SliderObj, pp19SliderObj->drivenBack());
    bar(SelectorObj, held(TriggerObj));
    bar(TriggerObj, held(SelectorObj));
    bar(pp19StockObj, is(pp19StockObj, SideFoldingStock::folded) && !isTurnedOver);
}
