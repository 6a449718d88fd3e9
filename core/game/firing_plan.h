// What has to be done next for a weapon to fire. That is worked out from how it stands now, whatever has been
// done to it; all that is remembered is what it leads to, and what a hand has tried already.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/game/detour.h"
#include "core/game/reassembly.h"
#include "core/game/supply.h"

class FiringPlan {
public:
    explicit FiringPlan(const GameController& itsGame) : supply(itsGame), game(itsGame), detour(itsGame) {}

    // What a hand wants: what it has last tried in vain tells that.
    enum Aim {
        nothing,  // it knows by itself what to do
        aShot,
        cartridges,    // as many as a hand puts in, and then a shot
        anotherRound,  // the one in the chamber doesn't fire: the hammer may be down
        aMove          // of a part that a hand has tried to move
    };
    struct Wish {
        Aim aim = nothing;
        ClipMove move = {};
        const DetailController* tried = nullptr;  // in vain, which has told it
    };
    // That holds from now on, and nothing else.
    void leadTo(const Wish& its);
    // No ghosts had asked a hand for what it has done with that part: does it still want the same?
    void noteOwnWay(const DetailController& part, bool isPutOn);

    // What to do now; nothing when all is done.
    TutorClip next();
    // What the tutorial next takes off the weapon, or opens, in its order; nothing when it is apart.
    std::optional<ClipMove> nextOff() const;
    // With what to begin for that move to be made; nothing when no way is known.
    TutorClip wayTo(const ClipMove& move) const;
    // A hand has done something of what that shows: where it comes round again another way is told,
    void noteTried(const TutorClip& shown) { detour.noteInVain(shown.moves.front()); }
    // ... or all of it.
    void noteDone(const TutorClip& shown);
    // It has fired: whatever was tried has helped.
    void hasFired();

    // No part is missing, unless it is put on to feed it,
    bool isTogether() const;
    // ... and a hand works that one to load and to fire: a selector in any case.
    bool works(const DetailController& part) const;
    bool isOnSafe() const;

    Supply supply;

private:
    // How that wish is known, in words.
    std::string told() const;
    // Each tells what is next for one thing, and nothing when that is so. The first that isn't is shown.
    TutorClip toFillLoose();    // a magazine that is off, and empty, is filled before it goes on
    TutorClip toFreeBolt();     // a clip in its guide keeps that open: it is emptied, or comes out
    TutorClip toFreeTrigger();  // loaded and cocked, it fires as soon as that can be pulled
    TutorClip toPushHome();     // what feeds it hangs half out: so it fires in no case
    TutorClip toPutTogether();  // no part is missing
    TutorClip toFill();         // by hand, where it is filled so
    TutorClip toFeed();         // a magazine with cartridges is in
    TutorClip toClose();
    TutorClip toCock();  // ... with a round before the bolt, and no safety on

    // What has to be done before that action; the action itself when nothing has.
    TutorClip firstFor(const TutorClip& action, Detour::Freedom freedom = Detour::keepsOrder) const;
    bool isTried(const TutorClip& clip) const;
    // What can be put on or moved home for that at once, or soon.
    TutorClip nearestHome(const std::vector<Condition>& needed) const;
    // Where another one sits in its place, as with screws, a loose part may do as well elsewhere.
    ClipMove whereItFits(const ClipMove& home, const std::vector<Condition>& needed) const;
    // A loaded magazine comes out before any other part comes off, or an open bolt goes in: else that fires.
    TutorClip unloadedFirst(const TutorClip& next) const;
    // All that is left for a weapon that is together, loaded and closed.
    TutorClip wayToFire() const;
    // A lock that is opened only for the next move stays shut where that is free.
    void leaveOutUnlocking(std::vector<ClipMove>& moves) const;
    // With a loaded magazine in, what holds the slide open is pushed, in place of that drawing.
    std::optional<ClipMove> toLetSlideGo(const TutorClip& drawing) const;

    // What has to be so for it to fire, as far as is known.
    std::vector<Condition> needed() const;
    // Parts that are not in their places, though a weapon is to have them there.
    std::vector<const DetailController*> missing() const;

    // The parts that sears hold, and on which notch.
    std::vector<std::pair<const DetailController*, int>> held() const;

    const GameController& game;
    Detour detour;  // knows what was tried since it fired, came together or apart
    Wish wish;
    std::vector<std::pair<const DetailController*, int>> heldInVain;  // ... as it didn't fire
    int countWhenAsked = 0;  // of the cartridges, as a hand last told what it wants
    bool isWhole = true;
    std::vector<const DetailController*> missingAtShot;  // at the last one
    std::vector<const DetailController*> doneWithout;    // it has fired twice in a row without them
    std::optional<Reassembly> reassembly;                // once the shorter ways have been tried
};
