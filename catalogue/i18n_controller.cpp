/*
 * Chooses the language of the interface, loads its string table and looks up the texts about
 * weapons, parts and tutorial steps. Each choice goes through choose(), which sets current_lang
 * and has Init() refill the shared static strings; components show the change after their
 * Refresh(). GetEntry and the weapon texts call AutoChooseLang() first if nothing is loaded yet.
 * Weapon texts are read from their files at each call, while the two YAML files are read once and
 * kept for all languages.
 */
#include "catalogue/i18n_controller.h"

#include <yaml-cpp/yaml.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <cstring>
#include <map>
#include <regex>
#include <sstream>

#include "engine/base/files.h"
#include "engine/store/store.h"
#include "engine/ui/text.h"

COMPONENT(i18nController);

namespace {

// By i18nController::Language: the program's own code for the language, and the system languages that choose
// it. The first of these is the language itself.
const struct {
    // Names the file of the string table, and can differ from the system's code: "ch" here, "zh"
    // there.
    const char* table;
    // The first one is what languageCode() returns and ChooseForGood() stores, and
    // AutoChooseLang() looks for it here again. The rows must stand in the order of the enum,
    // because a row's index is taken as the Language.
    std::vector<std::string> system;
} kLanguages[] = {
    {"ru", {"ru", "be", "uk"}},
    {"en", {"en"}},
    {"es", {"es"}},
    {"pt", {"pt"}},
    {"pl", {"pl"}},
    {"de", {"de"}},
    {"it", {"it"}},
    {"fr", {"fr"}},
    {"ch", {"zh"}},
    {"ja", {"ja"}},
    {"ko", {"ko"}},
    {"tr", {"tr"}},
    {"ar", {"ar"}},
    {"iw", {"he", "iw"}},
    {"cz", {"cs"}},
    {"af", {"af"}},
    {"hu", {"hu"}},
};

// Init() copies the entry of that number into the text beside it, at each change of language. The
// rows are const, but the strings behind their references are not. A new named text needs a row
// here, or it stays empty.
const struct {
    size_t entry;
    std::string& text;
} kNamedEntries[] = {
    {40, i18nController::folderRefuses},
    {50, i18nController::WeaponType[PrefsController::mg]},
    {51, i18nController::WeaponType[PrefsController::ar]},
    {52, i18nController::WeaponType[PrefsController::smg]},
    {53, i18nController::WeaponType[PrefsController::rifle]},
    {54, i18nController::WeaponType[PrefsController::shotgun]},
    {55, i18nController::WeaponType[PrefsController::pistol]},
    {56, i18nController::WeaponType[PrefsController::revolver]},
    {57, i18nController::WeaponType[PrefsController::launcher]},
    {76, i18nController::syncStatusLoading},
    {77, i18nController::syncStatusSaving},
    {78, i18nController::syncStatusComplete},
    {79, i18nController::syncStatusError},
    {80, i18nController::imgMalLoading},
    {81, i18nController::imgMapLoadingError},
    {82, i18nController::txtVersion},
    {83, i18nController::achievePlusPoints},
    {84, i18nController::achievePlusSeconds},
    {85, i18nController::achieveLocked},
    {86, i18nController::achieveIsShare},
    {87, i18nController::achieveIsMarket},
    {88, i18nController::achieve100Launches},
    {89, i18nController::achieveIsAds},
    {90, i18nController::achieveJamedM4A1},
    {94, i18nController::wasDamaged},
    {98, i18nController::achieve3Gold},
    {100, i18nController::notSaved},
};

constexpr const char* kMissing = "NONE";
constexpr int kOwnName = 16;                 // entry of the string table
constexpr const char* kChosen = "language";  // key of what the user has chosen

// The language that the environment asks for: "pt" for "pt_BR.UTF-8".
std::string systemLanguage() {
    // The first variable that is set and not empty wins, so LANGUAGE goes before LC_ALL, and that
    // before LANG.
    for (const char* name : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        // Cuts off region, encoding and variant, and all but the first of a list: "nl:de" gives
        // "nl", which has no row and so ends in English.
        if (value && *value) return {value, std::strcspn(value, "_.@:")};
    }
    return {};
}

// Texts have paths such as "WeaponInfos\ru\pm". One that is missing is empty.
std::string loadText(std::string path) {
    std::ranges::replace(path, '\\', '/');
    return readFile(programFile("data/texts/" + path + ".txt")).value_or("");
}

std::string stringTable(i18nController::Language language) {
    return readFile(programFile(i18nController::tableFile(language))).value_or("");
}

std::string withReplaced(std::string text, std::string_view what, std::string_view by) {
    // The search goes on behind the inserted text, so a `by` that contains `what` is not replaced
    // again. `what` must not be empty, as that would be found without end.
    for (size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + by.size()))
        text.replace(at, what.size(), by);
    return text;
}

