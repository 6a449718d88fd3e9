/*
 * A shot takes its flash and its volume from what is locked round the barrel, then tells the
 * silencer of the shot and runs the inherited firing.
 */
#include "weapons/pb/cartridge.h"

#include "engine/scene/scene.h"
#include "weapons/pb/game.h"

COMPONENT(pbBulletEmmiter);

void pbBulletEmmiter::Fire() {
    FlameEmmiter& flash = *BulletFiredObj->FlameEmmiterObj;
    const bool isSilenced = weapon().silencerObj->AttachedPhase == TurnedPart::locked;
    const bool isInTube = weapon().gasTubeObj->AttachedPhase == TurnedPart::locked;
    flash.flashType = isSilenced ? FlameEmmiter::Silencer
                      : isInTube ? FlameEmmiter::Muzzle
                                 : FlameEmmiter::Default;
    flash.SetAudioVolume(getLoudPercent());
    weapon().silencerObj->DetachByFire();
    FeedingEmmiter::Fire();
}

float pbBulletEmmiter::getLoudPercent() const {
    const RailPart& mesh = *weapon().gasTubeFilterObj;
    const bool isBare = weapon().silencerObj->AttachedPhase != TurnedPart::locked &&
                        weapon().gasTubeObj->AttachedPhase != TurnedPart::locked;
    // A locked silencer or gas tube also gives 1: the mesh counts only on a bare barrel.
    if (!isBare || mesh.isOff()) return 1;
    // Half drawn off it dampens nothing any more.
    const float drawn = mesh.getInCurrentBoundsPercentPosition(mesh.AttachedBounds);
    // With filteredVolume at 0.3, a mesh drawn a quarter off gives mix(0.3, 1, 0.5) = 0.65.
    return glm::mix(filteredVolume, 1.0f, clamp01(2 * drawn));
}
