// A striker: a spring drives it forward until the bolt stops it, unless a sear holds it behind its notch.
#pragma once

#include <functional>

#include "core/firing/primer.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/mechanisms/followers/followers.h"
#include "core/parts/detail_detachable.h"
#include "engine/base/curve.h"

// The stop is a matter of the bolt, the notch stands on the frame: so it is cocked whether the bolt draws it
// back as it opens or presses it against the sear as it closes.
class Striker : public DetailDetachable {
public:
    enum Phase { inside };

    FIELD(Object*, AttachedBounds);          // from its foremost place out of the bolt
    FIELD(Object*, CockedPos);               // on the frame: the sear's notch,
    FIELD(Object*, HalfCockedPos, nullptr);  // and an earlier one, which catches it as it is eased forward
    // Where the bolt stops it, as a share of its way, by how far that is open.
    FIELD(Curve, curveOnBolt, kShare);
    FIELD(float, strikeSpeed, 7, kAbove0);  // units for each second
    FIELD(Primer*, cartridge);              // what it strikes
    FIELD(bool, beginsCocked, false);
    FIELD(const Clip*, soundIn, nullptr);
    FIELD(const Clip*, soundOut, nullptr);
    FIELD(const Clip*, soundCock);
    FIELD(const Clip*, soundFire);
    FIELD(const Clip*, soundMissFire);

    bool isCocked = false;  // the sear holds it
    bool isHalfCocked = false;
    bool isHeldBySear() const override;
    bool fallsFromSear() const override { return true; }
    bool wouldStrike() const override { return strikesWhen(); }

    // How far the bolt is open: 0 locked, 1 unlocked.
    RULE(std::function<float()>, openness, [] { return 0.0f; });
    // The bolt is in the weapon, where the sear can reach the striker.
    RULE(Question, isUnderSear);
    // The sear lets it go, or past.
    RULE(Question, releasedWhen);
    // A hand pushes it forward past the sear.
    RULE(Question, givesToPushWhen, never);
    // A blow reaches the cartridge; else it is only heard.
    RULE(Question, strikesWhen, toBeSaid);
    // Its spring is held in the bolt, and drives it; else it only slides home when it is let go.
    RULE(Question, sprungWhen);
    // That spring is there at all: without it the striker lies where the sear lets go of it.
    RULE(Question, hasSpring);
    // How far the safety draws it back from where it would rest, as a share of its way.
    RULE(std::function<float()>, drawnBack, [] { return 0.0f; });

    // How far it lies behind its foremost place, as a share of its way.
    float getAttachedPercent() const;

    // The bolt that carries it: it falls only once that has closed with a cartridge before it.
    const DetailController* movesBefore() const override { return object->parent()->get<DetailController>(); }
    // The bolt itself holds it behind the sear's notch.
    bool isDrawnPastSear() const;

    void onAllDetach() override;

protected:
    void describe(Legs& legs) override;
    // The leg on which it works in the bolt.
    void workLeg(Legs& legs);
    void afterOnAllAttach() override;
    void afterOnAllDetach() override { uncock(); }
    void afterOnUpdate() override;

private:
    void findNotch();
    bool isPushedPastSear() const;
    void uncock() { isCocked = isHalfCocked = canFire = false; }
    void strike();

    float stop = 0;        // it can't go further forward now
    bool canFire = false;  // it falls for the first time since it was cocked
};

// The sear of a striker. The trigger draws it down, and so does a striker that lies over it.
class StrikerSear : public Follower {
public:
    FIELD(Trigger*, trigger);
    FIELD(Striker*, striker);
    FIELD(Curve, curveOnStriker, kShare);     // how far, by how far that lies behind its foremost place
    FIELD(float, releasePull, 0.4f, kShare);  // so far pulled, the trigger frees the striker

    bool isReleased() const { return trigger->triggeredPercent > releasePull; }

protected:
    void follow() override;
};
