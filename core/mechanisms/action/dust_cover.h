// The cover of the ejection port, and the button that pushes the slide shut.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/parts/detail_fixed.h"

// It turns about its own z axis, from closed to open. The user closes it, also over a slide that is held
// open; the slide throws it open as it passes, either way.
class DustCover : public DetailFixed {
public:
    enum State { closed, open };

    PART(Slide*, slide, "boltCarrier");
    FIELD(bool, isOpenAtStart, false);  // also when a game begins with the weapon assembled
    FIELD(const Clip*, soundClose);
    FIELD(const Clip*, soundOpen);

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override;
    void afterOnAllAttach() override;
    void onCheckState() override;

private:
    bool isSlideBehind() const;
    bool isSlidePassing() const;

    bool wasSlideBehind = false;  // in the last pass
    bool wasWideOpen = false;     // since it was last shut
};

// Each full press counts once.
class ForwardAssist : public DetailFixed {
public:
    ForwardAssist() { needs({"moveBoundsObj"}); }  // from its place at rest to where it is pressed in

    FIELD(Slide*, slide);
    FIELD(float, push, kShare);  // how far it pushes the slide, as a share of its travel
    FIELD(const Clip*, soundPush);

protected:
    void describe(Legs& legs) override;
};
