// Lights up a small part that ghosts lead: the ghost of a pin is soon far from it, and there are others
// beside it.
#pragma once

#include "engine/scene/component.h"

class Camera;
class DetailController;
class GameController;

// A ring around the part that is to be moved next, as long as that is small in the picture.
class Halo : public Component {
public:
    void measure() override;
    void sceneStart() override;
    void lateUpdate() override;

private:
    // That part; null when there is none, or it is seen well enough.
    const DetailController* smallOne() const;

    const GameController* game = nullptr;
    const Camera* eye = nullptr;
    float drawnRadius = 1;
};
