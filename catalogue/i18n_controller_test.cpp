/*
 * Checks how the language is chosen, how components in a scene show it, and which texts about
 * weapons and parts come out. The tests read the project's real text files, so a changed wording
 * there can fail them. Language and loaded strings are static and outlive a test; each test
 * therefore chooses its own language before it looks at any text.
 */
#include "catalogue/i18n_controller.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "catalogue/i18n_components.h"
#include "engine/scene/scene.h"
#include "engine/store/store.h"
#include "engine/ui/picture_view.h"
#include "engine/ui/text.h"

using I18n = i18nController;

// "nl" has no table and gives English. "ast" must not be taken for Spanish because of its region
// "ES", and of "de:en" the first counts, even against a French LANG.
TEST(Languages, SystemLanguageChooses) {
    const struct {
        const char *language, *lang;
        I18n::Language chosen;
    } cases[] = {
        {"", "ru_RU.UTF-8", I18n::russian},
        {"", "uk_UA.UTF-8", I18n::russian},
        {"", "zh_TW", I18n::chinese},
        {"", "he_IL.UTF-8", I18n::hebrew},
        {"", "cs", I18n::czech},
        {"", "nl_NL.UTF-8", I18n::english},
        {"", "C.UTF-8", I18n::english},
        {"", "", I18n::english},
        {"de:en", "fr_FR.UTF-8", I18n::german},
        {"pt_BR:pt", "C.UTF-8", I18n::portugese},
        {"", "ast_ES.UTF-8", I18n::english},
    };
    // An empty store, so that no earlier choice outweighs the environment.
    openPreferences(":memory:");
    ::unsetenv("LC_ALL");
    ::unsetenv("LC_MESSAGES");
    for (const auto& [language, lang, chosen] : cases) {
        ::setenv("LANGUAGE", language, 1);
        ::setenv("LANG", lang, 1);
        I18n::AutoChooseLang();
        EXPECT_EQ(I18n::current_lang, chosen) << language << " " << lang;
    }
    ::setenv("LC_ALL", "hu_HU.UTF-8", 1);
    // LANGUAGE is still set but empty after the last case, so it is skipped and LC_ALL decides.
    I18n::AutoChooseLang();
    EXPECT_EQ(I18n::current_lang, I18n::hungarian);
    I18n::ChooseForGood(I18n::japanese);
    // English() changes the language without storing it, so the next automatic choice returns to
    // Japanese, in spite of the Hungarian LC_ALL.
    I18n::English();
    I18n::AutoChooseLang();
    EXPECT_EQ(I18n::current_lang, I18n::japanese) << "the user has chosen";
    ::unsetenv("LC_ALL");
    // Forgets the stored Japanese, which would otherwise reach later tests.
    openPreferences(":memory:");
}

TEST(Languages, SceneShowsTheLanguage) {
    Scene scene;
    Object* label = scene.create("label");
    Text* text = label->add<Text>();
    label->add<I18n>()->i18nStrIndex = 10;
    Object* flag = scene.create("flag");
    // Compared by address alone, so they need no content.
    const Picture russian, english;
    PictureView* view = flag->add<PictureView>();
    auto* image = flag->add<i18nImage>();
    image->image_ru = &russian;
    image->image_en = &english;

    I18n::Russian();
    text->text = "Из сцены";
    // Runs sceneStart, where the image finds its view. In Russian the label keeps the text set
    // above.
    scene.step();
    EXPECT_EQ(text->text, "Из сцены");
    EXPECT_EQ(view->picture, &russian);

    I18n::English();
    // The scene has started already, so each component has to be refreshed by hand.
    label->get<I18n>()->Refresh();
    image->Refresh();
    EXPECT_EQ(text->text, I18n::GetEntry(10));
    EXPECT_EQ(view->picture, &english);

    I18n::Spanish();
    image->Refresh();
    // Any language but English gets image_ru, so Spanish shows the same picture as Russian.
    EXPECT_EQ(view->picture, &russian);

    std::string told;
    const auto report = [&told](const std::string& what) { told += what; };
    label->get<I18n>()->check(report);
    EXPECT_EQ(told, "");
    // Entries count from 0, so the size is the first index beyond the end.
    label->get<I18n>()->i18nStrIndex = static_cast<int>(I18n::i18nStrArray.size());
    label->get<I18n>()->check(report);
    EXPECT_NE(told.find(I18n::tableFile(I18n::spanish)), std::string::npos) << told;
}

TEST(Languages, APartIsNamedForOneWeaponOrForAll) {
    I18n::German();
    // German takes the English part names, and one name can mean different things: "frame" is the
    // receiver of ak but the frame of pm.
    EXPECT_EQ(I18n::GetPartName("ak", "frame"), "Receiver");
    EXPECT_EQ(I18n::GetPartName("pm", "frame"), "Frame");
    EXPECT_EQ(I18n::GetPartName("pm", "magazineCatch"), "Magazine catch");
    // The number falls away, as all rounds share one name.
    EXPECT_EQ(I18n::GetPartName("nagant", "round7"), "Cartridge");
    I18n::Russian();
    EXPECT_EQ(I18n::GetPartName("ak", "frame"), "Ствольная коробка");
    EXPECT_EQ(I18n::GetPartName("pm", "frame"), "Рамка");
}

TEST(Languages, WeaponTextsAreRussianOrEnglish) {
    I18n::German();
    EXPECT_EQ(I18n::GetWeaponPrefs(PrefsController::pm, 0), "Makarov PM");
    // The string table is German, although the longer texts fall back to English.
    EXPECT_EQ(I18n::WeaponType[PrefsController::pistol], "Pistolen");
    I18n::Russian();
    EXPECT_EQ(I18n::GetWeaponPrefs(PrefsController::pm, 0), "ПМ");
    // Past the end a weapon line gives "NONE", whereas a tutorial line gives an empty text.
    EXPECT_EQ(I18n::GetWeaponPrefs(PrefsController::pm, 5), "NONE");
    EXPECT_EQ(I18n::GetWeaponTutors(PrefsController::pm, GameStartMode::firing, 0), "");
    EXPECT_EQ(I18n::GetWeaponTutors(PrefsController::pm, GameStartMode::tutorial_attach, 100), "");
    I18n::English();
    EXPECT_EQ(I18n::GetTutorDetour(PrefsController::mg42, "feedTray", "lifted"), "First open: Feed tray");
    EXPECT_EQ(I18n::GetTutorDetour(PrefsController::mg42, "feedTray", "sideways"),
              "First move as the ghost shows: Feed tray");
    EXPECT_EQ(I18n::GetTutorDetour(PrefsController::uzi, "bolt", "home"),
              "First push all the way home: Bolt");
    // The same "home" as for the bolt above but another sentence, which takes an entry for the
    // part itself.
    EXPECT_EQ(I18n::GetTutorDetour(PrefsController::an94, "safety", "home"), "First release: Safety");
}
