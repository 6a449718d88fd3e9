/*
 * Moves one cartridge between hand and magazine along a single path, whose start is the magazine
 * and whose end is the port. AddOne sets it at the end, and it slides in and is counted at the
 * start; taken hold of, it runs the other way and goes over into the hand. A second path, laid if
 * there are RemoveBounds, lets cartridges fall out one after another.
 */
#include "core/mechanisms/feeding/loading_port.h"

#include <algorithm>

#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(LoadingPort);

void LoadingPort::describe(Legs& legs) {
    constexpr float kSpeed = 0.3f;
    constexpr float kFallSpeed = 2;
    constexpr int kAcross = 1;
    // The spring stops pulling at 0.99, and from there the same condition, negated, lets the
    // cartridge go over into the hand.
    const Condition isOnWayOut([this] { return getInCurrentBoundsPercentPosition(AttachedBounds) < 0.99f; },
                               "it is on its way out");
    legs.leg(idle).named("idle").standing(AttachedBounds).pose(fromAngle);
    legs.leg(passing)
        .named("passing")
        .along(AttachedBounds)
        .tilting(kAcross, fromAngle, toAngle)
        .whileHeld(Spring::toEnd(kSpeed).when(isOnWayOut))
        .spring(Spring::toStart(kSpeed));
    legs.go(idle, passing)
        .held()
        .when({[this] { return allowTouch(); }, "the port must be free"})
        .placed(0)
        .sound(soundBulletFromMag)
        .then([this] { takeFromMagazine(); });
    // The magazine gets its cartridge here, at the end of the way in, so one still passing is not
    // yet in its count.
    legs.go(passing, idle).notHeld().atStart().sound(soundBulletToMag).then([this] {
        MagazineBulletsObj->AddOne();
    });
    legs.go(passing, idle).held().atEnd().when(!isOnWayOut).then([this] {
        putIntoHand(AttachedBounds->child(0));
    });
    if (!RemoveBounds) return;

    legs.leg(falling)
        .named("falling")
        .along(RemoveBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(kFallSpeed))
        .spring(Spring::toEnd(kFallSpeed));
    legs.go(idle, falling)
        .anyPush()
        .when({[this] { return emptiesWhen() && MagazineBulletsObj->ammo_size > 0; },
               "the magazine must be open, and hold cartridges"})
        .placed(0)
        .then([this] { MagazineBulletsObj->RemoveOne(); });
    legs.go(falling, idle).atEnd().then([this] { dropOne(); });
}

void LoadingPort::afterOnStart() {
    CartridgePort::afterOnStart();
    // Through this a clip enters its seat only while no loose cartridge is passing or falling and
    // none is chambered.
    for (StripperClip* clip : clips)
        clip->goesIn = Condition([this] { return isFree(); }, "the port must be open");
}

void LoadingPort::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    showCartridge(state != idle);
    // At the port (1) it presses by nothing, at the magazine (0) by a whole cartridge; a quarter
    // of the way out, by 0.75.
    if (state == passing) cartridge->pressFromAbove(1 - getInCurrentBoundsPercentPosition());
}

bool LoadingPort::isClipInTheWay() const {
    return std::ranges::any_of(clips,
                               [](const StripperClip* clip) { return clip->isIn() && !clip->isEmpty(); });
}

bool LoadingPort::isFree() const {
    const bool isInUse = isAlwaysInUse || game->isFiringGame();
    return isInUse && state == idle && opensWhen() && cartridge->state != BulletEmmiter::zatvor;
}

bool LoadingPort::takesOne() const {
    return isFree() && room() > 0 && (loadsPastClip || !isClipInTheWay());
}

int LoadingPort::room() const {
    return opensWhen() ? cartridge->room() : 0;  // else nothing gets past the bolt
}

bool LoadingPort::allowTouch() const {
    if (!opensWhen() || isClipInTheWay()) return false;
    // A passing cartridge has already left the count, so the last one would lose its hold here if
    // its state were not asked too. One at the lips counts because takeFromMagazine puts it back
    // first.
    return MagazineBulletsObj->ammo_size > 0 || cartridge->state == BulletEmmiter::magazin ||
           state == passing;
}

void LoadingPort::AddOne() {
    cartridge->returnToMagazine();
    changeLeg(*way().at(passing));
    setInCurrentBoundsPercentPosition(1);
    soundCtrl->PlaySound(soundBulletIn);
}

void LoadingPort::takeFromMagazine() {
    cartridge->returnToMagazine();
    MagazineBulletsObj->RemoveOne();
}

void LoadingPort::dropOne() {
    const Object* end = RemoveBounds->child(0);
    drop(end, normalised(end->position() - RemoveBounds->position()));
}

void LoadingPort::refill() {
    for (StripperClip* clip : clips)
        clip->refill();
    layOutCartridges();
}

void LoadingPort::onGameStart() {
    DetailFixed::onGameStart();
    const bool isFiring = game->isFiringGame();
    MagazineBulletsObj->Reload(isFiring ? loadedToFire : game->startsLoaded() ? loadedToStrip : 0);
    if (isFiring) bulletPoolObj->RespawnFixedBullets(true);
}
