// The adverts client: banners, interstitials and rewarded videos. It shows tips of the program's own, from
// data/adverts.yaml; widgets draw `shownBanner` and `shownPage`.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/base/report.h"

struct AdvertText {
    std::string title;
    std::string text;
};

struct Advert {
    std::map<std::string, AdvertText> texts;  // by language: "en", "zh"

    // English, when there is none in that language.
    const AdvertText& in(const std::string& language) const;
};

using Adverts = std::map<std::string, Advert>;  // by unit
// All adverts of a file. One without English texts is left out; mistakes are told.
Adverts readAdverts(const std::filesystem::path& file, Report& report);

enum class BannerSize { adaptive, standard };  // as wide as the screen, or of one width

// An advert at the bottom of the screen, made with std::make_shared. It goes when the last owner drops it.
class Banner : public std::enable_shared_from_this<Banner> {
public:
    Banner(std::string advertUnit, BannerSize bannerSize);
    ~Banner();

    std::function<void()> onLoaded;
    std::function<void(const std::string& why)> onFailed;
    std::function<void()> onOpening;

    // Once loaded it shows by itself.
    void load();
    void show();
    void hide();

    // For the widget that draws it: the user taps it.
    void open();
    const Advert* advert = nullptr;  // none until it has loaded
    const BannerSize size;

private:
    const std::string unit;
};

// An advert over the whole screen. Once shown it stays until the user closes it, even when the object goes.
class Interstitial {
public:
    explicit Interstitial(std::string advertUnit) : unit(std::move(advertUnit)) {}

    // The user follows the advert out of the program. The program's own tips lead nowhere else.
    std::function<void()> onLeaving;

    void load();
    bool isLoaded() const { return advert; }
    void show();

private:
    const std::string unit;
    const Advert* advert = nullptr;
};

class RewardedVideo {
public:
    std::function<void()> onRewarded;
    std::function<void()> onLoaded;
    std::function<void()> onClosed;

    void load(const std::string& unit);
    bool isLoaded() const { return advert; }
    void show();

private:
    const Advert* advert = nullptr;
};

// There is only one.
RewardedVideo& rewardedVideo();

// What is on the screen now, or null.
Banner* shownBanner();
const Advert* shownPage();
void closePage();
