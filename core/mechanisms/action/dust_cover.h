// The cover of the ejection port, and the button that pushes the slide shut.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/parts/detail_fixed.h"

// It turns about its own z axis, from closed to open. The user closes it; it opens by itself as soon as the
// slide moves.
class DustCover : public DetailFixed {
public:
    enum State { closed, open };

    PART(Slide*, slide, "boltCarrier");
    FIELD(const Clip*, soundClose);
    FIELD(const Clip*, soundOpen);

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override { beginOn(open, 1); }
};

// Each full press counts once.
class ForwardAssist : public DetailFixed {
public:
    ForwardAssist() { needs({"moveBoundsObj"}); }  // from its place at rest to where it is pressed in

    FIELD(Slide*, slide);
    FIELD(float, push);  // how far it pushes the slide, as a share of its travel
    FIELD(const Clip*, soundPush);

protected:
    void describe(Legs& legs) override;
};
