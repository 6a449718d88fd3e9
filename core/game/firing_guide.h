// Shows the way to whoever gets no shot out of a weapon: in free firing there is no text that would tell it.
#pragma once

#include <optional>

#include "core/game/effort.h"
#include "core/game/firing_plan.h"
#include "engine/scene/component.h"

class Grenade;

// Once a hand has tried something in vain, ghosts show what its plan tells, one thing after the other, until
// the weapon has fired or does what the hand wanted. So they do for whoever has no cartridge left, and stops
// to think, or reaches into the box of cartridges: what that fills goes there.
class FiringGuide : public Component {
public:
    PART(DetailController*, trigger, "trigger");
    FIELD(const Clip*, soundBlocked);  // the trigger is pulled against the safety

    void check(const Complaint& report) override;
    void sceneStart() override;
    void frameUpdate() override;
    // A game begins: what was wanted and shown in the one before is forgotten.
    void onStartGame();

private:
    void watchHand();
    void takeHold(DetailController& part);
    // The hand that takes the next part need not wait to see what has come of the last one.
    bool isClear(const Effort& before, const DetailController& takenNow) const;
    // It is clear what has come of that.
    void judge(const Effort& done);
    // What the hand wanted by that, if that tells anything: a shot, or a part's way. Who pulls at the same
    // part again wants that off, or what it carries,
    std::optional<FiringPlan::Wish> wishOf(const Effort& vain, bool isAgain) const;
    // ... that part off, at which it pulls again; or, where that stays, what comes off it,
    std::optional<ClipMove> wantedOff(const Effort& vain) const;
    // ... to work the action, or to open the weapon, though that is locked: what unlocks it,
    std::optional<ClipMove> toUnlock(const Effort& vain) const;
    // ... to close it, though it is caught open and nothing feeds it,
    std::optional<ClipMove> toClose(const Effort& vain) const;
    // ... or to launch a grenade.
    std::optional<ClipMove> toLaunch() const;
    void show(const TutorClip& clip);
    int countShots() const;

    GameController* game = nullptr;
    const Grenade* grenade = nullptr;  // where there is one
    std::optional<FiringPlan> plan;
    std::optional<Effort> effort;                    // until it has been judged
    const DetailController* pulledInVain = nullptr;  // when a hand was last at work
    TutorClip shown;                                 // empty when nothing is
    bool isToLook = false;                           // in the next frame, for what to show
    bool hasLooked = false;                          // in the last one: now the hand comes first
    bool wasTurnedOver = false;
    int shots = 0;
    int cartridges = 0;
    float idle = 0;        // seconds since a hand has let go,
    float sinceShot = 0;   // ... and since the last shot
    bool isHasty = false;  // the hand pulls again before it can know what has come of that
};
