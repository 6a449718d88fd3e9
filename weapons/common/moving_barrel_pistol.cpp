/*
 * Ties slide, barrel, spring, hammer and trigger together for pistols whose slide comes off
 * forwards with the barrel in it, and lists their steps. `describe` comes first; `keepOnPin` or
 * `keepOnLever` then adds what holds the slide on the frame. Both extend the steps "slide off" and
 * "slide on" by name, and both assign the trigger's `safeWhen`, so a second call would replace the
 * condition of the first.
 */
#include "weapons/common/moving_barrel_pistol.h"

void MovingBarrelPistol::describe(SlideInsert* firstOut, SlideInsert* lastOut) {
    constexpr float kHome = 0.05f;
    describeSteps(firstOut, lastOut);

    const Condition isFiring = slideObj->drivenBack();
    if (recoilObj) slideObj->sprungWhen = in(recoilObj);
    // A barrel that has travelled 0.04 still counts as home; at 0.06 it keeps the slide from going
    // on.
    const Condition isBarrelHome([this] { return barrelObj->travelled() < kHome; },
                                 "the barrel must be home");
    slideObj->goesOn().when(in(barrelObj)).when(isBarrelHome);
    // The same part given twice means a barrel that comes out alone. With two different ones
    // `recoilObj` must be set, since it is used here without a check.
    if (firstOut != lastOut) {
        // A spring finds its place only beside the barrel, or before that is in.
        recoilObj->goesOn().when(firstOut == recoilObj ? in(barrelObj) : off(barrelObj));
        lastOut->liesUnder(firstOut);
    }
    bar(slideObj, isFiring);
}

void MovingBarrelPistol::describeSteps(const SlideInsert* firstOut, const SlideInsert* lastOut) {
    comesApart({magObj, slideObj, recoilObj, barrelObj});

    detachingSteps.step("magazine out").by(off(magObj));
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("slide off").by(off(slideObj));
    // The part that leaves last ends this step. Putting together runs the other way round, so
    // there the one that came out first ends it.
    detachingSteps.step("barrel and spring out").by(off(lastOut)).wants({off(firstOut)});

    attachingSteps.step("barrel and spring in").by(in(firstOut)).wants({in(lastOut), isChamberEmpty});
    attachingSteps.step("slide on").wants({in(slideObj)});
    attachingSteps.step("magazine in").by(in(magObj));

    // Without `PinBounds` the slide stop isn't taken out, and the steps stay as they are.
    if (!slideStopObj->PinBounds) return;
    comesApart({slideStopObj});
    detachingSteps.also("slide off").wants({off(slideStopObj)});
    attachingSteps.also("slide on").by(in(slideStopObj));
}

void HammerPistol::describe(SlideInsert* firstOut, SlideInsert* lastOut) {
    MovingBarrelPistol::describe(firstOut, lastOut);
}

Condition HammerPistol::isPinFree() const {
    return {[this] { return triggerObj->triggeredPercent > 0.7f; }, "the trigger must be pulled"};
}

void HammerPistol::keepOnPin(FireSelector* safety, const Condition& mayDraw) {
    const Condition isSafe = is(safety, FireSelector::safe);
    slideStopObj->keeps(*slideObj, !isSafe && mayDraw);
    bar(slideObj, is(slideStopObj, SlideStop::comingOut));

    triggerObj->safeWhen = isSafe;
    slideObj->way().also(RailSlide::inside).rearStop(slideObj->safetyStop, isSafe);
    safety->stopAt(safety->singleAngle,
                   {[this] { return !slideObj->takesSafety(); }, "the slide is in its way"});
    // Turned on with the slide off, it would keep that from its mark: going on, the slide pushes it down.
    slideObj->way().also(RailSlide::onRails, RailSlide::inside).then([safety] {
        safety->way().take(FireSelector::single);
    });
}

void HammerPistol::keepOnLever(TakeDownLever* lever, DecockingSafety* safety) {
    assembled.push_back(in(lever));
    lever->keeps(*slideObj, slideObj->drawnHomeWhen);
    detachingSteps.also("slide off").wants({any(lever)});
    attachingSteps.also("slide on").by({in(slideObj), in(lever)});

    // It sits on the slide: off the frame it holds nothing back.
    const Condition isSafe = !off(slideObj) && is(safety, DecockingSafety::on);
    // Under a safety that lifts the sear the hammer isn't caught and follows the slide down. With
    // the slide off, the safety has no say and the hammer can be cocked.
    hammerObj->catchesWhen = off(slideObj) || [safety] { return !safety->isLiftingSear(); };
    // A hammer that falls without the trigger pulled past 0.7 doesn't strike, even with the safety
    // off.
    hammerObj->strikesWhen = !isSafe && isPinFree();
    triggerObj->safeWhen = isSafe;
    triggerObj->connectedWhen = !isSafe;
    bar(safety, !in(slideObj) || slideObj->drivenBack());
    // How far the slide is open counts only while it is on the frame; from there on, past 0.3, it
    // keeps a hand off the hammer.
    bar(hammerObj, in(slideObj) && Condition([this] { return slideObj->getOpenPercent() > 0.3f; },
                                             "the bolt is drawn back"));
}
