// What somebody has undone in a tutorial: an earlier step has to be done again when something that it has
// brought about isn't so any more, and the next one needs it.
#pragma once

#include <vector>

#include "core/game/clip.h"
#include "core/parts/legs.h"

class GameController;

// So many steps lie behind the one that is to be done now: all that are done, unless one of them has to be
// done again.
int stepsBehind(const GameController& game);

class StepAgain {
public:
    explicit StepAgain(const GameController& itsGame) : game(itsGame) {}

    // To be called in every frame; whoever follows the ghosts may be stuck. Tells whether another step has to
    // be done again now, or none any more.
    bool look(bool isStuck);
    void forget();
    // All that its clip shows has been done, and doesn't stay so: a later one may hold it.
    void goOn() { inVain = again; }
    // That step; 0 when there is none.
    int step() const { return again; }
    // What its clip shows, without the parts that a later step has taken further, unless nothing would be
    // left.
    TutorClip clip() const;
    // Takes back to where it was what a hand has moved though no ghost led it.
    std::vector<ClipMove> movedBack() const;

private:
    // The first one of which something is undone.
    int find(bool isStuck);
    // The last step so far that has brought that about, and would again; 0 when none has.
    int broughtAboutBy(const Condition& state, bool isStuck) const;
    // The next one so far that moves the slide; 0 when none does.
    int clearingAfter(int step) const;
    // The step that has cleared the chamber, and left the slide closed, which is held open now; else 0.
    int leftShut() const;
    bool isFurtherOn(const DetailController& part) const;
    TutorClip clipOf(int step) const;
    // A trigger that is to let go what is cocked already needs no slide drawn before it, once that has
    // cleared the chamber.
    void leaveOutClearing(std::vector<ClipMove>& moves) const;

    // Where that part was before a hand took it.
    struct Moved {
        DetailController* part;
        Legs::Place before;
    };
    void watchHands();
    // They were made as the ghosts wanted it, in whatever order.
    void forgetMovesOf(int step);

    const GameController& game;
    std::vector<Moved> rest;   // where all parts are while no hand holds any
    std::vector<Moved> moved;  // without being asked to
    int again = 0;
    int inVain = 0;  // that step, as long as what it was done again for isn't so
    int frames = 0;
    int looks = 0;      // so many have found another one in a row
    int looksFree = 0;  // ... or no hand on any part
};
