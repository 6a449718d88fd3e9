// How a weapon is filled by hand: loose cartridges are pushed into its open port one by one, and taken out
// there.
#pragma once

#include "core/firing/cartridge_pool.h"
#include "core/mechanisms/feeding/cartridge_set.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"

// The one cartridge between the port and the magazine. Taken hold of, the top cartridge rises to the port,
// and there goes over into the hand; let go before, it slides back.
class LoadingPort : public DetailFixed {
public:
    enum State { idle, passing, falling };

    // From its place on the magazine to the port, with the zone over which cartridges are pushed in.
    FIELD(Object*, AttachedBounds);
    FIELD(bool, isAlwaysInUse, false);      // in all games, not only in those with shots
    FIELD(int, loadedToFire, 4);            // cartridges in the magazine when a game with shots begins,
    FIELD(int, loadedToStrip, 0);           // and when the weapon is to be taken apart
    FIELD(Object*, RemoveBounds, nullptr);  // the way on which cartridges fall out of an open magazine
    FIELD(CartridgeSet*, MagazineBulletsObj);
    FIELD(FeedingEmmiter*, cartridge);
    FIELD(CartridgePool*, bulletPoolObj);
    FIELD(std::vector<StripperClip*>, clips, std::vector<StripperClip*>());
    FIELD(const Clip*, soundBulletIn);
    FIELD(const Clip*, soundBulletOut);
    FIELD(const Clip*, soundBulletToMag);
    FIELD(const Clip*, soundBulletFromMag);

    // Nothing covers the port: the bolt is back.
    Condition opensWhen;
    // The bottom of the magazine is off.
    Condition emptiesWhen{[] { return false; }};

    // Whether anything may be put in from above, and how many cartridges there is room for.
    bool isFree() const;
    int room() const;
    bool allowTouch() const;

    // A loose cartridge arrives.
    void AddOne();
    // Lay out again what has been used of the clips and of the cartridges on the table.
    void refill();
    void onGameStart() override;

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override;
    void afterOnUpdate() override;

private:
    bool isClipInTheWay() const;
    void takeFromMagazine();
    // A cartridge leaves the weapon there.
    BulletShell& takeLoose(const Object* place);
    void putIntoHand();
    void dropOne();
};

// A loose cartridge that can be picked up, and pushed into the port. Spent cases can only be picked up.
class LooseCartridge : public DetailDetachable {
public:
    enum Phase { loaded };

    FIELD(LoadingPort*, port);
    FIELD(Object*, DetachedBounds);

    void onStart() override;
    void onAllDetach() override { vanish(); }
    void onAllAttach() override { vanish(); }
    void onGameStart() override {}  // the pool lays them out

    // It has just been taken out there, and is in a hand.
    void comeOut() { way().enter(loose); }

protected:
    void describe(Legs& legs) override;

private:
    void vanish();
};
