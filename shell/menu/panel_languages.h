// The list of languages in the main menu: each by its own name.
#pragma once

#include "catalogue/i18n_controller.h"
#include "engine/ui/text.h"

class LanguageChooseBtn : public Component {
public:
    FIELD(Text*, txtName);
    FIELD(Object*, selectionObj);  // marks the current one

    LanguageChooseBtn();

    void showLanguage(i18nController::Language itsLanguage);
    // The menu opens anew in that language.
    void choose();

private:
    i18nController::Language language{};
};

class PanelLanguages : public Component {
public:
    FIELD(LanguageChooseBtn*, btnTemplate);

    void sceneStart() override;
};
