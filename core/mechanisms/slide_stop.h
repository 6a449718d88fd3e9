// The catch that holds the slide open after the last cartridge.
#pragma once

#include "core/mechanisms/feeding_emmiter.h"

// The follower of an empty magazine lifts it into the way of the slide. A push, or a slide that is drawn
// back from it with no empty magazine in, lets it drop.
class SlideStop : public DetailFixed {
public:
    enum State { lowered, raised };

    FIELD(Slide*, slide);
    FIELD(BoxMagazine*, magazine);
    FIELD(FeedingEmmiter*, cartridge);
    FIELD(const Clip*, soundPush);
    FIELD(const Clip*, soundOnSlideStop);

protected:
    void describe(Legs& legs) override;  // raised at `fromAngle`, lowered at `toAngle`
    void onCheckState() override;

private:
    bool isLifted() const;
};
