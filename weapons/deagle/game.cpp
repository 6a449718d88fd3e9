#include "weapons/deagle/game.h"

COMPONENT(DEagleGameCtrl);

void DEagleGameCtrl::describe() {
    describeSteps();
    describeTakeDown();
    describeFireControl();
}

void DEagleGameCtrl::describeSteps() {
    comesApart({magObj, barrelObj, slideObj, recoilObj, pistonObj});
    assembled.push_back(in(slideLockObj));
    // The recoil spring pushes it a little way out when the barrel is not locked.
    const Condition isSlideOn = is(slideObj, {RailSlide::inside, RailSlide::onRails});

    detachingSteps.step("magazine out").by(off(magObj));
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("barrel off").by(off(barrelObj)).wants({any(slideLockObj), isSlideOn});
    detachingSteps.step("slide stripped").by(off(pistonObj)).wants({off(slideObj), off(recoilObj)});

    attachingSteps.step("slide on").by(isSlideOn).wants({in(recoilObj), in(pistonObj), isChamberEmpty});
    attachingSteps.step("barrel locked").by({in(barrelObj), in(slideLockObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void DEagleGameCtrl::describeTakeDown() {
    const Condition isOpen = is(slideLockObj, LockLever::open);
    const Condition isSlideShut =
        is(slideObj, RailSlide::onRails) ||
        Condition([this] { return slideObj->isOnFirePosition(); }, "the slide must be closed");
    slideLockObj->keeps(*barrelObj, barrelObj->drawnHomeWhen);
    barrelObj->pushedOutWhen = isOpen && in(recoilObj) && isSlideShut;
    Legs& barrelWay = barrelObj->way();
    barrelWay.also(DEagleBarrel::unlocked, DEagleBarrel::locked).when(!isOpen || held(slideLockObj));
    barrelWay.also(DEagleBarrel::unlocked, DEagleBarrel::lifting)
        .when(!is(BulletEmmiterObj, BulletEmmiter::zatvor))
        .when(isSlideShut);
    const Condition isSlideTooFar([this] { return barrelObj->isSlideTooFar(); }, "the slide is too far back");
    barrelObj->goesOn().when(isChamberEmpty).when(!off(slideObj)).when(!isSlideTooFar).when(isSlideShut);

    describeSlide(isOpen);

    Legs& pistonWay = pistonObj->way();
    pistonWay.also(RailPart::inside, DetailDetachable::loose).when(off(slideObj));
    pistonObj->goesOn().when(off(barrelObj));
    recoilObj->goesOn().when(in(pistonObj));
    bar(barrelObj, in(barrelObj));
    bar(pistonObj, !off(pistonObj) && (!off(slideObj) || !off(recoilObj)));
}

void DEagleGameCtrl::describeSlide(const Condition& isOpen) {
    static constexpr float kShut = 0;
    const Condition isBarrelAhead([this] { return barrelObj->slideRoom > 0; }, "the barrel must be forward");
    slideObj->sprungWhen = in(recoilObj);
    slideObj->drawnHomeWhen =
        !off(barrelObj) && (!isBarrelAhead || Question([this] { return barrelObj->isSlideTooFar(); }));
    Legs& way = slideObj->way();
    way.also(RailSlide::inside, RailSlide::onRails).when(isBarrelAhead);
    way.also(RailSlide::onRails).rearStop(barrelObj->slideRoom, !off(barrelObj));
    way.also(RailSlide::inside)
        .rearStop(kShut, is(barrelObj, DEagleBarrel::lifting))
        .rearStop(blockedTravel, is(barrelObj, DEagleBarrel::unlocked) && !isOpen);
    bar(slideObj, slideObj->drivenBack());
}

void DEagleGameCtrl::describeFireControl() {
    // The safety sits on the slide: off the frame it holds nothing back.
    const Condition isSafe = !off(slideObj) && is(safetyObj, FireSelector::safe);
    hammerObj->strikesWhen = !isSafe && in(barrelObj);
    triggerObj->safeWhen = isSafe;
    triggerObj->connectedWhen = !isSafe;
    BulletEmmiterObj->chambersWhen = !off(barrelObj);
    bar(safetyObj, off(slideObj) || slideObj->drivenBack());
    bar(hammerObj, in(slideObj) && Condition([this] { return slideObj->getOpenPercent() > 0.2f; },
                                             "the bolt is drawn back"));
}
