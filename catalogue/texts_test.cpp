// Looks through the texts themselves for what is missing or was left in another language.
#include <glib.h>
#include <gtest/gtest.h>
#include <yaml-cpp/yaml.h>

#include <algorithm>
#include <set>

#include "catalogue/i18n_controller.h"
#include "engine/base/files.h"

namespace fs = std::filesystem;
using I18n = i18nController;

namespace {

// One language, with the way to switch to it and the letters its texts may use. If scripts are
// given, they alone decide, and a to z are strange; if there are none, a to z and the listed
// letters are allowed.
struct Writing {
    const char* name;
    // Changes the current language for the whole program. The tests also compare this pointer to
    // recognise a language.
    void (*choose)();
    std::vector<GUnicodeScript> scripts;  // any letter of these
    std::u32string letters;               // or these, and a to z
};

// A language that has no row here is not checked by the tests that go through this table. The
// letters are given in lower case only, because strangeLetters lowers each letter before it looks
// them up.
const Writing kWritings[] = {
    {"Russian", I18n::Russian, {G_UNICODE_SCRIPT_CYRILLIC}, U""},
    {"English", I18n::English, {}, U""},
    {"Spanish", I18n::Spanish, {}, U"áéíñóúü"},
    {"Portuguese", I18n::Portugese, {}, U"áâãàçéêíóôõú"},
    {"Polish", I18n::Polish, {}, U"ąćęłńóśźż"},
    {"German", I18n::German, {}, U"äöüß"},
    {"Italian", I18n::Italian, {}, U"àèéìòù"},
    {"French", I18n::French, {}, U"àâæçéèêëîïôœùûüÿ"},
    {"Chinese", I18n::Chinese, {G_UNICODE_SCRIPT_HAN}, U""},
    {"Japanese",
     I18n::Japanese,
     {G_UNICODE_SCRIPT_HAN, G_UNICODE_SCRIPT_HIRAGANA, G_UNICODE_SCRIPT_KATAKANA},
     U""},
    {"Korean", I18n::Korean, {G_UNICODE_SCRIPT_HANGUL}, U""},
    {"Turkish", I18n::Turkish, {}, U"âçğıîöşüû"},
    {"Arabic", I18n::Arabic, {G_UNICODE_SCRIPT_ARABIC}, U""},
    {"Hebrew", I18n::Hebrew, {G_UNICODE_SCRIPT_HEBREW}, U""},
    {"Czech", I18n::Czech, {}, U"áčďéěíňóřšťúůýž"},
    {"Afrikaans", I18n::Africaans, {}, U"áéèêëíîïôóúûý"},
    {"Hungarian", I18n::Hungarian, {}, U"áéíóöőúüű"},
};

// Words that others write in the English way.
const std::set<std::string> kInternational = {"Bronze",   "Community", "Gold",      "Links",    "Menu",
                                              "Pause",    "Points",    "Revolvers", "Tutorial", "Volume",
                                              "Version ", " pts",      " s",        "○"};

// The letters that this language doesn't have. Names are written alike in all.
std::string strangeLetters(std::string text, const Writing& writing) {
    // Only the first occurrence is taken out. A second one in the same Russian text would be
    // reported as Latin letters.
    if (const size_t name = text.find("M4A1"); name != std::string::npos) text.erase(name, 4);
    std::string strange;
    for (const char* at = text.c_str(); *at; at = g_utf8_next_char(at)) {
        const gunichar letter = g_unichar_tolower(g_utf8_get_char(at));
        // Digits, spaces and punctuation are no letters. Letters of the common script are shared
        // by several writings, such as the long vowel mark in Japanese, and would match none of
        // the listed scripts.
        if (!g_unichar_isalpha(letter) || g_unichar_get_script(letter) == G_UNICODE_SCRIPT_COMMON) continue;
        const bool isOwn =
            writing.scripts.empty()
                ? (letter >= 'a' && letter <= 'z') || writing.letters.find(letter) != std::u32string::npos
                : std::ranges::count(writing.scripts, g_unichar_get_script(letter)) > 0;
        // Copies the bytes of the text and not the lowered letter, so a failure shows it as it is
        // written.
        if (!isOwn) strange += std::string(at, static_cast<size_t>(g_utf8_next_char(at) - at));
    }
    return strange;
}

// Counts characters and not bytes, as each step goes over a whole UTF-8 sequence.
int count(const std::string& text, GUnicodeScript script) {
    int letters = 0;
    for (const char* at = text.c_str(); *at; at = g_utf8_next_char(at))
        letters += g_unichar_get_script(g_utf8_get_char(at)) == script;
    return letters;
}

// Two gaps make a sentence: "Best time now" is one, "Best time" isn't and may be alike in two
// languages. Text written without spaces never counts as one.
bool isSentence(const std::string& text) {
    return std::ranges::count_if(text, [](char c) { return c == ' ' || c == '\n'; }) >= 2;
}

// Every entry of a scene file that shows one of the string table.
void checkScene(const YAML::Node& node, const std::string& file) {
    // The kind is asked first, because looking up a key in a plain value may throw.
    if (node.IsMap() && node["i18nStrIndex"]) {
        const auto index = node["i18nStrIndex"].as<size_t>();
        // The mark counts lines from 0, editors from 1.
        const std::string where = file + ":" + std::to_string(node["i18nStrIndex"].Mark().line + 1);
        // This leaves only the current call, before the index is used on the table. The caller
        // goes on with its next entry.
        ASSERT_LT(index, I18n::i18nStrArray.size()) << where << ": the string table ends before that";
        EXPECT_EQ(node["text"].as<std::string>(""), I18n::i18nStrArray[index]) << where;
    }
    // Going through a map gives pairs, of which the second is the value; a list gives the entries
    // themselves. A plain value has nothing to go through, which ends the recursion.
    for (const auto& item : node)
        checkScene(node.IsMap() ? item.second : item, file);
}

}  // namespace

