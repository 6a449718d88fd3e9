/*
 * Decides whether adverts start and which requests for a full-screen one are passed on.
 */
#include "start/ads_controller.h"

void AdsController::InitiateAds(bool AdsTurnedOn) {
    noAds = !AdsTurnedOn;
    if (AdsTurnedOn) GoogleMobileAdsController::Initiate();
}

void AdsController::ShowInterstitial() {
    ++InterstitialCounter;
    // Requests 3, 8, 12 and 16 pass; the bound of 5 keeps out 4.
    if (InterstitialCounter == 3 || (InterstitialCounter >= 5 && InterstitialCounter % 4 == 0))
        GoogleMobileAdsController::ShowInterstitial();
}
