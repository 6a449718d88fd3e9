/*
 * Ties the parts of the pistol together and says in which order they come off and go on.
 * sceneStart() lists the parts, fills the two step tables and the see-through looks, and has
 * joinParts() add the conditions between shared parts, all before the base scene start. After that
 * the phases of the parts carry the state: the barrel checks, the touch rules and the final checks
 * read them afresh at each call.
 */
#include "weapons/pistols1/pb/game.h"

#include <algorithm>

COMPONENT(PBGameCtrl);

namespace {

// Spelled short for the step tables; any other phase, half on included, counts as on.
constexpr int kOff = DetailDetachable::loose;

}  // namespace

void PBGameCtrl::sceneStart() {
    details = {pbFrameObj,       silencerObj,     silencerCoverObj, silencerCoverBtnObj,
               gasTubeObj,       gasTubeLockFObj, gasTubeFilterObj, gasTubeLockBObj,
               triggerGuardObj,  magObj,          magLockObj,       gripObj,
               gripLockObj,      slideObj,        slidePusherObj,   recoilObj,
               BulletEmmiterObj, hammerObj,       triggerObj,       safetyObj,
               BulletFiredObj,   slideStopObj,    extractorObj};

    constexpr int any = StepTable::any;
    constexpr int notOff = StepTable::allBut(kOff);
    constexpr int closed = pbTriggerGuard::closed, opened = pbTriggerGuard::opened;
    constexpr int chambered = BulletEmmiter::zatvor, empty = BulletEmmiter::emmited;

    // One for each row below; isLastToStrip relies on the last row being step 6 when counted from
    // 0.
    detach_towin_step = 7;
    // The first list names the watched values, and each row gives their wanted values in that same
    // order, so a new part needs a column in every row. The guard must be open while the gas tube
    // comes off and closed again once the slide is off, though the slide itself can be lifted only
    // with it open. The spring and the silencer cover are left free until the last row.
    detachingSteps = {
        {&magObj->AttachedPhase, &BulletFiredObj->FireCount, &BulletEmmiterObj->state,
         &silencerObj->AttachedPhase, &gripObj->AttachedPhase, &slidePusherObj->AttachedPhase,
         &triggerGuardObj->state, &gasTubeObj->AttachedPhase, &gasTubeLockFObj->AttachedPhase,
         &gasTubeFilterObj->AttachedPhase, &gasTubeLockBObj->AttachedPhase, &slideObj->AttachedPhase,
         &recoilObj->AttachedPhase, &silencerCoverObj->AttachedPhase},
        {
            {kOff, 0, chambered, 0, 0, 0, closed, 0, 0, 0, 0, 0, 0, 0},           // magazine out
            {kOff, 0, empty, 0, 0, 0, closed, 0, 0, 0, 0, 0, 0, 0},               // chamber cleared
            {kOff, 0, empty, kOff, 0, 0, any, 0, 0, 0, 0, 0, 0, 0},               // silencer off
            {kOff, 0, empty, kOff, kOff, kOff, closed, 0, 0, 0, 0, 0, any, any},  // grip, lever off
            {kOff, 0, empty, kOff, kOff, kOff, opened, kOff, kOff, kOff, kOff, notOff, any,
             any},  // gas tube off
            {kOff, 0, empty, kOff, kOff, kOff, closed, kOff, kOff, kOff, kOff, kOff, any, any},  // slide off
            {kOff, 0, empty, kOff, kOff, kOff, closed, kOff, kOff, kOff, kOff, kOff, kOff, kOff},  // the rest
        }};
    attach_towin_step = 6;
    // The columns stand in another order than above and leave out FireCount, so rows cannot be
    // copied from one table to the other. The slide need only be on the pistol in the second row;
    // it must be fully home from the third, when the guard is closed too.
    attachingSteps = {
        {&BulletEmmiterObj->state, &magObj->AttachedPhase, &silencerObj->AttachedPhase,
         &gripObj->AttachedPhase, &slidePusherObj->AttachedPhase, &triggerGuardObj->state,
         &gasTubeObj->AttachedPhase, &gasTubeLockFObj->AttachedPhase, &gasTubeFilterObj->AttachedPhase,
         &gasTubeLockBObj->AttachedPhase, &slideObj->AttachedPhase, &recoilObj->AttachedPhase,
         &silencerCoverObj->AttachedPhase},
        {
            {empty, kOff, kOff, kOff, kOff, any, kOff, kOff, kOff, kOff, kOff, 0, 0},  // spring and cover on
            {empty, kOff, kOff, kOff, kOff, any, kOff, kOff, kOff, kOff, notOff, 0, 0},  // slide on
            {empty, kOff, kOff, kOff, kOff, closed, 0, 0, 0, 0, 0, 0, 0},                // gas tube on
            {empty, kOff, kOff, 0, 0, closed, 0, 0, 0, 0, 0, 0, 0},                      // lever and grip on
            {empty, kOff, 0, 0, 0, closed, 0, 0, 0, 0, 0, 0, 0},                         // silencer on
            {empty, 0, 0, 0, 0, closed, 0, 0, 0, 0, 0, 0, 0},                            // magazine in
        }};
    joinParts();

    Material* const solid = solidMaterial;
    Material* const clear = transparentMaterial;
    Material* const clear2 = transparentMaterial2;
    // What is to be done next then lies inside.
    const auto isLastToStrip = [this] {
        // Six of the seven stripping rows are then done, and only the spring and the silencer
        // cover are left.
        const bool strips =
            gameMode == detaching || gameMode == detaching_attaching1 || gameMode == tutorial_detach;
        return strips && progress_step == 6;
    };
    // The cover and the grip stand here twice: the entry with the condition makes even their first
    // look transparent.
    xrayLooks = {{pbFrameObj, {solid, clear, clear}},
                 {barrelObj, {solid, solid, clear2}},
                 {gasTubeObj, {solid, clear2, clear}},
                 {silencerCoverObj, {solid, clear2, clear2}},
                 {silencerCoverObj, {clear2, clear2, clear2}, isLastToStrip},
                 {magObj, {solid, solid, clear2}},
                 {gripObj, {solid, clear2, clear2}},
                 {gripObj, {clear2, clear2, clear2}, isLastToStrip},
                 {slideObj, {solid, clear2, clear}},
                 {safetyObj, {solid, solid, clear2}},
                 {slideStopObj, {solid, solid, clear2}}};

    GameController::sceneStart();
}

