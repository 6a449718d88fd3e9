/*
 * Sets the rules for stripping, loading and firing the M1928. describe() lays down the steps, then
 * what the hand may touch, and last the conditions that the parts themselves consult while they
 * move. Box and drum share one place and shut each other out, and either of them completes the
 * weapon.
 */
#include "weapons/m1928/game.h"

#include <algorithm>

COMPONENT(m1928GameCtrl);

void m1928GameCtrl::describe() {
    describeSteps();
    describeTouch();

    const Condition isCocked = is(ActuratorObj, OpenBolt::onSear);
    const Condition isWhole = in(FrameObj) && in(BoltObj) && in(BoltLockerObj);
    ActuratorObj->isFree = !in(FrameObj) || off(BoltObj);
    ActuratorObj->sprungWhen = in(RecoilObj);
    // Firing and feeding share one condition, so a gun without frame, bolt or lock does neither.
    ActuratorObj->firesWhen = BulletEmmiterObj->feedsWhen = isWhole;
    // The actuator is the last part out and the first in. The bolt needs the lock in place and the
    // lock needs the bolt gone, so the lock goes in before the bolt and comes out after it.
    ActuratorObj->canLeave = off(FrameObj) && off(RecoilObj) && off(BoltObj) && off(BoltLockerObj);
    BoltObj->canPass = off(FrameObj) && off(RecoilObj) && in(BoltLockerObj);
    BoltLockerObj->canPass = off(FrameObj) && off(BoltObj);
    // At 0.15 of its travel the actuator lets the spring in, at 0.2 it no longer does.
    RecoilObj->goesOn().when(
        off(FrameObj) &&
        Condition([this] { return ActuratorObj->getOpenPercent() < 0.2f; }, "the actuator must be in front"));

    const Condition isSafe = is(SafetyObj, m1928FrameSafety::safe);
    TriggerObj->safeWhen = isSafe;
    // An empty box holds the action back.
    TriggerObj->isSearHeld = [this] { return MagazineBoxObj->isInPlace() && MagazineBoxObj->isEmpty(); };
    // The safety moves fully when the action is cocked and no finger holds the trigger. Otherwise
    // it stops at its play angle.
    SafetyObj->stopAt(SafetyObj->playAngle, !isCocked || held(TriggerObj));
    SelectorObj->stopAt(SelectorObj->playAtAuto, !isCocked);
    SelectorObj->stopAt(SelectorObj->playAtSingle, !isCocked);
    // Set to single shots, the rocker stands in the frame's way as well.
    FrameObj->passesSear = is(SelectorObj, FireSelector::automatic) || off(BoltObj);

    // With the bolt out nothing stands over the drum's neck, wherever the actuator is.
    MagazineObj->isBlocked = !off(BoltObj) && Question([this] { return !BulletEmmiterObj->isBoltBehind(); });
    MagazineObj->isWellFree = off(MagazineBoxObj) && in(FrameObj);
    MagazineBoxObj->goesOn().when(off(MagazineObj) && in(FrameObj));
    StockObj->goesOn().when(in(FrameObj));
}

void m1928GameCtrl::describeSteps() {
    // A cocked actuator is in the weapon as much as one at rest, but one on its way out is not.
    // That is why it is added to both lists by hand and left out of comesApart.
    const Condition isActuatorIn = is(ActuratorObj, {OpenBolt::inside, OpenBolt::onSear});
    comesApart({MagazineBoxObj, StockObj, FrameObj, RecoilObj, BoltObj, BoltLockerObj});
    assembled.push_back(isActuatorIn);
    stripped.push_back(off(ActuratorObj));

    detachingSteps.step("magazine out").clip("m1928_disMag").by(off(MagazineBoxObj));
    // Being on the sear isn't enough here: frame and bolt must be in too, so cocking a half
    // stripped gun doesn't fulfil the step.
    detachingSteps.step("action cocked")
        .clip("m1928_disCheck")
        .by({is(ActuratorObj, OpenBolt::onSear), in(FrameObj), in(BoltObj)})
        .wants({isChamberEmpty});
    detachingSteps.step("stock off").clip("m1928_disStock").by(off(StockObj)).wants({isActuatorIn});
    detachingSteps.step("frame off").clip("m1928_disFrame").by(off(FrameObj));
    detachingSteps.step("spring out").clip("m1928_disRecoil").by(off(RecoilObj));
    detachingSteps.step("bolt out").clip("m1928_disBolt").by(off(BoltObj));
    detachingSteps.step("lock out").clip("m1928_disBoltLock").by(off(BoltLockerObj));
    detachingSteps.step("actuator out").clip("m1928_disActurator").by(off(ActuratorObj));

    attachingSteps.step("actuator in").clip("m1928_assActurator").by(isActuatorIn).wants({isChamberEmpty});
    attachingSteps.step("lock in").clip("m1928_assBoltLock").by(in(BoltLockerObj));
    attachingSteps.step("bolt in").clip("m1928_assBolt").by(in(BoltObj));
    attachingSteps.step("spring in").clip("m1928_assRecoil").by(in(RecoilObj));
    attachingSteps.step("frame on").clip("m1928_assFrame").by(in(FrameObj));
    attachingSteps.step("stock on").clip("m1928_assStock").by(in(StockObj));
    attachingSteps.step("magazine in").clip("m1928_assMag").by(in(MagazineBoxObj));
}

void m1928GameCtrl::describeTouch() {
    const Condition isFireback = ActuratorObj->drivenBack();
    // On the sear it is in the way of the frame, which takes it along where neither spring nor safety holds
    // it.
    const Condition givesWay = off(RecoilObj) && is(SafetyObj, m1928FrameSafety::fire);
    // With stock and magazines off, a cocked actuator still holds the frame. It gives way when the
    // spring is out and the safety is at fire.
    const Condition holdsFrame = !off(StockObj) || !off(MagazineBoxObj) || !off(MagazineObj) ||
                                 (is(ActuratorObj, OpenBolt::onSear) && !givesWay);
    bar(stockButtonObj, off(StockObj));
    bar(frameCatchObj, !in(FrameObj) || holdsFrame);
    // Spring, bolt and lock can't be reached under the frame. Once out they can be picked up,
    // whatever the frame does.
    bar(RecoilObj, in(RecoilObj) && !off(FrameObj));
    bar(BoltObj, in(BoltObj) && !off(FrameObj));
    bar(BoltLockerObj, in(BoltLockerObj) && !off(FrameObj));
    bar(ActuratorObj, isFireback);
    bar(SafetyObj, !in(FrameObj));
    // A tutorial has no use for it. On single shots it would keep the frame on until the action is cocked
    // again.
    bar(SelectorObj, !in(FrameObj) || isGuided);
}

// A drum in place stands in for the missing box, so the condition that looks at the box may fail.
// One that fails for another part still leaves the weapon incomplete.
bool m1928GameCtrl::CheckAllAttached() {
    return std::ranges::all_of(assembled, [this](const Condition& holds) {
        return holds() || (holds.looksAt() == MagazineBoxObj && MagazineObj->isInPlace());
    });
}
