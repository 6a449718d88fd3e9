/*
 * Flies one bullet object along its bounds for each shot and measures the rate of fire. Fire puts
 * it at the start and counts the shot; onUpdate moves it, sets off the flash once when it passes
 * the muzzle, and hides it near the end of its way.
 */
#include "core/firing/bullet_fired.h"

#include <algorithm>

#include "core/firing/rate_of_fire_ctrl.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(BulletFired);

namespace {

constexpr float kWayFlown = 0.99f;
constexpr float kBurstPause = 2;  // seconds without a shot end a burst

}  // namespace

void BulletFired::onStart() {
    DetailController::onStart();
    onFire = onFlame = isBulletOutTheBarrel = false;
    object->setActive(false);
}

void BulletFired::onAllDetach() {
    DetailController::onAllDetach();
    FireCount = 0;
}

void BulletFired::onAllAttach() {
    FireCount = 0;
}

void BulletFired::Fire(float VeloMlt) {
    VeloMltp = VeloMlt;
    object->setActive(true);
    onFire = true;
    onFlame = false;
    isBulletOutTheBarrel = false;
    object->setPosition(moveBoundsObj->position());
    object->setLocalEuler(fromAngle);
    ++FireCount;
    CalculateRateOfFire();
    // Passes the count before this shot, so the first one reports 0, which is unfired.
    reached(FireCount - 1);
}

void BulletFired::onUpdate() {
    if (!onFire) return;
    if (getInCurrentBoundsPercentPosition() >= kWayFlown) {
        onFire = false;
        object->setActive(false);
        return;
    }
    springMove(object->forward() * kFrameTime * game->TimeScale * VeloMltp, toAngle);
    if (!onFlame && getLocalRelativePosition(object->position(), flamePosition->position()).z > 0) {
        onFlame = true;
        FlameEmmiterObj->Fire();
        isBulletOutTheBarrel = true;
    }
}

void BulletFired::CalculateRateOfFire() {
    const float now = object->scene().time();
    const float interval = now - prevFireTime;
    prevFireTime = now;
    // The first shot ends up here too, as prevFireTime starts at the lowest float. No rate is
    // reported until a second shot follows.
    if (interval > kBurstPause) {
        sumRateOfFire = 0;
        burstCount = 1;
        return;
    }
    sumRateOfFire += 60 / interval;
    // Averages the rates of the intervals: shots at 0, 0.1 and 0.3 s give 600 and 300, so 450.
    AverageRateOfFire = sumRateOfFire / static_cast<float>(std::max(burstCount, 1));
    ++burstCount;
    // Two shots in one step give an endless rate, which no whole number holds.
    RateOfFireCtrl::OnFire(now, static_cast<int>(std::min(AverageRateOfFire, 1e6f)));
}
