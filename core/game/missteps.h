// What was wrong in a round: the parts that a hand has moved before their turn, and those that it should have
// moved first.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "core/game/clip.h"

class Condition;
class DetailController;
class GameController;

class Missteps {
public:
    explicit Missteps(const GameController& itsGame) : game(itsGame) {}

    using Parts = std::vector<const DetailController*>;
    struct Told {
        Parts tooEarly;
        Parts first;
        bool isEmpty() const { return tooEarly.empty() && first.empty(); }
    };

    void forget() { missteps.clear(); }
    // That step of this game has just been done, and is a wrong one as everything is now.
    void note(int step);
    // What was wrong with the last one,
    Told last() const;
    // ... and with the whole round: the least that explains it. Who forgets one thing hears of that alone,
    // though all steps after it were wrong.
    Told all() const;

private:
    // What was amiss when a wrong step was done. Either its mover came too early, or all that was to do too
    // late.
    struct Misstep {
        bool isDetaching = false;
        const DetailController* mover = nullptr;      // a hand did the step with it
        std::map<int, const DetailController*> toDo;  // by the steps that bring them where they should be
        Parts tooEarly;                               // they were on their way to a later step
    };
    struct Blame {
        Parts tooEarly;
        std::vector<int> late;  // steps
        size_t size() const { return tooEarly.size() + late.size(); }
    };

    // That part isn't as `step` wants it since the one that `asked` for that: it has been taken on already
    // towards a later one, and not left behind.
    bool isFurtherOn(const DetailController& part, const Condition& wanted, int asked, int step) const;
    // What completes that step and isn't so yet.
    Parts missingFor(int step) const;
    // What no hand moves goes along with the others.
    void leaveOutFollowers(Parts& parts) const;
    // The one of these missing parts that a hand moves next to do that step.
    const DetailController* firstOf(Parts parts, int step) const;
    TutorClip clipOf(int step) const;
    // The part that a hand moves to do that step.
    const DetailController* moverOf(int step) const;
    void addLeast(bool isDetaching, Told& told) const;
    // The least that explains these as well; `best` is what has been found so far.
    static void explain(const std::vector<const Misstep*>& all, size_t from, const Blame& blame,
                        std::optional<Blame>& best);

    const GameController& game;
    std::vector<Misstep> missteps;
};
