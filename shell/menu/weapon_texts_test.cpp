// Whether the texts of each weapon that can be played are complete, in every language of such texts.
#include <gtest/gtest.h>

#include <algorithm>

#include "catalogue/i18n_controller.h"
#include "core/game/game_controller.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "shell/menu/weapon_models.h"

using I18n = i18nController;

namespace {

std::vector<PrefsController::CurrentWeapon> playableWeapons() {
    std::vector<PrefsController::CurrentWeapon> playable;
    // Relies on nameOf giving null just past the last weapon, and on values without gaps from 0.
    for (int i = 0; PrefsController::nameOf(static_cast<PrefsController::CurrentWeapon>(i)); ++i) {
        const auto weapon = static_cast<PrefsController::CurrentWeapon>(i);
        // An empty path keeps the weapon out of the tests.
        if (!WeaponModels::sceneOf(weapon).empty()) playable.push_back(weapon);
    }
    return playable;
}

class WeaponTexts : public testing::TestWithParam<PrefsController::CurrentWeapon> {
protected:
    const std::string weapon = PrefsController::nameOf(GetParam());
};

bool hasCyrillic(const std::string& text) {
    // In UTF-8 Russian letters begin with one of these two bytes, and neither occurs as a later
    // byte of a character. A single such letter is enough.
    return std::ranges::any_of(text, [](char c) { return c == '\xd0' || c == '\xd1'; });
}

}  // namespace

TEST_P(WeaponTexts, TellEveryStepOfBothTutorials) {
    Report report;
    const auto scene = loadScene(WeaponModels::sceneOf(GetParam()), report);
    auto* game = scene->findOne<GameController>();
    // Ends the test on failure, before a null game could be used below.
    ASSERT_TRUE(game && report.isClean()) << report.toText();
    game->describeOnce();
    for (const auto choose : {I18n::Russian, I18n::English}) {
        // Changes the shared language, so it has to come before the texts are read.
        choose();
        for (const auto mode : {GameStartMode::tutorial_detach, GameStartMode::tutorial_attach}) {
            const bool isDetaching = mode == GameStartMode::tutorial_detach;
            const std::string where = I18n::weaponTextLanguage() + (isDetaching ? "/d/" : "/a/") + weapon;
            const Steps& steps = game->stepsOf(isDetaching);
            for (int step = 0; step < steps.count(); ++step) {
                const std::string text = I18n::GetWeaponTutors(GetParam(), mode, step);
                EXPECT_FALSE(text.empty()) << where << " lacks line " << step + 1;
                // Checks both ways: a Russian text needs a Cyrillic letter, an English one must
                // have none.
                EXPECT_EQ(hasCyrillic(text), I18n::current_lang == I18n::russian) << where << ": " << text;
                // Texts count from 0 and clips from 1, so text 0 goes with clip 1.
                EXPECT_FALSE(steps.clipOf(step + 1).empty()) << where << ": no clip shows step " << step + 1;
            }
            // With 12 steps the texts are 0 to 11, so text 12 has to be empty.
            EXPECT_EQ(I18n::GetWeaponTutors(GetParam(), mode, steps.count()), "")
                << where << " has more lines than there are steps";
        }
    }
}

TEST_P(WeaponTexts, NameEveryPart) {
    Report report;
    const auto scene = loadScene(WeaponModels::sceneOf(GetParam()), report, Pose::assembled);
    I18n::Russian();
    // The loop refers to a member of a temporary, which keeps the whole model alive until the loop
    // ends. A part made of several pieces is looked up once for each.
    for (const WeaponModel::Piece& piece : modelOf(*scene).pieces) {
        const std::string name = I18n::GetPartName(weapon, piece.part);
        EXPECT_TRUE(hasCyrillic(name))
            << "data/texts/partNames.yaml has no Russian name for '" << piece.part << "'";
    }
}

// GoogleTest takes only letters, digits and underscores in these names, and each only once, so
// nameOf must keep to that.
INSTANTIATE_TEST_SUITE_P(Playable, WeaponTexts, testing::ValuesIn(playableWeapons()), [](const auto& weapon) {
    return std::string(PrefsController::nameOf(weapon.param));
});
