#include "start/init.h"

#include <algorithm>
#include <cctype>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "engine/base/settings.h"
#include "engine/scene/scenes.h"
#include "start/ads_controller.h"

COMPONENT(Init);

namespace {

bool isAdFree() {
    std::string name = setting("productName");
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
    return name.ends_with("noads");
}

}  // namespace

void Init::Initiate() {
    const bool noAds = isAdFree();
    AdsController::InitiateAds(!noAds);
    version = i18nController::txtVersion + setting("version") + (noAds ? "noAds" : "");
    PrefsController::loadPrefs();
    ++PrefsController::runCounter;
    PrefsController::saveCurrent();
    isInited = true;
}

void Init::sceneStart() {
    Initiate();
    openScene("MainMenu");
}
