// The links panel of the main menu.
#pragma once

#include <string>

#include "engine/ui/push_button.h"

// Where there is no page to lead to there is no button, and without any the panel's tab is not there either.
class PanelLinks : public Component {
public:
    FIELD(PushButton*, btnRate);
    FIELD(PushButton*, btnCommunity);
    FIELD(Object*, tab);

    PanelLinks();

    void created() override;

    // Open the program's page in the store: what follows "market://".
    void goToGooglePlay(const std::string& URL);
    void goToSocials(const std::string& URL);
};
