/*
 * Runs the hammer, sear, trigger, pin and safety, which read and change one another's state
 * through weapon(). The trigger turns its angle into two fractions, and one of them draws the
 * hammer back. The sear reports what holds it, and from that and the slide the hammer's
 * CheckState() decides when to cock, fall and strike the pin. On the hammer a smaller y angle
 * means further cocked. A fall clears canMoveKurok, and a fully released trigger sets it, so the
 * same pull cannot go on to cock the hammer again.
 */
#include "weapons/pistols1/blowback/firing_group.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "weapons/pistols1/blowback/game.h"

COMPONENT(BlowbackPin);

namespace {

// Angles are compared rounded, since a turning part seldom stops on exactly the same fraction.
bool isAt(const DetailController& part, Vec3 angles) {
    return roundEven(part.object->localEuler().y) == roundEven(angles.y);
}

}  // namespace

// ---- Hammer ----

void BlowbackHammer::set(State newState, Vec3 from, Vec3 to) {
    state = newState;
    fromAngle = from;
    toAngle = to;
}

// Leaves the hammer one degree of play and a state that CheckState() does not lead out of; the
// safety has to release it.
void BlowbackHammer::Block() {
    set(blocked, predohrAngle, predohrAngle + Vec3(0, 1, 0));
}

void BlowbackHammer::PredohrVzvod() {
    set(predohr_vzvod, maxAngle, predohrAngle);
}

void BlowbackHammer::BoevoyVzvod() {
    set(boevoy_vzvod, maxAngle, boevoyAngle);
}

void BlowbackHammer::Fire() {
    set(fire, maxAngle, otboyAngle);
    weapon().objSpusk->canMoveKurok = false;
}

void BlowbackHammer::Otboy() {
    set(otboy, predohrAngle, otboyAngle);
    // The pin is struck only with the slide on and the hammer not held by hand, so easing it down
    // does not fire.
    if (weapon().objZatvor->state == BlowbackSlide::attached && !touchedDown) weapon().objUdarnik->Fire();
}

void BlowbackHammer::onAllDetach() {
    // A stripped pistol lies there cocked, or its slide could not go back on.
    DetailController::onAllDetach();
    BoevoyVzvod();
    object->setLocalEuler(boevoyAngle);
    // The sear is brought up to date after the hammer has been placed, so that it settles against
    // the cocked position.
    weapon().objSheptalo->onUpdate();
}

void BlowbackHammer::onAllAttach() {
    Block();
    object->setLocalEuler(predohrAngle);
}

bool BlowbackHammer::isHeldBySlide() const {
    const Vec3 pusher = objZatvorPusherPoint->position();
    // A slide that is not attached holds nothing, wherever its pusher happens to be.
    return weapon().objZatvor->state == BlowbackSlide::attached &&
           getLocalRelativePosition(pusher, objPushedByZatvorPoint->position()).x < 0;
}

void BlowbackHammer::onUpdate() {
    if (touchedDown) {
        Rotate();
    } else if (state == otboy) {
        // After the blow the hammer rebounds to fromAngle, which Otboy() has set to predohrAngle.
        SpringRotate(kFrameTime * fallSpeed * game->TimeScale, fromAngle);
    } else if (!isHeldBySlide()) {
        // Only the fall follows the game's time scale; other spring movement does not.
        SpringRotate(kFrameTime * (state == fire ? fallSpeed * game->TimeScale : springSpeed), toAngle);
    }
    CheckState();
}

