/*
 * Sets up the rules of the rifle's game: which steps make up taking it apart and putting it
 * together, which parts a finger may take, and what must hold before a part goes on. describe()
 * calls the three groups and then ties the slide to its surroundings. The rules are conditions
 * kept for later rather than answers worked out here, so they follow the parts as these move.
 */
#include "weapons/bar1918a2/game.h"

COMPONENT(bar1918a2GameCtrl);

COMPONENT(barGrip);
COMPONENT(barHandler);
COMPONENT(barStockTail);

void barGrip::describe(Legs& legs) {
    HingedPart::describe(legs);
    // One condition serves both directions, so the housing can neither swing down nor be closed
    // again while the magazine or its pin is in.
    const Condition isReleased([this] { return isFree(); }, "the magazine and its pin must be out");
    legs.also(closed, lifted).when(isReleased);
    legs.also(lifted, closed).when(isReleased);
}

void barHandler::describe(Legs& legs) {
    restAt(legs, {{up, "up", &fromAngle}, {down, "down", &toAngle}});
}

void barStockTail::describe(Legs& legs) {
    restAt(legs, {{shut, "shut", &fromAngle}, {open, "open", &toAngle}});
}

void bar1918a2GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeOrder();

    slideObj->isFree = !in(gripObj);
    slideObj->canLeave = off(hammerObj) && off(gasTubeObj) && off(recoilObj);
    // The recoil spring drives the slide only while the hammer pin does not hold it.
    slideObj->sprungWhen = in(recoilObj) && Question([this] { return !pinHammerObj->holdsSlide(); });
    slideObj->gas = [this] { return in(gasTubeObj)() ? gasRegulatorObj->stroke() : 0; };
    // Lets the slide come forward without a fitted spring, but only with the trigger housing off,
    // and then once the spring is in the hand or the hammer is out.
    slideObj->drawnHome = off(gripObj) && (held(recoilObj) || off(hammerObj));
    slideObj->worksWhen = !off(pinHammerObj);
    slideObj->firesWhen = BulletEmmiterObj->feedsWhen = in(boltObj);
    gripObj->isFree = off(pinCObj) && off(magObj);
}

