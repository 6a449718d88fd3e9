// The catch that holds the slide open after the last cartridge. On some pistols it is also the pin that keeps
// the slide on the frame.
#pragma once

#include "core/mechanisms/action/rail_slide.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"

// The follower of an empty magazine lifts it into the way of the slide, or a finger while the slide is behind
// it. A push, or a slide that is drawn back from it with no empty magazine in, lets it drop. Where a weapon
// is different, it says so.
class SlideStop : public DetailDetachable, public SlideRest {
public:
    enum Phase { seated, comingOut };  // raised or lowered, it is seated

    PART(Slide*, slide, "boltCarrier");
    FIELD(FeedingEmmiter*, cartridge);
    // As a pin it is pushed down and then works itself out along this path; let go on its way it goes back
    // in.
    FIELD(Object*, PinBounds, nullptr);
    FIELD(Vec3, drawnAngle, kNoAngle);    // ... turning to this angle as it goes
    FIELD(bool, stopsAtMark, true);       // without it the slide goes back no further than to its mark
    FIELD(bool, goesWithFollower, true);  // the follower lifts it
    FIELD(bool, goesDownByHand, true);    // a finger pushes it down
    // It drops as soon as nothing lifts it any more, though the slide rests on it: an empty magazine that
    // leaves lets that go.
    FIELD(bool, dropsUnderSlide, false);
    FIELD(const Clip*, soundPush, nullptr);
    FIELD(const Clip*, soundOnSlideStop);
    FIELD(float, pinSpeed, 0.5f, kAbove0);      // of the pin, in units for each second
    FIELD(const Clip*, soundPutIn, nullptr);    // into its hole,
    FIELD(const Clip*, soundIn, nullptr);       // home,
    FIELD(const Clip*, soundPushOut, nullptr);  // on its way out,
    FIELD(const Clip*, soundOut, nullptr);      // and off

    // What else lifts it, wherever the slide is. In front of a closed slide it holds nothing open.
    RULE(Question, liftedWhen, never);
    // When a finger raises it under a slide that is behind it. It then stays up until that rests on it.
    RULE(Question, raisedByHandWhen, [this] { return touchedDown; });
    // Drawn back from it the slide doesn't let it drop: only a push does.
    RULE(Question, staysWhen, never);
    // What must hold for it to stand in the slide's way, if that is more than that the part on which it sits
    // is in.
    RULE(Question, holdsWhen);

    const SlideRest* slideRest() const override { return this; }
    bool isRaised() const { return way().current().number == raised; }
    bool isPressed() const override { return isRaised(); }
    bool isLiftedByOthers() const override { return liftedWhen(); }
    bool catchesAgain() const override { return isRaised() && isLifted(); }
    bool carriesSlide() const override { return isRaised() && slide->isHeldOpen; }
    bool letsSlideGo() const override { return carriesSlide() && goesDownByHand && !isLifted(); }
    bool staysUp() const override { return staysWhen(); }
    const DetailController* awaited() const override {
        return slide->standsAt(slide->OnSlideStopPoint) ? nullptr : slide;
    }

    // For the weapon's tables: it is the pin of that slide, which has a take-down mark. While a finger holds
    // the pin it draws the slide there, if that may be.
    void keeps(RailSlide& slideOnPin, const Condition& mayDraw);

    void onAllDetach() override;
    void check(const Complaint& report) override;

protected:
    void describe(Legs& legs) override;  // raised at `fromAngle`, lowered at `toAngle`
    void afterOnStart() override;
    void onCheckState() override;

private:
    static constexpr int lowered = seated;
    static constexpr int raised = comingOut + 1;

    void describePin(Legs& legs);
    bool isLifted() const;
    bool isUnderSlide() const;

    bool isPushedUp = false;     // by a finger, and the slide has not come to rest on it yet
    bool hasLetSlideGo = false;  // pushed down by the finger that still holds it
};
