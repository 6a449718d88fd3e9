/*
 * Sets up the PPS-43: the extra ways its bolt can move once the receiver is open, and the rules
 * that join the bolt to the other parts. The lower receiver is the hinge of it all, as its being
 * closed decides whether the bolt can fire, be stopped by the safety or be lifted out. The game's
 * description hands out the steps and the bars on touch first, then sets conditions that the parts
 * ask for while they move.
 */
#include "weapons/smg3/pps43/game.h"

#include "core/game/tutorial_animation_controller.h"

COMPONENT(pps43GameCtrl);
COMPONENT(pps43Bolt);

using pps43TutorCtrl = TutorialAnimationController;
COMPONENT(pps43TutorCtrl);
COMPONENT(pps43Stock);
COMPONENT(pps43LowerRelease);
COMPONENT(pps43Lower);
COMPONENT(pps43Magazine);
COMPONENT(pps43MagazineLock);
COMPONENT(pps43Trigger);
COMPONENT(pps43Safety);
COMPONENT(pps43Recoil);
COMPONENT(pps43BulletEmmiter);

// The legs of a common open bolt come first; three more are added for a bolt that lies bare, is
// lifted, or is off.
void pps43Bolt::describe(Legs& legs) {
    OpenBolt::describe(legs);
    // A lower that is still in the hand does not count as open, so the bolt can't change over
    // while the receiver swings.
    const Condition isOpened = !in(lower) && !held(lower);
    legs.leg(uncovered)
        .named("uncovered")
        .along(UncoveredBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(springSpeed).when([this] { return isSprung(); }));
    legs.leg(lifting).named("lifting").along(LiftBounds).tilting(0, fromAngle, toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // Only a bolt near its front end changes over. One that is open as far as the uncovered path
    // is long, or farther, has no place on that path and stays on its old leg.
    legs.go(inside, uncovered).anyPush().when(isOpened).when([this] {
        return getOpenPercent() < travelOf(UncoveredBounds->child(0));
    });
    legs.go(uncovered, inside).anyPush().when(in(lower));
    // Lifting and laying back ask for opposite pushes, so the bolt does not flip between the two
    // legs where they meet.
    legs.go(uncovered, lifting).atEnd().push(-Z).sound(soundOut1);
    legs.go(lifting, uncovered).atStart().push(Z).sound(soundIn2);
    legs.go(lifting, loose).atEnd().push(-Z).sound(soundOut2);
    legs.go(loose, lifting).overZone().when(isOpened).placed(0.95f).sound(soundIn1);
}

void pps43GameCtrl::describe() {
    details = {pps43Root, stockObj, lowerObj,  lowerReleaseObj,  magazineObj,    magazineLockObj, triggerObj,
               safetyObj, boltObj,  recoilObj, BulletEmmiterObj, BulletFiredObj, extractorObj};
    describeSteps();
    describeTouch();

    const Condition isSafe = is(safetyObj, pps43Safety::on);
    triggerObj->blockedWhen = isSafe;
    // Both legs get both stops, four in all. They hold only with the receiver closed: with it
    // open, the safety does not stop the bolt, though it still blocks the trigger.
    for (const int leg : {pps43Bolt::inside, pps43Bolt::onSear}) {
        boltObj->way().also(leg).rearStop(boltObj->frontBlockedAt, isSafe && in(lowerObj));
        boltObj->way().also(leg).rearStop(boltObj->rearBlockedAt, isSafe && in(lowerObj));
    }
    boltObj->isFree = !in(lowerObj);
    boltObj->sprungWhen = in(recoilObj);
    // One condition serves both, so that feeding and firing are switched on and off together.
    boltObj->firesWhen = BulletEmmiterObj->feedsWhen = in(lowerObj);

    Material* const solid = solidMaterial;
    Material* const clear = transparentMaterial;
    Material* const clear2 = transparentMaterial2;
    // The first look is solid throughout. Receiver and lower turn clear in the second, the
    // magazine, safety and barrel only in the third.
    xrayLooks = {{pps43Root, {solid, clear, clear}},
                 {lowerObj, {solid, clear, clear}},
                 {magazineObj, {solid, solid, clear}},
                 {safetyObj, {solid, solid, clear2}},
                 {BarrelObj, {solid, solid, clear2}}};
}

void pps43GameCtrl::describeSteps() {
    const Condition isBoltIn = is(boltObj, {pps43Bolt::inside, pps43Bolt::onSear});
    // With the receiver open a bolt may rest uncovered, which isBoltIn would not accept.
    const Condition isBoltLaidIn = is(boltObj, {pps43Bolt::inside, pps43Bolt::onSear, pps43Bolt::uncovered});
    comesApart({magazineObj, recoilObj});
    assembled.insert(assembled.end(), {in(lowerObj), isBoltIn});
    stripped.insert(stripped.end(), {!in(lowerObj), off(boltObj)});

    detachingSteps.step("magazine out").clip("pps43_disMag").by(off(magazineObj));
    detachingSteps.step("bolt cocked")
        .clip("pps43_disCheck")
        .by(is(boltObj, pps43Bolt::onSear))
        .wants({is(BulletEmmiterObj, BulletEmmiter::emmited)});
    detachingSteps.step("receiver opened").clip("pps43_disReceiver").by(!in(lowerObj)).wants({isBoltIn});
    detachingSteps.step("bolt out").clip("pps43_disBolt").by(off(boltObj));
    detachingSteps.step("spring out").clip("pps43_disRecoil").by(off(recoilObj));

    attachingSteps.step("spring in")
        .clip("pps43_assRecoil")
        .by(in(recoilObj))
        .wants({is(BulletEmmiterObj, BulletEmmiter::emmited)});
    // Example: the bolt is laid in and stands uncovered, which is enough here. Closing the
    // receiver takes it to inside, and so the last step can ask for the stricter isBoltIn.
    attachingSteps.step("bolt in").clip("pps43_assBolt").by(isBoltLaidIn);
    attachingSteps.step("receiver closed").clip("pps43_assReceiver").by(in(lowerObj));
    attachingSteps.step("magazine in").clip("pps43_assMag").by(in(magazineObj)).wants({isBoltIn});
}

void pps43GameCtrl::describeTouch() {
    const Condition isFireback([this] { return boltObj->isFireback; });
    bar(lowerReleaseObj, !in(lowerObj));
    // Closed, it can't be seized directly, but one already held is not taken out of the hand
    // again.
    bar(lowerObj, (in(lowerObj) && !held(lowerObj)) || held(boltObj));
    // A spring that is off may be touched even with the bolt on; only taking it out needs the bolt
    // gone.
    bar(recoilObj, in(recoilObj) && !off(boltObj));
    bar(boltObj, isFireback || held(safetyObj));
    bar(safetyObj, isFireback || held(boltObj) || held(triggerObj));
    bar(triggerObj, held(lowerObj));
}

// The base class starts the game first; the magazine is then loaded whatever the mode.
void pps43GameCtrl::StartGame(GameMode mode) {
    GameController::StartGame(mode);
    magazineObj->loadForGame();
}
