/*
 * Runs the M4A1 game. At scene start it fills the part list, the step tables and the see-through
 * looks, ties the parts' movements to steps and conditions, and then hands over to the base class.
 * Starting a game loads the magazine and hides what only firing uses. From then on the parts' own
 * phases are the shared state, read afresh to decide what can be touched and whether the rifle is
 * whole or stripped. Step numbers given to the movements count table rows from 1, so both must
 * change together.
 */
#include "weapons/assault2/m4a1/game.h"

COMPONENT(m4a1GameController);

namespace {

// The phase of a part that has been taken off. Its opposite is 0, a part fully in place; values
// other than these two belong to parts on their way in or out.
constexpr int kOff = DetailDetachable::loose;

}  // namespace

void m4a1GameController::sceneStart() {
    details = {M4A1Upper,   butstockObj,    flameArrestorObj, silencerObj,      sightsObj,   opticsObj,
               magazineObj, magLockObj,     lowerObj,         pinBackObj,       pinFrontObj, recoilObj,
               slideObj,    handlerObj,     dustCoverObj,     forwardAssistObj, strikerObj,  boltObj,
               boltLockObj, strikerPinObj,  selectorObj,      triggerObj,       hammerObj,   autoSearObj,
               searObj,     BulletFiredObj, BulletEmmiterObj, slideStopObj,     extractorObj};

    constexpr int any = StepTable::any;
    // Matches each phase but the loose one, so a carrier still sliding passes as well as a seated
    // one.
    constexpr int notOff = StepTable::allBut(kOff);
    constexpr int isOpen = StepTable::allBut(HingedReceiver::closed);
    constexpr int pinIn = TakeDownPin::closed;
    constexpr int chambered = BulletEmmiter::zatvor, empty = BulletEmmiter::emmited;

    // Equals the number of rows in the table below, so a row added or removed changes it too.
    detach_towin_step = 6;
    // The first list names the values watched, and each row gives one wanted value per column in
    // that order. FireCount is 0 throughout, so after a shot no row matches. From the third row on
    // the pins may stand anywhere, since the open receiver is what counts.
    detachingSteps = {
        {&magazineObj->AttachedPhase, &BulletFiredObj->FireCount, &BulletEmmiterObj->state,
         &pinBackObj->state, &pinFrontObj->state, &lowerObj->AttachedPhase, &recoilObj->AttachedPhase,
         &slideObj->AttachedPhase, &handlerObj->AttachedPhase, &strikerObj->AttachedPhase,
         &boltLockObj->AttachedPhase, &boltObj->AttachedPhase},
        {
            {kOff, 0, chambered, pinIn, pinIn, 0, 0, 0, 0, 0, 0, 0},                // magazine out
            {kOff, 0, empty, pinIn, pinIn, 0, 0, 0, 0, 0, 0, 0},                    // chamber cleared
            {kOff, 0, empty, any, any, isOpen, 0, 0, 0, 0, 0, 0},                   // lower receiver opened
            {kOff, 0, empty, any, any, isOpen, kOff, notOff, notOff, 0, 0, 0},      // buffer out
            {kOff, 0, empty, any, any, isOpen, kOff, kOff, kOff, 0, 0, 0},          // carrier and handle out
            {kOff, 0, empty, any, any, isOpen, kOff, kOff, kOff, kOff, kOff, kOff}  // bolt group out
        }};
    attach_towin_step = 5;
    // The first three columns are in another order than above: chamber, shots, magazine. A row
    // copied from the stripping table must be rearranged. There is one row fewer, because clearing
    // the chamber has no counterpart here.
    attachingSteps = {{&BulletEmmiterObj->state, &BulletFiredObj->FireCount, &magazineObj->AttachedPhase,
                       &pinBackObj->state, &pinFrontObj->state, &lowerObj->AttachedPhase,
                       &recoilObj->AttachedPhase, &slideObj->AttachedPhase, &handlerObj->AttachedPhase,
                       &strikerObj->AttachedPhase, &boltLockObj->AttachedPhase, &boltObj->AttachedPhase},
                      {
                          {empty, 0, kOff, any, any, isOpen, kOff, kOff, kOff, 0, 0, 0},      // bolt group in
                          {empty, 0, kOff, any, any, isOpen, kOff, notOff, notOff, 0, 0, 0},  // carrier in
                          {empty, 0, kOff, any, any, isOpen, 0, notOff, notOff, 0, 0, 0},     // buffer in
                          {empty, 0, kOff, pinIn, pinIn, 0, 0, 0, 0, 0, 0, 0},  // lower receiver pinned
                          {empty, 0, 0, pinIn, pinIn, 0, 0, 0, 0, 0, 0, 0},     // magazine in
                      }};
    joinParts();

    Material* const solid = solidMaterial;
    Material* const device = attachementsSolidMaterial;
    Material* const clear = transparentMaterial;
    Material* const clear2 = transparentMaterial2;
    // In firing only the firing pin decides this; in the other modes a carrier that is off is
    // enough, so that the bolt inside it can be seen.
    const auto showsBolt = [this] {
        return strikerObj->isHalfDrawn() || (gameMode != firing && slideObj->AttachedPhase == kOff);
    };
    const auto showsBuffer = [this] {
        return gameMode != firing && !lowerObj->isClosed() && recoilObj->AttachedPhase != kOff;
    };
    // lowerTubeObj and slideObj are listed twice. Their second entry has a condition and uses
    // clear2 throughout, to show the buffer or the bolt inside.
    xrayLooks = {{M4A1Upper, {solid, clear, clear}},
                 {HandGuardObj, {solid, clear2, clear}},
                 {BarrelObj, {solid, solid, clear2}},
                 {gasTubeObj, {solid, solid, clear2}},
                 {butstockObj, {solid, clear2, clear2}},
                 {silencerObj, {device, clear, clear}},
                 {silencerInnerObj, {device, device, clear2}},
                 {magazineObj, {solid, clear2, clear}},
                 {lowerObj, {solid, clear, clear}},
                 {lowerTubeObj, {solid, clear2, clear2}},
                 {lowerTubeObj, {clear2, clear2, clear2}, showsBuffer},
                 {lowerGripObj, {solid, clear2, clear2}},
                 {dustCoverObj, {solid, clear2, clear2}},
                 {slideObj, {solid, solid, clear2}},
                 {slideObj, {clear2, clear2, clear2}, showsBolt}};

    GameController::sceneStart();
}

