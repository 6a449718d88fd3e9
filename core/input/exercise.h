// What hands know of the game: whether it goes on, and what it wants of them.
#pragma once

#include <optional>

#include "core/parts/workbench.h"

class CameraController;

// What is asked of them is shown by ghosts, in a tutorial. Without one nothing is wanted.
class Exercise : public Workbench {
public:
    enum GameState { waiting_start, playing, paused, game_over, win };

    GameState gameState = waiting_start;
    int progress_step = 0;     // so many steps have been done
    int transparentLevel = 0;  // of the x-ray look
    CameraController* cameraCtrl = nullptr;

    // The weapon is to be taken apart now, or to be put together.
    bool isDetachingGame() const {
        return gameMode == detaching || gameMode == detaching_attaching1 || gameMode == tutorial_detach;
    }
    bool isAttachingGame() const {
        return gameMode == attaching || gameMode == detaching_attaching2 || gameMode == tutorial_attach;
    }

    // Whether what is shown now moves that part next,
    bool wants(const DetailController& part) const { return legWantedOf(part).has_value(); }
    // ... and to which of its legs,
    virtual std::optional<int> legWantedOf(const DetailController& part) const = 0;
    // or moves it at all.
    virtual bool uses(const DetailController& part) const = 0;
    // A tutorial has no use for that part now. A mere tap on it does nothing: it would only be a wrong step.
    virtual bool isOfNoUse(const DetailController& part) const = 0;
    // Whether a finger has to stay on that part, where it is now, while another one moves that one; without
    // one, while it moves any other.
    virtual bool isToBeHeld(DetailController& part, DetailController* moved) const = 0;
};
