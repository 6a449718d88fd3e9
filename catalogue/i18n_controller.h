// The texts of the interface in the user's language, and the texts about each weapon.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "catalogue/game_start.h"
#include "catalogue/prefs_controller.h"
#include "engine/scene/component.h"

// On an object with a Text: shows an entry of the string table there. In Russian the text stays as the scene
// has it.
class i18nController : public Component {
public:
    FIELD(int, i18nStrIndex, kFrom0);

    enum Language {
        russian,
        english,
        spanish,
        portugese,
        polish,
        german,
        italian,
        french,
        chinese,
        japanese,
        korean,
        turkish,
        arabic,
        hebrew,
        czech,
        afrikaans,
        hungarian
    };

    static inline Language current_lang = english;
    static inline bool isInited = false;

    // The string table of the current language, as long as its file. data/texts/strings.yaml tells what each
    // entry is for, and how to add one.
    static inline std::vector<std::string> i18nStrArray;
    // Entries that the program puts into texts of its own.
    static inline std::string txtVersion;
    static inline std::string achievePlusPoints;
    static inline std::string achievePlusSeconds;
    static inline std::string achieveLocked;
    static inline std::string achieve100Launches;
    static inline std::string achieveIsAds;
    static inline std::string achieveIsShare;
    static inline std::string achieveIsMarket;
    static inline std::string achieveJamedM4A1;
    static inline std::string achieve3Gold;
    static inline std::string notSaved;
    static inline std::string folderRefuses;
    static inline std::string wasDamaged;
    static inline std::array<std::string, 8> WeaponType;  // by PrefsController::WeaponType
    static inline std::string syncStatusLoading;
    static inline std::string syncStatusSaving;
    static inline std::string syncStatusComplete;
    static inline std::string syncStatusError;
    static inline std::string imgMalLoading;
    static inline std::string imgMapLoadingError;

    // That entry of it; "NONE" when it is missing.
    static std::string GetEntry(size_t entry);

    // Choose the language and load its string table: the one that the user has chosen for good, else that of
    // the system; or a given one.
    static void AutoChooseLang();
    static void Russian() { choose(russian); }
    static void English() { choose(english); }
    static void Spanish() { choose(spanish); }
    static void Portugese() { choose(portugese); }
    static void Polish() { choose(polish); }
    static void German() { choose(german); }
    static void French() { choose(french); }
    static void Italian() { choose(italian); }
    static void Chinese() { choose(chinese); }
    static void Japanese() { choose(japanese); }
    static void Korean() { choose(korean); }
    static void Turkish() { choose(turkish); }
    static void Arabic() { choose(arabic); }
    static void Hebrew() { choose(hebrew); }
    static void Czech() { choose(czech); }
    static void Africaans() { choose(afrikaans); }
    static void Hungarian() { choose(hungarian); }

    // The user wants this language, also when the program starts again.
    static void ChooseForGood(Language language);
    // The file of its string table, from the top of the project.
    static std::string tableFile(Language language);
    // What the language calls itself.
    static std::string OwnName(Language language);

    // The code that others know the current language by: "en", "zh".
    static const std::string& languageCode();

    // The longer texts exist in two languages: "ru" and "en".
    static std::string weaponTextLanguage() { return current_lang == russian ? "ru" : "en"; }

    // A line about the weapon: 0 its name, 1 the address of a tutorial video, 2 the name of its drawing.
    // "NONE" when it is missing.
    static std::string GetWeaponPrefs(PrefsController::CurrentWeapon weapon, int index);
    // What to do in a step of one of the two tutorials. Empty in other modes, and when it is missing. Where a
    // line says "[Turn it over, and press|Press]", the second holds while the weapon is turned over.
    static std::string GetWeaponTutors(PrefsController::CurrentWeapon weapon, GameStartMode mode, int index,
                                       bool isTurnedOver = false);
    // What a tutorial says while another part has to be moved before the step goes on. How it is moved is a
    // word of data/texts/first.yaml; where that has none it says so much that it has to be moved.
    static std::string GetTutorDetour(PrefsController::CurrentWeapon weapon, const std::string& part,
                                      const std::string& how);
    // What the drawing of the weapon of that key calls a part that bears that name in its scene.
    static std::string GetPartName(const std::string& weapon, const std::string& part,
                                   const std::string& language = weaponTextLanguage());
    // The page about the weapon, with markup.
    static std::string GetWeaponInfo(PrefsController::CurrentWeapon weapon);

    void Refresh();
    void check(const Complaint& report) override;
    void created() override { Refresh(); }  // so the first picture of a text that comes later is right, too
    void sceneStart() override { Refresh(); }

private:
    static void choose(Language language);
    static void Init();
};
