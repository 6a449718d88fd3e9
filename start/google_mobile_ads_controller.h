// Gets adverts from the adverts client: the banner, the one over the whole screen, and the video that pays
// with an end of all adverts until the next start.
#pragma once

#include <memory>
#include <string>

class Banner;
class Interstitial;

class GoogleMobileAdsController {
public:
    // The user followed an advert.
    static inline bool wasOpened = false;
    // The video has paid.
    static inline bool isNoAdsReward = false;
    // Whether the program wants the banner on the screen.
    static inline bool AdsVisibility = false;

    static void Initiate();
    static void setBannerVisibility(bool isVisible);
    static void ShowInterstitial();
    static void RequestRewardBasedVideo();
    static bool isNoAdsRewardReady();
    static void ShowRewardedVideo();

private:
    static void RequestBanner();
    static void HideBanner();
    static void RequestInterstitial();
    static void onBannerFailed(const std::string& why);

    static std::shared_ptr<Banner> bannerView;
    static std::unique_ptr<Interstitial> interstitial;
    // The banner as wide as the screen failed; ask for one of standard size from now on.
    static inline bool isBadSmartBanner = false;
};
