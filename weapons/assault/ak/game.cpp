/*
 * Sets up the rifle as a game: its parts, the tables of steps for taking it down and putting it
 * together, and the look of each part in the x-ray view. sceneStart() fills all of these before it
 * hands on to the base. During play unsetTouchingLayers() works out from the phases of the parts
 * which of them a hand can't take. CheckAllAttached() and CheckAllDetached() go over one shared
 * list of parts to tell whether the rifle is whole or stripped.
 */
#include "weapons/assault/ak/game.h"

#include <algorithm>

COMPONENT(AKGameController);

namespace {

// The parts share this value whatever phases they add. In the tables below 0 is the first phase of
// a part, in its place, such as akBolt::inside or akRecoil::seated.
constexpr int kOff = DetailDetachable::loose;

}  // namespace

void AKGameController::sceneStart() {
    details = {AKRoot,      penalObj,       ramrodObj,   bayonetObj,     magObj,           magLockObj,
               selectorObj, gasTubeLockObj, gasTubeObj,  coverObj,       slideObj,         boltObj,
               recoilObj,   autoSearObj,    triggerObj,  BulletFiredObj, BulletEmmiterObj, hammerObj,
               backSearObj, strikerObj,     extractorObj};

    constexpr int any = StepTable::any;
    // For the carrier while the recoil spring is still missing: it may stand anywhere in the
    // receiver.
    constexpr int notOff = StepTable::allBut(kOff);
    constexpr int chambered = BulletEmmiter::zatvor, empty = BulletEmmiter::emmited;
    constexpr int notCocked = StepTable::allBut(akHammer::onTrigger), down = akHammer::free;
    constexpr int locked = akGasTubeLock::locked, safe = akSelector::safe;

    // As many as the table has rows; change both together.
    detach_towin_step = 6;
    // The first list names the watched values, and each row gives what they must be after a step,
    // matched by position: twelve pointers, twelve entries. A new pointer needs an entry in each
    // row. A FireCount of 0 throughout means that a shot spoils the steps. The magazine comes out
    // with the cartridge still chambered, and clearing also wants the hammer off the trigger's
    // notch. From the third row on the lever is left open to choice, since it must be turned
    // before the tube comes off.
    detachingSteps = {
        {&BulletFiredObj->FireCount, &magObj->AttachedPhase, &BulletEmmiterObj->state,
         &hammerObj->CockedState, &penalObj->AttachedPhase, &ramrodObj->AttachedPhase,
         &coverObj->AttachedPhase, &recoilObj->AttachedPhase, &slideObj->AttachedPhase,
         &boltObj->AttachedPhase, &gasTubeObj->AttachedPhase, &gasTubeLockObj->state},
        {
            {0, kOff, chambered, any, 0, 0, 0, 0, 0, 0, 0, locked},                // magazine out
            {0, kOff, empty, notCocked, 0, 0, 0, 0, 0, 0, 0, locked},              // chamber cleared
            {0, kOff, empty, any, kOff, kOff, 0, 0, 0, 0, 0, any},                 // cleaning kit and rod out
            {0, kOff, empty, any, kOff, kOff, kOff, kOff, 0, 0, 0, any},           // cover and spring off
            {0, kOff, empty, any, kOff, kOff, kOff, kOff, kOff, kOff, 0, any},     // carrier and bolt out
            {0, kOff, empty, any, kOff, kOff, kOff, kOff, kOff, kOff, kOff, any},  // gas tube off
        }};
    attach_towin_step = 6;
    // The columns don't stand as in the table above: the chamber comes before the magazine, and
    // the selector is added, which makes thirteen. Don't copy rows from one to the other. The
    // fourth row wants the hammer down and the selector on safe; after it the selector must stay
    // there, but the hammer is no longer asked for.
    attachingSteps = {
        {&BulletFiredObj->FireCount, &BulletEmmiterObj->state, &magObj->AttachedPhase,
         &hammerObj->CockedState, &selectorObj->state, &penalObj->AttachedPhase, &ramrodObj->AttachedPhase,
         &coverObj->AttachedPhase, &recoilObj->AttachedPhase, &slideObj->AttachedPhase,
         &boltObj->AttachedPhase, &gasTubeObj->AttachedPhase, &gasTubeLockObj->state},
        {
            {0, empty, kOff, any, any, kOff, kOff, kOff, kOff, kOff, kOff, 0, locked},  // gas tube on
            {0, empty, kOff, any, any, kOff, kOff, kOff, kOff, notOff, 0, 0, locked},   // carrier and bolt in
            {0, empty, kOff, any, any, kOff, kOff, 0, 0, 0, 0, 0, locked},              // spring and cover on
            {0, empty, kOff, down, safe, kOff, kOff, 0, 0, 0, 0, 0, locked},            // on safe
            {0, empty, kOff, any, safe, 0, 0, 0, 0, 0, 0, 0, locked},                   // kit and rod in
            {0, empty, 0, any, safe, 0, 0, 0, 0, 0, 0, 0, locked},                      // magazine in
        }};
    // Ties latching the magazine to the sixth step, the last row above. If rows are added before
    // it, this number has to move too.
    magObj->way().also(BoxMagazine::unlatched, BoxMagazine::latched).attachingStep(6);

    Material* const solid = solidMaterial;
    Material* const clear = transparentMaterial;
    Material* const clear2 = transparentMaterial2;
    // Each object has three materials, one for each look. The wood of the butt stands here twice:
    // the second entry has a condition and clears it in all three looks while showsPenal() holds.
    xrayLooks = {{AKRoot, {solid, clear, clear}},
                 {BarrelObj, {solid, solid, clear2}},
                 {WoodObj, {solid, clear, clear}},
                 {gasTubeObj, {solid, solid, clear2}},
                 {GazTubeWoodObj, {solid, clear, clear}},
                 {ButtstockWoodObj, {solid, clear, clear}},
                 {ButtstockWoodObj, {clear2, clear2, clear2}, [this] { return showsPenal(); }},
                 {magObj, {solid, clear2, clear}},
                 {selectorObj, {solid, clear2, clear2}},
                 {coverObj, {solid, clear2, clear}},
                 {slideObj, {solid, solid, clear2}},
                 {boltObj, {solid, solid, clear2}}};

    // Comes last, so that the base finds parts, steps and looks filled in.
    GameController::sceneStart();
}

