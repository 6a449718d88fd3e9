// Whether the texts of a weapon are complete, in every language of such texts.
#include <algorithm>
#include <set>
#include <stdexcept>

#include "catalogue/i18n_controller.h"
#include "core/firing/bullet_emmiter.h"
#include "core/firing/bullet_fired.h"
#include "engine/scene/loader.h"
#include "engine/scene/model_view.h"
#include "engine/scene/scenes.h"
#include "testing/weapon_test.h"

using I18n = i18nController;

static bool hasCyrillic(const std::string& text) {
    return std::ranges::any_of(text, [](char c) { return c == '\xd0' || c == '\xd1'; });
}

static PrefsController::CurrentWeapon weaponCalled(const std::string& key) {
    for (int value = 0;; ++value) {
        const auto weapon = static_cast<PrefsController::CurrentWeapon>(value);
        const char* name = PrefsController::nameOf(weapon);
        if (!name) throw std::runtime_error("catalogue/weapons.inc has no row for '" + key + "'");
        if (key == name) return weapon;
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
                const std::string text = I18n::GetWeaponTutors(weapon, mode, step);
                EXPECT_FALSE(text.empty()) << where << " lacks line " << step + 1;
                EXPECT_EQ(hasCyrillic(text), I18n::current_lang == I18n::russian) << where << ": " << text;
            }
            EXPECT_EQ(I18n::GetWeaponTutors(weapon, mode, steps.count()), "")
                << where << " has more lines than there are steps";
        }
    }
}

// The menu's drawing names what is seen.
TEST_P(WeaponTest, EveryPartHasAName) {
    Report report;
    const std::string weapon = hints().weapon;
    const auto drawing = loadScene(sceneFile(weapon + "_game"), report, Pose::assembled);
    I18n::Russian();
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
    EXPECT_FALSE(seen.empty());
    for (const std::string& part : seen) {
        EXPECT_TRUE(hasCyrillic(I18n::GetPartName(weapon, part)))
            << "data/texts/partNames.yaml has no Russian name for '" << part << "'";
    }
    I18n::English();
}
