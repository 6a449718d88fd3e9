// The links panel of the main menu.
#pragma once

#include <string>

#include "engine/scene/component.h"

class PanelLinks : public Component {
public:
    PanelLinks();

    // Open the program's page in the store: what follows "market://".
    void goToGooglePlay(const std::string& URL);
    void goToSocials(const std::string& URL);
};
