#include "weapons/mauser98k/game.h"

COMPONENT(mauser98kGameCtrl);

void mauser98kGameCtrl::describe() {
    describeBolt();
    describeLoading();
    describeSteps();
    describeTouch();
    ramrodObj->way().also(CleaningRod::seated, CleaningRod::drawn).when(off(bayonetObj));
    ramrodObj->liesUnder(bayonetObj);
    bayonetObj->goesOn().when(!is(ramrodObj, CleaningRod::drawn));
}

void mauser98kGameCtrl::describeBolt() {
    boltObj->blockedWhen = is(safetyObj, mauser98kSafety::safe);
    boltObj->obstructedWhen =
        (in(clipObj) && Condition([this] { return !clipObj->isEmpty(); }, "it must hold cartridges")) ||
        !in(BulletInserterObj) ||
        Condition([this] { return magFollowerObj->isBlockingBolt(); }, "the empty magazine stops it");
    boltObj->goesOn().when(is(strikerObj, {mauser98kStriker::inside, DetailDetachable::loose}));
    boltObj->way().also(TurnBolt::turning, TurnBolt::drawn).then([this] { BulletInserterObj->refill(); });

    strikerObj->openness = [this] { return boltObj->getLift(); };
    strikerObj->isUnderSear = !off(boltObj);
    strikerObj->releasedWhen =
        in(safetyObj) && Question([this] { return searObj->isReleased() && boltObj->getLift() < 0.9f; });
    searObj->trigger->safeWhen = is(safetyObj, {mauser98kSafety::middle, mauser98kSafety::safe});
    strikerObj->strikesWhen = [this] { return boltObj->getLift() < 0.02f; };
    strikerObj->drawnBack = [this] {
        constexpr float kDrawn = 0.07f;  // of its way
        return kDrawn * safetyObj->getDrawing();
    };
    strikerObj->goesOn().when(in(boltHammerObj));
    // The sleeve has to be pushed in to free the cocking piece.
    const Condition isFree = is(boltHeadObj, mauser98kSleeve::pushedIn);
    boltHammerObj->way().also(TurnedPart::locked, TurnedPart::onRail).when(isFree);
    boltHammerObj->goesOn().when(isFree);
    springObj->liesUnder(boltHeadObj);
    boltHeadObj->goesOn().when(in(springObj));
}

void mauser98kGameCtrl::describeLoading() {
    BulletInserterObj->opensWhen = [this] { return boltObj->isPortOpen() && in(magObj)(); };
    clipObj->thrownOutWhen = [this] { return !boltObj->isPortOpen(); };
    magLockObj->way()
        .also(ReleaseButton::out, ReleaseButton::pressed)
        .when(Condition([this] { return MagazineBulletsObj->isEmpty(); }, "the magazine must be empty"))
        .when(!is(BulletEmmiterObj, BulletEmmiter::magazin));
}

void mauser98kGameCtrl::describeSteps() {
    const Condition isBoltIn = is(boltObj, {TurnBolt::closed, TurnBolt::drawn});
    comesApart({ramrodObj, magObj, strikerObj, boltHammerObj, boltHeadObj, springObj});
    // A lesson goes on until its handle is down.
    const Condition isLesson([this] { return isTutorial() && isAttachingGame(); }, "it must be a lesson");
    assembled.insert(assembled.end(), {isBoltIn, in(boltObj) || !isLesson, !off(safetyObj)});
    stripped.insert(stripped.end(), {off(boltObj), off(safetyObj)});

    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("rod, floorplate and bolt out").by({off(ramrodObj), off(magObj), off(boltObj)});
    detachingSteps.step("striker out").by(off(strikerObj));
    detachingSteps.step("striker taken apart")
        .by({off(springObj), off(safetyObj)})
        .wants({off(boltHammerObj), off(boltHeadObj)});

    attachingSteps.step("striker put together")
        .by(in(boltHammerObj))
        .wants({isChamberEmpty, in(springObj), !off(safetyObj), any(boltHeadObj)});
    attachingSteps.step("striker in").by(in(strikerObj)).wants({in(boltHeadObj)});
    attachingSteps.step("bolt, floorplate and rod in").by({in(boltObj), in(magObj), in(ramrodObj)});
}

void mauser98kGameCtrl::describeTouch() {
    const Condition canTurnSafety(
        [this] {
            const bool isBoltHandy = !boltObj->isOff() && (boltObj->AttachedPhase != TurnBolt::closed ||
                                                           boltObj->getLift() < 0.1f);
            return boltHeadObj->isOff() || (!strikerObj->isOff() && isBoltHandy);
        },
        "the bolt must be cocked, or open");
    bar(boltHammerObj, !off(boltHammerObj) && !off(strikerObj));
    bar(strikerObj, !off(strikerObj) && (!off(boltObj) || in(strikerObj)));
    bar(boltHeadObj, !off(boltHeadObj) && ((!off(boltObj) && !off(strikerObj)) || held(boltHammerObj)));
    bar(safetyObj, !off(safetyObj) && !canTurnSafety);
    bar(magObj, in(magObj));
    bar(magLockObj, off(magObj));
    bar(BulletInserterObj, {[this] { return !BulletInserterObj->allowTouch(); }, "nothing can go in there"});
    const Condition isReached([this] { return MagazineBulletsObj->isEmpty() && boltObj->isPortOpen(); },
                              "the bolt must be open, and the magazine empty");
    bar(magFollowerObj, !isReached || !in(BulletInserterObj) || !isChamberEmpty);
}