void AKGameController::StartGame(GameMode mode) {
    GameController::StartGame(mode);
    magObj->loadForGame(*BulletEmmiterObj);
    // The bayonet is there in the firing mode alone, which is why neither the tables nor
    // strippedParts() hold it.
    bayonetObj->object->setActive(gameMode == firing);
}

bool AKGameController::showsPenal() const {
    // These count the steps already done. Taking down, magazine and chamber come first, so at 2
    // the kit is next; putting together, tube, carrier with bolt, spring with cover, and the
    // selector come first, so at 4 it is the kit's turn. The butt turns clear until the kit is
    // off, or seated again.
    constexpr int kTakenOutAfter = 2, kPutInAfter = 4;
    switch (gameMode) {
        case detaching:
        case detaching_attaching1:
        case tutorial_detach:
            return progress_step == kTakenOutAfter && penalObj->AttachedPhase != kOff;
        case attaching:
        case detaching_attaching2:
        case tutorial_attach:
            return progress_step == kPutInAfter && penalObj->AttachedPhase != akPenal::seated;
        default:
            return false;
    }
}

// Each call passes the result whether true or false, so a part can be taken again as soon as its
// reason is gone.
void AKGameController::unsetTouchingLayers() {
    const bool isCarrierBack = slideObj->AttachedPhase != kOff && slideObj->isDrawnBack();
    const bool isTubeLoosened =
        gasTubeObj->AttachedPhase != kOff && gasTubeObj->AttachedPhase != HingedPart::closed;

    ramrodObj->unsetTouchingLayer(ramrodObj->AttachedPhase == akRamrod::seated &&
                                  bayonetObj->AttachedPhase != kOff);
    // Turned back now, the lever would lock with the tube still on but not closed.
    gasTubeLockObj->unsetTouchingLayer(gasTubeLockObj->state == akGasTubeLock::open && isTubeLoosened);
    // The cover hides the spring, and a carrier drawn back presses on it. A spring that is off can
    // be taken at any time.
    recoilObj->unsetTouchingLayer(recoilObj->AttachedPhase != kOff &&
                                  (coverObj->AttachedPhase != kOff || isCarrierBack));
    // The bolt sits in the carrier, so the carrier has to come out first.
    boltObj->unsetTouchingLayer(boltObj->AttachedPhase != kOff && slideObj->AttachedPhase != kOff);
    coverObj->unsetTouchingLayer(coverObj->AttachedPhase == HingedPart::closed && isCarrierBack);
    // Selector and trigger shut each other out, so the lever can't be moved while the trigger is
    // held, nor the trigger pulled while the lever is.
    selectorObj->unsetTouchingLayer(triggerObj->touchedDown);
    triggerObj->unsetTouchingLayer(selectorObj->touchedDown);
}

// The same eight parts that the detaching table follows through their AttachedPhase. The size in
// the type has to change along with the list.
std::array<const DetailDetachable*, 8> AKGameController::strippedParts() const {
    return {magObj, penalObj, ramrodObj, coverObj, recoilObj, slideObj, boltObj, gasTubeObj};
}

bool AKGameController::CheckAllAttached() {
    const auto parts = strippedParts();
    // Phase 0 is asked for, not just anything but off, so a lifted cover or a half drawn rod still
    // counts as unfinished. The lever is checked apart, as it has a state and no place in the
    // list.
    return gasTubeLockObj->state == akGasTubeLock::locked &&
           std::all_of(parts.begin(), parts.end(), [](const auto* part) { return part->AttachedPhase == 0; });
}

bool AKGameController::CheckAllDetached() {
    const auto parts = strippedParts();
    // The lever isn't asked for here: once the tube is off it may stand either way, as in the last
    // row of the detaching table.
    return std::all_of(parts.begin(), parts.end(),
                       [](const auto* part) { return part->AttachedPhase == kOff; });
}
