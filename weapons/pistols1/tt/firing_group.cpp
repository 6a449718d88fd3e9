/*
 * Turns a pull of the trigger into a strike on the firing pin. The trigger's travel turns the
 * sear, the hammer's steps ask the sear whether it still holds, and a hammer that is let go falls
 * through half cock onto the pin, whose shot sets the slide going. A slide passing over the hammer
 * turns it back, and by pressing the disconnector it cuts the trigger off from the sear. The parts
 * read one another's state through weapon().
 */
#include "weapons/pistols1/tt/firing_group.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/tt/game.h"

COMPONENT(ttHousing);
COMPONENT(ttHammer);
COMPONENT(ttSear);
COMPONENT(ttTrigger);
COMPONENT(ttDisconnector);
COMPONENT(ttFirePin);

// ---- Housing ----

void ttHousing::describe(Legs& legs) {
    legs.leg(attached).named("attached").along(AttachedBounds).pose(toAngle).spring(Spring::toStart(1));
    legs.leg(preattached).named("preattached").along(PreAttachedBounds).pose(toAngle);
    legs.leg(detached).loose(DetachedBounds).pose(toAngle);

    legs.go(attached, preattached).beyond(0).placed(0.1f);
    // With the housing out the trigger can have gone on to its second stage, so seating the
    // housing puts it back into the first.
    legs.go(preattached, attached).atStart().posed().sound(soundAttach).letGo().then([this] {
        weapon().triggerObj->OnHousingAttach();
    });
    legs.go(preattached, detached).atEnd().sound(soundDisconnect);
    legs.go(detached, preattached).overZone().onceAway().sound(soundConnect);
}

// ---- Hammer ----

void ttHammer::describe(Legs& legs) {
    const auto turns = [&](int number, const char* name, const Vec3& back, const Vec3& forward) {
        legs.leg(number).named(name).turning(back, forward).spring(Spring::turnTo(rest, 1000).slowed());
    };
    turns(safety_locked, "safety_locked", CockedAngle, SafetyLockedAngle);
    turns(safety, "safety", CockedAngle, SafetyAngle);
    turns(cocked, "cocked", maxAngle, CockedAngle);
    turns(fire, "fire", maxAngle, fireBackAngle);
    turns(fire_back, "fire_back", maxAngle, fireBackAngle);

    const auto isCaught = [this] { return weapon().searObj->isCocked(); };
    const auto angle = [this] { return roundEven(object->localEuler().y); };
    // The sear snaps in only when it rides on the hammer.
    const auto click = [this](const Clip* clip) {
        return [this, clip] {
            if (weapon().searObj->state == ttSear::onHammer) soundCtrl->PlaySound(clip);
        };
    };
    legs.go(fire, fire_back).atEnd().anyPush().then([this] { strike(); });
    legs.go(fire_back, safety)
        .when([this, angle] { return angle() < SafetyAngle.y; })
        .then(click(soundOnSafety));
    legs.go(safety_locked, safety).when([this, isCaught] {
        return !isCaught() || object->localEuler().y < SafetyAngle.y;
    });
    legs.go(safety, cocked)
        .when([this, isCaught, angle] { return angle() <= CockedAngle.y && isCaught(); })
        .then(click(soundOnCock));
    legs.go(safety, safety_locked).when([this, isCaught, angle] {
        return angle() >= SafetyAngle.y && isCaught();
    });
    // Where it is not caught it falls, unless a finger lets it down.
    const auto isFree = [isCaught] { return !isCaught(); };
    // Only the step from fire to fire_back strikes. A hammer let down by a finger goes straight to
    // fire_back and so hits nothing.
    legs.go(safety, fire).notHeld().atEnd().anyPush().when(isFree);
    legs.go(safety, fire_back).held().atEnd().when(isFree);
    // A release from full cock passes through safety, at whose forward end the sear is asked
    // again: caught by then, the hammer stays at half cock, else it falls.
    legs.go(cocked, safety).when(isFree);
}

void ttHammer::lock() {
    beginOn(safety_locked, 1);
    rest = SafetyLockedAngle;
}

void ttHammer::changeLeg(const Leg& next) {
    StatefulPart::changeLeg(next);
    rest = *next.to;
}

void ttHammer::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    StatefulPart::onTouchDown(touch_position, pivot_point, touchIndex);
    if (state == fire) ReturnFromFire();
}

void ttHammer::strike() {
    if (touchedDown) return;
    soundCtrl->PlaySound(soundFire);
    if (weapon().slideObj->isOnFirePosition()) weapon().firePinObj->Fire();
}

// Only pushes the hammer back, towards smaller angles. With maxAngle.y at -50 and the leg ending
// at 0, a pushedTo of 10 is clamped to 0 and does not move a hammer that stands at -20, while -30
// does. A hammer met in its fall is put on the leg that fits its angle.
void ttHammer::rotateBySlide() {
    const float pushedTo = angleTowards(objPushedBySlidePoint, objSlidePusherPoint->position());
    rest.y = glm::clamp(pushedTo, maxAngle.y, way().current().to->y);
    if (rest.y < object->localEuler().y) {
        SpringRotate(kFrameTime * 2500, rest);
        if (state == fire) ReturnFromFire();
    }
    way().check();
}

