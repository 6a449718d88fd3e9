// What parts know of the game in which they are.
#pragma once

#include <vector>

#include "core/parts/condition.h"
#include "engine/base/maths.h"
#include "engine/scene/component.h"

class Fingers;
class RootDetail;

// The table at which they lie, and whoever sits there: which game is played, how time goes, where their
// siblings are, what fingers do, and what is seen. The game fulfils it.
class Workbench : public Component {
public:
    enum GameMode {
        attaching,
        detaching,
        detaching_attaching1,
        detaching_attaching2,
        firing,
        tutorial_attach,
        tutorial_detach
    };

    // Things that bear this tag are in the picture when a game begins, and go round with the weapon.
    static constexpr const char* kShown = "shown";

    FIELD(float, soundPitch, 1, kAbove0);  // of its parts: those of a heavy weapon sound lower

    GameMode gameMode = detaching;
    // The parts that it starts and moves, in that order: the scene's, unless one has to follow another.
    std::vector<DetailController*> details;
    RootDetail* rootDetail = nullptr;  // the frame
    int timeScaleLevel = 0;            // 0 unless in slow motion
    float TimeScale = 1;
    int UpdateMultiplier = 2;  // passes over all parts in each frame

    // Whether this game begins with the weapon in parts,
    bool startsStripped() const { return gameMode == attaching || gameMode == tutorial_attach; }
    // or with a loaded weapon that is to be taken apart.
    bool startsLoaded() const { return gameMode != firing && !startsStripped(); }
    bool isTutorial() const { return gameMode == tutorial_attach || gameMode == tutorial_detach; }
    // One with shots.
    const Condition isFiringGame{[this] { return gameMode == firing; }, "it must be a game with shots"};
    const Condition isTurnedOver{[this] { return liesTurnedOver(); }, "the weapon must be turned over"};

    // No finger takes that part while this holds. Several words about one part add up.
    virtual void bar(DetailController* part, Condition when) = 0;
    // How much of that has to change before they take it.
    virtual int hindrancesFor(const DetailController& part) const = 0;
    // See that the weapon has written down its tables.
    virtual void describeOnce() = 0;
    // A part has left that state for another one.
    virtual void hasReached(const DetailController& part, int stateBefore) = 0;

    // None before the game has begun.
    virtual Fingers* fingers() const = 0;
    // The pieces of the picture that widgets cover now, in pixels.
    virtual std::vector<Box> coveredPicture() const = 0;
    // All on the table has gone round that line, to the other side: what was in the picture still is.
    virtual void turnPictureOver(float middle) = 0;

private:
    bool liesTurnedOver() const;
};
