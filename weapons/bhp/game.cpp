#include "weapons/bhp/game.h"

COMPONENT(bhpGameCtrl);

void bhpGameCtrl::describe() {
    HammerPistol::describe(recoilObj, barrelObj);

    const Condition isReady = is(safetyObj, FireSelector::single);
    // The notch lies behind the slide stop: that goes in and out there alone, and no hand raises it.
    keepOnPin(safetyObj, never);
    slideStopObj->way()
        .also(SlideStop::seated, SlideStop::comingOut)
        .when({[this] { return slideObj->way().current().number == bhpSlide::notched; },
               "the safety must hold the slide"});
    slideStopObj->goesOn().when(
        {[this] { return slideObj->isBehindSlideStop(); }, "the slide must be drawn back"});
    slideStopObj->raisedByHandWhen = held(slideStopObj) && isReady;
    slideObj->way()
        .also(RailSlide::inside, RailSlide::onRails)
        .when(isReady)
        .when({[this] { return triggerObj->triggeredPercent < 0.3f; }, "the trigger must be let go"});
    safetyObj->stopAt(safetyStop, !is(hammerObj, DoubleActionHammer::onSear));
    triggerObj->connectedWhen = in(magObj);

    attachingSteps.also("slide on").by({in(slideObj), in(slideStopObj), isReady});
    attachingSteps.also("magazine in").wants({any(safetyObj)});
}