// What the shared parts have to do with each other in this rifle.
void m4a1GameController::joinParts() {
    // Latching the magazine is the last assembling step, row 5 of the table.
    magazineObj->way().also(BoxMagazine::unlatched, BoxMagazine::latched).attachingStep(5);
    // Either pin may go in last, so both get the same rule. With the back pin closed and the front
    // one open, isPinned is false and the condition for step 4 isn't met.
    for (TakeDownPin* pin : {pinBackObj, pinFrontObj}) {
        pin->way().also(TakeDownPin::open, TakeDownPin::closed).attachingStep(4, [this] {
            return isPinned();
        });
    }
    Legs& lower = lowerObj->way();
    // A carrier drawn back reaches into the lower receiver's tube and would hold the halves
    // together, so it must be forward or out.
    lower.also(HingedReceiver::closed, HingedReceiver::open).detachingStep(3).when([this] {
        return slideObj->AttachedPhase == kOff || slideObj->isOnFirePosition();
    });
    // A carrier that is still in must read below 0.8: at 0.5 the receiver may close, at 0.9 it may
    // not. A buffer halfway out also prevents closing, while one that is seated or off doesn't.
    lower.also(HingedReceiver::open, HingedReceiver::closed).when([this] {
        const bool isCarrierAway = slideObj->AttachedPhase == kOff || slideObj->getBoltLockedPercent() < 0.8f;
        return isCarrierAway && recoilObj->AttachedPhase != m4a1Recoil::comingOut;
    });
}

