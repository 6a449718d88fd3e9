// Prepares the program, once.
#pragma once

#include <string>

#include "engine/scene/component.h"

// In the scene "Init": prepares the program and opens the main menu. A scene that may be the first one to run
// calls Initiate itself when it finds isInited false.
class Init : public Component {
public:
    static inline bool isInited = false;
    // For the menu: "Version 1.0.0".
    static inline std::string version;

    // In the current language.
    static void nameVersion();
    // Adverts, the catalogue, and all that is stored.
    static void Initiate();

    void sceneStart() override;
};
