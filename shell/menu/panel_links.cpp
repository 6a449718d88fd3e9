/*
 * Gives two buttons their addresses from the settings, hides a button without one, and on a press
 * unlocks an achievement and opens the link.
 */
#include "shell/menu/panel_links.h"

#include <utility>

#include "catalogue/achievements_ctrl.h"
#include "engine/base/settings.h"
#include "engine/platform/window.h"

COMPONENT(PanelLinks);

PanelLinks::PanelLinks() {
    offer("goToGooglePlay", &PanelLinks::goToGooglePlay);
    offer("goToSocials", &PanelLinks::goToSocials);
}

void PanelLinks::created() {
    bool isAnyThere = false;
    for (const auto& [button, address] :
         {std::pair(btnRate, setting("storePage")), std::pair(btnCommunity, setting("communityPage"))}) {
        // Writes into the first action, so each button must come with at least one.
        button->actions.front().argument = address;
        button->object->setActive(!address.empty());
        isAnyThere |= !address.empty();
    }
    tab->setActive(isAnyThere);
}

void PanelLinks::goToGooglePlay(const std::string& URL) {
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isMarket);
    // The scheme is added here, so the setting holds only what follows it.
    openLink("market://" + URL);
}

void PanelLinks::goToSocials(const std::string& URL) {
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isShared);
    openLink(URL);
}
