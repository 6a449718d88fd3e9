/*
 * Sets the rules by which the parts of this rifle depend on each other: what may go on or come off
 * when, what holds the bolt, the steps of takedown and assembly, and which parts a hand can't
 * take. The rules are conditions over the states of the parts, joined with &&, || and !.
 * describe() starts with three helpers, for bolt, steps and touch, and then adds the rules for
 * floorplate, rod and bayonet.
 */
#include "weapons/arisaka38/game.h"

COMPONENT(Arisaka38GameCtrl);

void Arisaka38GameCtrl::describe() {
    describeBolt();
    describeSteps();
    describeTouch();
    magObj->goesOn().when(in(BulletInserterObj));
    BulletInserterObj->emptiesWhen = off(magObj);
    // Rod and bayonet keep each other out: the rod leaves its seat with the bayonet off, and the
    // bayonet goes on as long as the rod isn't half drawn.
    ramrodObj->way().also(CleaningRod::seated, CleaningRod::drawn).when(off(bayonetObj));
    ramrodObj->liesUnder(bayonetObj);
    bayonetObj->goesOn().when(!is(ramrodObj, CleaningRod::drawn));
}

void Arisaka38GameCtrl::describeBolt() {
    const Condition isKnobOn([this] { return safetyObj->isOn(); }, "the safety knob must be on it");
    // Both get the same condition, so the phase safe holds bolt and trigger together. While the
    // knob is still toggling neither is held by this.
    boltObj->blockedWhen = searObj->trigger->safeWhen = is(safetyObj, arisaka38Safety::safe);
    boltObj->obstructedWhen =
        in(clipObj) || !in(BulletInserterObj) ||
        Condition([this] { return magFollowerObj->isBlockingBolt(); }, "the empty magazine stops it");
    // The cover must be locked or wholly off. A striker in a bolt without its knob fails both
    // halves of the second rule, so a half assembled bolt stays out.
    boltObj->goesOn()
        .when(is(boltCoverObj, {TurnedPart::locked, DetailDetachable::loose}))
        .when(in(safetyObj) || (off(safetyObj) && off(strikerObj)));
    boltObj->way().also(TurnBolt::turning, TurnBolt::drawn).then([this] { BulletInserterObj->refill(); });
    BulletInserterObj->opensWhen = [this] { return boltObj->isPortOpen(); };

    boltCoverObj->liesUnder(boltObj);
    safetyObj->goesOn().when(in(springObj));
    strikerObj->liesUnder(boltObj);
    strikerObj->openness = [this] { return boltObj->getLift(); };
    strikerObj->isUnderSear = !off(boltObj);
    // With the handle half up (lift 0.5) a released sear lets the striker go, but it strikes only
    // if the bolt is locked, by the rule below. At full lift it isn't released at all.
    strikerObj->releasedWhen =
        in(safetyObj) && Question([this] { return searObj->isReleased() && boltObj->getLift() < 0.99f; });
    strikerObj->strikesWhen = [this] { return boltObj->isLocked(); };
    strikerObj->sprungWhen = isKnobOn;
}

void Arisaka38GameCtrl::describeSteps() {
    const Condition isKnobOn =
        is(safetyObj, {arisaka38Safety::fire, arisaka38Safety::toggling, arisaka38Safety::safe});
    const Condition isBoltIn = is(boltObj, {TurnBolt::closed, TurnBolt::drawn});
    comesApart({ramrodObj, magObj, boltCoverObj, strikerObj, springObj});
    // A lesson goes on until its handle is down.
    const Condition isLesson([this] { return isTutorial() && isAttachingGame(); }, "it must be a lesson");
    // Outside a lesson a drawn bolt counts as assembled; in an attaching lesson in(boltObj) must
    // hold as well.
    assembled.insert(assembled.end(), {isBoltIn, in(boltObj) || !isLesson, isKnobOn});
    stripped.insert(stripped.end(), {off(boltObj), off(safetyObj)});

    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("rod, floorplate and bolt out").by({off(ramrodObj), off(magObj), off(boltObj)});
    detachingSteps.step("cover and knob off").by({off(boltCoverObj), off(safetyObj)});
    detachingSteps.step("striker and spring out").by({off(strikerObj), off(springObj)});

    // This order follows from the goesOn() rules: the knob needs the spring in, and the bolt needs
    // the knob if the striker is in it.
    attachingSteps.step("striker and spring in").by({in(strikerObj), in(springObj)}).wants({isChamberEmpty});
    attachingSteps.step("cover and knob on").by({in(boltCoverObj), isKnobOn});
    attachingSteps.step("bolt, floorplate and rod in").by({in(boltObj), in(magObj), in(ramrodObj)});
}

void Arisaka38GameCtrl::describeTouch() {
    // A part that is off stays free to take, since each of these rules first asks whether the part
    // itself is still on.
    bar(strikerObj, !off(strikerObj) && !off(safetyObj));
    bar(safetyObj, !off(safetyObj) && is(boltObj, {TurnBolt::drawn, TurnBolt::comingOut}));
    bar(boltObj, is(boltObj, TurnBolt::closed) && is(safetyObj, arisaka38Safety::toggling));
    bar(springObj, !off(springObj) && !off(strikerObj));
    bar(BulletInserterObj, {[this] { return !BulletInserterObj->allowTouch(); }, "nothing can go in there"});
    const Condition isReached(
        [this] {
            return MagazineBulletsObj->isInPlace() && MagazineBulletsObj->isEmpty() && boltObj->isPortOpen();
        },
        "the bolt must be open, and the magazine empty");
    // One failing condition is enough to bar it: with the bolt open and one cartridge left
    // isReached is false, and the follower can't be pressed.
    bar(magFollowerObj, !isReached || !in(BulletInserterObj) || !isChamberEmpty);
}
