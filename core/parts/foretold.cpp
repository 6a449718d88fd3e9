#include "core/parts/foretold.h"

#include <utility>

#include "core/parts/root_detail.h"

Foretold::Foretold(const DetailController& itsPart, Legs::Place place)
    : Foretold(itsPart, place, itsPart.touchedDown) {}

Foretold::Foretold(const DetailController& itsPart, Legs::Place place, bool isHeld)
    : part(&itsPart.way().mover()), there(std::in_place, part->way(), place), gone(part->toldTravel()) {
    wasHeld = std::exchange(part->touchedDown, isHeld);
    if (gone) before = std::exchange(*gone, place.leg->number == part->way().first() ? 0.0f : 1.0f);
}

Foretold::Foretold(const DetailController& itsPart, int state)
    : other(&itsPart), stateBefore(std::exchange(other->foretoldState, state)) {}

Foretold::Foretold(const RootDetail& itsFrame, bool isFlipped)
    : frame(&itsFrame), side(std::exchange(frame->foretoldSide, isFlipped)) {}

Foretold::~Foretold() {
    if (frame) frame->foretoldSide = side;
    if (other) other->foretoldState = stateBefore;
    if (part) part->touchedDown = wasHeld;
    if (gone) *gone = before;
}
