// Shows the adverts that are due: a line at the bottom of the menu, and now and then a card that has to be
// closed.
#pragma once

#include "engine/ui/text.h"

class AdvertView : public Component {
public:
    FIELD(Object*, objBanner);
    FIELD(Text*, txtBanner);
    FIELD(Object*, btnCloseBanner);  // pays with an advert that has to be ready
    FIELD(Object*, objPage);
    FIELD(Text*, txtPageTitle);
    FIELD(Text*, txtPage);

    AdvertView();

    void OpenBanner();
    void ClosePage();

    void frameUpdate() override;
};
