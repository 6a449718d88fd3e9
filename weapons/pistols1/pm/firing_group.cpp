/*
 * Makes the hammer spring, sear and trigger bar follow the pull of the trigger. The trigger holds
 * the shared state, its travel and a disconnect flag, and the sear reads both to choose between
 * lying on the hammer and being lifted by the lever. The slide and safety in turn limit how far
 * the trigger goes.
 */
#include "weapons/pistols1/pm/firing_group.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/pm/game.h"

COMPONENT(PM_kurok);
COMPONENT(PM_sheptalo);
COMPONENT(PM_spusk);
COMPONENT(PM_predohr);

namespace {

void setTurn(Object& object, float y) {
    const Vec3 angles = object.localEuler();
    object.setLocalEuler({angles.x, y, angles.z});
}

}  // namespace

void PM_kurok::moveSpring() {
    // The hammer's turn as a share of the way from predohrAngle to maxAngle: halfway gives 0.5, so
    // a springTurn of 15 turns the spring by 7.5 degrees. The two y angles must differ.
    const float cocked = (object->localEuler().y - predohrAngle.y) / (maxAngle.y - predohrAngle.y);
    setTurn(*objKurokSpring, cocked * springTurn);
}

// ---- Sear ----

void PM_sheptalo::follow() {
    if (objSpusk->liftsSear() && !objSpusk->razobsitelIsOn) {
        liftByLever();
        state = on_razobshitel;
    } else {
        object->setLocalEuler(getKurokContactAngle());
        state = on_kurok;
    }
}

Vec3 PM_sheptalo::getKurokContactAngle() const {
    const BlowbackHammer& hammer = *weapon().objKurok;
    if (hammer.state == PM_kurok::otboy) return otboyAngle;
    const Curve& curve = hammer.state == PM_kurok::boevoy_vzvod ? curveOnHammer2 : curveOnHammer0;
    return {fromAngle.x, fromAngle.y + (toAngle.y - fromAngle.y) * curve.at(hammer.getPercent()),
            fromAngle.z};
}

void PM_sheptalo::liftByLever() {
    const Vec3 way = SheptaloZacepPoint->forward();
    // The ray starts kRayLength behind the point, so a lever that has already passed the point can
    // still be met.
    const Ray ray{SheptaloZacepPoint->position() - way * kRayLength, way};
    // Where the lever is not in the way the sear stays as it was.
    if (const auto place = findAlong(ray, *RychagColliderObj)) turnPointTowards(SheptaloZacepPoint, *place);
}

// ---- Trigger ----

void PM_spusk::limitPull() {
    const BlowbackSlide& slide = *weapon().objZatvor;
    const bool isBehind = slide.state == BlowbackSlide::preattached_rotate ||
                          slide.state == BlowbackSlide::preattached_move ||
                          slide.state == BlowbackSlide::attached_zaderzka;
    // The base goes first, so that the early return keeps its limit and the last line overrides
    // it.
    BlowbackTrigger::limitPull();
    if (weapon().safety().isOn() || slide.onFirePosition || slide.state == BlowbackSlide::detached ||
        slide.state == BlowbackSlide::predetached) {
        return;
    }
    toAngle.y = isBehind && !razobsitelIsOn ? poluvzvodAngle.y + 0.01f : maxAngleBlockedByRychagVzvoda.y;
}

void PM_spusk::moveBar() {
    BlowbackTrigger::moveBar();
    const Object* aim = objRychagLookToPointOtboy;
    if (canMoveKurok) {
        aim = liftsSear() ? objRychagLookToPointOnSheptalo : objRychagLookToPointOnKurok;
    } else if (razobsitelIsOn) {
        aim = objRychagLookToPointOtboy->child(0);
    }
    objRychag->setRotation(lookAlong(aim->position() - objRychag->position(), object->parent()->up()));
    setTurn(*objTiagaSpring, SamovzvodAnglePercent * springTurn);
    // Cleared last, so the aim chosen above still sees the flag in the update in which the trigger
    // comes to rest.
    if (FireAnglePercent == 0) razobsitelIsOn = false;
}
