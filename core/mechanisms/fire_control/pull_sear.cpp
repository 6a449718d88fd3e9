/*
 * Lets the hammer fall by how far the trigger is pulled. `LimitedTrigger` caps the pull by safety
 * and selector, `PullSear` compares it with its two thresholds, and `PulledHammer` asks the sears
 * whether its notches hold. `hasLetGo` remembers a shot until the trigger has come back below
 * `againBelow`.
 */
#include "core/mechanisms/fire_control/pull_sear.h"

COMPONENT(LimitedTrigger);
COMPONENT(PulledHammer);
COMPONENT(PullSear);

void LimitedTrigger::check(const Complaint& report) {
    Trigger::check(report);
    if (selector && singleAngle == kNoAngle) report("with a selector it wants a 'singleAngle'");
}

// The safety goes before the selector. Anything but single fire allows the whole pull.
Vec3 LimitedTrigger::limitAngle() const {
    if (isStopped()) return safetyAngle;
    return selector && selector->fireMode() == FireMode::single ? singleAngle : fromAngle;
}

// Only a pull that may go all the way pauses at `singleAngle`; one that is limited already goes
// straight to its limit.
Vec3 LimitedTrigger::squeezedAngle(float seconds) const {
    constexpr float kHalf = 0.3f;  // so long it stays half-way
    const Vec3 most = limitAngle();
    return hasHalfPull && most == fromAngle && seconds < kHalf ? singleAngle : most;
}

void PulledHammer::describe(Legs& legs) {
    notches = {{"cocked", &onSearAngle, [this] { return sear->isHolding(); }, soundOnSear},
               {"onAutoSear", &onAutoSearAngle, [this] { return autoSear->isHolding(); }, soundOnAutoSear}};
    NotchedHammer::describe(legs);
}

void PulledHammer::afterOnUpdate() {
    // This is repeated at each update while it is exposed, and the usual movement is left out.
    if (isExposed()) return beginOnNotch(onSear);
    NotchedHammer::afterOnUpdate();
}

// With thresholds of 0.4 and 0.8, a pull of 0.6 frees the hammer until `hasLetGo` is set and then
// holds it again; a pull of 0.9 never holds it.
bool PullSear::isHolding() const {
    const float pull = trigger->triggeredPercent;
    return pull < oncePast || (hasLetGo && pull < alwaysPast);
}

void PullSear::afterOnUpdate() {
    const float pull = trigger->triggeredPercent;
    if (hasLetGo && pull < againBelow) {
        hasLetGo = false;
        soundCtrl->PlaySound(soundConnect);
    }
    // Set any earlier, while the hammer is still on the sear or its tooth is passing, this would
    // make the sear hold again before the hammer is clear.
    if (pull >= oncePast && hammer->CockedState != PulledHammer::onSear && !isToothPassing()) hasLetGo = true;
    // Once it has let the hammer go it slips off the trigger, and rises again to catch it.
    const float drawn = hasLetGo && isHolding() ? 0 : pull;
    // Trigger and tooth both press on the sear, and the one that presses further decides.
    setFromToAnglePercentRotation(1, std::max(drawn, curveOnHammer.at(hammer->object->localEuler().y)));
}

bool PullSear::isToothPassing() const {
    constexpr float kTouching = 0.5f;  // degrees: it still stands on the sear that has just been drawn
    return curveOnHammer.at(hammer->object->localEuler().y - kTouching) > 0;
}

void PullSear::afterOnAllAttach() {
    DetailFixed::afterOnAllAttach();
    hasLetGo = false;
}

void PullSear::check(const Complaint& report) {
    DetailFixed::check(report);
    if (curveOnHammer.at(hammer->onSearAngle.y) > 0) report("the hammer presses it aside that it holds");
    // Angles become shares of the pull here, to be compared with the thresholds. A single shot has
    // to end at `oncePast` or beyond, but short of `alwaysPast`.
    const float safe = trigger->pullAt(trigger->safetyAngle);
    if (againBelow >= oncePast) report("it is ready again before it has let the hammer go");
    if (safe >= oncePast) report("on safe the trigger can be pulled far enough to fire");
    if (alwaysPast > 1) report("the trigger can't be pulled far enough for automatic fire");
    if (!trigger->selector) return;
    const float single = trigger->pullAt(trigger->singleAngle);
    if (single < oncePast) report("for single shots the trigger can't be pulled far enough to fire");
    if (single >= alwaysPast)
        report("for single shots the trigger can be pulled as far as for automatic fire");
}