std::string weaponText(const std::string& folder, const std::string& part,
                       PrefsController::CurrentWeapon weapon) {
    // The folder depends on current_lang, so the language must be settled before the path is
    // built.
    if (!i18nController::isInited) i18nController::AutoChooseLang();
    // `part` is empty or brings its own backslash: "WeaponTutors", "\a" and pm give
    // "WeaponTutors\en\a\pm". The weapon must have a name, since nameOf gives null otherwise.
    return loadText(folder + '\\' + i18nController::weaponTextLanguage() + part + '\\' +
                    PrefsController::nameOf(weapon));
}

std::string lineOf(const std::string& text, int index, const std::string& otherwise) {
    std::istringstream lines(text);
    std::string line;
    for (int i = 0; std::getline(lines, line); ++i) {
        // An empty line counts and is returned as it is; `otherwise` is just for an index past the
        // end or below 0.
        if (i == index) return line;
    }
    return otherwise;
}

}  // namespace

void i18nController::AutoChooseLang() {
    const std::string chosen = preferences().getText(kChosen);
    const std::string wanted = chosen.empty() ? systemLanguage() : chosen;
    // "uk" is found in row 0 and gives russian. A code without a row, or an empty one, gives the
    // end of the array and so English.
    const auto* found = std::ranges::find_if(
        kLanguages, [&](const auto& language) { return std::ranges::count(language.system, wanted) > 0; });
    choose(found == std::end(kLanguages) ? english : static_cast<Language>(found - kLanguages));
}

void i18nController::choose(Language language) {
    current_lang = language;
    Init();
}

void i18nController::ChooseForGood(Language language) {
    choose(language);
    // Comes after choose(), because languageCode() goes by current_lang. For chinese it stores
    // "zh", which from then on outweighs the environment.
    preferences().setText(kChosen, languageCode());
}

std::string i18nController::tableFile(Language language) {
    return std::string("data/texts/i18nStrings/") + kLanguages[language].table + ".txt";
}

std::string i18nController::OwnName(Language language) {
    // Reads the file of that language directly, so the loaded table and current_lang stay as they
    // are.
    return lineOf(stringTable(language), kOwnName, kMissing);
}

void i18nController::Init() {
    i18nStrArray.clear();
    // The number of a line is the number of its entry, so empty lines must be kept. The two
    // characters "\n" in a line become a line break, and carriage returns go.
    std::istringstream lines(stringTable(current_lang));
    for (std::string line; std::getline(lines, line);)
        i18nStrArray.push_back(withReplaced(withReplaced(line, "\\n", "\n"), "\r", ""));
    // Must be set before the loop below: GetEntry would otherwise call AutoChooseLang(), which
    // leads back here without end.
    isInited = true;
    for (const auto& [entry, text] : kNamedEntries)
        text = GetEntry(entry);
    setTextLanguage(languageCode());
}

std::string i18nController::GetEntry(size_t entry) {
    if (!isInited) AutoChooseLang();
    return entry < i18nStrArray.size() ? i18nStrArray[entry] : kMissing;
}

const std::string& i18nController::languageCode() {
    return kLanguages[current_lang].system.front();
}

std::string i18nController::GetWeaponPrefs(PrefsController::CurrentWeapon weapon, int index) {
    return withReplaced(lineOf(weaponText("WeaponPrefs", "", weapon), index, kMissing), "\r", "");
}

