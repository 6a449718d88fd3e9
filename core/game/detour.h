// What the tutorial shows first where its next step can't be done as its clip leads it, or wouldn't be right:
// the first move of the shortest chain that leads there.
#pragma once

#include <tuple>
#include <vector>

#include "core/game/clip.h"

class GameController;
class Leg;

class Detour {
public:
    explicit Detour(const GameController& itsGame) : game(itsGame) {}

    // The first move towards making this one possible, and its step right. What helps only while a hand holds
    // it there is followed by the move for which it is held. Empty if nothing is in the way, or no help is
    // known. The clip is called by why it is shown, for tests that fail.
    TutorClip before(const ClipMove& wanted) const;
    // The same where all that the step's clip shows has been done, and the step isn't right yet.
    TutorClip toEndStep() const { return before(ClipMove()); }
    // What the step will still ask after this last move of its clip, if that can be done now already.
    TutorClip beforeLast(const ClipMove& last) const;

    // A hand has done that, and it is wanted again. After some tries another way is told, if there is one.
    void noteInVain(const ClipMove& move) { inVain.push_back(endOf(move)); }
    void forget() { inVain.clear(); }
    // How much keeps a hand from that move, whichever side the weapon is turned to; nothing where it is none.
    int hindrancesTo(const ClipMove& move) const;
    // The table, or what is under the weapon now, keeps a hand from that move: the weapon has to be turned
    // over, or back.
    bool needsOtherSide(const ClipMove& move) const;

private:
    class Search;
    // A part, the leg where it has come to rest, and whether it was drawn on before.
    using End = std::tuple<const DetailController*, const Leg*, bool>;
    static End endOf(const ClipMove& move);
    // How much keeps a hand from that move with the weapon as it lies.
    int hindrancesHere(const ClipMove& move) const;

    const GameController& game;
    std::vector<End> inVain;
};
