/*
 * Downloads a picture, decodes it and shows it at a scale that the wheel or two fingers change.
 * ReloadMap begins a round of downloads; from then on frameUpdate calls LoadImage once a frame for
 * as long as www is set. A round ends in showPicture or onImgDownloadError, and www is dropped.
 * The delayed call doesn't end a download itself: it sets waitingTimeEnds, which LoadImage acts on
 * at its next turn.
 */
#include "shell/menu/zoom_maps.h"

#include <algorithm>
#include <cmath>

#include "catalogue/i18n_controller.h"
#include "engine/base/settings.h"
#include "engine/platform/input.h"
#include "engine/scene/scenes.h"
#include "start/ads_controller.h"

COMPONENT(zoomMaps);

namespace {

constexpr float kLongestWait = 7;  // seconds until the first part of the picture
constexpr int kMostTries = 3;
constexpr int kSmallest = 256;  // pixels
constexpr int kLargest = 4096;
constexpr float kWidth = 1080;  // units that the whole picture takes at first, if the window is so wide
constexpr float kWheelStep = 0.2f;

std::string addressOf(PrefsController::CurrentWeapon weapon) {
    constexpr std::string_view kLanguage = "{language}";
    std::string address = setting("drawingAddress");
    // With "/{language}/" and English, pm gives "/en/pm.png". An address without the mark is used
    // as it stands.
    if (const size_t at = address.find(kLanguage); at != std::string::npos)
        address.replace(at, kLanguage.size(), i18nController::weaponTextLanguage());
    return address + i18nController::GetWeaponPrefs(weapon, 2);
}

}  // namespace

zoomMaps::zoomMaps() {
    offer("ReloadMap", &zoomMaps::ReloadMap);
    offer("CloseMap", &zoomMaps::CloseMap);
}

void zoomMaps::sceneStart() {
    img = object->get<RawPicture>();
    ReloadMap();
}

void zoomMaps::ReloadMap() {
    tries = 0;
    beginDownload();
}

void zoomMaps::beginDownload() {
    ++tries;
    waitingTimeEnds = false;
    www = std::make_unique<Download>(addressOf(PrefsController::currentWeapon), limits);
    btnReload->setActive(false);
    // One pending call is enough: a reload in the meantime doesn't add a second.
    if (!isCallPending()) callLater(kLongestWait, [this] { onWaitingTimeTooLong(); });
}

void zoomMaps::onWaitingTimeTooLong() {
    waitingTimeEnds = www && !www->done() && www->progress() == 0;
}

void zoomMaps::LoadImage() {
    if (!www->done() && !waitingTimeEnds) {
        const float percent = roundEven(www->progress() * 100);
        txtProgress->text = i18nController::imgMalLoading + std::to_string(static_cast<int>(percent)) + "%";
        return;
    }
    // Only silence is tried again, for three times 7 seconds in all. A download that ended with an
    // error goes straight on to the message.
    if (!www->done() && tries < kMostTries) return beginDownload();
    auto picture =
        www->done() && www->error().empty() ? decodeImage(www->body(), kLargest, kLargest) : std::nullopt;
    if (picture && picture->width >= kSmallest && picture->height >= kSmallest)
        showPicture(std::move(*picture));
    else
        onImgDownloadError();
    // Last, since the body is read from it above. Without it frameUpdate no longer calls
    // LoadImage.
    www.reset();
}

void zoomMaps::onImgDownloadError() {
    img->enabled = false;
    txtProgress->text = i18nController::imgMapLoadingError;
    btnReload->setActive(true);
}

void zoomMaps::showPicture(Image picture) {
    // 2160 pixels on a canvas of 1080 units or more give 0.5, hence limits of 0.375 and 1.
    const float fitting = std::min(kWidth, canvasSize().x) / static_cast<float>(picture.width);
    minScale = Vec2(0.75f * fitting);
    maxScale = Vec2(2 * fitting);
    newScale = Vec2(fitting);
    img->size = Vec2(picture.width, picture.height);
    img->image = std::make_shared<Image>(std::move(picture));
    img->enabled = true;
    txtProgress->text = "";
    zoomBy(0);
}

void zoomMaps::zoomBy(float change) {
    newScale = glm::clamp(newScale - change, minScale, maxScale);
    object->setLocalScale(Vec3(newScale, 1));
}

void zoomMaps::frameUpdate() {
    if (www) LoadImage();
    if (!img->image) return;
    const Input& in = input();
    if (in.touches.size() == 2) {
        const Touch& one = in.touches[0];
        const Touch& two = in.touches[1];
        const float before = glm::length(one.position - one.delta - two.position + two.delta);
        const float now = glm::length(one.position - two.position);
        // Fingers that go from 180 to 500 pixels apart on a screen 1280 wide give -0.25 at a
        // zoomSensity of 1. zoomBy subtracts it, so the scale grows by 0.25.
        zoomBy(zoomSensity * (before - now) / in.screen.x);
    }
    if (in.mousePresent) zoomBy(-in.wheel * kWheelStep);
}

void zoomMaps::CloseMap() {
    object->get<AudioSource>()->playOneShot(soundClick);
    AdsController::ShowInterstitial();
    openScene("mainMenu");
}
