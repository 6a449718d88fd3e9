/*
 * Opens the scene "Init" as soon as nothing keeps the program from its data, and otherwise shows
 * what is in the way. tryStartOnAndroid() decides this when the scene starts and again from the
 * first callback given to requestPermission().
 */
#include "shell/menu/choose_lang.h"

#include <algorithm>

#include "catalogue/i18n_controller.h"
#include "engine/platform/input.h"
#include "engine/scene/scenes.h"
#include "engine/services/phone.h"

COMPONENT(ChooseLang);

namespace {

constexpr const char* kPermission = "android.permission.READ_EXTERNAL_STORAGE";
constexpr size_t kFileVersion = 3;  // what names the file begins here in the version's text

}  // namespace

ChooseLang::ChooseLang() {
    offer("RequestPermissions", &ChooseLang::RequestPermissions);
}

void ChooseLang::sceneStart() {
    grpAndroidPermissions->setActive(false);
    tryStartOnAndroid();
}

// What keeps the program from its data; empty when they are there.
std::string ChooseLang::findObstacle() const {
    const PhoneBridge& phone = *phoneBridge();
    if (!phone.hasExpansionLocator()) return "Error code 1: start failed!";
    const auto folder = phone.expansionFolder();
    if (!folder) return "Error code 2: External storage is not available! Check Permissions!";
    if (phone.mainExpansionFile()) return {};
    // The file is named by what follows the first three characters: "1.057" gives "57". A shorter
    // text gives nothing, where substr() would throw without the min().
    const std::string version = setting("version");
    return "Error code 3: Can`t find OBB-expansion file! \n1 - set Permission to read OBB-file \n2 - Check "
           "your "
           "GooglePlay app has permission to write into OBB-folder and then reinstall the game\n\nOBB-folder "
           "= " +
           folder->string() + "\nOBB-file = main." + version.substr(std::min(kFileVersion, version.size())) +
           "." + setting("packageId") + ".obb";
}

void ChooseLang::tryStartOnAndroid() {
    // Only a split build needs the expansion file; any other goes straight on.
    errorText->text = isSplittedAndroidBuild ? findObstacle() : "";
    if (errorText->text.empty()) {
        i18nController::AutoChooseLang();
        openScene("Init");
        return;
    }
    grpAndroidPermissions->setActive(true);
    // With the permission already granted, asking again couldn't help, so only the message stays.
    btnCheckPermissions->setActive(!phoneBridge()->isPermissionGranted(kPermission));
}

void ChooseLang::RequestPermissions() {
    phoneBridge()->requestPermission(
        kPermission, [this] { tryStartOnAndroid(); }, [] {});
}

void ChooseLang::frameUpdate() {
    if (input().escape.down) phoneBridge()->moveTaskToBack();
}
