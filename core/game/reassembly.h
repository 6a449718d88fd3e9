// The way back to a weapon that is together, from wherever somebody has left it, as an armourer goes it: what
// has been put on after the first part that is missing comes off, in the order of the tutorial; then all is
// put on in that of the other one. It may be longer than need be, but it ends.
#pragma once

#include <vector>

#include "core/game/clip.h"
#include "core/parts/condition.h"

class GameController;

// One of these asks that part to be elsewhere.
bool isAmiss(const DetailController& part, const std::vector<Condition>& wanted);

class Reassembly {
public:
    explicit Reassembly(const GameController& itsGame);

    // What is left to do of the next step; nothing when no step is left.
    TutorClip next();
    // All that it shows has been done.
    void hasDone(const TutorClip& clip) { step += clip == told; }

private:
    bool isMissing(const DetailController& part) const;
    // ... the first of them in `order`.
    std::vector<ClipMove>::const_iterator firstMissing() const;
    // With that move something comes off that has been put on after a missing part.
    bool makesWay(const ClipMove& off) const;
    // What of that step of taking it apart makes way.
    TutorClip neededOf(TutorClip clip) const;
    // What of that step of putting it together is left: a part that it has put on may have gone on from
    // there.
    TutorClip leftOf(size_t number) const;
    // Something of that clip is left to be done.
    bool tells(const TutorClip& clip);

    const GameController& game;
    const std::vector<TutorClip> apart, together;
    const std::vector<Condition> needed;
    std::vector<ClipMove> order;  // the last move of each part that is put on, in the order of the first ones
    bool isApart = false;         // as far as it has to be
    size_t step = 0;
    TutorClip told;
};
