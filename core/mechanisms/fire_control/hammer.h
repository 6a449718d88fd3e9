// A hammer that the slide, the trigger or a finger draws back, that sears hold on its notches, and that
// strikes the firing pin.
#pragma once

#include <functional>
#include <vector>

#include "core/firing/primer.h"
#include "core/mechanisms/action/slide.h"
#include "core/parts/detail_fixed.h"
#include "engine/base/curve.h"

// Its angle grows as it is cocked. A class of its own fills `notches`, and then calls this one's `describe`:
// clips and tests bring the hammer to them by their names, and `down` again.
class NotchedHammer : public DetailFixed {
public:
    PART(Breech*, slide, "boltCarrier", nullptr);  // what else cocks it, and has to be closed for a blow
    FIELD(Primer*, cartridge);                     // what it strikes
    // How far the slide pushes it back: its angle by how far that is open.
    FIELD(Curve, curveOnSlide, Curve());
    FIELD(float, fallSpeed, 2500, kAbove0);  // degrees for each second
    // Where it rests, a little off the firing pin: it rebounds from that, and comes no nearer with a blow
    // that must not reach the cartridge.
    FIELD(Vec3, reboundAngle, kNoAngle);
    FIELD(Vec3, weakAngle, 0.0f);            // let go from no further back than this it strikes nothing
    FIELD(bool, strikesWhenSlipped, false);  // ... from further back it does, though no sear has held it yet
    FIELD(const Clip*, soundFire);
    FIELD(const Clip*, soundMisFire);  // when it meets no firing pin, or an open slide

    int CockedState = 0;  // the notch on which it is held, from 1; 0 while it is free

    // What else must hold for a blow to reach the cartridge,
    RULE(Question, strikesWhen);
    // and for the slide to push it back, besides that the part which carries it is in its place.
    RULE(Question, underSlideWhen);
    // The angle at which something else holds it up: a barrel's lock that is open; 0 while nothing does.
    RULE(std::function<float()>, heldUp, [] { return 0.0f; });
    // How far it has rebounded to its rest, from 0 to 1, where a lever pushes it there as the trigger comes
    // forward.
    RULE(std::function<float()>, rebound, [] { return 1.0f; });

    int standing() const override { return CockedState; }
    bool isHeldBySear() const override { return foundIn() > 0; }
    bool fallsFromSear() const override { return true; }
    bool wouldStrike() const override { return strikesWhen(); }
    // It lies on the firing pin of a slide that is closed.
    bool isOnFiringPin() const;
    // Where nothing draws it.
    const Vec3& restAngle() const { return reboundAngle == kNoAngle ? fromAngle : reboundAngle; }

    // How far the sear of that notch may stand in its way: the passing hammer pushes it aside, and it snaps
    // in behind it.
    float getRoomFor(int notch) const;
    int lastNotch() const { return static_cast<int>(notches.size()); }

    const DetailController* movesAfter() const override { return slide ? &slide->part() : nullptr; }
    void check(const Complaint& report) override;
    void onTouchUp() override;

protected:
    struct Notch {
        const char* name;
        const Vec3* angle;  // the weapon has no such notch if it is negative
        Question isHeld;    // whether its sear stands in the way
        const Clip* sound;
    };
    std::vector<Notch> notches;

    void describe(Legs& legs) override;
    // Its sears decide, not the finger alone.
    void onCheckState() override {}
    void afterOnUpdate() override;
    void changeLeg(const Leg& next) override;
    // Begin a game held on that notch, or down.
    void beginOnNotch(int notch);
    // How fast it falls now, in degrees for each second.
    virtual float fallSpeedNow() const { return fallSpeed; }
    // The angle at which something holds it that may also lead it gently down; 0 while nothing does.
    virtual float ledBack() { return 0; }
    // How far a finger can draw it back.
    virtual Vec3 limitAngle() const { return toAngle; }
    // Whether a blow reaches the cartridge.
    bool canFire() const { return isClosed() && strikesWhen(); }
    // What is heard of a blow that does not reach it.
    virtual const Clip* missSound() const { return soundMisFire; }

private:
    bool isClosed() const { return !slide || (slide->isWorking() && slide->isOnFirePosition()); }
    // Where the slide reaches it.
    bool isUnderSlide() const;
    float pushedBack() const;
    void findNotch();
    void strike();

    bool isCocked = false;   // it has a way to fall
    int flickedTo = 0;       // the notch to which the thumb that has left it takes it on; 0 for none
    bool wasOnLast = false;  // before a hand took it
};

// Lies loose in the bolt until the hammer pushes it forward. What keeps it back, as a block does, has to be
// out of its way when the hammer comes; later it can't return.
class StruckPin : public DetailFixed {
public:
    StruckPin() { needs({"moveBoundsObj"}); }  // from its rest to the primer

    FIELD(NotchedHammer*, hammer);

    const DetailController* movesAfter() const override { return hammer; }

protected:
    void afterOnUpdate() override;
};
