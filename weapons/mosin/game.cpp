/*
 * Hands the rifle's parts the conditions under which they may move, feed, fire and be touched, and
 * lists the steps for taking it apart and putting it together. The conditions read the state of
 * other parts through closures, so the bolt, cocking piece, cut-off and loading port depend on one
 * another here and not in their own classes. The disassembly order is kept twice: as steps, and as
 * bars on touch that make a part wait for the one before it.
 */
#include "weapons/mosin/game.h"

COMPONENT(MosinGameCtrl);

void MosinGameCtrl::describe() {
    describeBolt();
    describeLoading();
    describeSteps();
    describeTouch();
}

void MosinGameCtrl::describeBolt() {
    // The text is what a refused move reports, and the tests compare it word for word.
    const Condition isSearDown([this] { return searObj->isReleased(); }, "the trigger must be pulled");
    boltLeverObj->blockedWhen = is(boltHammerObj, {MosinBoltHammer::presafety, MosinBoltHammer::safety});
    // The bolt is stopped while a clip is seated, and also while the loading port is not in its
    // place.
    boltLeverObj->obstructedWhen = in(ammoClipObj) || !in(BulletInserterObj);
    boltLeverObj->way().also(TurnBolt::drawn, TurnBolt::comingOut).when(held(triggerObj) && isSearDown);
    // A cocking piece that was left free keeps the bolt out until it is drawn home.
    boltLeverObj->goesOn().when(in(boltHammerObj));
    // The port is refilled as the drawn bolt begins to turn, on the way to being closed.
    boltLeverObj->way().also(TurnBolt::drawn, TurnBolt::turning).then([this] {
        BulletInserterObj->refill();
    });

    boltHammerObj->openness = [this] { return boltLeverObj->getLift(); };
    boltHammerObj->isUnderSear = !off(boltLeverObj);
    boltHammerObj->releasedWhen = isSearDown;
    triggerObj->safeWhen = is(boltHammerObj, MosinBoltHammer::safety);
    boltHammerObj->strikesWhen = [this] { return boltLeverObj->isLocked(); };

    // The head goes on while the cocking piece is still free. Only after the connector is the
    // piece drawn home, which is why one attaching step asks for both.
    boltGuideObj->goesOn().when(is(boltHammerObj, MosinBoltHammer::free) && in(boltHeadObj));
    // Drawn straight out it lies right before the bolt, where a pull at the spring may take it along.
    const Condition losesSpring([this] { return isNext("mainspring off"); }, "its spring is to come off");
    boltFirepinObj->goesOn().when(in(boltSpringObj) && off(boltGuideObj) && !losesSpring);
}

void MosinGameCtrl::describeLoading() {
    BulletInserterObj->opensWhen = [this] { return boltLeverObj->isPortOpen(); };
    // The one that has risen under the lips stays there.
    BulletInserterObj->emptiesWhen =
        is(magazineObj, {HingedFloorplate::open, DetailDetachable::loose}) && Question([this] {
            const bool isTopHeld = !ejectorObj->isHolding && BulletEmmiterObj->isBoltBehind();
            // With five cartridges and the top one held by the lips the limit is 1, so four fall.
            // While the cut-off holds them down the limit is 0, and all five go.
            return magBulletsObj->ammo_size > (isTopHeld ? 1 : 0);
        });
    // In the state magazin the cut-off is not asked. In the others it must have let go first.
    BulletEmmiterObj->feedsWhen =
        is(BulletEmmiterObj, BulletEmmiter::magazin) || Question([this] { return !ejectorObj->isHolding; });
    magazineObj->goesOn().when(in(BulletInserterObj));
    // The clip goes in where the sight sits.
    ammoClipObj->goesOn().when(off(peScopeObj));
    peScopeObj->goesOn().when(off(ammoClipObj));
}

void MosinGameCtrl::describeSteps() {
    // Bolt and cocking piece are missing from this list because they need conditions of their own,
    // added below.
    comesApart(
        {bayonetObj, ramrodObj, magazineObj, boltGuideObj, boltHeadObj, boltFirepinObj, boltSpringObj});
    // It is won with the bolt home. Else nobody takes it apart who only draws that.
    const Condition isPutTogether([this] { return isAttachingGame(); }, "it must be put together");
    // A drawn bolt is not off, so it still counts as assembled when firing or detaching. When
    // putting together it must also be in, that is closed.
    assembled.insert(assembled.end(),
                     {!off(boltLeverObj), in(boltLeverObj) || !isPutTogether, !off(boltHammerObj)});
    stripped.insert(stripped.end(), {off(boltLeverObj), off(boltHammerObj)});

    detachingSteps.step("bolt out").by(off(boltLeverObj)).clip("mosin_disBolt");
    detachingSteps.step("bayonet off").by(off(bayonetObj)).clip("mosin_disBayonet");
    detachingSteps.step("rod out").by(off(ramrodObj)).clip("mosin_disRamrod");
    detachingSteps.step("magazine open").by(off(magazineObj)).clip("mosin_disMag");
    detachingSteps.step("connector off").by(off(boltGuideObj)).clip("mosin_disGuide");
    detachingSteps.step("head off").by(off(boltHeadObj)).clip("mosin_disHead");
    detachingSteps.step("cocking piece off").by(off(boltHammerObj)).clip("mosin_disHammer");
    detachingSteps.step("firing pin out").by(off(boltFirepinObj)).clip("mosin_disFirepin");
    detachingSteps.step("mainspring off").by(off(boltSpringObj)).clip("mosin_disSpring");

    attachingSteps.step("mainspring on").by(in(boltSpringObj)).clip("mosin_assSpring");
    attachingSteps.step("firing pin in").by(in(boltFirepinObj)).clip("mosin_assFirepin");
    // Not being off is enough here, as the piece has to stay free until head and connector are on.
    attachingSteps.step("cocking piece on").by(!off(boltHammerObj)).clip("mosin_assHammer");
    attachingSteps.step("head on").by(in(boltHeadObj)).clip("mosin_assHead");
    attachingSteps.step("connector on").by({in(boltGuideObj), in(boltHammerObj)}).clip("mosin_assGuide");
    // A piece that has been turned free again costs nothing, since this step wants it merely not
    // off.
    attachingSteps.step("magazine shut")
        .by(in(magazineObj))
        .wants({!off(boltHammerObj)})
        .clip("mosin_assMag");
    attachingSteps.step("rod in").by(in(ramrodObj)).clip("mosin_assRamrod");
    attachingSteps.step("bayonet on").by(in(bayonetObj)).clip("mosin_assBayonet");
    attachingSteps.step("bolt in").by(in(boltLeverObj)).clip("mosin_assBolt");
}

void MosinGameCtrl::describeTouch() {
    // Each bar applies just while its part is on the rifle. One that is already off can be picked
    // up at any time.
    bar(boltGuideObj, !off(boltGuideObj) && !is(boltHammerObj, MosinBoltHammer::free));
    bar(boltHeadObj, !off(boltHeadObj) && !off(boltGuideObj));
    bar(boltFirepinObj, !off(boltFirepinObj) && !off(boltHammerObj));
    bar(boltSpringObj, !off(boltSpringObj) && !off(boltFirepinObj));
    // One that the cut-off holds down is out of reach.
    const Condition isTopDown(
        [this] { return ejectorObj->isHolding && BulletEmmiterObj->state == BulletEmmiter::emmited; },
        "the cut-off holds the cartridges down");
    bar(BulletInserterObj, isTopDown && in(BulletInserterObj));
    bar(BulletInserterObj, {[this] { return !BulletInserterObj->allowTouch(); }, "nothing can go in there"});
}
