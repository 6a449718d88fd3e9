// A bipod that folds. Its legs hang on a head, and a finger that takes hold of one moves the head.
#pragma once

#include "core/mechanisms/levers/selector.h"
#include "core/parts/detail_detachable.h"

// Folded at `fromAngle`, spread at `toAngle`. With a `middleAngle` it is spread there, and `toAngle` is a
// second place to fold it to.
class Bipod : public Selector {
public:
    enum State { folded, spread, foldedForward };

    FIELD(Vec3, middleAngle, kNoAngle);

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(spread); }
};

// At `fromAngle` it lies against the other leg, as long as the bipod is folded, or held by its head or mount;
// else it is spread, to `toAngle`.
class BipodLeg : public DetailFixed {
public:
    PART(Bipod*, head, "bipod");
    FIELD(Vec3, tableAngle);  // spread on the side on which the weapon lies
    FIELD(bool, isLeft, false);

    DetailController* handsOnTo() const override { return head; }

protected:
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    bool isInHand() const;
    Vec3 wantedAngle() const;
};

// A leg that is folded by itself, whatever the other one does. Its rests are told as those of a `Bipod`.
// Where what it sits on comes off, the leg then hangs there, straight or folded, and a finger on it has that
// part.
class FoldingLeg : public Selector {
public:
    enum State { folded, spread, foldedForward };

    FIELD(Vec3, middleAngle, kNoAngle);
    FIELD(Vec3, tableAngle);  // straight: where the table is in the way of one that is spread
    FIELD(bool, isFoldedAtStart, false);
    FIELD(bool, hangsFolded, false);

    DetailController* handsOnTo() const override { return isOnWeapon() ? nullptr : mount(); }

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;
    std::pair<Vec3, Vec3> ends() const override;

    virtual bool isOnWeapon() const { return !mount() || !off(mount())(); }
    // In every pass: say where it rests, folded and spread.
    virtual void chooseRests();

    Vec3 foldedNow{0};
    Vec3 spreadNow{0};

private:
    DetailDetachable* mount() const { return object->parent()->get<DetailDetachable>(); }
    State hanging() const { return hangsFolded ? folded : spread; }
    bool reachesTable() const;
    const Vec3& spreadAngle() const { return middleAngle == kNoAngle ? toAngle : middleAngle; }

    Vec3 foot{0};  // from its pivot, as the leg itself sees it
};
