/*
 * Moves one cartridge through the weapon: off the lips of a source, along a way into the chamber,
 * and out again with the bolt. onUpdate() steers it by `state` in every pass: OnMagazin() takes
 * it, push() advances it until OnZatvor() or FallOut(), and followBolt() carries it until Emmit().
 * `takenFrom` and `pushed` are set when it is taken and matter while `state` is `magazin`.
 * lateUpdate() places it once more after other parts have moved, and Fire() leaves driving the
 * action to onUpdate() if that has to wait.
 */
#include "core/mechanisms/feeding/feeding_emmiter.h"

#include <algorithm>
#include <set>
#include <utility>

#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

COMPONENT(FeedingEmmiter);

void FeedingEmmiter::onStart() {
    BulletEmmiter::onStart();
    weaponBody = object->parent();
}

void FeedingEmmiter::onAllDetach() {
    // OnZatvor() may have hung it on the barrel.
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

bool FeedingEmmiter::isLive() const {
    // An open bolt makes the weapon live with an empty chamber, if it is held by its sear, sprung,
    // and has a source in place that is not empty.
    const bool isBoltReady = slide->waitsOpen() && slide->part().isHeldBySear() && slide->isSprung();
    return isChambered() || (isBoltReady && source() && !isSourceEmpty());
}

CartridgeSource* FeedingEmmiter::source() const {
    // If several are in place, the first in the list wins.
    const auto found =
        std::find_if(magazine.begin(), magazine.end(), [](const auto* one) { return one->isInPlace(); });
    return found == magazine.end() ? nullptr : *found;
}

void FeedingEmmiter::measure() {
    BulletEmmiter::measure();
    // As a set, it has a way that several sources share shifted only once. ownWay() may add a
    // null, which is skipped below.
    std::set<Object*> ways{RightMagazinBounds, LeftMagazineBounds};
    for (CartridgeSource* each : magazine) {
        ways.insert(each->ownWay());
        if (const CartridgeSet* stack = each->stack()) stackDepth[each] = depthOfBolt(*stack);
    }
    for (Object* way : ways) {
        if (way) shift(way->child(0));
    }
}

float FeedingEmmiter::depthOfBolt(const CartridgeSet& stack) const {
    constexpr float kBody = 20;  // millimetres from the base, where a cartridge is thick yet
    const float scale = object->scene().scale;
    const auto& bullets = stack.bullets;
    if (bullets.size() < 3) return 0;
    const Object& top = *bullets[0];
    const Vec3 forwards = top.forward();
    const Vec3 rise = stack.object->rotation() * stack.rise();
    const Vec3 up = normalised(rise);
    const float radius = girth();
    float depth = 0;
    for (float along = 0; along <= kBody; along += 2) {
        const Vec3 under = top.position() + forwards * along / scale - up * radius;
        for (const Object* above : {ZatvorBulletPos->parent(), slide->part().object}) {
            const auto room = distanceTo(*above, {under, up});
            // What is missing of a full thickness is how far the cartridge must go down: 10 thick
            // with 7 free gives 3, and with a rise of 12 that is a depth of 0.25.
            if (room) depth = std::max(depth, 2 * radius - *room);
        }
    }
    return clamp01(depth / glm::length(rise));
}

float FeedingEmmiter::faceAheadOf(const Object* point) const {
    const DetailController& bolt = slide->part();
    const Vec3 face = ZatvorBulletPos->position() + bolt.way().position() - bolt.object->position();
    return glm::dot(face - point->position(), boreAxis());
}

void FeedingEmmiter::returnToMagazine() {
    if (state != magazin) return;
    Unload();
    takenFrom->giveBack();
}

void FeedingEmmiter::onUpdate() {
    constexpr float kStill = 1e-3f;
    const float open = slide->getOpenPercent();
    isMoving = std::abs(open - std::exchange(openBefore, open)) > kStill;
    if (!canFeed()) returnToMagazine();  // nothing holds it on the lips any more but the magazine itself
    const bool isBehind = isBoltBehind();
    if (isBehind && state == magazin && takenFrom->takesBack()) returnToMagazine();
    // `canAddBullet` still holds the answer of the last pass here, so this catches the pass in
    // which the bolt comes forward. If it were set before this line, it could not be true together
    // with `!isBehind`.
    if (state == emmited && canAddBullet && !isBehind && canFeed() && !source()->isEmpty()) OnMagazin();
    canAddBullet = isBehind && canFeed();
    if (state == magazin) push();
    // This goes before isLetGo(), which reads the `isLeftInBarrel` that is set here.
    if (barrel) leaveWithBarrel();
    if (isLetGo()) FallOut();
    // A slide that is off has left it in the barrel.
    if (isOnBolt() && followBolt()) Emmit();

    const bool isPressed = canFeed() && !isBehind;
    const bool isWayToLipsFree = canFeed() && isBehind && state == emmited;
    for (CartridgeSource* each : magazine) {
        if (!each->stack()) continue;
        // The stack that the cartridge came from stays one whole place down while that is on its
        // way. The one under a bolt that is not behind goes down by its measured depth, or by
        // `pressed` if that is more.
        each->stack()->press(state == magazin && each == takenFrom ? 1
                             : isPressed && each == source()       ? std::max(stackDepth[each], pressed)
                                                                   : pressed,
                             isWayToLipsFree && each == source());
    }
    // Whatever presses has to say so again for each pass.
    pressed = 0;

    if (isOnFire && BulletFiredObj->isBulletOutTheBarrel) {
        isOnFire = false;
        driveAction();
    }
}

void FeedingEmmiter::sceneStart() {
    BulletEmmiter::sceneStart();
    object->scene().updateLast(*this);
}

// The bolt, or what carries it, may have moved since.
void FeedingEmmiter::lateUpdate() {
    // `pushed` is the lower limit and is not changed here: push() alone decides when the cartridge
    // has arrived.
    if (state == magazin) goInto(moveBoundsObj->child(0), std::clamp(pushedByNow(), pushed, 1.0f));
    // What the shot itself drives moves after the cartridge.
    if (isOnBolt() && followBolt()) Emmit();
}

float FeedingEmmiter::pushedByNow() const {
    const float ahead = faceAheadOf(moveBoundsObj);
    // With the face 30 past the start and 10 short of the end this is 30 / (30 + 10) = 0.75. The
    // two points must lie apart along the bore, or it divides by zero.
    return ahead / (ahead - faceAheadOf(moveBoundsObj->child(0)));
}

void FeedingEmmiter::push() {
    constexpr float kThere = 0.99f;
    const float share = pushedByNow();
    if (share <= pushed) return;  // the bolt has gone back
    pushed = share;
    // A hammer may fall as soon as the bolt counts as closed.
    const bool isShut = !slide->waitsOpen() && slide->isWorking() && slide->isOnFirePosition();
    if (pushed < kThere && !isShut) return goInto(moveBoundsObj->child(0), pushed);
    chambersWhen() ? OnZatvor() : FallOut();
}

// The bolt pushes it by its base. Its nose seeks the chamber, and the base rises after it: it lies level
// before most of it is in there.
void FeedingEmmiter::goInto(const Object* chamber, float share) {
    constexpr float kTurned = 0.06f;  // of the way
    constexpr float kRisen = 0.3f;
    const Vec3 forwards = boreAxis();
    // A barrel that has dropped takes its chamber along.
    const Vec3 dropped = zatvorBounds->position() - chamber->position();
    const Vec3 seat = chamber->position() + dropped - forwards * glm::dot(dropped, forwards);
    const Vec3 way = seat - moveBoundsObj->position();
    const Vec3 ahead = forwards * glm::dot(way, forwards);
    const float done = clamp01(share / kRisen);
    const float risen = done * done * (3 - 2 * done);
    // The way ahead shrinks evenly, the way across by a smooth step that ends at `kRisen`: at a
    // share of 0.15, 0.85 of the first is left and half of the second.
    const Vec3 left = ahead * (1 - share) + (way - ahead) * (1 - risen);

    const Quat weapon = weaponBody->rotation();
    // At a share of 1 `left` is zero and gives no direction.
    const Quat seeking = lookAlong(share < 1 ? left : forwards, weapon * fromEuler(BarrelAngle) * kUp);
    object->setPosition(seat - left);
    object->setRotation(slerpClamped(weapon * fromEuler(StartMagAngle), seeking, share / kTurned));
}

bool FeedingEmmiter::followBolt() {
    constexpr float kOut = 1 - kNearlyDrawnBack;
    constexpr float kTipping = kOut - 0.1f;  // from there on the ejector tips it out
    const Vec3 face = ZatvorBulletPos->position();
    object->setPosition(face);
    keepInBounds();
    const float out = getInCurrentBoundsPercentPosition();
    const bool isDrawnBack = slide->isInside() && slide->getOpenPercent() > kOut;
    // It is out at the end of its bounds, or already when nearly there, if the bolt is inside and
    // drawn back far enough.
    const bool isOut = standsAt(zatvorBounds->child(0)) || (isDrawnBack && out > kOut);
    // A barrel may tilt as it opens and closes.
    if (slide->isWorking() && slide->isOnFirePosition())
        turnInChamber =
            glm::inverse(object->parent()->rotation()) * weaponBody->rotation() * fromEuler(BarrelAngle);
    // At first it lies as the chamber does; then as the bolt holds it.
    object->setPosition(glm::mix(object->position(), face, out));
    // It tips within the last 0.1 before `kOut`; at the middle of that stretch it has made half
    // the turn to `EmmitAngle`.
    const Quat held =
        slerpClamped(fromEuler(BarrelAngle), fromEuler(EmmitAngle), (out - kTipping) / (kOut - kTipping));
    object->setRotation(
        slerpClamped(object->parent()->rotation() * turnInChamber, weaponBody->rotation() * held, out));
    return isOut;
}

void FeedingEmmiter::leaveWithBarrel() {
    const bool isClosed = slide->isOnFirePosition();
    if (state != zatvor || (isClosed && chambersWhen())) isLeftInBarrel = false;
    if (state != zatvor || isLeftInBarrel || chambersWhen()) return;
    if (slide->isInside() && !isClosed) return FallOut();  // the bolt has drawn it out already
    // This keeps isLetGo() from dropping it, until the state changes or the action is closed and
    // chambersWhen() holds.
    isLeftInBarrel = true;
}

// Slide or bolt have left the weapon, and chamber and breech face have been taken apart.
bool FeedingEmmiter::isLetGo() const {
    constexpr float kApart = 15;  // millimetres
    if (state != zatvor || slide->isInside() || isLeftInBarrel) return false;
    return glm::distance(ZatvorBulletPos->position(), object->position()) > kApart / object->scene().scale;
}

void FeedingEmmiter::OnMagazin() {
    takenFrom = source();
    magazinBounds = takenFrom->ownWay()                              ? takenFrom->ownWay()
                    : takenFrom->isTopOnLeft() && LeftMagazineBounds ? LeftMagazineBounds
                                                                     : RightMagazinBounds;
    object->setParent(weaponBody);
    BulletEmmiter::OnMagazin();
    object->setLocalEuler(StartMagAngle);
    // It is taken only after the way is chosen: in a CartridgeSet of two columns, one cartridge
    // less can put the top on the other side.
    takenFrom->take();
    // push() only ever raises this, so a share left from the last cartridge would hold up the
    // next.
    pushed = 0;
}

void FeedingEmmiter::OnZatvor() {
    BulletEmmiter::OnZatvor();
    object->setParent(weaponBody);
    object->setLocalEuler(BarrelAngle);
    if (barrel) object->setParent(barrel);
    // Read after the change of parent, because followBolt() multiplies it by that parent's
    // rotation.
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

void FeedingEmmiter::takeBlow() {
    if (isChambered() && !chambersWhen()) return FallOut();
    BulletEmmiter::takeBlow();
}

void FeedingEmmiter::Fire() {
    BulletEmmiter::Fire();
    FlameEmmiter& flash = *BulletFiredObj->FlameEmmiterObj;
    if (!muzzleDevices.empty()) flash.flashType = FlameEmmiter::Default;
    // Each device is told of the shot, but the last one in its way decides the flash, which is set
    // before the bullet is fired.
    for (MuzzleDevice* device : muzzleDevices) {
        if (device->isInWayOfShot())
            flash.flashType = device->isSilencer ? FlameEmmiter::Silencer : FlameEmmiter::Muzzle;
        device->onShot();
    }
    BulletFiredObj->Fire(bulletSpeed);
    // If this is set, onUpdate() drives the action once the bullet is out of the barrel; otherwise
    // that happens at once, within this call.
    isOnFire = actionWaits || game->timeScaleLevel != 0;
    if (!isOnFire) driveAction();
}