TEST(Texts, EveryLanguageHasEveryEntryInItsOwnLetters) {
    const size_t count = YAML::LoadFile(programFile("data/texts/strings.yaml")).size();
    // With an empty list the loops below would compare nothing and the test would pass.
    ASSERT_GT(count, 98u);
    I18n::English();
    // A copy, because each choice of a language changes i18nStrArray.
    const std::vector<std::string> english = I18n::i18nStrArray;
    ASSERT_EQ(english.size(), count) << "so many entries has strings.yaml";
    std::map<std::string, std::string> sentences;  // and their languages
    for (const Writing& writing : kWritings) {
        writing.choose();
        const std::string file = I18n::tableFile(I18n::current_lang);
        // The loop uses one index for this table and the English one, so a different size has to
        // end the test here.
        ASSERT_EQ(I18n::i18nStrArray.size(), count) << file << ": strings.yaml has so many entries";
        for (size_t i = 0; i < count; ++i) {
            const std::string& text = I18n::i18nStrArray[i];
            const std::string where = file + ":" + std::to_string(i + 1) + ": " + text;
            EXPECT_FALSE(text.empty()) << where;
            EXPECT_EQ(strangeLetters(text, writing), "") << where;
            // The set holds whole entries with their spaces: " pts" may be the same as in English,
            // "pts" may not.
            const bool mayBeEnglish = writing.choose == I18n::English || kInternational.contains(text);
            EXPECT_TRUE(mayBeEnglish || text != english[i]) << where;
            if (isSentence(text)) {
                // try_emplace leaves an existing entry alone, so known names the language that had
                // the sentence first. A sentence that stands twice in the same table fails as
                // well.
                const auto [known, isNew] = sentences.try_emplace(text, writing.name);
                EXPECT_TRUE(isNew) << where << ", as in " << known->second;
            }
        }
    }
}

