/*
 * Keeps one banner and one full-screen advert and decides when they may be seen. Wishes about the
 * banner pass through setBannerVisibility, which stores the wish and then shows, hides or
 * requests. Loading ends later in a callback, so the banner's callback looks at AdsVisibility and
 * isNoAdsReward again instead of relying on how things stood at the request.
 */
#include "start/google_mobile_ads_controller.h"

#include <iostream>

#include "engine/base/settings.h"
#include "engine/services/adverts.h"
#include "start/ads_controller.h"

std::shared_ptr<Banner> GoogleMobileAdsController::bannerView;
std::unique_ptr<Interstitial> GoogleMobileAdsController::interstitial;

void GoogleMobileAdsController::Initiate() {
    setBannerVisibility(true);
    RequestInterstitial();
}

void GoogleMobileAdsController::setBannerVisibility(bool isVisible) {
    AdsVisibility = isVisible;
    if (!isVisible || isNoAdsReward)
        HideBanner();
    else if (bannerView)
        bannerView->show();
    else
        RequestBanner();
}

void GoogleMobileAdsController::HideBanner() {
    if (bannerView) bannerView->hide();
}

void GoogleMobileAdsController::RequestBanner() {
    if (AdsController::noAds) return;
    bannerView = std::make_shared<Banner>(setting("bannerAdvertUnit"),
                                          isBadSmartBanner ? BannerSize::standard : BannerSize::adaptive);
    bannerView->onLoaded = [] {
        // The wish may have changed, or the video may have paid, while the banner was loading.
        if (!AdsVisibility || isNoAdsReward) HideBanner();
        std::clog << "HandleAdLoaded event received.\n";
    };
    bannerView->onFailed = onBannerFailed;
    bannerView->onOpening = [] {
        wasOpened = true;
        HideBanner();  // it has been read; the next menu may show it again
        std::clog << "HandleAdOpened event received\n";
    };
    bannerView->load();
}

void GoogleMobileAdsController::onBannerFailed(const std::string& why) {
    std::clog << "HandleFailedToReceiveAd event received with message: " << why << "\n";
    // When the standard size fails too, no new request is made here, so failures can't go round in
    // a loop.
    if (isBadSmartBanner) return;
    isBadSmartBanner = true;
    // Dropped first, or setBannerVisibility would find the failed banner and show it instead of
    // asking for a new one. While no banner is wanted, the new request waits until one is.
    bannerView.reset();
    setBannerVisibility(AdsVisibility);
}

void GoogleMobileAdsController::RequestInterstitial() {
    if (AdsController::noAds || !isSettingOn("localNetwork")) return;
    interstitial = std::make_unique<Interstitial>(setting("interstitialAdvertUnit"));
    interstitial->onLeaving = [] {
        wasOpened = true;
        std::clog << "HandleInterstitialLeftApplication event received\n";
    };
    interstitial->load();
}

void GoogleMobileAdsController::ShowInterstitial() {
    if (!interstitial || !interstitial->isLoaded() || isNoAdsReward) {
        std::clog << "Interstitial is not ready yet.\n";
        return;
    }
    interstitial->show();
    // One advert serves for one showing; the next is requested at once, to have time to load.
    interstitial.reset();
    RequestInterstitial();
}

void GoogleMobileAdsController::RequestRewardBasedVideo() {
    if (isNoAdsReward || AdsController::noAds || !isSettingOn("localNetwork")) return;
    rewardedVideo().onRewarded = [] {
        isNoAdsReward = true;
        HideBanner();
    };
    rewardedVideo().onClosed = [] {
        // Closed without having paid: load another, so that the offer can be made again.
        if (!isNoAdsReward) RequestRewardBasedVideo();
    };
    rewardedVideo().load(setting("rewardedAdvertUnit"));
}

bool GoogleMobileAdsController::isNoAdsRewardReady() {
    return rewardedVideo().isLoaded();
}

void GoogleMobileAdsController::ShowRewardedVideo() {
    if (isNoAdsRewardReady())
        rewardedVideo().show();
    else
        std::clog << "Rewarded video is not ready yet.\n";
}
