// Whether the texts of a weapon are complete, in every language of such texts.
#include <yaml-cpp/yaml.h>

#include <algorithm>
#include <cctype>
#include <iterator>
#include <set>
#include <stdexcept>

#include "catalogue/i18n_controller.h"
#include "core/firing/bullet_emmiter.h"
#include "core/firing/bullet_fired.h"
#include "core/game/tutorial_animation_controller.h"
#include "engine/base/files.h"
#include "engine/scene/loader.h"
#include "engine/scene/model_view.h"
#include "engine/scene/scenes.h"
#include "testing/weapon_test.h"

using I18n = i18nController;

static bool hasCyrillic(const std::string& text) {
    return std::ranges::any_of(text, [](char c) { return c == '\xd0' || c == '\xd1'; });
}

PrefsController::CurrentWeapon weaponCalled(const std::string& key) {
    for (int value = 0;; ++value) {
        const auto weapon = static_cast<PrefsController::CurrentWeapon>(value);
        const char* name = PrefsController::nameOf(weapon);
        if (!name) throw std::runtime_error("catalogue/weapons.inc has no row for '" + key + "'");
        if (key == name) return weapon;
    }
}

// " the recoil spring . " for "The recoil springs.": any name can be looked for with a space on both sides.
static std::string plainWords(const std::string& text) {
    std::string words = " ";
    const auto endWord = [&words] {
        if (words.ends_with('s')) words.pop_back();
        if (!words.ends_with(' ')) words += ' ';
    };
    for (const char letter : text) {
        if (std::isalpha(static_cast<unsigned char>(letter)) || letter == '-') {
            words += static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
            continue;
        }
        endWord();
        if (letter != ' ') words += ". ";
    }
    endWord();
    return words;
}

// The names that a text uses: of several that begin at a word the longest.
static std::set<std::string> namesIn(const std::string& text, const std::set<std::string>& names) {
    std::set<std::string> found;
    const std::string words = plainWords(text);
    for (size_t at = 0; at + 1 < words.size();) {
        std::string longest;
        for (const std::string& name : names) {
            if (name.size() > longest.size() && words.compare(at, name.size(), name) == 0) longest = name;
        }
        if (!longest.empty()) found.insert(longest);
        at = longest.empty() ? words.find(' ', at + 1) : at + longest.size() - 1;
    }
    return found;
}

// "Put in its pin", or only "the pin" where there are several: read alone that says too little.
static bool leavesOpenWhose(const std::string& sentence, const std::string& kind, bool hasSeveral) {
    constexpr int kOfVerb = 2;  // words
    const std::string words = plainWords(sentence);
    const auto isMoved = [&](size_t at) {
        return at != std::string::npos &&
               std::count(words.begin(), words.begin() + static_cast<long>(at), ' ') <= kOfVerb;
    };
    if (isMoved(words.find(" it" + kind))) return true;
    const std::string the = " the" + kind;
    const size_t at = words.find(the);
    if (!hasSeveral || !isMoved(at)) return false;
    const std::string rest = words.substr(at + the.size());
    return rest.empty() || rest == ". " || rest == "up " || rest == "down ";
}

// The sentence that stands out is the one about the part that the ghosts lead, so there is one for each thing
// to do. What is done with one part, again and again, may be told at once. A sentence that names a part of
// the step says of what kind its own one is.
static void expectASentenceForEachThing(const TutorClip& clip, const std::string& text,
                                        const std::string& weapon) {
    const std::vector<std::string> sentences = TutorText::sentencesOf(text);
    const auto isFirst = [&](const ClipMove& move) { return move.part == clip.moves.front().part; };
    if (sentences.size() == 1 && std::ranges::all_of(clip.moves, isFirst)) return;
    ASSERT_EQ(sentences.size(), clip.things()) << clip.name << ": " << text;
    if (I18n::current_lang != I18n::english) return;
    const auto nameIn = [&](const ClipMove& move) {
        return plainWords(I18n::GetPartName(weapon, move.part->object->name));
    };
    std::set<std::string> names;
    std::ranges::transform(clip.moves, std::inserter(names, names.end()), nameIn);
    for (const ClipMove& move : clip.moves) {
        const std::string& sentence = sentences[move.thing];
        const std::string name = nameIn(move);
        const std::string kind = name.substr(name.rfind(' ', name.size() - 2));
        EXPECT_TRUE(namesIn(sentence, names).empty() || plainWords(sentence).find(kind) != std::string::npos)
            << clip.name << " moves '" << move.part->object->name << "' and says: " << sentence;
        const auto isOfKind = [&](const DetailController* part) {
            return !part->isTrigger() &&
                   plainWords(I18n::GetPartName(weapon, part->object->name)).ends_with(kind);
        };
        const bool hasSeveral = name != kind && std::ranges::count_if(move.part->game->details, isOfKind) > 1;
        EXPECT_FALSE(sentence.starts_with("Then ") || leavesOpenWhose(sentence, kind, hasSeveral))
            << clip.name << " doesn't say whose it is: " << sentence;
    }
}

