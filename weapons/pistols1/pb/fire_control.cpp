#include "weapons/pistols1/pb/fire_control.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/pb/game.h"

COMPONENT(pbBulletEmmiter);
COMPONENT(pbHammer);
COMPONENT(pbTrigger);
COMPONENT(pbSafety);

// ---- Cartridge ----

void pbBulletEmmiter::Fire() {
    FlameEmmiter& flash = *BulletFiredObj->FlameEmmiterObj;
    const bool isSilenced = weapon().silencerObj->AttachedPhase == pbBayonet::locked;
    const bool isInTube = weapon().gasTubeObj->AttachedPhase == pbBayonet::locked;
    const bool isFiltered = weapon().gasTubeFilterObj->AttachedPhase != DetailDetachable::loose;
    flash.flashType = isSilenced ? FlameEmmiter::Silencer
                      : isInTube ? FlameEmmiter::Muzzle
                                 : FlameEmmiter::Default;
    flash.SetAudioVolume(isSilenced || isInTube || !isFiltered ? 1 : filteredVolume);
    FeedingEmmiter::Fire();
    weapon().silencerObj->DetachByFire();
}

void pbBulletEmmiter::Emmit() {
    FeedingEmmiter::Emmit();
}

// ---- Hammer ----

void pbHammer::afterOnStart() {
    const auto isEngaged = [this] {
        return weapon().safetyObj->state == pbSafety::off && !weapon().triggerObj->isReleasing();
    };
    notches = {{&drawnAngle, isEngaged, nullptr}, {&CockedAngle, isEngaged, soundCock}};
}

void pbHammer::afterOnUpdate() {
    constexpr float kShortOfSear = 2;  // degrees: the trigger lets it go just before
    const float whole = CockedAngle.y - kShortOfSear - fromAngle.y;
    drawnAngle = fromAngle + Vec3(0, whole * weapon().triggerObj->getDrawPercent(), 0);
    NotchedHammer::afterOnUpdate();
    searObj->SpringRotate(360 * kFrameTime, CockedState == onSear ? searObj->fromAngle : searObj->toAngle);
    springObj->setFromToAnglePercentRotation(getFromToAnglePercentRotation(1));
}

Vec3 pbHammer::limitAngle() const {
    return weapon().safetyObj->state == pbSafety::on ? SafetyAngle : toAngle;
}

bool pbHammer::canFire() const {
    return weapon().safetyObj->state == pbSafety::off && NotchedHammer::canFire();
}

// ---- Trigger ----

float pbTrigger::getDrawPercent() const {
    constexpr float kRelease = 0.9f;
    return std::min(triggeredPercent / kRelease, 1.0f);
}

Vec3 pbTrigger::restAngle() const {
    return weapon().hammerObj->CockedState == pbHammer::onSear ? onCockedAngle : toAngle;
}

Vec3 pbTrigger::limitAngle() const {
    return weapon().safetyObj->state == pbSafety::on ? safetyAngle : fromAngle;
}

void pbTrigger::afterOnUpdate() {
    Trigger::afterOnUpdate();
    if (!weapon().slideObj->isOnFirePosition()) {
        isDisconnected = true;
    } else if (getDrawPercent() < 1) {
        isDisconnected = false;
    }
    rodObj->LookToPointRotate(rodLookTo->position());
}

// ---- Safety ----

void pbSafety::describe(Legs& legs) {
    restAt(legs, {{off, "off", &offAngle}, {on, "on", &onAngle}});
}