// Else what is appended would be glued to the last line.
TEST(Texts, FilesEndWithTheirLastLine) {
    for (const auto& entry : fs::recursive_directory_iterator(programFile("data/texts"))) {
        if (!entry.is_regular_file()) continue;
        const std::string text = readFile(entry.path()).value_or("");
        // An empty file has no last line to which anything could be glued.
        EXPECT_TRUE(text.empty() || text.ends_with('\n')) << entry.path();
    }
}

// The scenes hold the Russian texts, and the number of the entry for all other languages.
TEST(Texts, ScenesShowWhatTheStringTableHolds) {
    // checkScene compares with the table of the current language, so this comes before the loop.
    I18n::Russian();
    for (const char* folder : {"data", "weapons"}) {
        for (const auto& entry : fs::recursive_directory_iterator(programFile(folder))) {
            // Every YAML file is read, scene or not; one without i18nStrIndex has nothing to
            // compare.
            if (entry.path().extension() == ".yaml") checkScene(YAML::LoadFile(entry.path()), entry.path());
        }
    }
}

TEST(Texts, AdvertsSpeakEveryLanguage) {
    for (const auto& advert : YAML::LoadFile(programFile("data/adverts.yaml"))) {
        // One set for all languages and both parts of an advert: a title that repeats the text
        // fails, and so does a text left as in another language.
        std::set<std::string> texts;
        for (const Writing& writing : kWritings) {
            writing.choose();
            const YAML::Node words = advert.second[I18n::languageCode()];
            for (const char* part : {"title", "text"}) {
                // A missing language becomes an empty text here, so the check below reports it by
                // name. That check looks for emptiness first and doesn't put an empty text into
                // the set.
                const auto text = words ? words[part].as<std::string>("") : "";
                const std::string where = std::string(writing.name) + ": " + text;
                EXPECT_TRUE(!text.empty() && texts.insert(text).second) << where;
                EXPECT_EQ(strangeLetters(text, writing), "") << where;
            }
        }
    }
}

TEST(Texts, EveryWeaponIsDescribedInRussianAndEnglish) {
    for (const auto choose : {I18n::Russian, I18n::English}) {
        choose();
        const bool isRussian = choose == I18n::Russian;
        // New sets for each language, since a name may be the same in Russian and English, but not
        // for two weapons.
        std::set<std::string> names, pages;
        // Ends at the first value without a name. No weapon is missed, because the values run from
        // 0 without a gap.
        for (int i = 0; PrefsController::nameOf(static_cast<PrefsController::CurrentWeapon>(i)); ++i) {
            const auto weapon = static_cast<PrefsController::CurrentWeapon>(i);
            const std::string where =
                std::string(isRussian ? "ru " : "en ") + PrefsController::nameOf(weapon);
            const std::string name = I18n::GetWeaponPrefs(weapon, 0);
            EXPECT_TRUE(!name.empty() && name != "NONE") << where;
            EXPECT_TRUE(names.insert(name).second) << where << " has the name of another weapon: " << name;
            EXPECT_NE(I18n::GetWeaponPrefs(weapon, 1), "NONE") << where;
            EXPECT_NE(I18n::GetWeaponPrefs(weapon, 2), "NONE") << where;

            const std::string page = I18n::GetWeaponInfo(weapon);
            // The size is in bytes, and a Cyrillic letter takes two of them, so a Russian page
            // gets there with about half the letters.
            EXPECT_GT(page.size(), 400u) << where;
            EXPECT_TRUE(pages.insert(page).second) << where << " has the page of another weapon";
            const int cyrillic = count(page, G_UNICODE_SCRIPT_CYRILLIC);
            const int latin = count(page, G_UNICODE_SCRIPT_LATIN);
            // A Russian page may hold some Latin names: 600 Cyrillic letters allow up to 119 Latin
            // ones. An English page may hold no Cyrillic letter at all.
            EXPECT_TRUE(isRussian ? cyrillic > 5 * latin : cyrillic == 0) << where;
        }
    }
}
