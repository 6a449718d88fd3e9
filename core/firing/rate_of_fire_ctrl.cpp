/*
 * Keeps the rate and the time of the last shot in statics, which a shot sets without knowing the
 * display. The number is shown while that shot is less than two seconds old and the setting allows
 * it.
 */
#include "core/firing/rate_of_fire_ctrl.h"

#include <algorithm>

#include "catalogue/prefs_controller.h"
#include "engine/scene/scene.h"

COMPONENT(RateOfFireCtrl);

namespace {

constexpr float kShownFor = 2;  // seconds

}  // namespace

void RateOfFireCtrl::OnFire(float lastFireTime, int rate_of_fire) {
    RateOfFire = std::min(rate_of_fire, MAX_RATE);
    LastFireTime = lastFireTime;
}

// Ten seconds back is longer than kShownFor, so the display starts hidden.
void RateOfFireCtrl::sceneStart() {
    objContainer->setActive(false);
    // The last shot was in another scene, by another clock.
    LastFireTime = object->scene().time() - 10;
}

void RateOfFireCtrl::physicsUpdate() {
    const bool isRecent = object->scene().time() - LastFireTime < kShownFor;
    objContainer->setActive(PrefsController::showRateOfFire && isRecent);
    if (objContainer->activeSelf()) txtRateOfFire->text = std::to_string(RateOfFire);
}
