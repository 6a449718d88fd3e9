/*
 * Reads adverts into a map by unit and hands out pointers to them. What is visible is kept in one
 * `Screen` for the whole program: showing sets its pointers, hiding and closing clear them, and
 * drawing code asks for them. The handlers of banners and videos are called through `answerLater`,
 * so they run with the next `pollServices` and not within the call that led to them.
 */
#include "engine/services/adverts.h"

#include <iostream>
#include <utility>

#include "engine/base/files.h"
#include "engine/base/yaml_file.h"
#include "engine/services/answers.h"

namespace {

// Mistakes in the program's own adverts are told once.
Adverts readOwnAdverts() {
    Report report;
    Adverts adverts = readAdverts(programFile("data/adverts.yaml"), report);
    if (!report.isClean()) std::cerr << report.toText();
    return adverts;
}

const Advert* findAdvert(const std::string& unit) {
    // Read at the first search and not changed after, so the pointers handed out stay good until
    // the program ends.
    static const Adverts adverts = readOwnAdverts();
    const auto found = adverts.find(unit);
    return found == adverts.end() ? nullptr : &found->second;
}

struct Screen {
    Banner* banner = nullptr;
    const Advert* page = nullptr;
    std::function<void()> pageClosed;
};

Screen& screen() {
    static Screen now;
    return now;
}

void showPage(const Advert* advert, std::function<void()> closed) {
    // First, so that a page which is still open gets its closed handler called before the new one
    // takes its place.
    closePage();
    screen().page = advert;
    screen().pageClosed = std::move(closed);
}

}  // namespace

Adverts readAdverts(const std::filesystem::path& file, Report& report) {
    Adverts adverts;
    const auto units = readYaml(file, report);
    if (!units) return adverts;
    if (!units->IsMap()) {
        report.add(1, "wants adverts, each with its unit");
        return adverts;
    }
    for (const auto& unit : *units) {
        const std::string name = unit.first.Scalar();
        Advert advert;
        for (const auto& language : unit.second) {
            // A list would be walked too, but its items have no keys. Leaving at once lets it end
            // as a unit without English texts.
            if (!unit.second.IsMap()) break;
            const YAML::Node& said = language.second;
            const auto isText = [&](const char* key) { return said[key] && said[key].IsScalar(); };
            // The map has to be checked before `isText` looks for a key, because yaml-cpp throws
            // when a plain value is asked for one.
            if (said.IsMap() && isText("title") && isText("text")) {
                advert.texts[language.first.Scalar()] = {said["title"].Scalar(), said["text"].Scalar()};
            } else {
                // Marks count lines from 0, people from 1.
                report.add(language.first.Mark().line + 1,
                           name + ": " + language.first.Scalar() + ": wants a title and a text");
            }
        }
        if (advert.texts.contains("en")) {
            adverts[name] = std::move(advert);
        } else {
            report.add(unit.first.Mark().line + 1, name + ": wants at least the English texts: en");
        }
    }
    return adverts;
}

const AdvertText& Advert::in(const std::string& language) const {
    const auto found = texts.find(language);
    // `at` throws when there is no English text; `readAdverts` lets no such advert through.
    return found == texts.end() ? texts.at("en") : found->second;
}

Banner::Banner(std::string advertUnit, BannerSize bannerSize)
    : size(bannerSize), unit(std::move(advertUnit)) {}

Banner::~Banner() {
    // The screen holds a plain pointer, which must not outlive the banner.
    hide();
}

void Banner::load() {
    // A handler may drop the banner; `self` keeps it until the handler is through.
    answerLater([weak = weak_from_this()] {
        const auto self = weak.lock();
        if (!self) return;
        self->advert = findAdvert(self->unit);
        // Before the handler, so that `onLoaded` can hide the banner again.
        self->show();
        if (self->advert && self->onLoaded) self->onLoaded();
        if (!self->advert && self->onFailed) self->onFailed("There is no advert for " + self->unit);
    });
}

void Banner::show() {
    if (advert) screen().banner = this;
}

void Banner::hide() {
    // Another banner may have taken the place meanwhile, and that one stays.
    if (screen().banner == this) screen().banner = nullptr;
}

void Banner::open() {
    showPage(advert, {});
    answerLater([weak = weak_from_this()] {
        const auto self = weak.lock();
        if (self && self->onOpening) self->onOpening();
    });
}

void Interstitial::load() {
    advert = findAdvert(unit);
}

void Interstitial::show() {
    // The advert is used up: a second show does nothing until the next load.
    if (advert) showPage(std::exchange(advert, nullptr), {});
}

void RewardedVideo::load(const std::string& unit) {
    advert = findAdvert(unit);
    if (!advert) return;
    // This holds a plain `this`, so the object has to live until the next poll, as the one from
    // `rewardedVideo` does.
    answerLater([this] {
        if (onLoaded) onLoaded();
    });
}

void RewardedVideo::show() {
    if (!advert) return;
    showPage(std::exchange(advert, nullptr), [this] {
        if (onClosed) onClosed();
    });
    // Whoever leaves it open has read it, too.
    answerLater([this] {
        // Queued when the video is shown, and thus ahead of the `onClosed` of the same showing,
        // which is queued when the page closes.
        if (onRewarded) onRewarded();
    });
}

RewardedVideo& rewardedVideo() {
    static RewardedVideo video;
    return video;
}

Banner* shownBanner() {
    return screen().banner;
}

const Advert* shownPage() {
    return screen().page;
}

void closePage() {
    screen().page = nullptr;
    // Taken out before it is queued, so closing twice calls it once.
    if (const auto closed = std::exchange(screen().pageClosed, {})) answerLater(closed);
}
