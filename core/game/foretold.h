// While one of these lives, conditions are asked as if a part were there, in a hand or let go.
#pragma once

#include "core/parts/legs.h"

class Trigger;

class Foretold {
public:
    Foretold(DetailController& itsPart, Legs::Place place, bool isHeld);
    ~Foretold();
    Foretold(const Foretold&) = delete;
    Foretold& operator=(const Foretold&) = delete;

private:
    DetailController& part;
    const Legs::Imagining there;
    const bool wasHeld;
    Trigger* const trigger;  // if it is one
    float pull = 0;          // ... and how far it is pulled, which is asked itself
};
