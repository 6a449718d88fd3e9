/*
 * Asks in every frame which banner and page are due and writes their words, in the current
 * language, into the menu's objects. A page hides the banner. The two buttons only pass the call
 * on, and the next frame shows the result.
 */
#include "shell/menu/advert_view.h"

#include "catalogue/i18n_controller.h"
#include "engine/services/adverts.h"
#include "start/ads_controller.h"

COMPONENT(AdvertView);

AdvertView::AdvertView() {
    offer("OpenBanner", &AdvertView::OpenBanner);
    offer("ClosePage", &AdvertView::ClosePage);
}

void AdvertView::frameUpdate() {
    const std::string& language = i18nController::languageCode();
    const Banner* banner = shownBanner();
    const Advert* page = shownPage();
    objBanner->setActive(banner && !page);
    btnCloseBanner->setActive(AdsController::canShowRewardedButton());
    if (banner) txtBanner->text = banner->advert->in(language).title;
    objPage->setActive(page);
    // The texts keep their last words, hidden with the page.
    if (!page) return;
    txtPageTitle->text = page->in(language).title;
    txtPage->text = page->in(language).text;
}

void AdvertView::OpenBanner() {
    if (Banner* banner = shownBanner()) banner->open();
}

void AdvertView::ClosePage() {
    closePage();
}
