// How far the user has got with what a tutorial's clip asks.
#pragma once

#include <vector>

#include "core/game/clip.h"

class ClipProgress {
public:
    void begin(const TutorClip& clip);
    // To be called in every frame: a slide that has been drawn back stays done when its spring closes it.
    void watch();
    // The moves that are still to be made, in their order.
    std::vector<const ClipMove*> left() const;
    // Whether the part is where that move takes it.
    static bool isThereNow(const ClipMove& move);
    // Whether it is on its leg, or allowed to set out for it.
    static bool canGoNow(const ClipMove& move);
    // It goes back towards the start of the path on which its part is.
    static bool leadsForward(const ClipMove& move);

private:
    struct Watched {
        const ClipMove* move;
        bool isThere = false;
        bool isDone = false;     // it has been there, and needn't go back
        bool isFresh = false;    // it has come there in this frame, in its turn
        bool isBrought = false;  // the hand that had it last has led it there, and not away again
        bool isHeld = false;
        bool hasRested = false;  // there, let go
        int otherOn = 0;         // the leg of the next move's part when this one was done
    };
    // The part that it has brought onto the weapon lies off that again, or the other way round, and none of
    // the later moves wants it there.
    bool isTakenBack(const ClipMove& move, std::vector<Watched>::const_iterator later) const;
    // Let go now it doesn't come to rest where that move would leave it: a hand has led it on, or back.
    static bool isLedPast(const ClipMove& move);
    // Its part is to be moved on now.
    bool goesOnNext(size_t index) const;
    // What its part has to do after that.
    const Watched* after(size_t index) const;
    bool isLeft(size_t index) const;
    // A later move takes its part there once more.
    bool comesBack(size_t index) const;
    // The part stands there from an earlier move, and has to go away and come back.
    bool isStillThere(size_t index) const;

    std::vector<Watched> moves;
};