TEST_P(WeaponTest, TellsEveryStepOfBothTutorials) {
    start(GameStartMode::detaching);
    const PrefsController::CurrentWeapon weapon = weaponCalled(hints().weapon);
    for (const auto choose : {I18n::Russian, I18n::English}) {
        choose();
        for (const auto mode : {GameStartMode::tutorial_detach, GameStartMode::tutorial_attach}) {
            const bool isDetaching = mode == GameStartMode::tutorial_detach;
            const std::string where = I18n::weaponTextLanguage() + (isDetaching ? "/d" : "/a");
            const Steps& steps = game->stepsOf(isDetaching);
            for (int step = 0; step < steps.count(); ++step) {
                for (const bool isTurnedOver : {false, true}) {
                    const std::string text = I18n::GetWeaponTutors(weapon, mode, step, isTurnedOver);
                    EXPECT_FALSE(text.empty()) << where << " lacks line " << step + 1;
                    EXPECT_EQ(hasCyrillic(text), I18n::current_lang == I18n::russian)
                        << where << ": " << text;
                    EXPECT_EQ(text.find_first_of("[|]"), std::string::npos) << where << ": " << text;
                    expectASentenceForEachThing(game->tutor_animation->clipAfter(step, isDetaching), text,
                                                hints().weapon);
                }
            }
            EXPECT_EQ(I18n::GetWeaponTutors(weapon, mode, steps.count()), "")
                << where << " has more lines than there are steps";
        }
    }
}

// The parts that are seen in the menu's drawing, which names them.
static std::set<std::string> partsInDrawing(const std::string& weapon) {
    Report report;
    const auto drawing = loadScene(sceneFile(weapon + "_game"), report, Pose::assembled);
    const auto isPart = [](const Object& object) {
        return object.get<DetailController>() && object.name.find('.') == std::string::npos;
    };
    std::set<std::string> seen;
    for (const auto& object : drawing->objects()) {
        const auto* view = object->get<ModelView>();
        const Object* part = object->isActive() && view && view->model ? object.get() : nullptr;
        while (part && !isPart(*part))
            part = part->parent();
        if (part && !part->get<BulletFired>() && !part->get<BulletEmmiter>()) seen.insert(part->name);
    }
    return seen;
}

TEST_P(WeaponTest, EveryPartHasAName) {
    const std::string weapon = hints().weapon;
    const std::set<std::string> seen = partsInDrawing(weapon);
    I18n::Russian();
    EXPECT_FALSE(seen.empty());
    for (const std::string& part : seen) {
        EXPECT_TRUE(hasCyrillic(I18n::GetPartName(weapon, part)))
            << "data/texts/partNames.yaml has no Russian name for '" << part << "'";
    }
    I18n::English();
}

// Other words for parts that have a name.
static const char* const kOtherNames[] = {"butt", "return spring", "takedown"};

// One word for one thing: where the drawing has a part of that kind, the texts call it by the drawing's name,
// or by the beginning or the end of that.
TEST_P(WeaponTest, TextsCallPartsAsTheDrawingDoes) {
    I18n::English();
    const std::string key = hints().weapon;
    const PrefsController::CurrentWeapon weapon = weaponCalled(key);
    std::set<std::string> own;
    for (const std::string& part : partsInDrawing(key))
        own.insert(plainWords(I18n::GetPartName(key, part)));
    std::set<std::string> known = own;
    for (const auto& entry : YAML::LoadFile(programFile("data/texts/partNames.yaml"))["ru"]) {
        const auto name = entry.first.as<std::string>();
        const size_t dot = name.find('.');
        known.insert(plainWords(dot == std::string::npos
                                    ? I18n::GetPartName("", name)
                                    : I18n::GetPartName(name.substr(0, dot), name.substr(dot + 1))));
    }
    std::set<std::string> others;
    for (const char* name : kOtherNames)
        others.insert(plainWords(name));
    known.insert(others.begin(), others.end());

    const auto isOwn = [&own](const std::string& name) {
        return std::ranges::any_of(
            own, [&](const std::string& part) { return part.starts_with(name) || part.ends_with(name); });
    };
    const auto isOfAKind = [&own](const std::string& name) {
        const std::string kind = name.substr(name.rfind(' ', name.size() - 2));
        return std::ranges::any_of(own, [&](const std::string& part) { return part.ends_with(kind); });
    };
    const auto check = [&](const std::string& line, bool isLine) {
        for (const std::string& name : namesIn(line, known)) {
            EXPECT_FALSE(others.contains(name) || (isLine && !isOwn(name) && isOfAKind(name)))
                << "the drawing has no such part as '" << name << "': " << line;
        }
    };
    for (const auto mode : {GameStartMode::tutorial_detach, GameStartMode::tutorial_attach}) {
        std::string line;
        for (int i = 0; !(line = I18n::GetWeaponTutors(weapon, mode, i)).empty(); ++i)
            check(line, true);
    }
    check(I18n::GetWeaponInfo(weapon), false);
    for (const std::string& name : own)
        EXPECT_FALSE(others.contains(name)) << "in the drawing:" << name;
}
