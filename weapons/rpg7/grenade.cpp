#include "weapons/rpg7/grenade.h"

#include <algorithm>

#include "core/mechanisms/followers/chain.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(rpg7pg7key);
COMPONENT(rpg7pg7shellFired);
COMPONENT(rpg7pg7);

// ---- Key ----

void rpg7pg7key::describe(Legs& legs) {
    legs.leg(inside)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(pullSpeed))
        .spring(Spring::toStart(pullSpeed));
    legs.leg(loose).loose(DetachedBounds);
    legs.go(inside, loose).held().atEnd().sound(soundOut);
}

void rpg7pg7key::afterOnStart() {
    game->bar(this, off(this) && !held(this));
    const Object& first = *chainsObj.front();
    const Vec3 step = chainsObj[1]->position() - first.position();
    for (const Object* link : chainsObj)
        joints.push_back(link->position());
    joints.push_back(joints.back() + step);
    linkLength = glm::length(step);
    ring = first.localPosition();
    turnOnWay = glm::inverse(lookAlong(step)) * first.rotation();
}

void rpg7pg7key::afterOnUpdate() {
    constexpr float kOutOfReach = 0.07f;
    DetailDetachable::afterOnUpdate();
    // The hand soon lets it drop.
    if (isOff() && touchedDown && getToPointScreenPDistance(cap->object->position()) > kOutOfReach)
        onTouchUp();
}

// The ring draws the chain along, link by link, while that falls as far as the table lets it.
void rpg7pg7key::lateUpdate() {
    constexpr float kFall = 1.2f * kFrameTime;
    constexpr float kOnTable = 0.008f;
    constexpr float kStill = 1e-4f;
    std::vector<Vec3> line = joints;
    for (Vec3& joint : line)
        joint.y = std::max(joint.y - kFall, std::min(joint.y, kOnTable));
    line.front() = Vec3(object->toWorld() * Vec4(ring, 1));
    const std::vector<LaidLink> laid = layChain(line, 0, linkLength, static_cast<int>(joints.size()));
    bool isStill = true;
    for (size_t i = 0; i < joints.size(); ++i)
        isStill &= glm::distance(joints[i], laid[i].place) < kStill;
    if (isStill) return;
    for (size_t i = 0; i < joints.size(); ++i) {
        joints[i] = laid[i].place;
        if (i == chainsObj.size()) break;
        // Every second one stands across the one before it.
        const Quat across = aroundAxis(laid[i].way, i % 2 ? 90.0f : 0.0f);
        chainsObj[i]->setPosition(laid[i].place);
        chainsObj[i]->setRotation(across * lookAlong(laid[i].way) * turnOnWay);
    }
}

// ---- Fired case ----

void rpg7pg7shellFired::describe(Legs& legs) {
    legs.leg(inside).named("attached").along(AttachedBounds).pose(fromAngle).driven([this] {
        return shareOfPath(AttachedBounds, grenade->object->position());
    });
    legs.leg(loose).loose(DetachedBounds);
    legs.go(inside, loose).notHeld().atEnd().orFree().then([this] { tumble(); });
}

void rpg7pg7shellFired::tryFire() {
    DetailDetachable::onAllAttach();
    object->setActive(true);
}

void rpg7pg7shellFired::onDetach() {
    moveDelta = alongPath(AttachedBounds);
    blowOff();
}

// In slow motion, too, it stays behind the grenade.
void rpg7pg7shellFired::tumble() {
    body()->comeOutOf(grenade->object);
    body()->setVelocity(body()->velocity() * game->TimeScale);
    body()->setAngularVelocity(swirl * game->TimeScale);
}

void rpg7pg7shellFired::Respawn() {
    DetailDetachable::onAllAttach();
    object->setActive(false);
}

// ---- Grenade ----

void rpg7pg7::describe(Legs& legs) {
    constexpr float kRolls = 0.05f;
    Grenade::describe(legs);
    const Condition isTurnedHome([this] { return rolled == fromAngle; }, "it has to be turned");
    legs.also(unlatched).pose(rolled);
    legs.also(latched, unlatched).then([this] { rolled = fromAngle; });
    legs.also(loose, unlatched).then([this] { rolled = toAngle; });
    legs.also(unlatched, latched).when(isTurnedHome);

    legs.leg(turning).named("turning").standing(StudMeetsTube).lever(0, toAngle, fromAngle);
    legs.go(unlatched, turning).held().below(kRolls).when(!isTurnedHome).sound(soundCantIn);
    legs.go(turning, latched).held().beyond(1 - kRolls).placed(0).letGo().sound(soundClipIn2);
    legs.go(turning, unlatched).held().onwards().placed(2 * kRolls);
}

void rpg7pg7::makeNew() {
    flyState = inTube;
    rolled = fromAngle;
    for (DetailController* wing : wings)
        wing->object->setLocalEuler(wing->fromAngle);
    shellObj->setActive(true);
    firedCaseObj->Respawn();
}

void rpg7pg7::onLaunched() {
    shellObj->setActive(false);
    firedCaseObj->tryFire();
}

void rpg7pg7::afterOnUpdate() {
    Grenade::afterOnUpdate();
    if (!isFlying()) return;
    const float flown = way().progress();
    for (DetailController* wing : wings)
        wing->setFromToAnglePercentRotation(curveWing.at(flown));
    if (!trailSmoke->isPlaying()) trailSmoke->play();
    if (flyState == inTube && flown > flashAt) {
        flyState = thrown;
        ShakerObj->Kick(muzzleKick);
        muzzleFlashObj->Fire();
    }
    if (flyState == thrown && flown > rocketAt) {
        flyState = onRocket;
        rocketFlashObj->Fire();
    }
    if (flyState == onRocket && !rocketFire->isPlaying()) rocketFire->play();
}

// The next one has its cap on, but its tail lies beside it.
void rpg7pg7::onBurst() {
    if (cap->isOff()) {
        craterFlashObj->object->setPosition(ExploseFlameObj->object->position());
        craterFlashObj->Fire();
    }
    cap->onAllAttach();
    key->onAllAttach();
    tail->onAllDetach();
    soundCtrl->PlaySound(soundReload);
}
