/*
 * Tells the game which moves the rifle's parts allow, as conditions on each other. describe()
 * first hands over the steps of taking apart and putting together, then what bars a hand from a
 * part, and last the rules that tie single parts together. It calls methods on the parts, so they
 * must be set before it runs. The lambdas are asked later, as parts move, and read the state of
 * that moment.
 */
#include "weapons/m4a1/game.h"

COMPONENT(m4a1GameController);
COMPONENT(m4a1Selector);

void m4a1GameController::describe() {
    describeSteps();
    describeTouch();

    Legs& lower = lowerObj->way();
    lower.also(HingedReceiver::closed, HingedReceiver::open)
        .when(off(slideObj) ||
              Condition([this] { return slideObj->isOnFirePosition(); }, "the slide must be closed"));
    // Below 0.8 the bolt counts as turned home: at 0.79 the receiver swings, at 0.8 it is stopped.
    // With the carrier off there is no bolt to wait for.
    const Condition isBoltTurnedHome =
        off(slideObj) ||
        Condition([this] { return slideObj->getUnlockedPercent() < 0.8f; }, "the bolt must be turned home");
    lowerObj->stopsWhen = !isBoltTurnedHome || is(recoilObj, m4a1Recoil::comingOut);
    boltObj->way().also(RotatingBolt::comingOut, RotatingBolt::loose).then([this] {
        slideObj->InitiateJam(false);
    });
    boltLockObj->goesOn().when(in(boltObj) && off(strikerObj) && off(slideObj));
    selectorObj->stopAt(selectorObj->blockedByHammerAngle, is(hammerObj, SearedHammer::free));
    slideStopObj->raisedByHandWhen = never;
    BulletEmmiterObj->feedsWhen = !off(boltObj);
    hammerObj->strikesWhen = in(strikerObj);
    hammerObj->isExposed = !in(lowerObj);
}

void m4a1GameController::describeSteps() {
    comesApart({magazineObj, recoilObj, handlerObj, slideObj, boltObj, boltLockObj, strikerObj});
    // The pins and the lower receiver stay out of the list above, as they are not stripped by
    // coming off: the rear pin has only to be open, and the receiver to be no longer in.
    assembled.insert(assembled.end(), {in(pinBackObj), in(pinFrontObj), in(lowerObj)});
    stripped.insert(stripped.end(), {is(pinBackObj, TakeDownPin::open), !in(lowerObj)});

    detachingSteps.step("magazine out")
        .by(off(magazineObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("receiver opened").by(!in(lowerObj)).wants({any(pinBackObj), any(pinFrontObj)});
    detachingSteps.step("buffer out").by(off(recoilObj)).wants({!off(slideObj), !off(handlerObj)});
    detachingSteps.step("carrier and handle out").by(off(handlerObj)).wants({off(slideObj)});
    detachingSteps.step("bolt out").by(off(boltObj)).wants({off(boltLockObj), off(strikerObj)});

    // The firing pin ends this step because it must come last: the cam pin goes on only while the
    // firing pin and the carrier are off.
    attachingSteps.step("bolt in")
        .by(in(strikerObj))
        .wants({isUnfired, isChamberEmpty, in(boltLockObj), in(boltObj)});
    attachingSteps.step("carrier and handle in").by({!off(slideObj), !off(handlerObj)});
    attachingSteps.step("buffer in").by(in(recoilObj));
    attachingSteps.step("receiver pinned")
        .by({in(pinBackObj), in(pinFrontObj)})
        .wants({in(lowerObj), in(slideObj), in(handlerObj)});
    attachingSteps.step("magazine in").by(in(magazineObj));
}

void m4a1GameController::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    const Condition isOpened = !in(lowerObj);
    const Condition isAssembled = in(slideObj) && in(lowerObj) && in(recoilObj);

    bar(pinBackObj, isOpened || held(pinFrontObj));
    bar(pinFrontObj, is(lowerObj, {HingedReceiver::slidingOff, DetailDetachable::loose}) ||
                         held(pinBackObj) || !isFiringGame);
    bar(recoilObj, !off(recoilObj) && (in(lowerObj) || held(lowerObj)));
    // While carrier and handle are both in, a hand on one bars the other. Once either is off, that
    // part of the rule lapses.
    bar(slideObj, (!off(slideObj) && !off(handlerObj) && held(handlerObj)) || isAssembled || isFireback);
    bar(handlerObj, !off(slideObj) && !off(handlerObj) && held(slideObj));
    bar(strikerObj, !off(strikerObj) && !off(slideObj));
    for (DetailDetachable* part : std::initializer_list<DetailDetachable*>{boltObj, boltLockObj})
        bar(part, !off(part) && (!off(slideObj) || !off(strikerObj)));
    bar(selectorObj, isOpened);
    bar(triggerObj, isOpened || off(slideObj));
    bar(dustCoverObj, isFireback || !isFiringGame);
    for (DetailController* part :
         std::initializer_list<DetailController*>{flameArrestorObj, butstockObj, sightsObj, forwardAssistObj})
        bar(part, !isFiringGame);
}
