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
    objBanner->setActive(banner);
    btnCloseBanner->setActive(AdsController::canShowRewardedButton());
    if (banner) txtBanner->text = banner->advert->in(language).title;
    const Advert* page = shownPage();
    objPage->setActive(page);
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
