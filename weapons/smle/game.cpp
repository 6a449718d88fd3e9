/*
 * Joins the parts of the Lee-Enfield into one action. The bolt's lift and place decide when the
 * striker may fall, when the safety can be put on, and when clips and cartridges go in. The other
 * way round, the safety, the cocking piece, the clips and the bolt head each limit the bolt. Most
 * rules are conditions and lambdas stored in the parts, which read the state when they are asked
 * and not when they are set up.
 */
#include "weapons/smle/game.h"

COMPONENT(smleGameCtrl);

void smleGameCtrl::describe() {
    describeBolt();
    describeCocking();
    describeLoading();
    describeSteps();
    describeTouch();
}

void smleGameCtrl::describeBolt() {
    const Condition isHalfCocked([this] { return boltHammerObj->isHalfCocked; },
                                 "the cocking piece is half cocked");
    const Condition isHeadUp = is(boltHeadObj, smleBoltHead::turnedUp);
    // Only a clip that still holds cartridges is in the way; an empty one is left for the closing
    // bolt to throw out. The pointer is captured by value, as the condition outlives this method.
    const auto blocks = [](const StripperClip* clip) {
        return in(clip) && Condition([clip] { return !clip->isEmpty(); }, "it must hold cartridges");
    };
    boltLeverObj->blockedWhen = is(safetyObj, FireSelector::safe) || isHalfCocked;
    // Nor does its handle go down: the bolt has to be drawn back farther.
    static constexpr float kHalfDown = 0.4f;
    boltLeverObj->way().also(TurnBolt::turning).frontStop(kHalfDown, isHalfCocked);
    // Turned up, the head does not pass under the bridge.
    boltLeverObj->obstructedWhen = blocks(clip1Obj) || blocks(clip2Obj) || !in(BulletInserterObj) ||
                                   !in(boltHeadObj) || held(boltHeadObj);
    // The bolt passes its way out only with the head turned up, and the same holds for putting it
    // on again.
    boltLeverObj->way().also(TurnBolt::drawn, TurnBolt::comingOut).when(isHeadUp);
    // With the bolt off, the safety can be put on. Left there, it would block the handle of a bolt
    // just put in, so it is taken to single.
    boltLeverObj->goesOn().when(isHeadUp).then([this] {
        if (safetyObj->state == FireSelector::safe) safetyObj->way().take(FireSelector::single);
    });
    boltLeverObj->way().also(TurnBolt::turning, TurnBolt::drawn).then([this] {
        if (isFiringGame()) BulletInserterObj->bulletPoolObj->RespawnFixedBullets(false);
    });

    // It cocks as it closes: until its handle is down, the mainspring pushes it back.
    constexpr float kCompressed = 0.25f;
    constexpr float kPushed = 0.3f;  // units for each second
    // Without the mainspring's pressure, with the piece uncocked or drawn no more than 0.25, a
    // bolt stays where it is left.
    const Condition isPushedBack(
        [this] {
            return (boltHammerObj->isCocked || boltHammerObj->isHalfCocked) &&
                   boltHammerObj->getAttachedPercent() > kCompressed;
        },
        "the striker's spring must push it");
    boltLeverObj->way().also(TurnBolt::drawn).spring(Spring::toEnd(kPushed).slowed().when(isPushedBack));
    // Let go with the handle fully up, the bolt goes over to drawn by itself, where the spring
    // pushes it on to the rear.
    boltLeverObj->way().go(TurnBolt::turning, TurnBolt::drawn).notHeld().atEnd().when(isPushedBack);
}

void smleGameCtrl::describeCocking() {
    boltHammerObj->openness = [this] { return boltLeverObj->getLift(); };
    boltHammerObj->isUnderSear = !off(boltLeverObj);
    const Condition isSafe = is(safetyObj, FireSelector::safe);
    searObj->trigger->safeWhen = isSafe;
    // With the handle fully lifted the sear can't release the piece. At a lift of 0.5 it can, but
    // the striker then falls without striking, since that needs a locked bolt.
    boltHammerObj->releasedWhen =
        !isSafe && Question([this] { return searObj->isReleased() && boltLeverObj->getLift() < 0.99f; });
    boltHammerObj->strikesWhen = [this] { return boltLeverObj->isLocked(); };
    // Turning the safety draws the piece back a little: halfway from single to safe gives 0.5 *
    // 0.05 = 0.025. With the bolt off there is nothing to draw.
    boltHammerObj->drawnBack = [this] {
        constexpr float kDrawn = 0.05f;
        return boltLeverObj->isOff() ? 0
                                     : kDrawn * safetyObj->getFromToAnglePercentRotation(
                                                    1, safetyObj->singleAngle, safetyObj->safeAngle);
    };
    // It locks the bolt only in front of one of these.
    const Condition locksBolt(
        [this] {
            const bool isResting = boltHammerObj->isCocked || boltHammerObj->getAttachedPercent() < 0.06f;
            return boltLeverObj->isOff() || (boltLeverObj->getLift() < 0.1f && isResting);
        },
        "the bolt must be closed, and the striker cocked or home");
    // While the lock can't take hold, the safety turns no farther than single.
    safetyObj->stopAt(safetyObj->singleAngle, !locksBolt);
}

void smleGameCtrl::describeLoading() {
    // Loading from above needs the magazine in as well, or the cartridges would have nowhere to
    // go.
    BulletInserterObj->opensWhen = [this] { return boltLeverObj->isPortOpen() && in(magObj)(); };
    const Condition isBoltClosing([this] { return !boltLeverObj->isPortOpen(); }, "the bolt is closing");
    clip1Obj->thrownOutWhen = clip2Obj->thrownOutWhen = isBoltClosing;
}

void smleGameCtrl::describeSteps() {
    // A bolt whose handle is still turning counts as neither closed nor drawn, so the weapon is
    // not yet assembled.
    const Condition isBoltIn = is(boltLeverObj, {TurnBolt::closed, TurnBolt::drawn});
    comesApart({magObj, boltHeadObj});
    assembled.push_back(isBoltIn);
    stripped.push_back(off(boltLeverObj));

    detachingSteps.step("magazine out").by(off(magObj));
    detachingSteps.step("chamber cleared").by(isChamberEmpty).wants({isUnfired});
    detachingSteps.step("bolt out").by(off(boltLeverObj)).wants({is(boltHeadObj, smleBoltHead::turnedUp)});
    detachingSteps.step("bolt head off").by(off(boltHeadObj));

    // The step ends with the head turned up, not on its rail: it can turn down only with the bolt
    // at its way out, and the bolt goes in only while it is up.
    attachingSteps.step("bolt head on")
        .by(is(boltHeadObj, smleBoltHead::turnedUp))
        .wants({isChamberEmpty, isUnfired});
    attachingSteps.step("bolt in").by(in(boltLeverObj)).wants({in(boltHeadObj)});
    attachingSteps.step("magazine in").by(in(magObj)).wants({isBoltIn});
}

void smleGameCtrl::describeTouch() {
    const Condition isAtWayOut([this] { return boltHeadObj->isAtWayOut(); }, "it must stand at its way out");
    // With the bolt off, the head may be touched anywhere, as it has to be unscrewed there.
    bar(boltHeadObj, !off(boltLeverObj) && !isAtWayOut);
    bar(BulletInserterObj, {[this] { return !BulletInserterObj->allowTouch(); }, "nothing can go in there"});
}
