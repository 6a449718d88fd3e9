/*
 * In each update the claw's place along the pusher's track is turned into the travel of one
 * cartridge from the magazine to the feed position. The pusher follows the bolt carrier while the
 * cable end is hooked to it. A cartridge is taken when the claw comes forwards after it has been
 * behind those in the magazine, so isPusherBehind has to be set in an earlier update.
 */
#include "weapons/an94/feed.h"

#include <algorithm>

#include "core/parts/workbench.h"
#include "engine/scene/model_view.h"
#include "engine/scene/scene.h"
#include "weapons/an94/fire_control.h"

COMPONENT(an94CableEnd);
COMPONENT(an94Pusher);
COMPONENT(an94BulletEmmiter);

// ---- Cable and pusher ----

void an94CableEnd::describe(Legs& legs) {
    legs.leg(hooked)
        .named("hooked")
        .on(boltCarrier->object)
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(1));
    legs.leg(aside)
        .named("aside")
        .on(firingDevice->object)
        .along(AttachedBounds1)
        .pose(toAngle)
        .spring(Spring::toEnd(1));
    legs.go(hooked, aside).held().atEnd().placed(0.05f).letGo().sound(soundOut);
    legs.go(aside, hooked)
        .held()
        .atStart()
        .when(
            Condition([this] { return boltCarrier->isOnFirePosition(); }, "the bolt carrier must be closed"))
        .placed(0.95f)
        .letGo()
        .sound(soundIn);
}

void an94Pusher::describe(Legs& legs) {
    // The share by which the carrier is open is also the pusher's share of its track: half open
    // puts it half way. With the cable aside the spring takes it back to the start.
    legs.leg(onTrack)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .driven([this] { return boltCarrier->getOpenPercent(); }, is(cableEnd, an94CableEnd::hooked))
        .spring(Spring::toStart(1));
    legs.leg(comingOff).named("comingOff").along(PreAttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(onTrack, comingOff).held().push(-Z).placed(0.1f).sound(soundOut1);
    legs.go(comingOff, onTrack).atStart().placed(0).letGo().sound(soundIn2);
    legs.slidesOff(comingOff, soundOut2, soundIn1);
}

// ---- Cartridge ----

std::string an94BulletEmmiter::stateName(int itsState) const {
    return itsState == empty ? "gone" : itsState == fed ? "at the feed position" : "on its way";
}

bool an94BulletEmmiter::isInWay() const {
    return state == fed && isPusherBehind && isMagazineReady();
}

bool an94BulletEmmiter::isMagazineReady() const {
    return firingDevice->AttachedPhase == an94FiringDevice::home && magazine->isInPlace() &&
           !magazine->isEmpty();
}

void an94BulletEmmiter::become(State next) {
    const int before = state;
    // Stored before follow(1) below, which reads it to set gone to exactly 1.
    state = next;
    auto* view = object->get<ModelView>();
    view->enabled = state != empty;
    view->model = Bullet->bulletMesh;
    if (state == empty) object->setLocalEuler(fromAngle);
    if (state == fed) follow(1);
    if (state != before) reached(before);
}

void an94BulletEmmiter::follow(float pushed) {
    // A cartridge does not slip back with the pusher: pushed to 0.5 and then 0.3, it stays at 0.5.
    gone = state == fed ? 1 : std::max(gone, pushed);
    // After a loaded start nothing has come from the magazine yet, so start is null and
    // rightInMagazine serves instead.
    setInCurrentBoundsPercentPosition(gone, start ? start : rightInMagazine, feedPosition);
    setFromToAnglePercentRotation(1, gone);
}

// Both distances run along the track from rightInMagazine: a claw 10 units ahead, with the feed
// position at 40, gives 0.25, and a claw behind gives less than 0. The feed position must lie
// ahead, as its distance is the divisor.
float an94BulletEmmiter::getPushed() const {
    const Object* track = pusher->AttachedBounds;
    const Vec3 forwards = alongPath(track);
    const auto ahead = [&](const Object* point) {
        return glm::dot(point->position() - rightInMagazine->position(), forwards);
    };
    return ahead(pusherPoint) / ahead(feedPosition);
}

void an94BulletEmmiter::onGameStart() {
    if (game->startsLoaded()) become(fed);  // behind the one in the chamber
}

void an94BulletEmmiter::onUpdate() {
    constexpr float kThere = 0.8f;  // from here on the bolt meets its rim
    const float pushed = pusher->AttachedPhase == an94Pusher::onTrack ? getPushed() : 0;
    if (pushed <= 0) {
        // One that is still before the bolt has to be in the chamber first.
        isPusherBehind = cartridge->state != BulletEmmiter::magazin;
    } else if (state == empty && isPusherBehind && isMagazineReady()) {
        start = magazine->isTopOnLeft() ? leftInMagazine : rightInMagazine;
        gone = 0;
        magazine->take();
        become(onItsWay);
    }
    // Cleared after the test above has used it, so one stroke of the pusher takes at most one
    // cartridge.
    if (pushed > 0) isPusherBehind = false;
    // One still on its way is given back when the magazine is pulled out; one already fed stays.
    if (state == onItsWay && !magazine->isInPlace()) {
        magazine->giveBack();
        become(empty);
    }
    if (state != empty) follow(pushed);
    if (state == onItsWay && gone > kThere) {
        soundCtrl->PlaySound(soundLeaveMag);
        become(fed);
    }
    magazine->MagazineBulletsObj->press(state == onItsWay ? 1 : 0);
}
