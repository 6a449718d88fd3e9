/*
 * Fills the list with a button for each language, and a press on one switches to that language and
 * opens the menu scene again.
 */
#include "shell/menu/panel_languages.h"

#include "catalogue/achievements_ctrl.h"
#include "engine/scene/scene.h"
#include "engine/scene/scenes.h"
#include "shell/menu/main_menu_ctrl.h"

COMPONENT(LanguageChooseBtn);
COMPONENT(PanelLanguages);

LanguageChooseBtn::LanguageChooseBtn() {
    offer("choose", &LanguageChooseBtn::choose);
}

void LanguageChooseBtn::showLanguage(i18nController::Language itsLanguage) {
    language = itsLanguage;
    txtName->text = i18nController::OwnName(language);
    selectionObj->setActive(language == i18nController::current_lang);
}

void LanguageChooseBtn::choose() {
    i18nController::ChooseForGood(language);
    AchievementsCtrl::Init();
    // Set before the scene opens, and static, so it does not depend on the menu object of the
    // present scene.
    MainMenuCtrl::staysOnSettings = true;
    openScene("mainMenu");
}

void PanelLanguages::sceneStart() {
    // Counts through the enumerators, so those from russian to hungarian must have consecutive
    // values.
    for (int language = i18nController::russian; language <= i18nController::hungarian; ++language) {
        Object* made = object->scene().copy(*btnTemplate->object, object);
        made->get<LanguageChooseBtn>()->showLanguage(static_cast<i18nController::Language>(language));
    }
    btnTemplate->object->setActive(false);
}
