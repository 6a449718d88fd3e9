// Stocks that fold.
#pragma once

#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"

// It swings between folded, at `fromAngle`, and unfolded, at `toAngle`: over the top when the first is the
// smaller angle, else underneath. Let go on its way it goes on to where a hand has clearly swung it.
class FoldingStock : public DetailFixed {
public:
    enum State { unfolded, folded };

    FIELD(const Clip*, soundClose);
    FIELD(const Clip*, soundOpen);

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(unfolded, foldsUnder() ? 0.0f : 1.0f); }

private:
    bool foldsUnder() const { return fromAngle.y > toAngle.y; }
};

// It folds to the side, from `fromAngle` to `toAngle`, pushed forwards, and is caught there. Let go on its
// way it goes on to where a hand has clearly swung it, or swings open when something stops it. Folded it lies
// under a weapon that is turned back, and holds that up. One that comes off is drawn backwards off its hinge
// while it is open; a weapon adds what else must hold, such as a pin that is out.
class SideFoldingStock : public DetailDetachable {
public:
    enum Phase { unfolded, swinging, folded, comingOff };

    FIELD(Object*, AttachedBounds, nullptr);   // from its hinge to where it comes off, if it does
    FIELD(SideFoldingStock*, other, nullptr);  // its rival for the same hinge
    FIELD(bool, isOnAtStart, true);            // of every game
    FIELD(bool, isFoldedWhenStripped, false);  // how a game begins with the weapon taken apart
    FIELD(float, foldsFrom, 0.5f, kShare);     // about half-way; 1: it only stays folded when it is caught
    FIELD(Vec3, blockByTableAngle, kNoAngle);  // where the table stops it, unless the weapon is turned over,
    FIELD(Vec3, blockByOpticsAngle, 0.0f);     // and where a sight does; for the weapon to say when
    FIELD(const Clip*, soundIn, nullptr);
    FIELD(const Clip*, soundOut, nullptr);
    FIELD(const Clip*, soundRotate01);  // it begins to fold,
    FIELD(const Clip*, soundRotate10);  // is open again,
    FIELD(const Clip*, soundRotate23);  // caught,
    FIELD(const Clip*, soundRotate32);  // and free

    // While that holds it does not fold past that angle.
    void stopAt(const Vec3& angle, Condition when) { stops.push_back({&angle, std::move(when)}); }
    void stopAt(const Vec3&&, Condition) = delete;

    std::string heldUp() const override;
    int stopsOnWayTo(int leg) const override;
    void onAllDetach() override;
    void onAllAttach() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    struct Stop {
        const Vec3* angle;
        Condition when;
    };
    float turnOf(const Vec3& angle) const;
    // A hand has clearly swung it that way, or not clearly enough back.
    bool foldsByItself() const;
    // Something ahead keeps it from being folded.
    bool isBlocked() const;

    std::vector<Stop> stops;
};
