/*
 * Gives an open bolt its way out of a hinged receiver, and describes the steps and mutual locks of
 * the guns that have one. The bolt passes from inside over uncovered and lifting to loose, and
 * returns by the same legs; whether the hinged half is shut, held or open decides which of these
 * moves it may make. `describeSteps` turns the same states into steps with the caller's clips, and
 * `describeAction` into bars, stops and springs.
 */
#include "weapons/common/hinged_smg.h"

COMPONENT(LiftedBolt);

void LiftedBolt::describe(Legs& legs) {
    OpenBolt::describe(legs);
    const Vec3 outwards = leavesUpwards ? Z : -Z;
    // A half that is still in the hand doesn't count as open, even when it has left its seat.
    const Condition isOpened = !in(hingedHalf) && !held(hingedHalf);
    legs.leg(uncovered)
        .named("uncovered")
        .along(UncoveredBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(springSpeed).when([this] { return sprungWhen(); }));
    // The second spring has no condition and takes what the first leaves: with `fallsBackBelow` at
    // 0.3, a bolt let go at 0.2 falls in and one at 0.4 goes out.
    legs.leg(lifting)
        .named("lifting")
        .along(LiftBounds)
        .tilting(0, fromAngle, toAngle)
        .spring(Spring::toStart(springSpeed).when([this] { return way().progress() < fallsBackBelow; }))
        .spring(Spring::toEnd(springSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, uncovered).below(travelOf(UncoveredBounds->child(0))).anyPush().when(isOpened);
    // While the half is off its seat but held, neither this move nor the one above applies, and
    // the bolt stays on its leg.
    legs.go(uncovered, inside).anyPush().when(in(hingedHalf));
    // Not only at the very end: a finger that lifts it doesn't go straight up.
    legs.go(uncovered, lifting).beyond(0.8f).push(outwards).orOnwards().sound(soundOut1);
    legs.go(lifting, uncovered).atStart().push(-outwards).orFree().sound(soundIn2);
    legs.go(lifting, loose).atEnd().push(outwards).orFree().sound(soundOut2);
    // It is placed just short of the leg's end, since at the very end the move to loose begins.
    legs.go(loose, lifting).overZone().when(isOpened).placed(0.95f).sound(soundIn1);
}

void HingedSmgCtrl::describeSteps(const std::array<const char*, 5>& detachingClips,
                                  const std::array<const char*, 4>& attachingClips) {
    const Condition isClosed = in(boltObj->hingedHalf);
    const Condition isBoltIn = is(boltObj, {LiftedBolt::inside, LiftedBolt::onSear});
    // In an open receiver the bolt may lie uncovered, and shutting the half then takes it inside.
    // So the step for laying it in accepts that place, while the finished gun asks for `isBoltIn`.
    const Condition isBoltLaidIn =
        is(boltObj, {LiftedBolt::inside, LiftedBolt::onSear, LiftedBolt::uncovered});
    comesApart({magazineObj, recoilObj});
    assembled.insert(assembled.end(), {isClosed, isBoltIn});
    stripped.insert(stripped.end(), {!isClosed, off(boltObj)});

    const auto& out = detachingClips;
    detachingSteps.step("magazine out").clip(out[0]).by(off(magazineObj));
    detachingSteps.step("bolt cocked")
        .clip(out[1])
        .by(is(boltObj, LiftedBolt::onSear))
        .wants({isChamberEmpty});
    detachingSteps.step("receiver opened").clip(out[2]).by(!isClosed).wants({isBoltIn});
    detachingSteps.step("bolt out").clip(out[3]).by(off(boltObj));
    detachingSteps.step("spring out").clip(out[4]).by(off(recoilObj));

    const auto& back = attachingClips;
    attachingSteps.step("spring in").clip(back[0]).by(in(recoilObj)).wants({isChamberEmpty});
    attachingSteps.step("bolt in").clip(back[1]).by(isBoltLaidIn);
    attachingSteps.step("receiver closed").clip(back[2]).by(isClosed);
    attachingSteps.step("magazine in").clip(back[3]).by(in(magazineObj)).wants({isBoltIn});
}

void HingedSmgCtrl::describeAction(ReleaseButton* release) {
    HingedReceiver* const half = boltObj->hingedHalf;
    bar(release, !in(half));
    bar(half, held(boltObj));
    recoilObj->liesUnder(boltObj);
    bar(recoilObj, !off(recoilObj) && in(half));
    recoilObj->goesOn().when(!in(half));
    bar(triggerObj, held(half));

    const Condition isSafe = is(safetyObj, SlidingSwitch::on);
    triggerObj->safeWhen = isSafe;
    // The safety limits the bolt's travel both from closed and from the sear, but only under a
    // shut half, so it doesn't hinder taking the bolt out.
    for (const int leg : {LiftedBolt::inside, LiftedBolt::onSear}) {
        boltObj->way().also(leg).rearStop(boltObj->frontBlockedAt, isSafe && in(half));
        boltObj->way().also(leg).rearStop(boltObj->rearBlockedAt, isSafe && in(half));
    }
    boltObj->isFree = !in(half);
    boltObj->sprungWhen = in(recoilObj);
    boltObj->firesWhen = in(half);
}
