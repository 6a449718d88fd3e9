// While one of these lives, everything is asked as if a part were elsewhere or in another state, or the
// weapon lay on another side. When it goes, all is as it was.
#pragma once

#include "core/parts/legs.h"

class RootDetail;

class Foretold {
public:
    // The part is there, and held or not as it is now,
    Foretold(const DetailController& itsPart, Legs::Place place);
    // ... or in a hand, or let go.
    Foretold(const DetailController& itsPart, Legs::Place place, bool isHeld);
    // A part without a table is in that state.
    Foretold(const DetailController& itsPart, int state);
    Foretold(const RootDetail& itsFrame, bool isFlipped);
    ~Foretold();
    Foretold(const Foretold&) = delete;
    Foretold& operator=(const Foretold&) = delete;

    // What that says as if what follows were so, which is one of the above.
    template <class Question, class... What>
    static auto ask(const Question& question, const What&... what) {
        const Foretold there(what...);
        return question();
    }

private:
    DetailController* part = nullptr;
    const DetailController* other = nullptr;  // without a table
    std::optional<Legs::Imagining> there;
    bool wasHeld = false;
    float* gone = nullptr;  // how far the part is, where rules read that themselves
    float before = 0;
    std::optional<int> stateBefore;
    const RootDetail* frame = nullptr;
    std::optional<bool> side;
};
