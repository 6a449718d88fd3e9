/*
 * Decides when the pistol fires and how the shot looks and sounds. The trigger's draw carries the
 * hammer back through drawnAngle, and the hammer's CockedState in turn sets where the trigger
 * rests. The safety limits the travel of both. A trigger pulled while the slide is out of battery
 * is disconnected until it is eased.
 */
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
    flash.flashType = isSilenced ? FlameEmmiter::Silencer
                      : isInTube ? FlameEmmiter::Muzzle
                                 : FlameEmmiter::Default;
    flash.SetAudioVolume(getLoudPercent());
    FeedingEmmiter::Fire();
    weapon().silencerObj->DetachByFire();
}

float pbBulletEmmiter::getLoudPercent() const {
    const pbSleeve& mesh = *weapon().gasTubeFilterObj;
    const bool isBare = weapon().silencerObj->AttachedPhase != pbBayonet::locked &&
                        weapon().gasTubeObj->AttachedPhase != pbBayonet::locked;
    if (!isBare || mesh.AttachedPhase == DetailDetachable::loose) return 1;
    // Half drawn off it dampens nothing any more.
    const float drawn = mesh.getInCurrentBoundsPercentPosition(mesh.AttachedBounds);
    // With filteredVolume at 0.3, a mesh fully in gives 0.3, one drawn a quarter off 0.3 + 0.7 *
    // 0.5 = 0.65, and from half on 1.
    return glm::mix(filteredVolume, 1.0f, clamp01(2 * drawn));
}

// ---- Hammer ----

void pbHammer::afterOnStart() {
    // Both notches share this, so at full draw of a connected trigger neither holds. A
    // disconnected trigger does not release, so the sear can hold the hammer while the finger
    // still pulls.
    const auto isEngaged = [this] {
        return weapon().safetyObj->state == pbSafety::off && !weapon().triggerObj->isReleasing();
    };
    notches = {{&drawnAngle, isEngaged, nullptr}, {&CockedAngle, isEngaged, soundCock}};
}

void pbHammer::afterOnUpdate() {
    constexpr float kShortOfSear = 2;  // degrees: the trigger lets it go just before
    const float whole = CockedAngle.y - kShortOfSear - fromAngle.y;
    // Written before the base update, because notches points at it. With fromAngle.y at 0 and
    // CockedAngle.y at 60 the whole is 58, and half a draw gives 29.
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

const Clip* pbHammer::missSound() const {
    return weapon().safetyObj->state == pbSafety::on ? soundDecock : soundMisFire;
}

// ---- Trigger ----

float pbTrigger::getDrawPercent() const {
    constexpr float kRelease = 0.9f;
    // A triggeredPercent of 0.45 gives 0.5. From 0.9 on the result is exactly 1, which the == 1
    // tests rely on.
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
    const bool isPulled = getDrawPercent() == 1;
    if (!weapon().slideObj->isOnFirePosition()) {
        isDisconnected |= isPulled;
    } else if (isDisconnected && !isPulled) {
        isDisconnected = false;
        soundCtrl->PlaySound(soundConnect);
    }
    constexpr float kAtRest = 0.02f;
    // Tested before isSpent is renewed, so it sounds once: a pull to 0.95 sets isSpent, 0.5 keeps
    // it, 0.01 sounds and clears it.
    if (isSpent && triggeredPercent < kAtRest) soundCtrl->PlaySound(soundOnDoubleAction);
    isSpent = isPulled || (isSpent && triggeredPercent >= kAtRest);
    rodObj->LookToPointRotate(rodLookTo->position());
}

// ---- Safety ----

void pbSafety::describe(Legs& legs) {
    restAt(legs, {{off, "off", &offAngle}, {on, "on", &onAngle}});
}
