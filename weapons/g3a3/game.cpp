#include "weapons/g3a3/game.h"

#include "engine/scene/scene.h"

COMPONENT(g3a3GameCtrl);

void g3a3GameCtrl::describe() {
    describeSteps();
    describeTouch();

    for (WorkingPin* pin : {pin1Obj, pin2Obj}) {
        pin->goesOn(inHandguard).when(in(handguardObj) && !held(handguardObj));
        pin->goesOn(inGrip).when({[this] { return lowerObj->isAtItsPin(); }, "the grip must be at its pin"});
    }
    for (WorkingPin* pin : {pin3Obj, pin4Obj}) {
        Legs& way = pin->way();
        pin->goesOn(lower).when(in(stockObj));
        pin->goesOn(upper).when(in(stockObj));
        for (const StockHole store : {frontStore, rearStore})
            way.also(store).on(stockObj->object);
    }
    stockObj->isPinned = holdsStock(pin3Obj) || holdsStock(pin4Obj);
    stockObj->goesOn().when(in(slideObj));
    // A stock that is half on holds the grip as it is.
    lowerObj->isLetGo = off(stockObj);
    lowerObj->isPinned = isPinned(inGrip);

    slidePusherLeverObj->swingsOut = held(slidePusherObj) || is(slidePusherObj, ChargingHandle::inNotch);
    slideObj->sprungWhen = !off(stockObj);
    static constexpr float kHeldBack = 0.9f;
    slideObj->way()
        .also(ThrownCarrier::inside)
        .frontStop(kHeldBack, is(slidePusherObj, ChargingHandle::inNotch));
    slideObj->canLeave = off(stockObj);  // the shot that knocks the stock off is spent on that
    slideObj->way()
        .go(ThrownCarrier::inside, ThrownCarrier::inside)
        .held()
        .atEnd()
        .when(is(stockObj, DrawnStock::comingOff))
        .passTo(stockObj);
    slideObj->goesOn().when(in(boltObj));
    boltObj->goesOn().when(in(lockingPieceObj));
    boltObj->way().also(RollerBolt::comingOut).spring(Spring::toEnd(1).when(in(strikerObj)));
    lockingPieceObj->liesUnder(boltObj);
    lockingPieceObj->goesOn().when(off(slideObj) && in(strikerObj));
    strikerObj->liesUnder(lockingPieceObj);
    strikerObj->goesOn().when(off(boltObj));
    BulletEmmiterObj->feedsWhen = !off(boltObj);
    hammerObj->isExposed = !in(lowerObj);
    hammerObj->strikesWhen = in(strikerObj) && in(boltObj);
}

void g3a3GameCtrl::describeSteps() {
    comesApart({magObj, stockObj, lowerObj, slideObj, boltObj, lockingPieceObj, strikerObj, handguardObj});
    assembled.insert(assembled.end(),
                     {!off(pin1Obj), !off(pin2Obj), holdsStock(pin3Obj), holdsStock(pin4Obj)});
    stripped.insert(stripped.end(), {off(pin1Obj), off(pin2Obj), !holdsStock(pin3Obj), !holdsStock(pin4Obj)});

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("stock and grip off")
        .by({off(stockObj), off(lowerObj)})
        .wants({any(BulletFiredObj), any(pin1Obj), any(pin2Obj), any(pin3Obj), any(pin4Obj)});
    detachingSteps.step("carrier out and stripped")
        .by(off(strikerObj))
        .wants({off(slideObj), off(boltObj), off(lockingPieceObj)});
    detachingSteps.step("handguard off").by(off(handguardObj));

    const Condition isHandguardPinned = isPinned(inHandguard);
    attachingSteps.step("handguard pinned")
        .by(isHandguardPinned)
        .wants({isChamberEmpty, in(handguardObj), any(pin1Obj), any(pin2Obj), any(pin3Obj), any(pin4Obj)});
    attachingSteps.step("carrier put together and in")
        .by(in(slideObj))
        .wants({in(boltObj), in(lockingPieceObj), in(strikerObj), isHandguardPinned});
    attachingSteps.step("grip and stock pinned")
        .by({!off(pin1Obj), !off(pin2Obj), holdsStock(pin3Obj), holdsStock(pin4Obj)})
        .wants({in(stockObj), in(lowerObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void g3a3GameCtrl::describeTouch() {
    const Condition isDriven([this] { return slideObj->isDriven(); }, "a shot drives it");
    bar(handguardObj, !off(handguardObj) && isPinned(inHandguard));
    bar(stockObj, !off(stockObj) && (isDriven || holdsStock(pin3Obj) || holdsStock(pin4Obj)));
    bar(lowerObj, in(lowerObj) && in(stockObj));
    bar(slideObj, isDriven || (!off(slideObj) && in(stockObj)));
    bar(selectorObj, !in(lowerObj));
    bar(triggerObj, !in(lowerObj));
}
