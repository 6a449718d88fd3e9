/*
 * Prepares the program in an order that matters: adverts and version text, stored preferences over
 * the defaults, their effect on the engine, and last the count of runs, which is saved with the
 * rest.
 */
#include "start/init.h"

#include <algorithm>
#include <cctype>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "engine/base/settings.h"
#include "engine/render/display_options.h"
#include "engine/scene/scenes.h"
#include "start/ads_controller.h"
#include "start/applied_settings.h"

COMPONENT(Init);

namespace {

constexpr int kFourSamples = 2;  // as AntialiasingLevel

bool isAdFree() {
    std::string name = setting("productName");
    // In small letters, so that "Armourer noADS" counts too.
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
    return name.ends_with("noads");
}

}  // namespace

void Init::nameVersion() {
    version = i18nController::txtVersion + setting("version") + (isAdFree() ? "noAds" : "");
}

void Init::Initiate() {
    AdsController::InitiateAds(!isAdFree());
    nameVersion();
    // Set before loadPrefs, so that a stored level replaces this default.
    if (displayOptions().isDrawnByCard) PrefsController::AntialiasingLevel = kFourSamples;  // at first
    PrefsController::loadPrefs();
    applySettings();
    // Raised after loading, which would otherwise overwrite it.
    ++PrefsController::runCounter;
    PrefsController::saveCurrent();
    isInited = true;
}

void Init::sceneStart() {
    Initiate();
    openScene("MainMenu");
}