// What the shared parts have to do with each other in this pistol.
void PBGameCtrl::joinParts() {
    // The step numbers count from 1 and match the table rows: the magazine latches in the sixth
    // row of assembling, the grip in the fourth.
    constexpr int latched = LatchedPart::latched, unlatched = LatchedPart::unlatched;
    magObj->way().also(unlatched, latched).attachingStep(6);

    Legs& grip = gripObj->way();
    grip.also(unlatched, latched).attachingStep(4);
    // The lever has to be out before the grip comes off, which agrees with the fourth stripping
    // row, where both are loose.
    grip.also(unlatched, kOff).detachingStep(4, [this] { return slidePusherObj->AttachedPhase == kOff; });

    Legs& cover = silencerCoverObj->way();
    // The spring goes in before the cover is latched and comes out before the cover is taken off.
    // The cover in turn goes on only while the silencer is off.
    cover.also(unlatched, latched).attachingStep(1, [this] { return recoilObj->AttachedPhase == 0; });
    cover.also(unlatched, kOff).detachingStep(7, [this] { return recoilObj->AttachedPhase == kOff; });
    cover.also(kOff, unlatched).when([this] { return silencerObj->AttachedPhase == kOff; });
}

void PBGameCtrl::StartGame(GameMode mode) {
    GameController::StartGame(mode);
    magObj->loadForGame(*BulletEmmiterObj);
}

