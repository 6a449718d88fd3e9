/*
 * Shows the picture or weapon page that suits the current language; call Refresh after a change,
 * for i18nImage only once sceneStart has found its view.
 */
#include "catalogue/i18n_components.h"

#include "catalogue/i18n_controller.h"
#include "engine/ui/picture_view.h"
#include "engine/ui/text.h"

COMPONENT(i18nImage);
COMPONENT(i18nWeaponInfo);

void i18nImage::sceneStart() {
    image = object->get<PictureView>();
    Refresh();
}

void i18nImage::Refresh() {
    image->picture = i18nController::current_lang == i18nController::english ? image_en : image_ru;
}

void i18nWeaponInfo::Refresh() {
    object->get<Text>()->text = i18nController::GetWeaponInfo(PrefsController::currentWeapon);
}
