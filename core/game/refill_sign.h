// Tells where cartridges are to be had once the weapon has run out of them.
#pragma once

#include "engine/ui/rect.h"

class CartridgeSource;
class Cylinder;
class GameController;
class StripperClip;

// In a game with shots, a text just before the carton: as long as there is no cartridge in what the carton
// fills.
class RefillSign : public Component {
public:
    FIELD(Object*, carton);
    FIELD(Rect*, text);

    // No cartridge is left in it, nor any other way to get one.
    bool isAllEmpty() const;

    void sceneStart() override;
    void lateUpdate() override;

private:
    const GameController* game = nullptr;
    std::vector<const CartridgeSource*> sources;
    std::vector<const Cylinder*> cylinders;
    std::vector<const StripperClip*> clips;
};
