/*
 * Slides and fades a panel in by its age since ShowPanel, and hides it at once when told to or
 * when its time is up.
 */
#include "shell/menu/gui_panel_ani_ctrl.h"

#include "engine/scene/scene.h"
#include "engine/ui/rect.h"

COMPONENT(GUIPanelAniCtrl);

namespace {

constexpr float kComing = 0.2f;  // seconds

}  // namespace

GUIPanelAniCtrl::GUIPanelAniCtrl() {
    offer("ShowPanel", &GUIPanelAniCtrl::ShowPanel);
    offer("HidePanel", &GUIPanelAniCtrl::HidePanel);
}

void GUIPanelAniCtrl::created() {
    home = object->localPosition();
}

// Squaring makes the slide slow down towards the end: after 0.1 s left is 0.5, so a quarter of the
// offset remains at half opacity.
void GUIPanelAniCtrl::place() {
    const float left = 1 - clamp01(age / kComing);
    object->setLocalPosition(home + Vec3(slidesFrom * (left * left), 0));
    if (Rect* rect = object->get<Rect>()) rect->opacity = 1 - left;
}

void GUIPanelAniCtrl::ShowPanel() {
    object->setActive(true);
    age = 0;
    place();
}

void GUIPanelAniCtrl::HidePanel() {
    object->setActive(false);
}

void GUIPanelAniCtrl::frameUpdate() {
    age += kFrameTime;
    place();
    if (staysFor > 0 && age > staysFor) HidePanel();
}
