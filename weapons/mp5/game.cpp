/*
 * Sets the rules by which the MP5 goes together and comes apart, the steps of both games, and what
 * may be touched when. The three pins fit all three holes, so the rules ask whether a hole is
 * filled and not which pin fills it. The bolt group follows a fixed order: locking piece, firing
 * pin, bolt, carrier, recoil spring. The conditions are handed to the parts in `describe`, while
 * the bars keep a hand from drawing out a part that another one still holds.
 */
#include "weapons/mp5/game.h"

COMPONENT(mp5GameCtrl);

void mp5GameCtrl::describe() {
    describeSteps();
    describeTouch();

    gripObj->isLetGo = !in(buttStockRootObj);
    gripObj->isPinned = isPinned(inGrip);
    for (WorkingPin* pin : {PinObj1, PinObj2, PinObj3}) {
        // A hole can take a pin only while the part it belongs to is there, and the handguard must
        // also have been let go.
        pin->goesOn(inStock).when(in(buttStockRootObj));
        pin->goesOn(inGrip).when({[this] { return gripObj->isAtItsPin(); }, "the grip must be at its pin"});
        pin->goesOn(inHandGuard).when(in(handGuardObj) && !held(handGuardObj));
    }

    buttStockRootObj->isPinned = isPinned(inStock);
    slideObj->sprungWhen = in(recoilObj);
    recoilObj->goesOn().when(in(slideObj));
    // The carrier goes in either without a bolt or with a bolt and its locking piece both in
    // place. A bolt that is half on satisfies neither case.
    slideObj->goesOn().when(off(boltObj) || (in(boltObj) && in(lockingPieceObj)));
    const Condition isHeadOff = off(boltObj);
    lockingPieceObj->goesOn().when(off(slideObj) && isHeadOff);
    // The locking piece must be let go first; while it is still in the hand the firing pin has
    // nothing settled to go into.
    strikerObj->goesOn().when(isHeadOff && in(lockingPieceObj) && !held(lockingPieceObj));
    boltObj->goesOn().when(in(lockingPieceObj));
    // The firing pin's spring pushes the bolt outwards on this leg, so without the pin in place
    // that push is absent.
    boltObj->way().also(RollerBolt::comingOut).spring(Spring::toEnd(1).when(in(strikerObj)));
    BulletEmmiterObj->feedsWhen = !off(boltObj);
    hammerObj->isExposed = !in(gripObj);
    hammerObj->strikesWhen = in(strikerObj) && in(boltObj);
}

void mp5GameCtrl::describeSteps() {
    comesApart({magObj, buttStockRootObj, gripObj, recoilObj, slideObj, boltObj, strikerObj, lockingPieceObj,
                handGuardObj});
    for (const WorkingPin* pin : {PinObj1, PinObj2, PinObj3}) {
        assembled.push_back(!off(pin));
        stripped.push_back(off(pin));
    }
    // Steps that allow for moved pins take these along, so that a pin drawn early or put into
    // another hole isn't held against the player.
    const std::vector<Condition> anyPins = {any(PinObj1), any(PinObj2), any(PinObj3)};
    // The list comes in by value, so what is added here stays with the one step.
    const auto alsoWanted = [&](std::vector<Condition> wanted) {
        wanted.insert(wanted.end(), anyPins.begin(), anyPins.end());
        return wanted;
    };

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("stock and grip off")
        .by(off(gripObj))
        .wants(alsoWanted({off(buttStockRootObj), any(BulletFiredObj)}));
    detachingSteps.step("spring and carrier out").by(off(slideObj)).wants({off(recoilObj)});
    detachingSteps.step("carrier stripped").by(off(lockingPieceObj)).wants({off(boltObj), off(strikerObj)});
    detachingSteps.step("handguard off").by(off(handGuardObj));

    attachingSteps.step("handguard pinned")
        .by(isPinned(inHandGuard))
        .wants(alsoWanted({isChamberEmpty, in(handGuardObj)}));
    attachingSteps.step("carrier put together")
        .by(in(boltObj))
        .wants({in(lockingPieceObj), in(strikerObj), isPinned(inHandGuard)});
    attachingSteps.step("carrier and spring in")
        .by(in(recoilObj))
        .wants({in(slideObj), isPinned(inHandGuard)});
    // Two filled holes would be possible with one pin still lying outside. Asking for all three
    // pins as well closes that gap.
    attachingSteps.step("grip and stock pinned")
        .by({isPinned(inStock), isPinned(inGrip)})
        .wants({in(buttStockRootObj), in(gripObj), !off(PinObj1), !off(PinObj2), !off(PinObj3)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void mp5GameCtrl::describeTouch() {
    const Condition isDriven([this] { return slideObj->isDriven(); }, "a shot drives it");
    const Condition isStockOn = !off(buttStockRootObj);
    bar(handGuardObj, in(handGuardObj) && isPinned(inHandGuard));
    bar(gripObj, in(gripObj) && in(buttStockRootObj));
    // A running carrier bars the stock even without a pin, so nobody can draw it off during a
    // shot.
    bar(buttStockRootObj, isStockOn && (isPinned(inStock) || isDriven));
    bar(buttStockObj, isStockOn && isDriven);
    bar(recoilObj, in(recoilObj) && (isStockOn || isDriven));
    // The carrier is held by the stock and by its spring, and both must be gone before it can be
    // grasped in its seat.
    bar(slideObj, isDriven || (in(slideObj) && (isStockOn || !off(recoilObj))));
    bar(strikerObj, !off(strikerObj) && (!off(slideObj) || !off(boltObj)));
    // The locking piece lies innermost: carrier, bolt and firing pin must be off before it can be
    // touched.
    bar(lockingPieceObj, !off(lockingPieceObj) && (!off(slideObj) || !off(boltObj) || !off(strikerObj)));
    bar(triggerObj, !in(gripObj));
    bar(selectorObj, !in(gripObj));
}