void ttHammer::ReturnFromFire() {
    const float y = object->localEuler().y;
    way().take(y <= CockedAngle.y ? cocked : y <= SafetyAngle.y ? safety : fire_back);
}

// ---- Sear ----

void ttSear::onUpdate() {
    const ttHammer& hammer = *weapon().hammerObj;
    const bool isDown = hammer.state == ttHammer::fire_back || hammer.state == ttHammer::fire;
    const Curve& curve = isDown                             ? curveOnHammer1
                         : hammer.state == ttHammer::cocked ? curveOnHammer3
                                                            : curveOnHammer2;
    const float byHammer = curve.at(hammer.getPercent());
    const float byTrigger = curveOnTrigger.at(weapon().triggerObj->getPercent());
    const bool isCutOff =
        weapon().disconnectorObj->isDisconnected || weapon().housingObj->state != ttHousing::attached;
    // The larger turn wins, and a tie goes to the trigger. With 0.2 from the hammer and 0.7 from
    // the trigger the sear stands at 0.7, past kLetsGo; cut off, it goes back to 0.2 and holds.
    state = byTrigger < byHammer || isCutOff ? onHammer : onTrigger;
    setFromToAnglePercentRotation(1, state == onHammer ? byHammer : byTrigger);
}

// Works the sear out anew, as hammer or trigger may have moved since its last update. Asking
// therefore also turns the sear and sets its state, which the hammer's click sounds read.
bool ttSear::isCocked() {
    onUpdate();
    return getFromToAnglePercentRotation(1) < kLetsGo;
}

// ---- Trigger ----

void ttTrigger::describe(Legs& legs) {
    const auto isHousingIn = is(weapon().housingObj, ttHousing::attached);
    legs.leg(blocked).named("blocked").along(BlockedBounds).spring(Spring::toStart(1));
    legs.leg(pushed).named("pushed").along(PushedBounds).spring(Spring::toStart(1));

    legs.go(blocked, pushed).atEnd().when(!is(weapon().hammerObj, ttHammer::safety_locked));
    // Without the housing nothing keeps it in the first stage.
    legs.go(blocked, pushed).when([isHousingIn] { return !isHousingIn(); });
    // The housing is asked for here too; without it the step above would send the trigger straight
    // back to pushed.
    legs.go(pushed, blocked).atStart().when(isHousingIn);
}

void ttTrigger::onUpdate() {
    StatefulPart::onUpdate();
    const Vec3 leaf = TriggerSpringBoneLookFromPoint->position() - triggerSpringBone->position();
    triggerSpringBone->setRotation(lookAlong(leaf, object->parent()->up()));
}

// ---- Disconnector ----

void ttDisconnector::onUpdate() {
    DetailController& pressed = *disconnectorPushPoint;
    const Object* path = pressed.moveBoundsObj;
    const Vec3 pusher = disconnectorPushPointAssist->position();
    const bool isPulled = weapon().triggerObj->state == ttTrigger::pushed;
    // While the trigger is pulled the disconnector can go down but not up: the slide presses it
    // fully down, and when the slide closes again none of these cases applies, so it stays down.
    // Once the trigger has left its second stage it follows the slide's pusher again, and the sear
    // is joined to the trigger as soon as it is at 0.99 or less.
    if (weapon().slideObj->state == ttSlide::detached) {
        pressed.object->setPosition(path->position());
    } else if (isPulled && getLocalRelativePosition(pusher, path->child(0)->position()).x < 0) {
        setInCurrentBoundsPercentPosition(1);
    } else if (!isPulled) {
        pressed.object->setPosition(pusher);
        pressed.keepInBounds();
        setInCurrentBoundsPercentPosition(pressed.getInCurrentBoundsPercentPosition());
    }
    isDisconnected = getInCurrentBoundsPercentPosition() > 0.99f;
}

// ---- Firing pin ----

void ttFirePin::onShot() {
    weapon().slideObj->Fire();
}

void ttFirePin::onUpdate() {
    const int hammer = weapon().hammerObj->state;
    const bool isHammerDown = hammer == ttHammer::fire || hammer == ttHammer::fire_back;
    const Vec3 pusher = FiringPinPusherPoint->position();
    // The pin moves by itself unless a hammer that is down has reached the start of its path; then
    // the hammer decides where it stands.
    if (onFire || !isHammerDown || weapon().slideObj->state == ttSlide::detached ||
        getLocalRelativePosition(pusher, moveBoundsObj->position()).x <= 0) {
        return FiringPin::onUpdate();
    }
    object->setPosition(pusher);
    keepInBounds();
}