void BlowbackHammer::CheckState() {
    if (state == fire) {
        // Read once, so both checks below judge by the same sear state.
        const int sear = weapon().objSheptalo->state;
        // The safety lets it down gently, however fast it gets to the pin.
        if (isAt(*this, otboyAngle) && sear != BlowbackSear::on_predohr) Otboy();
        // The hammer goes on falling only while the disconnector keeps the sear lifted. Otherwise
        // its target becomes predohrAngle, where it is caught short of the pin.
        if (sear != BlowbackSear::on_razobshitel) PredohrVzvod();
    }
    if (state == otboy && isAt(*this, predohrAngle)) PredohrVzvod();
    const float y = object->localEuler().y;
    if (state == predohr_vzvod && y <= boevoyAngle.y) {
        BoevoyVzvod();
        soundCtrl->PlaySound(soundVzvod);
    }
    if (state == boevoy_vzvod && isReleased()) Fire();
    // Zero until the hammer passes startMoveTiagaAngle, then rising to one at maxAngle. With those
    // at 40 and 10, an angle of 25 gives 15 / 30 = 0.5.
    SamovzvodAnglePercent =
        y > startMoveTiagaAngle.y ? 0 : (startMoveTiagaAngle.y - y) / (startMoveTiagaAngle.y - maxAngle.y);
    moveSpring();
}

bool BlowbackHammer::isReleased() const {
    const BlowbackSlide& slide = *weapon().objZatvor;
    // With the slide on, it must be in firing position, or the hammer stays cocked even if the
    // sear has let go.
    const bool mayFall = slide.onFirePosition || slide.state == BlowbackSlide::predetached ||
                         slide.state == BlowbackSlide::detached;
    return mayFall && !weapon().objSheptalo->isOnVzvod();
}

void BlowbackHammer::rotateByZatvor() {
    if (state != predohr_vzvod || !isHeldBySlide()) return;
    turnPointTowards(objPushedByZatvorPoint, objZatvorPusherPoint->position());
    // Checked at once, so that reaching the cocked angle is noticed during the slide's movement
    // and not only on the next update.
    CheckState();
}

void BlowbackHammer::rotateBySpusk(float percent) {
    // With predohrAngle at 50 and boevoyAngle at 20, half a pull sets the target to 35 and a full
    // pull to 20, where CheckState() cocks it.
    toAngle.y = roundEven(predohrAngle.y - (predohrAngle.y - boevoyAngle.y) * percent);
}

// ---- Sear ----

void BlowbackSear::onAllDetach() {
    DetailController::onAllDetach();
    state = on_kurok;
}

void BlowbackSear::onUpdate() {
    const Vec3 caught = PredohrZacepPoint->position();
    // The safety takes the sear only with the slide on and once its pusher has reached the notch;
    // until then the sear follows hammer and disconnector.
    if (weapon().objZatvor->state == BlowbackSlide::attached && weapon().safety().isTurnedToSafe() &&
        getLocalRelativePosition(caught, PredohrPusherPoint->position()).z < 0) {
        turnPointTowards(PredohrZacepPoint, PredohrPusherPoint->position());
        state = on_predohr;
    } else {
        follow();
    }
}

std::optional<Vec3> BlowbackSear::findAlong(const Ray& ray, const Object& other) {
    std::optional<float> nearest;
    // An object may carry several colliders, so all are tried and the nearest hit is kept:
    // distances 3 and 2 give the point at 2. Without a hit the result is empty.
    for (int i = 0; const auto* solid = other.get<Collider>(i); ++i) {
        const auto distance = solid->meets(ray, kRayLength);
        if (distance) nearest = std::min(*distance, nearest.value_or(kRayLength));
    }
    return nearest ? std::optional(ray.at(*nearest)) : std::nullopt;
}

bool BlowbackSear::isOnVzvod() const {
    return KurokOnVzvodZone->meets({object->position(), object->forward()}, kRayLength).has_value();
}

// ---- Trigger ----

void BlowbackTrigger::onAllDetach() {
    DetailController::onAllDetach();
    object->setLocalEuler(releasedAngle);
}

void BlowbackTrigger::limitPull() {
    toAngle = weapon().safety().isOn() ? blockedAngle : maxAngle;
}

