#include "weapons/pistols1/pm/firing_group.h"

#include "engine/scene/collider.h"
#include "engine/scene/scene.h"
#include "weapons/pistols1/pm/game.h"

COMPONENT(PM_kurok);
COMPONENT(PM_sheptalo);
COMPONENT(PM_spusk);
COMPONENT(PM_udarnik);
COMPONENT(PM_predohr);

namespace {

constexpr float kRayLength = 1;

bool isAt(const DetailController& part, Vec3 angles) {
    return roundEven(part.object->localEuler().y) == roundEven(angles.y);
}

void pointAt(Object& object, const Object& target, Vec3 up) {
    object.setRotation(lookAlong(target.position() - object.position(), up));
}

void setTurn(Object& object, float y) {
    const Vec3 angles = object.localEuler();
    object.setLocalEuler({angles.x, y, angles.z});
}

}  // namespace

// ---- Hammer ----

void PM_kurok::set(State newState, Vec3 from, Vec3 to) {
    state = newState;
    fromAngle = from;
    toAngle = to;
}

void PM_kurok::Block() {
    set(blocked, predohrAngle, predohrAngle + Vec3(0, 1, 0));
}

void PM_kurok::PredohrVzvod() {
    set(predohr_vzvod, maxAngle, predohrAngle);
}

void PM_kurok::BoevoyVzvod() {
    set(boevoy_vzvod, maxAngle, boevoyAngle);
}

void PM_kurok::Fire() {
    set(fire, maxAngle, otboyAngle);
    weapon().objSpusk->canMoveKurok = false;
}

void PM_kurok::Otboy() {
    set(otboy, predohrAngle, otboyAngle);
    if (weapon().objZatvor->state == PM_zatvor::attached && !touchedDown) weapon().objUdarnik->Fire();
}

void PM_kurok::onAllDetach() {
    // A stripped pistol lies there cocked, or its slide could not go back on.
    DetailController::onAllDetach();
    BoevoyVzvod();
    object->setLocalEuler(boevoyAngle);
    weapon().objSheptalo->onUpdate();
}

void PM_kurok::onAllAttach() {
    Block();
    object->setLocalEuler(predohrAngle);
}

bool PM_kurok::isHeldBySlide() const {
    const Vec3 pusher = objZatvorPusherPoint->position();
    return weapon().objZatvor->state == PM_zatvor::attached &&
           getLocalRelativePosition(pusher, objPushedByZatvorPoint->position()).x < 0;
}

void PM_kurok::onUpdate() {
    if (touchedDown) {
        Rotate();
    } else if (state == otboy) {
        SpringRotate(kFrameTime * 2500 * game->TimeScale, fromAngle);
    } else if (!isHeldBySlide()) {
        SpringRotate(kFrameTime * 2500 * (state == fire ? game->TimeScale : 1), toAngle);
    }
    CheckState();
}

void PM_kurok::CheckState() {
    if (state == fire) {
        if (isAt(*this, otboyAngle)) Otboy();
        if (weapon().objSheptalo->state != PM_sheptalo::on_razobshitel) PredohrVzvod();
    }
    if (state == otboy && isAt(*this, predohrAngle)) PredohrVzvod();
    const float y = object->localEuler().y;
    if (state == predohr_vzvod && y <= boevoyAngle.y) {
        BoevoyVzvod();
        soundCtrl->PlaySound(soundVzvod);
    }
    if (state == boevoy_vzvod && isReleased()) Fire();
    SamovzvodAnglePercent =
        y > startMoveTiagaAngle.y ? 0 : (startMoveTiagaAngle.y - y) / (startMoveTiagaAngle.y - maxAngle.y);
    setTurn(*objKurokSpring, (y - predohrAngle.y) / (maxAngle.y - predohrAngle.y) * springTurn);
}

bool PM_kurok::isReleased() const {
    const PM_zatvor& slide = *weapon().objZatvor;
    const bool mayFall =
        slide.onFirePosition || slide.state == PM_zatvor::predetached || slide.state == PM_zatvor::detached;
    return mayFall && !weapon().objSheptalo->isOnVzvod();
}

void PM_kurok::rotateByZatvor() {
    if (state != predohr_vzvod || !isHeldBySlide()) return;
    turnPointTowards(objPushedByZatvorPoint, objZatvorPusherPoint->position());
    CheckState();
}

void PM_kurok::rotateBySpusk(float percent) {
    toAngle.y = roundEven(predohrAngle.y - (predohrAngle.y - boevoyAngle.y) * percent);
}

// ---- Sear ----

void PM_sheptalo::onAllDetach() {
    DetailController::onAllDetach();
    state = on_kurok;
}

void PM_sheptalo::onUpdate() {
    const PM_spusk& trigger = *weapon().objSpusk;
    const PM_predohr& safety = *weapon().objPredohr;
    const Vec3 caught = PredohrZacepPoint->position();
    const bool isSafetyTurned = std::abs(safety.object->localEuler().y - safety.singleAngle.y) > 1;
    if (weapon().objZatvor->state == PM_zatvor::attached && isSafetyTurned &&
        getLocalRelativePosition(caught, PredohrPusherPoint->position()).z < 0) {
        turnPointTowards(PredohrZacepPoint, PredohrPusherPoint->position());
        state = on_predohr;
    } else if (trigger.SamovzvodAnglePercent > PM_spusk::kLiftsSear && !trigger.razobsitelIsOn) {
        liftByLever();
        state = on_razobshitel;
    } else {
        object->setLocalEuler(getKurokContactAngle());
        state = on_kurok;
    }
}

