#include "weapons/nambu14/game.h"

#include "core/parts/hand.h"

COMPONENT(nambu14Cap);
COMPONENT(nambu14Catch);
COMPONENT(nambu14GameCtrl);

void nambu14Cap::afterOnUpdate() {
    WorkingPin::afterOnUpdate();
    const bool isOn = touchedDown && AttachedPhase == hole;
    if (isOn && game->isFiringGame() && draggedBy() > kHandGoesOn) ToggleTouchToOther(bolt);
}

void nambu14Catch::describe(Legs& legs) {
    MagazineCatch::describe(legs);
    legs.go(0, 0)
        .held()
        .atEnd()
        .drawnAt()
        .when(later(freesGuardWhen))
        .then([this] { guard->Unlatch(); })
        .passTo(guard);
}

void nambu14GameCtrl::describe() {
    describeBarrel();
    describeBolt();
    describeFireControl();
    describeSteps();
}

void nambu14GameCtrl::describeBarrel() {
    const Condition isClosed([this] { return boltObj->isOnFirePosition(); }, "the bolt must be closed");
    Legs& way = barrelObj->way();
    way.also(RecoilingBarrel::seated, RecoilingBarrel::leaving)
        .when(off(capObj))
        .when(!in(guardObj))
        .when(off(magObj));
    barrelObj->goesOn().when(in(lockingBlockObj)).when(off(magObj)).when(off(boltObj) || isClosed);
    barrelObj->locks(*boltObj);
    // Cap and guard hold it in the frame: a hand on them, or on the catch of the guard, draws it back.
    const Condition isGuardFreed = in(guardObj) && off(magObj);
    barrelObj->drawnToMarkWhen = held(capObj) || held(guardObj) || (held(magazineCatchObj) && isGuardFreed);
    magazineCatchObj->freesGuardWhen = isGuardFreed;
    lockingBlockObj->liesUnder(barrelObj);
    bar(barrelObj, barrelObj->drivenBack() || boltObj->drivenBack());
    bar(guardObj, in(guardObj));
}

void nambu14GameCtrl::describeBolt() {
    const Condition isOpen = off(barrelObj) || off(boltObj);
    boltObj->canLeave = off(barrelObj);
    boltObj->sprungWhen = in(recoilSpringLeftObj) || in(recoilSpringRightObj);
    bar(boltObj, !off(boltObj) && !off(barrelObj) && !in(barrelObj));
    bar(boltObj, barrelObj->drivenBack() || boltObj->drivenBack());
    for (RailPart* spring : {recoilSpringLeftObj, recoilSpringRightObj}) {
        spring->goesOn().when(isOpen);
        bar(spring, !off(spring) && !isOpen);
    }
    capObj->goesOn().when(in(barrelObj)).when(in(boltObj));
    strikerGuideObj->liesUnder(capObj);
    strikerObj->liesUnder(strikerGuideObj);
    strikerObj->liesUnder(capObj);
    slideStopObj->holdsWhen = in(barrelObj);
    slideStopObj->raisedByHandWhen = never;
    BulletEmmiterObj->feedsWhen = in(barrelObj);
}

void nambu14GameCtrl::describeFireControl() {
    const Condition isSafe = is(safetyObj, SafetyLever::on);
    const Condition isHome([this] { return boltObj->isOnFirePosition() && barrelObj->travelled() < 0.1f; },
                           "the bolt is home");
    strikerObj->isUnderSear = in(barrelObj) && in(boltObj);
    // Nothing holds it in a loose bolt: its end slips out, where it can be taken.
    strikerObj->drawnBack = [this, isFree = off(strikerGuideObj) && (off(barrelObj) || off(boltObj))] {
        constexpr float kSlipsOut = 0.2f;
        return isFree() ? kSlipsOut : 0.0f;
    };
    // Without the cap it pushes its guide out in place of the striker.
    strikerObj->sprungWhen = strikerObj->hasSpring = in(strikerGuideObj) && in(capObj);
    strikerObj->strikesWhen = in(barrelObj) && isHome;
    triggerObj->connectedWhen = in(guardObj) && in(barrelObj);
    // A pull that begins before the weapon is closed stops early.
    const Condition isBegun([this] { return triggerObj->triggeredPercent > 0.25f; }, "the trigger is pulled");
    triggerObj->safeWhen = isSafe;
    triggerObj->stoppedWhen = !in(magObj) || (in(barrelObj) && !isHome && !isBegun);
    bar(triggerObj, !in(guardObj));
    barrelObj->way().also(RecoilingBarrel::seated).rearStop(barrelObj->takeDownMark, isSafe);
    static constexpr float kShut = 0;
    boltObj->way().also(0).rearStop(kShut, isSafe && in(barrelObj));  // which takes the bolt along
    safetyObj->stopAt(safetyObj->fromAngle, in(barrelObj) && !isHome);
}

void nambu14GameCtrl::describeSteps() {
    comesApart({magObj, guardObj, capObj, barrelObj, boltObj, lockingBlockObj, recoilSpringLeftObj,
                recoilSpringRightObj, strikerGuideObj, strikerObj});

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("cap and guard off")
        .by({off(capObj), off(guardObj)})
        .wants({any(barrelObj), any(strikerGuideObj), any(strikerObj)});
    detachingSteps.step("barrel off").by(off(barrelObj));
    detachingSteps.step("bolt out")
        .by({off(boltObj), off(lockingBlockObj), off(recoilSpringLeftObj), off(recoilSpringRightObj),
             off(strikerObj)})
        .wants({off(strikerGuideObj)});

    attachingSteps.step("bolt in")
        .by({in(boltObj), in(lockingBlockObj), in(recoilSpringLeftObj), in(recoilSpringRightObj)})
        .wants({any(strikerGuideObj), any(strikerObj), isUnfired, isChamberEmpty});
    attachingSteps.step("barrel on").by(in(barrelObj));
    attachingSteps.step("cap and guard on")
        .by({in(capObj), in(guardObj)})
        .wants({in(strikerGuideObj), in(strikerObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}
