// What was wrong in a round: the parts that a hand has moved before their turn, and those that it should have
// moved first.
#pragma once

#include <optional>
#include <vector>

class DetailController;
class GameController;

class Missteps {
public:
    explicit Missteps(const GameController& itsGame) : game(itsGame) {}

    struct Told {
        std::vector<const DetailController*> tooEarly;
        std::vector<const DetailController*> first;
        bool isEmpty() const { return tooEarly.empty() && first.empty(); }
    };

    void forget();
    // That step of this game has just been done, and is a wrong one as everything is now.
    void note(int step);
    // What was wrong with the last one,
    const Told& last() const { return latest; }
    // ... and with the whole round: the least that explains it. Who forgets one thing hears of that alone,
    // though all steps after it were wrong.
    Told all() const;

private:
    // What makes that step a wrong one though it is done in its turn: a shot, or what has been put back.
    // Nothing when a step was left out long before.
    std::optional<Told> spoiltBy(int step) const;
    void addFromOrder(bool isDetaching, Told& told) const;
    // The part that a hand moves to do that step,
    const DetailController* moverOf(int step, bool isDetaching) const;
    // ... and the one that the step is about: a cartridge that has to be out, say.
    const DetailController* subjectOf(int step, bool isDetaching) const;

    const GameController& game;
    Told latest;
    Told others;  // that the order doesn't explain
};
