// The cylinder of a revolver. A hand turns it as a ratchet does, chamber by chamber, and a blow fires the
// round that is before the barrel.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/firing/fire_shaker.h"
#include "core/firing/primer.h"
#include "core/mechanisms/cylinder/round.h"
#include "core/mechanisms/followers/followers.h"

// A game with shots begins with all chambers filled, and as many rounds lie ready as there are places for
// them. One that is to be taken apart holds the round that is drawn; the others are made from that.
class Cylinder : public DetailDetachable, public Primer {
public:
    enum Phase { inside, comingOff };

    FIELD(Object*, AttachedBounds, nullptr);  // from its place to where it comes free, if it does
    // Held, it slides out by itself, in units for each second; 0 where it is drawn.
    FIELD(float, slipSpeed, 0, kFrom0);
    FIELD(const Clip*, soundOut1, nullptr);  // it leaves its seat,
    FIELD(const Clip*, soundOut2, nullptr);  // ... and the weapon
    FIELD(const Clip*, soundIn1, nullptr);
    FIELD(const Clip*, soundIn2, nullptr);
    FIELD(Round*, round);
    FIELD(int, roundLeft, 1);                // its chamber
    FIELD(Object*, rack);                    // on the table; its children are the places for rounds
    FIELD(int, spentToRenew, 1, Range{1});   // cases there are before they become live rounds again
    FIELD(bool, isFirstEmpty, false);        // a game with shots begins with no round before the barrel
    FIELD(Object*, extractor, nullptr);      // pushes the rounds out: it reaches them where their bases are,
    FIELD(Object*, shellPusher, nullptr);    // ... and spent ones here, if that is another place
    FIELD(DetailController*, rod, nullptr);  // ... when a finger presses this, if one has to
    PART(Object*, reloadObject, "carton", nullptr);  // fills a loose cylinder that is dropped on it
    FIELD(const Clip*, soundReload, nullptr);
    FIELD(DetailController*, handDriver);  // what raises the hand,
    FIELD(Curve, curveOnHand, kShare);     // ... by how far that has gone: 0 at rest, 1 a chamber further
    FIELD(float, radius, 0.2f, kAbove0);   // where a finger turns it, in units
    FIELD(float, openingTurn, 0);          // so many chambers it turns on by itself as the weapon opens
    FIELD(float, bulletSpeed, 100, kAbove0);
    FIELD(bool, kicksAtMuzzle, false);  // the weapon twitches only when the bullet has left the barrel
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FireShaker*, shakerObj);
    FIELD(const Clip*, soundNext);
    FIELD(const Clip*, soundNext2);
    FIELD(const Clip*, soundNext3);
    FIELD(const Clip*, soundRespawn);

    // The weapon is closed: the hand reaches it, and its stop holds it at each chamber.
    RULE(Question, isClosed);
    // A finger turns the closed cylinder, against the hand.
    RULE(Question, turnsBack, never);
    // A finger turns the closed cylinder with the hand, past a stop that is withdrawn.
    RULE(Question, turnsOnwards, never);
    // So far from where the hand has caught it, in chambers: something may hold it.
    RULE(std::function<float()>, roomToTurn, [] { return 2.0f; });
    // Whether rounds can be moved in that chamber, be put into it, and be pushed out of it.
    std::function<bool(int chamber)> roundsMove = [](int) { return true; };
    std::function<bool(int chamber)> takesRound = [](int) { return true; };
    std::function<bool(int chamber)> isExtracted = [](int) { return true; };
    RULE(Question, roundsSlideHome, never);

    // The chamber before the barrel,
    int chamber() const;
    // Whether a chamber is right before the barrel.
    bool isAtChamber() const;
    // How far the closed cylinder has turned away from the nearest one: half a chamber at most.
    float awayFromChamber() const;
    // The one at another place, so many chambers on; -1 when none is right there.
    int chamberAt(float place) const;
    Round* roundIn(int chamber) const;
    bool areRoundsSeated() const;
    bool isLive() const override;
    // How it is turned for a finger to reach that round, if it has to be.
    virtual std::optional<ClipMove> turnedFor(const Round&) const { return std::nullopt; }

    // The weapon opens, or has closed.
    void open();
    void close();
    // Cases on the table are live rounds again, while there are places for more.
    void renewRounds();

    void takeBlow() override;
    void onAllDetach() override;
    void OnCollision(const Contact& contact) override;
    void onGameStart() override;

protected:
    int count() const { return static_cast<int>(round->chambers.size()); }

    void describe(Legs& legs) override;
    void afterOnStart() override;
    void afterOnAllAttach() override { standStill(0); }
    void afterOnAllDetach() override { standStill(0); }
    void afterOnUpdate() override;
    // How far the hand is raised, from 0 to 1.
    virtual float hand() const { return curveOnHand.at(handDriver->travelled()); }
    // Its stop has caught it.
    virtual bool isStopped() const { return isAtChamber(); }
    // The hand has caught its next tooth.
    virtual void onCaught() {}
    void click(float volume = 1);
    // It goes on to the next chamber by itself, while a finger could turn it there.
    void sendOn() { sentTo = tooth + 1; }

private:
    int wrapped(float chamber) const;
    bool layRounds();
    // Every chamber gets a live round: first of the cases, then of what lies about.
    bool fill();
    void standStill(float at);
    void turnOn(float raised);
    void turnClosed();
    void turnOpen();
    void kickAtMuzzle();
    float turnedByFinger() const;

    std::vector<Round*> rounds;
    // Counted in chambers: how far it has turned, and where the hand catches it.
    float turn = 0;
    float tooth = 0;
    float sentTo = 0;         // it goes on until it is caught there
    float spin = 0;           // for each second
    bool isTurnedOn = false;  // past its tooth by a finger, not by the hand
    bool isBulletInBarrel = false;
};

// Drops into the cylinder's notches: at `fromAngle` it holds it, at `toAngle` it lets it turn.
class CylinderStop : public Follower {
public:
    FIELD(Cylinder*, cylinder);

protected:
    void follow() override;
};