Vec3 PM_sheptalo::getKurokContactAngle() const {
    const PM_kurok& hammer = *weapon().objKurok;
    if (hammer.state == PM_kurok::otboy) return otboyAngle;
    const Curve& curve = hammer.state == PM_kurok::boevoy_vzvod ? curveOnHammer2 : curveOnHammer0;
    return {fromAngle.x, fromAngle.y + (toAngle.y - fromAngle.y) * curve.at(hammer.getPercent()),
            fromAngle.z};
}

void PM_sheptalo::liftByLever() {
    const Vec3 way = SheptaloZacepPoint->forward();
    const Ray ray{SheptaloZacepPoint->position() - way * kRayLength, way};
    // Where the lever is not in the way the sear stays as it was.
    if (const auto distance = RychagColliderObj->get<Collider>()->meets(ray, kRayLength)) {
        turnPointTowards(SheptaloZacepPoint, ray.at(*distance));
    }
}

bool PM_sheptalo::isOnVzvod() const {
    return KurokOnVzvodZone->get<Collider>()
        ->meets({object->position(), object->forward()}, kRayLength)
        .has_value();
}

// ---- Trigger ----

void PM_spusk::onAllDetach() {
    DetailController::onAllDetach();
    object->setLocalEuler(releasedAngle);
}

void PM_spusk::limitPull() {
    const PM_zatvor& slide = *weapon().objZatvor;
    const bool isBehind = slide.state == PM_zatvor::preattached_rotate ||
                          slide.state == PM_zatvor::preattached_move ||
                          slide.state == PM_zatvor::attached_zaderzka;
    if (weapon().objPredohr->state == PM_predohr::hold) {
        toAngle = blockedAngle;
    } else if (slide.onFirePosition || slide.state == PM_zatvor::detached ||
               slide.state == PM_zatvor::predetached) {
        toAngle.y = maxAngle.y;
    } else if (isBehind && !razobsitelIsOn) {
        toAngle.y = poluvzvodAngle.y + 0.01f;
    } else {
        toAngle.y = maxAngleBlockedByRychagVzvoda.y;
    }
}

void PM_spusk::onUpdate() {
    PM_kurok& hammer = *weapon().objKurok;
    limitPull();
    fromAngle = releasedAngle;
    fromAngle.y += hammer.SamovzvodAnglePercent * (poluvzvodAngle.y - releasedAngle.y);
    if (touchedDown) {
        Rotate();
    } else {
        SpringRotate(kFrameTime * 1500, fromAngle);
    }
    const float y = object->localEuler().y;
    SamovzvodAnglePercent = (y - releasedAngle.y) / (maxAngle.y - releasedAngle.y);
    FireAnglePercent = clamp01((y - poluvzvodAngle.y) / (maxAngle.y - poluvzvodAngle.y));
    if (hammer.state == PM_kurok::predohr_vzvod && !hammer.touchedDown && canMoveKurok) {
        hammer.rotateBySpusk(SamovzvodAnglePercent);
    }
    moveBar();
    if (FireAnglePercent == 0) razobsitelIsOn = false;
}

void PM_spusk::moveBar() {
    const Vec3 up = object->parent()->up();
    pointAt(*objTiaga, *objTiagaLookToPoint, up);
    const Object* aim = objRychagLookToPointOtboy;
    if (canMoveKurok) {
        aim = SamovzvodAnglePercent >= kLiftsSear ? objRychagLookToPointOnSheptalo
                                                  : objRychagLookToPointOnKurok;
    } else if (razobsitelIsOn) {
        aim = objRychagLookToPointOtboy->child(0);
    }
    pointAt(*objRychag, *aim, up);
    if (isAt(*this, releasedAngle)) canMoveKurok = true;
    setTurn(*objTiagaSpring, SamovzvodAnglePercent * springTurn);
}

// ---- Firing pin ----

void PM_udarnik::Fire() {
    onFire = true;
    soundCtrl->PlaySound(soundFire);
}

void PM_udarnik::onUpdate() {
    const Vec3 forward = object->parent()->right() * kFrameTime * game->TimeScale;
    if (!onFire) {
        if (!standsAt(moveBoundsObj)) springMove(-forward * 0.5f, toAngle);
        return;
    }
    springMove(forward, toAngle);
    if (!standsAt(moveBoundsObj->child(0))) return;
    onFire = false;
    PM_BulletEmmiter& cartridge = *weapon().BulletEmmiterObj;
    if (cartridge.state != BulletEmmiter::zatvor || cartridge.isFired) return;
    weapon().objZatvor->Fire();
    cartridge.Fire();
}

// ---- Safety ----

void PM_predohr::describe(Legs& legs) {
    legs.leg(single)
        .named("single")
        .pointing(fromAngle, toAngle)
        .pose(singleAngle)
        .spring(Spring::turnTo(singleAngle, 720));
    legs.leg(hold)
        .named("hold")
        .pointing(fromAngle, toAngle)
        .pose(holdAngle)
        .spring(Spring::turnTo(holdAngle, 720));

    // The lever snaps to the nearer of its two rests.
    const auto isNearer = [this](const Vec3& one, const Vec3& other) {
        return [this, &one, &other] {
            const float y = object->localEuler().y;
            return std::abs(y - one.y) <= std::abs(y - other.y);
        };
    };
    legs.go(hold, single)
        .when(isNearer(singleAngle, holdAngle))
        .posed()
        .sound(SoundOnPosition)
        .letGo()
        .then([this] { weapon().objKurok->PredohrVzvod(); });
    legs.go(single, hold)
        .when(isNearer(holdAngle, singleAngle))
        .posed()
        .letGo()
        .then([this] {
            const bool isCocked = weapon().objKurok->state == PM_kurok::boevoy_vzvod;
            soundCtrl->PlaySound(isCocked ? soundOnHold : SoundOnPosition);
            weapon().objKurok->Block();
        })
        .attachingStep(3);
}
