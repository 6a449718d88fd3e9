// What the tutorial shows first where a part can't go as its clip leads it: another one has to be pushed
// home, switched over, put on or taken off before.
#pragma once

#include <algorithm>
#include <deque>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

#include "core/game/clip.h"
#include "core/parts/foretold.h"

class GameController;

class Detour {
public:
    // To make way anything may be moved, also what the next step wants to stay.
    enum Freedom { keepsOrder, movesAnything };
    explicit Detour(const GameController& itsGame) : game(itsGame) {}

    // The clips that these make up are called by why they are shown.
    // With which move of another part to begin, so that this one can be made, and its step be right. What
    // helps only while a hand holds it there is followed by the move for which it is held. None when nothing
    // stands in its way, or nothing is known to help.
    TutorClip before(const ClipMove& wanted, Freedom freedom = keepsOrder) const;
    // The same for the step to be right where all that its clip shows has been done.
    TutorClip toEndStep() const;
    // ... and what of that can be done just as well before the last move, while that is still to be made.
    TutorClip beforeLast(const ClipMove& last) const;
    // With which move to begin for that one to be made at last, if it can be: itself, or another one.
    TutorClip towards(const ClipMove& goal) const;

    // A hand has done that, and it is wanted again. After some tries another way is told, if there is one: a
    // hand may have let go too early.
    static constexpr int kTries = 2;
    void noteInVain(const ClipMove& move) { inVain.push_back(endOf(move)); }
    bool wasInVain(const ClipMove& move) const { return std::ranges::count(inVain, endOf(move)) >= kTries; }
    void forget() { inVain.clear(); }
    // How much keeps a hand from that move, whichever side the weapon is turned to; nothing where it is none.
    int hindrancesTo(const ClipMove& move) const;
    // After the first of them more would keep a hand from the other one.
    bool wouldHinder(const ClipMove& first, const ClipMove& other) const;
    // The table, or what is under the weapon now, keeps a hand from that move: the weapon has to be turned
    // over, or back.
    bool needsOtherSide(const ClipMove& move) const;

private:
    class Search;
    // A part, the leg where it has come to rest, and whether it was drawn on before.
    using End = std::tuple<const DetailController*, const Leg*, bool>;
    static End endOf(const ClipMove& move);
    struct Candidate {
        ClipMove move;
        std::vector<std::pair<DetailController*, Legs::Place>> ends = {};  // where it leaves which parts
        bool isHeld = false;                                               // there; else it has been let go
        size_t legs = 0;                                                   // that it leads over
        bool isNear = false;                                               // to where it is
        // A cartridge that it throws out of the chamber.
        const DetailController* thrownOut = nullptr;

        int missing = 0;        // what then still stands in the way
        int shutsOut = 0;       // so many other loose parts couldn't go on after it
        bool endsGame = false;  // it would do a step too early
        bool isFree = false;    // a hand can go it now
        // What that says as if it had been gone.
        template <class Question>
        auto askAfter(const Question& question) const {
            const std::deque<Foretold> there = foretold();
            return question();
        }
        std::deque<Foretold> foretold() const;
        // What is shown for it, and with it, if it has to be held for that, the next one.
        std::vector<ClipMove> leadingTo(const ClipMove& next) const;
    };
    // How much keeps a hand from that move with the weapon as it lies.
    int hindrancesHere(const ClipMove& move) const;
    // An earlier step has to be done again, and where that part is it does its share of the next one.
    bool skipsAhead(const DetailController& part) const;
    // So many are done too early: the next one, or later ones. One more would end the tutorial.
    int wrongSteps() const;
    // Where that part can go on its way, and stays, before another hand has to hold something for it.
    std::optional<ClipMove> asFarAsItGoes(const ClipMove& wanted) const;
    // What frees a slide that is to move and is caught open: its stop, or the slide itself, drawn on.
    std::optional<ClipMove> lettingGo(const ClipMove& home) const;
    // What brings a cartridge into the chamber again, where the step wants one there and the magazine still
    // holds one: that is pushed home, and the slide let go or drawn.
    TutorClip loadingAgain() const;
    // What takes an empty magazine from under the slide that it would catch again.
    std::optional<ClipMove> takingEmptyOut() const;
    // Where a hand can take that part, other than to where it is.
    std::vector<Candidate> candidatesOf(DetailController& part) const;
    // What a pull on that trigger brings about, where it fires no shot.
    std::optional<Candidate> pullOf(DetailController& trigger) const;
    // What a hand brings about that draws the bolt back: it then waits on its sear, or has
    // cocked what no finger reaches.
    std::optional<Candidate> drawOfBolt() const;
    // A blow would fire it now.
    bool isLoaded() const;

    const GameController& game;
    std::vector<End> inVain;
};
