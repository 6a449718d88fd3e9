/*
 * Moves the parts that let the Stechkin fire once or in bursts for one pull. They meet in the rear
 * end of the trigger's bar: the disconnector points at it, and the sear takes the higher of the
 * angles that the disconnector and the hammer give it. The flag isOn on the disconnector is
 * shared: disconnect() sets it, and moveBar() lets the bar's end drop while it is set. The
 * retarder, struck down by the slide, can bring that end up again.
 */
#include "weapons/pistols1/aps/firing_group.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "weapons/pistols1/aps/game.h"

COMPONENT(APS_kurok);
COMPONENT(APS_sheptalo);
COMPONENT(APS_spusk);
COMPONENT(APS_razobshitel);
COMPONENT(APS_zamedlitel);
COMPONENT(APS_udarnik);
COMPONENT(APS_perevodchik);

void APS_kurok::moveSpring() {
    objTolkatel->setRotation(
        lookAlong(objTolkatelLookToPoint->position() - objTolkatel->position(), object->parent()->up()));
}

// Both angles are tried on the part itself and the larger one stays. If the hammer gives 4 and the
// disconnector 6, it remains at 6 as on_razobshitel; with 6 and 4 the hammer's angle is put back.
// Equal angles count as on_razobshitel.
void APS_sheptalo::follow() {
    // Where the hammer is not in the way the sear stays as it was.
    const Ray ray{KurokZacepPoint->position(), KurokZacepPoint->forward()};
    if (const auto place = findAlong(ray, *KurokColliderObj)) LookToPointRotate(*place);
    const Vec3 onHammer = object->localEuler();
    LookToPointRotate(RazobshitelPusherPoint->position());
    state = object->localEuler().y < onHammer.y ? on_kurok : on_razobshitel;
    if (state == on_kurok) object->setLocalEuler(onHammer);
}

// ---- Trigger ----

void APS_spusk::holdBy(bool isGuardClosed) {
    // Called on each update of the guard, so it acts only on a change; otherwise a closed guard
    // would keep setting a pulled trigger back to releasedAngle.
    if (isGuardClosed == (state == attached)) return;
    state = isGuardClosed ? attached : detached;
    if (!isGuardClosed) return;
    object->setPosition(AttachedPosition->position());
    object->setLocalEuler(releasedAngle);
}

void APS_spusk::onUpdate() {
    if (state == attached) return BlowbackTrigger::onUpdate();
    const bool isCocked = weapon().objKurok->state == BlowbackHammer::boevoy_vzvod;
    const Object& place = isCocked ? *DetachedPredohrPosition : *DetachedBoevoyPosition;
    object->setPosition(place.position());
    object->setRotation(place.rotation());
    // A hanging trigger pulls nothing. With FireAnglePercent at zero, moveBar() can also clear the
    // disconnection once the slide is in its firing position.
    SamovzvodAnglePercent = FireAnglePercent = 0;
    moveBar();
}

void APS_spusk::disconnect() {
    weapon().objRazobshitel->isOn = true;
}

void APS_spusk::moveBar() {
    const BlowbackSlide& slide = *weapon().objZatvor;
    bool& isDisconnected = weapon().objRazobshitel->isOn;
    Object& end = *objTiagaLookToPoint;
    const Vec3 pusher = zamedlitelPushPoint->position();
    // The retarder takes the end along once it reaches it, which overrides the drop below.
    if (isDisconnected && getLocalRelativePosition(pusher, end.position()).z >= 0) {
        end.setPosition(pusher);
    } else {
        // While disconnected the end drops as far as the trigger is pulled: 0.5 puts it halfway
        // down. Connected, it stays up.
        const float dropped = isDisconnected ? FireAnglePercent : 0;
        end.setPosition(glm::mix(tiagaBounds->position(), tiagaBounds->child(0)->position(), dropped));
    }
    const bool isSlideOff = slide.state == BlowbackSlide::detached ||
                            slide.state == BlowbackSlide::predetached ||
                            slide.state == BlowbackSlide::preattached_rotate;
    // With the slide on, it takes both a slide in firing position and a trigger let go past its
    // firing travel to connect again.
    if (isSlideOff || (slide.onFirePosition && FireAnglePercent == 0)) isDisconnected = false;
    BlowbackTrigger::moveBar();
}

void APS_razobshitel::onUpdate() {
    // The pin is put at the bar's end first and then brought back into its own bounds, so the
    // disconnector points at the corrected place.
    SlideObj->object->setPosition(EndPointObj->position());
    SlideObj->keepInBounds();
    LookToPointRotate(SlideObj->getPivot());
}

// ---- Retarder ----

void APS_zamedlitel::rest(const Object& place) {
    goDown = nullptr;
    high = &place;
    object->setPosition(place.position());
}

const Object& APS_zamedlitel::highest() const {
    const BlowbackSlide& slide = *weapon().objZatvor;
    switch (slide.state) {
        case BlowbackSlide::detached:
        case BlowbackSlide::predetached:
        case BlowbackSlide::preattached_rotate:
            return *AutoPosition;
        default:
            break;
    }
    if (!slide.onFirePosition) return *SinglePosition;
    const int selected = weapon().objPerevodchik->state;
    // On hold the former height is kept, so high must already have been set, by rest() or by an
    // earlier update.
    if (selected == APS_perevodchik::hold) return *high;
    return selected == APS_perevodchik::multi ? *AutoPosition : *SinglePosition;
}

void APS_zamedlitel::strikeDown(bool full_strike) {
    // A blow counts only when the weight has come all the way up; on its way it is ignored.
    if (standsAt(high)) goDown = full_strike ? DownFullBound : DownHalfBound;
}

void APS_zamedlitel::onUpdate() {
    high = &highest();
    const Object& end = goDown ? *goDown : *high;
    const float step = (goDown ? downSpeed : upSpeed) * kFrameTime * game->TimeScale;
    object->setPosition(moveTowards(object->position(), end.position(), step));
    // Having reached the bottom, it begins to rise on the next update.
    if (goDown && standsAt(goDown)) goDown = nullptr;

    objRychag->LookToPointRotate(getPivot());
    const float turned = objRychag->object->localEuler().y;
    // Only the y angle is kept, and std::clamp needs fromAngle.y to be no greater than toAngle.y.
    objRychag->object->setLocalEuler(
        {0, std::clamp(turned, objRychag->fromAngle.y, objRychag->toAngle.y), 0});
}

void APS_udarnik::onUpdate() {
    if (!weapon().safety().isOn()) return BlowbackPin::onUpdate();
    // The base update is skipped with the safety on, so a strike already begun is dropped here.
    onFire = false;
    object->setPosition(BlockedPosition->position());
}
