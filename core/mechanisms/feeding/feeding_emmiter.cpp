#include "core/mechanisms/feeding/feeding_emmiter.h"

#include <algorithm>

#include "core/game/game_controller.h"

COMPONENT(FeedingEmmiter);

void FeedingEmmiter::onStart() {
    BulletEmmiter::onStart();
    weaponBody = object->parent();
}

void FeedingEmmiter::onAllDetach() {
    object->setParent(weaponBody);
    BulletEmmiter::onAllDetach();
    isOnFire = canAddBullet = false;
}

void FeedingEmmiter::onAllAttach() {
    BulletEmmiter::onAllAttach();
    isOnFire = canAddBullet = false;
}

void FeedingEmmiter::onGameStart() {
    BulletEmmiter::onGameStart();
    if (game->startsLoaded() && !slide->waitsOpen()) OnZatvor();
}

CartridgeSource* FeedingEmmiter::source() const {
    const auto found =
        std::find_if(magazine.begin(), magazine.end(), [](const auto* one) { return one->isInPlace(); });
    return found == magazine.end() ? nullptr : *found;
}

Vec3 FeedingEmmiter::boreAxis() const {
    return normalised(zatvorBounds->position() - zatvorBounds->child(0)->position());
}

float FeedingEmmiter::faceAheadOf(const Object* point) const {
    return glm::dot(ZatvorBulletPos->position() - point->position(), boreAxis());
}

void FeedingEmmiter::returnToMagazine() {
    if (state != magazin) return;
    Unload();
    takenFrom->giveBack();
}

void FeedingEmmiter::onUpdate() {
    if (!canFeed()) returnToMagazine();  // nothing holds it on the lips any more but the magazine itself
    const bool isBehind = isBoltBehind();
    if (isBehind && state == magazin && takenFrom->takesBack()) returnToMagazine();
    if (state == emmited && canAddBullet && !isBehind && canFeed() && !source()->isEmpty()) OnMagazin();
    canAddBullet = isBehind && canFeed();
    if (state == magazin) push();
    if (barrel) leaveWithBarrel();
    // A slide that is off has left it in the barrel.
    if (state == zatvor && slide->isInside() && !isLeftInBarrel) drawOut();

    const bool isPressed = canFeed() && !isBehind;
    for (CartridgeSource* each : magazine)
        each->press(state == magazin && each == takenFrom ? 1
                    : isPressed && each == source()       ? std::max(stackDepth, pressed)
                                                          : pressed);
    pressed = 0;

    if (isOnFire && BulletFiredObj->isBulletOutTheBarrel) {
        isOnFire = false;
        driveAction();
    }
}

void FeedingEmmiter::push() {
    constexpr float kThere = 0.99f;
    const Object* chamber = moveBoundsObj->child(0);
    const float ahead = faceAheadOf(moveBoundsObj);
    const float share = ahead / (ahead - faceAheadOf(chamber));
    if (share <= pushed) return;  // the bolt has gone back
    pushed = share;
    if (pushed < kThere) return goInto(chamber, pushed);
    chambersWhen() ? OnZatvor() : FallOut();
}

// The bolt pushes it by its base. Its nose seeks the chamber, and the base rises after it: it lies level
// before most of it is in there.
void FeedingEmmiter::goInto(const Object* chamber, float share) {
    constexpr float kTurned = 0.15f;  // of the way
    constexpr float kRisen = 0.4f;
    const Vec3 forwards = boreAxis();
    const Vec3 way = chamber->position() - moveBoundsObj->position();
    const Vec3 ahead = forwards * glm::dot(way, forwards);
    const float done = clamp01(share / kRisen);
    const float risen = done * done * (3 - 2 * done);
    const Vec3 left = ahead * (1 - share) + (way - ahead) * (1 - risen);

    const Quat weapon = weaponBody->rotation();
    const Quat seeking = lookAlong(left, weapon * fromEuler(BarrelAngle) * kUp);
    object->setPosition(chamber->position() - left);
    object->setRotation(slerpClamped(weapon * fromEuler(StartMagAngle), seeking, share / kTurned));
}

void FeedingEmmiter::drawOut() {
    constexpr float kTipping = 0.9f;  // from there on the ejector tips it out
    const Vec3 face = ZatvorBulletPos->position();
    object->setPosition(face);
    keepInBounds();
    const float out = getInCurrentBoundsPercentPosition();
    const bool isOut = standsAt(zatvorBounds->child(0));
    // A barrel may tilt as it opens and closes.
    if (slide->isWorking() && slide->isOnFirePosition())
        turnInChamber =
            glm::inverse(object->parent()->rotation()) * weaponBody->rotation() * fromEuler(BarrelAngle);
    // At first it lies as the chamber does; then as the bolt holds it.
    object->setPosition(glm::mix(object->position(), face, out));
    const Quat held =
        slerpClamped(fromEuler(BarrelAngle), fromEuler(EmmitAngle), (out - kTipping) / (1 - kTipping));
    object->setRotation(
        slerpClamped(object->parent()->rotation() * turnInChamber, weaponBody->rotation() * held, out));
    if (isOut) Emmit();
}

void FeedingEmmiter::leaveWithBarrel() {
    const bool isClosed = slide->isOnFirePosition();
    if (state != zatvor || (isClosed && chambersWhen())) isLeftInBarrel = false;
    if (state != zatvor || isLeftInBarrel || chambersWhen()) return;
    if (slide->isInside() && !isClosed) return FallOut();  // the bolt has drawn it out already
    isLeftInBarrel = true;
}

void FeedingEmmiter::OnMagazin() {
    takenFrom = source();
    magazinBounds = takenFrom->ownWay()                              ? takenFrom->ownWay()
                    : takenFrom->isTopOnLeft() && LeftMagazineBounds ? LeftMagazineBounds
                                                                     : RightMagazinBounds;
    object->setParent(weaponBody);
    BulletEmmiter::OnMagazin();
    object->setLocalEuler(StartMagAngle);
    takenFrom->take();
    pushed = 0;
}

void FeedingEmmiter::OnZatvor() {
    BulletEmmiter::OnZatvor();
    object->setParent(weaponBody);
    object->setLocalEuler(BarrelAngle);
    if (barrel) object->setParent(barrel);
    turnInChamber = object->localRotation();
    if (extractor) extractor->Extract();
}

void FeedingEmmiter::Emmit() {
    BulletEmmiter::Emmit();
    if (extractor) extractor->Extract();
}

void FeedingEmmiter::driveAction() {
    for (ShotDriven* driven : drivenObj)
        driven->Fire();
    if (drivenObj.empty()) slide->Fire();
}

void FeedingEmmiter::Fire() {
    BulletEmmiter::Fire();
    FlameEmmiter& flash = *BulletFiredObj->FlameEmmiterObj;
    if (!muzzleDevices.empty()) flash.flashType = FlameEmmiter::Default;
    for (MuzzleDevice* device : muzzleDevices) {
        if (device->isScrewedOn())
            flash.flashType = device->isSilencer ? FlameEmmiter::Silencer : FlameEmmiter::Muzzle;
        device->onShot();
    }
    BulletFiredObj->Fire(bulletSpeed);
    isOnFire = actionWaits || game->timeScaleLevel != 0;
    if (!isOnFire) driveAction();
}