void m4a1GameController::StartGame(GameMode mode) {
    GameController::StartGame(mode);
    magazineObj->loadForGame(*BulletEmmiterObj);
    // Set on each start in both directions, so the sight and silencer return when firing follows
    // another mode. They appear in neither step table.
    opticsObj->object->setActive(gameMode == firing);
    silencerObj->object->setActive(gameMode == firing);
}

bool m4a1GameController::isPinned() const {
    return pinBackObj->state == TakeDownPin::closed && pinFrontObj->state == TakeDownPin::closed;
}

// True bars a part from touch and false frees it again, so each call sets the whole state anew.
// The buffer, handle, firing pin and bolt parts are barred only while they are in: once loose they
// can be picked up again.
void m4a1GameController::unsetTouchingLayers() {
    const bool isFiring = gameMode == firing;
    const bool isOpened = !lowerObj->isClosed();
    const bool isBufferIn = recoilObj->AttachedPhase != kOff;
    const bool isCarrierIn = slideObj->AttachedPhase != kOff;
    const bool isHandleIn = handlerObj->AttachedPhase != kOff;
    const bool isFiringPinIn = strikerObj->AttachedPhase != kOff;
    const bool isAssembled = slideObj->AttachedPhase == 0 && !isOpened && recoilObj->AttachedPhase == 0;
    const auto bar = [](DetailController* part, bool isUntouchable) {
        part->unsetTouchingLayer(isUntouchable);
    };

    // The two pins bar each other while one is held, so only one moves at a time.
    bar(pinBackObj, isOpened || pinFrontObj->touchedDown);
    // Outside firing the front pin can't be touched, which leaves the back pin to open the
    // receiver.
    bar(pinFrontObj, lowerObj->AttachedPhase == HingedReceiver::slidingOff ||
                         lowerObj->AttachedPhase == kOff || pinBackObj->touchedDown || !isFiring);
    bar(recoilObj, isBufferIn && (!isOpened || lowerObj->touchedDown));
    // The carrier and the handle also exclude each other while held. In the closed rifle with its
    // buffer seated, the carrier can't be taken directly.
    bar(slideObj,
        (isCarrierIn && isHandleIn && handlerObj->touchedDown) || isAssembled || slideObj->isFireback);
    bar(handlerObj, isCarrierIn && isHandleIn && slideObj->touchedDown);
    bar(strikerObj, isFiringPinIn && isCarrierIn);
    // The order of stripping is kept here: the carrier comes out first, then the firing pin, and
    // only then the bolt and boltLockObj.
    bar(boltObj, boltObj->AttachedPhase != kOff && (isCarrierIn || isFiringPinIn));
    bar(boltLockObj, boltLockObj->AttachedPhase != kOff && (isCarrierIn || isFiringPinIn));
    bar(selectorObj, isOpened);
    bar(triggerObj, isOpened || !isCarrierIn);
    bar(dustCoverObj, slideObj->isFireback || !isFiring);
    for (DetailController* part :
         std::initializer_list<DetailController*>{flameArrestorObj, butstockObj, sightsObj, forwardAssistObj})
        bar(part, !isFiring);
}

// A part that is merely on its way in has a phase other than 0 and fails the check.
bool m4a1GameController::CheckAllAttached() {
    const DetailDetachable* const parts[] = {magazineObj, lowerObj, recoilObj,   handlerObj,
                                             slideObj,    boltObj,  boltLockObj, strikerObj};
    return isPinned() && std::all_of(std::begin(parts), std::end(parts),
                                     [](const auto* part) { return part->AttachedPhase == 0; });
}

// The lower receiver need only be open, not off, and only the back pin is asked for, since the
// front one is barred from touch in stripping.
bool m4a1GameController::CheckAllDetached() {
    const DetailDetachable* const parts[] = {magazineObj, recoilObj,   handlerObj, slideObj,
                                             boltObj,     boltLockObj, strikerObj};
    return !lowerObj->isClosed() && pinBackObj->state == TakeDownPin::open &&
           std::all_of(std::begin(parts), std::end(parts),
                       [](const auto* part) { return part->AttachedPhase == kOff; });
}