void BlowbackTrigger::onUpdate() {
    BlowbackHammer& hammer = *weapon().objKurok;
    limitPull();
    fromAngle = releasedAngle;
    // The further the hammer is back, the further back the trigger rests: with releasedAngle 0 and
    // poluvzvodAngle 12, a fraction of 0.5 puts its rest at 6.
    fromAngle.y += hammer.SamovzvodAnglePercent * (poluvzvodAngle.y - releasedAngle.y);
    if (touchedDown) {
        Rotate();
    } else {
        SpringRotate(kFrameTime * 1500, fromAngle);
    }
    const float y = object->localEuler().y;
    SamovzvodAnglePercent = (y - releasedAngle.y) / (maxAngle.y - releasedAngle.y);
    // The first fraction covers the whole travel, this one only the part after poluvzvodAngle.
    // With angles 0, 12 and 20, a trigger at 16 gives 0.8 and 0.5; at 10 this one is held at 0.
    FireAnglePercent = clamp01((y - poluvzvodAngle.y) / (maxAngle.y - poluvzvodAngle.y));
    if (hammer.state == BlowbackHammer::predohr_vzvod && !hammer.touchedDown && canMoveKurok) {
        hammer.rotateBySpusk(SamovzvodAnglePercent);
    }
    moveBar();
    // Compared with releasedAngle and not with fromAngle, so a trigger resting further back under
    // a drawn hammer does not count as let go.
    if (isAt(*this, releasedAngle)) canMoveKurok = true;
}

void BlowbackTrigger::moveBar() {
    objTiaga->setRotation(
        lookAlong(objTiagaLookToPoint->position() - objTiaga->position(), object->parent()->up()));
}

// ---- Firing pin ----

void BlowbackPin::onShot() {
    weapon().objZatvor->Fire();
}

// ---- Safety ----

void BlowbackSafety::describe(Legs& legs) {
    // States serve as indices into rests, so both must keep the same order, with safe last.
    for (int i = 0; i <= safe; ++i) {
        const Rest& rest = rests[static_cast<size_t>(i)];
        legs.leg(i)
            .named(rest.name)
            .pointing(fromAngle, toAngle)
            .pose(*rest.angles)
            .spring(Spring::turnTo(*rest.angles, 720));
    }
    for (int from = 0; from <= safe; ++from) {
        for (int to = 0; to <= safe; ++to) {
            if (to == from) continue;
            const Rest& next = rests[static_cast<size_t>(to)];
            // The condition keeps a reference to an element of rests, so that list must not be
            // resized afterwards.
            Transition& way = legs.go(from, to).when([this, &next] { return isNearest(next); });
            way.posed().letGo();
            if (to == safe) {
                // The slide must be in firing position for this. The sound is left to onSafe(), as
                // it depends on the hammer.
                way.when([this] { return weapon().objZatvor->onFirePosition; }).then([this] { onSafe(); });
            } else {
                way.sound(SoundOnPosition);
                // Without this the hammer would stay blocked and could not be cocked.
                if (from == safe) way.then([this] { weapon().objKurok->PredohrVzvod(); });
            }
        }
    }
}

float BlowbackSafety::distanceTo(const Rest& rest) const {
    return std::abs(object->localEuler().y - rest.angles->y);
}

bool BlowbackSafety::isNearest(const Rest& rest) const {
    // With rests at 0, 30 and 60, an angle of 40 is 10 from the second and so nearest to it.
    // Exactly halfway, both neighbours count as nearest.
    return std::all_of(rests.begin(), rests.end(),
                       [&](const Rest& other) { return distanceTo(rest) <= distanceTo(other); });
}

bool BlowbackSafety::isTurnedToSafe() const {
    const float turned = object->localEuler().y - singleAngle.y;
    // More than one degree from singleAngle towards the last rest is enough. With single at 10 and
    // safe at 50, 15 counts, but 10.5 and 5 do not.
    return std::abs(turned) > 1 && (turned > 0) == (rests.back().angles->y > singleAngle.y);
}

void BlowbackSafety::onSafe() {
    BlowbackHammer& hammer = *weapon().objKurok;
    // The sound is chosen before Block() overwrites the hammer's state.
    soundCtrl->PlaySound(hammer.state == BlowbackHammer::boevoy_vzvod ? soundOnHold : SoundOnPosition);
    hammer.Block();
}
