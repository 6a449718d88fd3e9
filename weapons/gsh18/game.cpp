#include "weapons/gsh18/game.h"

COMPONENT(gsh18GameCtrl);

void gsh18GameCtrl::describe() {
    MovingBarrelPistol::describe(recoilObj, barrelObj);
    describeSteps();
    describeSlide();
}

void gsh18GameCtrl::describeSteps() {
    comesApart({slideStopObj, boltObj, firepinObj});

    // The chamber is cleared after the magazine is out; then the striker is let go.
    detachingSteps.also("magazine out")
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)})
        .clip("gsh18_disMag");
    detachingSteps.leaveOut("chamber cleared");
    detachingSteps.before("slide off", "striker let go")
        .by(is(triggerObj, StrikerTrigger::free))
        .wants({isUnfired, isChamberEmpty, any(slideStopObj)})
        .clip("gsh18_disCheck");
    detachingSteps.also("slide off").wants({any(BulletFiredObj), off(slideStopObj)}).clip("gsh18_disSlide");
    detachingSteps.leaveOut("barrel and spring out");
    detachingSteps.step("pin and spring out")
        .by({off(recoilObj), off(firepinObj)})
        .wants({!off(barrelObj)})
        .clip("gsh18_disSprings");
    detachingSteps.step("barrel out").by(off(barrelObj)).wants({off(boltObj)}).clip("gsh18_disBarrel");

    attachingSteps.leaveOut("barrel and spring in");
    attachingSteps.before("slide on", "bolt in")
        .by({in(boltObj), in(barrelObj)})
        .wants({isChamberEmpty})
        .clip("gsh18_assBarrel");
    attachingSteps.before("slide on", "pin and spring in")
        .by({in(recoilObj), in(firepinObj)})
        .wants({in(barrelObj)})
        .clip("gsh18_assSprings");
    attachingSteps.also("slide on").by(in(slideStopObj)).clip("gsh18_assSlide");
    attachingSteps.also("magazine in").clip("gsh18_assMag");
}

void gsh18GameCtrl::describeSlide() {
    static constexpr float kHome = 0;
    const Condition isBoltLocked([this] { return boltObj->isLocked(); }, "the bolt must be locked");
    const Condition isStrikerFree([this] { return !firepinObj->isHeldBySear(); },
                                  "the striker must not be cocked");
    slideStopObj->keeps(*slideObj, {});
    slideObj->way().also(RailSlide::inside, RailSlide::onRails).when(isStrikerFree);
    bar(slideObj, is(slideStopObj, SlideStop::comingOut));
    // Without its spring it would stay open in a tutorial, which wants the trigger pulled under it.
    slideObj->goesOn().when(in(recoilObj) || !isGuided);
    firepinObj->strikesWhen = in(slideObj) && Condition([this] { return slideObj->isOnFirePosition(); },
                                                        "the slide must be closed");

    boltObj->isFree = !in(barrelObj) && isChamberEmpty;
    boltObj->goesOn().when(off(slideObj) && !in(barrelObj));
    Legs& barrelWay = barrelObj->way();
    barrelWay.also(gsh18Barrel::inside).rearStop(kHome, !off(boltObj));
    barrelObj->goesOn().when(!in(boltObj));
    barrelWay.also(gsh18Barrel::ahead, gsh18Barrel::inside).when(off(boltObj) || isBoltLocked);
    recoilObj->goesOn().when(in(boltObj));
    firepinObj->way().also(Striker::inside, DetailDetachable::loose).when(off(slideObj));
    firepinObj->liesUnder(slideObj);
    firepinObj->goesOn().when(isBoltLocked);

    bar(boltObj, !off(boltObj) && (!off(slideObj) || !off(recoilObj) || !off(firepinObj)));
}
