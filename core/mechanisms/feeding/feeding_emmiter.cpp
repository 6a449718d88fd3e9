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

float FeedingEmmiter::faceAheadOf(const Object* point) const {
    const Vec3 forwards = normalised(zatvorBounds->position() - zatvorBounds->child(0)->position());
    return glm::dot(ZatvorBulletPos->position() - point->position(), forwards);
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
    for (;;) {
        const float ahead = faceAheadOf(moveBoundsObj);
        const float pushed = ahead / (ahead - faceAheadOf(moveBoundsObj->child(0)));
        if (pushed <= getInCurrentBoundsPercentPosition()) return;  // the bolt has gone back
        setInCurrentBoundsPercentPosition(pushed);
        const bool isOnRamp = moveBoundsObj != magazinBounds;
        setFromToAnglePercentRotation(isOnRamp ? MiddleMagAngle : StartMagAngle,
                                      isOnRamp ? BarrelAngle : MiddleMagAngle, pushed);
        if (pushed < kThere) return;
        if (isOnRamp) return chambersWhen() ? OnZatvor() : FallOut();
        moveBoundsObj = magazinBounds->child(0);
    }
}

void FeedingEmmiter::drawOut() {
    constexpr float kTipping = 0.9f;  // from there on the ejector tips it out
    object->setPosition(ZatvorBulletPos->position());
    keepInBounds();
    const float out = getInCurrentBoundsPercentPosition();
    setFromToAnglePercentRotation(BarrelAngle, EmmitAngle, (out - kTipping) / (1 - kTipping));
    if (standsAt(zatvorBounds->child(0))) Emmit();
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
}

void FeedingEmmiter::OnZatvor() {
    BulletEmmiter::OnZatvor();
    if (barrel) object->setParent(barrel);
    object->setLocalEuler(BarrelAngle);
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
