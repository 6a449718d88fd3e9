#include "shell/menu/panel_links.h"

#include "catalogue/achievements_ctrl.h"
#include "engine/platform/window.h"

COMPONENT(PanelLinks);

PanelLinks::PanelLinks() {
    offer("goToGooglePlay", &PanelLinks::goToGooglePlay);
    offer("goToSocials", &PanelLinks::goToSocials);
}

void PanelLinks::goToGooglePlay(const std::string& URL) {
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isMarket);
    openLink("market://" + URL);
}

void PanelLinks::goToSocials(const std::string& URL) {
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isShared);
    openLink(URL);
}