std::string i18nController::GetWeaponTutors(PrefsController::CurrentWeapon weapon, GameStartMode mode,
                                            int index, bool isTurnedOver) {
    // Matches "[first|second]"; $1 is the text before the bar and $2 the one after it. Static, so
    // that the pattern is compiled once.
    static const std::regex kEither(R"(\[([^|\]]*)\|([^\]]*)\])");
    const bool attaches = mode == GameStartMode::tutorial_attach;
    // Other modes leave before a file is read.
    if (!attaches && mode != GameStartMode::tutorial_detach) return "";
    const std::string line = lineOf(weaponText("WeaponTutors", attaches ? "\\a" : "\\d", weapon), index, "");
    return withReplaced(std::regex_replace(line, kEither, isTurnedOver ? "$2" : "$1"), "\\n", "\n");
}

// By the words before them; "open, opened" are two.
using TextsByWord = std::map<std::string, std::string>;

// Those of that file, by language.
static std::map<std::string, TextsByWord> textsIn(const std::string& file) {
    std::map<std::string, TextsByWord> texts;
    // Unlike the plain texts, a YAML file that is missing or malformed makes LoadFile throw.
    for (const auto& language : YAML::LoadFile(programFile("data/texts/" + file))) {
        for (const auto& entry : language.second) {
            // Without its comma "open, opened" splits into two keys with the same text. If a word
            // occurs twice in one language, the later text holds.
            std::istringstream words(withReplaced(entry.first.Scalar(), ",", ""));
            for (std::string word; words >> word;)
                texts[language.first.Scalar()][word] = entry.second.Scalar();
        }
    }
    return texts;
}

static const TextsByWord& detourTexts() {
    // Holds all languages, so a change of language needs no new reading, just another lookup.
    static const auto texts = textsIn("first.yaml");
    return texts.at(i18nController::weaponTextLanguage());
}

std::string i18nController::GetTutorDetour(PrefsController::CurrentWeapon weapon, const std::string& part,
                                           const std::string& how) {
    const TextsByWord& texts = detourTexts();
    // An entry for this very part, such as "safety.home", goes before the general "home".
    const auto own = texts.find(part + '.' + how);
    const auto known = own != texts.end() ? own : texts.find(how);
    // Each language needs the entry "otherwise", since at() throws when it is reached and missing.
    return withReplaced(known != texts.end() ? known->second : texts.at("otherwise"), "{part}",
                        GetPartName(PrefsController::nameOf(weapon), part));
}

std::string i18nController::GetPartName(const std::string& weapon, const std::string& part,
                                        const std::string& language) {
    static const auto names = textsIn("partNames.yaml");
    const TextsByWord& known = names.at(language);
    // Of several that are alike each has a number.
    const std::string kind = part.substr(0, part.find_last_not_of("0123456789") + 1);
    // From the most particular name to the most general: for round7 of nagant these are
    // "nagant.round7", "round7", "nagant.round" and "round".
    for (const std::string& name : {weapon + '.' + part, part, weapon + '.' + kind, kind}) {
        if (const auto found = known.find(name); found != known.end()) return found->second;
    }
    // With no entry the name itself is taken apart at its capitals: "magazineCatch" becomes
    // "magazine catch", then "Magazine catch".
    std::string title;
    for (const char letter : kind) {
        if (std::isupper(static_cast<unsigned char>(letter))) title += ' ';
        title += static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    }
    title[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(title[0])));
    return title;
}

std::string i18nController::GetWeaponInfo(PrefsController::CurrentWeapon weapon) {
    std::string page = weaponText("WeaponInfos", "", weapon);
    // Takes off one line break at the end; further ones stay.
    if (page.ends_with('\n')) page.pop_back();
    return page;
}

void i18nController::check(const Complaint& report) {
    if (!isInited) AutoChooseLang();
    // The cast turns a negative index into a huge number, so that is reported too.
    if (static_cast<size_t>(i18nStrIndex) >= i18nStrArray.size())
        report("i18nStrIndex " + std::to_string(i18nStrIndex) + " is beyond the end of " +
               tableFile(current_lang));
}

void i18nController::Refresh() {
    if (!isInited) AutoChooseLang();
    // In Russian nothing is written, so a text that another language has replaced stays replaced.
    if (Text* text = object->get<Text>(); text && current_lang != russian)
        text->text = GetEntry(static_cast<size_t>(i18nStrIndex));
}
