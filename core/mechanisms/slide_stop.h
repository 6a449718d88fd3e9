// The catch that holds the slide open after the last cartridge.
#pragma once

#include "core/mechanisms/feeding_emmiter.h"

// The follower of an empty magazine lifts it into the way of the slide, or a finger while the slide is behind
// it. A push, or a slide that is drawn back from it with no empty magazine in, lets it drop.
class SlideStop : public DetailFixed {
public:
    enum State { lowered, raised };

    FIELD(Slide*, slide);
    FIELD(FeedingEmmiter*, cartridge);
    FIELD(const Clip*, soundPush);
    FIELD(const Clip*, soundOnSlideStop);

    void check(const Complaint& report) override;

protected:
    void describe(Legs& legs) override;  // raised at `fromAngle`, lowered at `toAngle`
    void onCheckState() override;

private:
    bool isLifted() const;
    bool carriesSlide() const;

    bool isPushedUp = false;  // by a finger, and the slide has not come to rest on it yet
};