void bar1918a2GameCtrl::describeSteps() {
    // The slide counts as in both when it is forward and when it is caught on the sear. It is
    // therefore kept out of the list below and added to `assembled` and `stripped` by hand.
    const Condition isSlideIn = is(slideObj, {barSlide::inside, barSlide::onSear});
    comesApart({magObj, muzzleObj, bipodRootObj, pinCObj, gripObj, pinFObj, gasTubeObj, recoilObj,
                pinHammerObj, chargerObj, hammerObj, boltObj});
    assembled.push_back(isSlideIn);
    stripped.push_back(off(slideObj));

    detachingSteps.step("magazine out").by(off(magObj));
    // Without the housing there is no sear to hold the slide, so drawing it back then does not
    // fulfil this step.
    detachingSteps.step("cocked").by({is(slideObj, barSlide::onSear), in(gripObj)});
    detachingSteps.step("bipod off").by(off(bipodRootObj)).wants({off(muzzleObj), isSlideIn});
    detachingSteps.step("gas tube and trigger housing off")
        .by({off(gasTubeObj), off(gripObj)})
        .wants({off(pinFObj), off(pinCObj), any(recoilObj), any(pinHammerObj)});
    // The hammer pin has to be in still: the spring comes out before the pin does, and putting
    // together runs the other way round.
    detachingSteps.step("recoil spring out").by(off(recoilObj)).wants({in(pinHammerObj)});
    detachingSteps.step("hammer and charging handle out")
        .by({off(chargerObj), off(hammerObj)})
        .wants({off(pinHammerObj)});
    detachingSteps.step("bolt out").by(off(boltObj)).wants({off(slideObj)});

    attachingSteps.step("slide in").by(in(slideObj)).wants({in(boltObj), any(chargerObj)});
    attachingSteps.step("hammer pinned")
        .by(in(pinHammerObj))
        .wants({in(chargerObj), in(hammerObj), isSlideIn});
    attachingSteps.step("recoil spring in").by(in(recoilObj));
    attachingSteps.step("gas tube and trigger housing pinned")
        .by({in(pinFObj), in(pinCObj)})
        .wants({in(gasTubeObj), in(gripObj)});
    attachingSteps.step("flash hider on").by({in(muzzleObj), in(bipodRootObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

// A bar keeps a part from being taken while its condition holds. Most begin with the part being on
// the gun, so that a loose part can be picked up whatever the others do.
void bar1918a2GameCtrl::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    const Condition isPinMoving([this] { return pinHammerObj->isOnItsWay(); }, "the pin moves");
    // Neither seated nor off, so somewhere on its way in or out.
    const Condition isSpringMoving = !in(recoilObj) && !off(recoilObj);
    const Condition isClosed = in(gasTubeObj) && in(gripObj);
    const Condition isTriggerShut = !in(gripObj) || (off(pinCObj) && off(magObj));
    bar(bipodRootObj, in(bipodRootObj) && (!off(muzzleObj) || held(muzzleObj)));
    bar(magBtnObj, !in(gripObj));
    bar(gripObj, in(gripObj) && !(off(pinCObj) && off(magObj)));
    bar(gasTubeObj, in(gasTubeObj) && !off(pinFObj));
    bar(recoilObj, in(recoilObj) && !off(gripObj));
    bar(pinHammerObj, in(pinHammerObj) && (isSpringMoving || !off(gripObj)));
    // Differs from the charging handle's bar by `isClosed`: with gas tube and housing both in, the
    // slide cannot be taken directly but the handle still can.
    bar(slideObj, !off(slideObj) && (isFireback || isSpringMoving || isClosed || isPinMoving));
    bar(chargerObj, !off(chargerObj) && (isFireback || isPinMoving || isSpringMoving));
    bar(boltObj, !off(boltObj) && !off(slideObj));
    bar(hammerObj, !off(hammerObj) && (!off(pinHammerObj) || !off(gripObj)));
    bar(selectorObj, held(triggerObj) || isTriggerShut);
    bar(triggerObj, isTriggerShut);
}

// What has to be on, or off, before a part goes on.
void bar1918a2GameCtrl::describeOrder() {
    const Condition isSlideHome([this] { return slideObj->isInside() && slideObj->isOnFirePosition(); },
                                "the slide must be closed");
    // The bipod blocks the gas tube only while the flash hider is on as well. The same condition
    // stops a tube on its way at `bipodStop` and keeps a loose one from going on.
    const Condition isBipodInTheWay = !off(bipodRootObj) && !off(muzzleObj);
    magObj->goesOn().when(in(gripObj));
    bipodRootObj->goesOn().when(off(muzzleObj));
    // Two separate conditions, so that a hammer pin that is in but half drawn gets a refusal of
    // its own.
    gripObj->goesOn()
        .when(in(pinHammerObj))
        .when(Condition([this] { return !pinHammerObj->isOnItsWay(); }, "the hammer pin is half out"));
    gasTubeObj->way().also(gasTubeObj->firstPath() + 1).rearStop(gasTubeObj->bipodStop, isBipodInTheWay);
    constexpr float kNearlyIn = 0.05f;  // let go there it would look as if it were in
    // Let go at 4% of this leg the tube runs back into its seat; at 6% this limit no longer sends
    // it there.
    gasTubeObj->way()
        .go(gasTubeObj->firstPath() + 1, gasTubeObj->firstPath())
        .notHeld()
        .below(kNearlyIn)
        .orFree();
    gasTubeObj->goesOn().when(!off(slideObj) && !isBipodInTheWay);
    // The slide must be both inside and fully forward; one that is held back on the sear does not
    // take the spring.
    recoilObj->goesOn().when(isSlideHome && off(gripObj));
    // Held it only turns free: it leaves when it is drawn, too, and may be pushed back.
    recoilObj->way().also(WindingPart::seated, recoilObj->firstPath()).onwards();
    recoilObj->way().also(recoilObj->firstPath(), WindingPart::seated).letsGo = false;
    hammerObj->goesOn().when(!off(slideObj));
    pinHammerObj->goesOn().when(in(hammerObj));
    pinFObj->goesOn().when(in(gasTubeObj));
    pinCObj->goesOn().when(in(gripObj));
    slideObj->goesOn().when(!off(boltObj));
    // Drawn forward it takes the free gas tube off with it.
    slideObj->way()
        .go(barSlide::inside, barSlide::inside)
        .held()
        .atStart()
        .when(off(hammerObj) && !off(gasTubeObj) && off(pinFObj))
        .passTo(gasTubeObj);
}