// Not the opposite of isBarrelDressed(): with one sleeve on and two off, both are false. The slide
// can be lifted only over a bare barrel, and the gas tube goes on only over a dressed one.
bool PBGameCtrl::isBarrelBare() const {
    return gasTubeLockFObj->AttachedPhase == kOff && gasTubeFilterObj->AttachedPhase == kOff &&
           gasTubeLockBObj->AttachedPhase == kOff;
}

bool PBGameCtrl::isBarrelDressed() const {
    return gasTubeLockFObj->AttachedPhase == 0 && gasTubeFilterObj->AttachedPhase == 0 &&
           gasTubeLockBObj->AttachedPhase == 0;
}

bool PBGameCtrl::isGasTubeComplete() const {
    return gasTubeObj->AttachedPhase == pbBayonet::locked && isBarrelDressed();
}

// A true second argument to bar() makes the part untouchable. Most rules begin with isOn(), so
// that a loose part can still be picked up whatever the others do.
void PBGameCtrl::unsetTouchingLayers() {
    const auto bar = [](DetailController* part, bool isUntouchable) {
        part->unsetTouchingLayer(isUntouchable);
    };
    const auto isOn = [](const DetailDetachable* part) { return part->AttachedPhase != kOff; };

    bar(gasTubeObj, (isOn(gasTubeObj) && isOn(silencerObj)) ||
                        (gasTubeObj->AttachedPhase == pbBayonet::locked && !triggerGuardObj->isOpen()));
    // A sleeve on the barrel is out of reach under the gas tube, or while it is not bare itself.
    for (pbSleeve* sleeve : {gasTubeLockFObj, gasTubeFilterObj, gasTubeLockBObj})
        bar(sleeve, isOn(sleeve) && (isOn(gasTubeObj) || !sleeve->isBare()));
    bar(silencerObj, isOn(silencerObj) && silencerObj->isDetachingByFire);
    bar(silencerCoverObj, silencerCoverObj->isLatched());
    // The button and the cover take turns: latched, only the button can be touched, and that only
    // with the silencer off; unlatched, only the cover. The grip and its lock do the same.
    bar(silencerCoverBtnObj, !silencerCoverObj->isLatched() || isOn(silencerObj));
    bar(gripObj, gripObj->isLatched());
    bar(gripLockObj, !gripObj->isLatched());
    bar(slidePusherObj, isOn(slidePusherObj) && isOn(gripObj));
    bar(recoilObj, isOn(recoilObj) && isOn(gripObj));
    // Slide and safety bar each other while one is held, so two fingers cannot move both at once.
    bar(slideObj, slidePusherObj->touchedDown || safetyObj->touchedDown || slideObj->isFireback);
    bar(safetyObj, !slideObj->canOperateSafety() || slideObj->touchedDown);
    bar(hammerObj, slideObj->getOpenPercent() > 0.2f);
    bar(triggerGuardObj, slideObj->isFireback);
}

bool PBGameCtrl::CheckAllAttached() {
    const DetailDetachable* const parts[] = {silencerObj, silencerCoverObj, magObj,        gripObj,
                                             recoilObj,   slideObj,         slidePusherObj};
    // The rings and the mesh are checked through isGasTubeComplete(), which also wants the tube
    // locked.
    return !triggerGuardObj->isOpen() && isGasTubeComplete() &&
           std::all_of(std::begin(parts), std::end(parts),
                       [](const auto* part) { return part->AttachedPhase == 0; });
}

bool PBGameCtrl::CheckAllDetached() {
    const DetailDetachable* const parts[] = {silencerObj, silencerCoverObj, gasTubeObj, magObj,
                                             gripObj,     recoilObj,        slideObj,   slidePusherObj};
    // The guard must be closed here as well, as in the last stripping row. The gas tube is in the
    // list because isBarrelBare() covers only the sleeves.
    return !triggerGuardObj->isOpen() && isBarrelBare() &&
           std::all_of(std::begin(parts), std::end(parts),
                       [](const auto* part) { return part->AttachedPhase == kOff; });
}
