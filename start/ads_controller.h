// Where the program asks for adverts. It decides how many there are; GoogleMobileAdsController shows them.
#pragma once

#include "start/google_mobile_ads_controller.h"

class AdsController {
public:
    // An edition without adverts.
    static inline bool noAds = false;
    static inline int InterstitialCounter = 0;

    // Once, at the start.
    static void InitiateAds(bool AdsTurnedOn);
    // An advert over the whole screen fits here; now and then there is one.
    static void ShowInterstitial();
    static void SetBannerVisibility(bool isVisible) {
        GoogleMobileAdsController::setBannerVisibility(isVisible);
    }
    // A video that pays waits to be shown.
    static bool canShowRewardedButton() { return GoogleMobileAdsController::isNoAdsRewardReady(); }
    static void ShowRewardedAds() { GoogleMobileAdsController::ShowRewardedVideo(); }
    // The user followed an advert since the start.
    static bool WasOpened() { return GoogleMobileAdsController::wasOpened; }
};
