// The action of the PKM: its bolt carrier turns out of the open receiver, and draws each cartridge backwards
// out of the belt before it takes it forward.
#pragma once

#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/feeding/belt.h"
#include "core/mechanisms/feeding/feed_cover.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/rail_part.h"

// Every game begins with it on the sear.
class pkmSlide : public OpenBolt {
public:
    enum Phase { turning = inNotch + 1, comingOut };

    FIELD(Object*, AttachedBounds1);      // from the rear stop up, where it turns to `toAngle`,
    FIELD(Object*, AttachedBounds2);      // and from there out of the receiver
    FIELD(DetailController*, pistonObj);  // hinged on it, it stays level while the carrier turns
    PART(DetailController*, doorObj,
         "ejectionDoor");  // of the port; it opens by its own travel, and springs shut
    FIELD(DetailController*, doorLeverObj);
    FIELD(Curve, doorOpening, kShare);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    // What must hold for it to leave the weapon, or to go back in.
    RULE(Condition, canLeave);

    const DetailController* movesAfter() const override { return cartridge; }  // its shot drives it back

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    void moveDoor();
};

// Its grip folds out while it is held or drawn.
class pkmCockingSlide : public ChargingHandle {
public:
    PART(DetailController*, handObj, "cockingGrip");

protected:
    void afterOnUpdate() override;
};

// The carrier turns it free, to `fromAngle`.
class pkmBolt : public RailPart {
public:
    FIELD(pkmSlide*, boltCarrier);
    FIELD(Vec3, lockedAngle);

protected:
    void afterOnUpdate() override;
};

class pkmBelt;

// It hangs under the receiver. In a game of firing its belt is filled again where cartridges stand. The way
// there may lead over the gun: one that is not full goes on only where it is let go.
class pkmBoxMag : public LatchedPart {
public:
    FIELD(pkmBelt*, belt);
    PART(DetailController*, doorObj, "boxLid");  // the belt holds it open
    PART(Object*, reloadObject, "carton");
    FIELD(const Clip*, soundReload);

    void OnCollision(const Contact& contact) override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// Lifted off the tray it drops into its box. An empty one slides out of the weapon, and is of no more use.
class pkmBelt : public Belt {
public:
    enum Phase { inBox = onTray + 1 };

    FIELD(pkmBoxMag*, box);
    FIELD(Object*, Bounds2);                 // its place in the box
    FIELD(std::vector<Object*>, boxedLine);  // on which it lies there
    FIELD(Object*, PreDetachPoint);          // where an empty one leaves the weapon, and which way
    FIELD(const Clip*, soundBeltOutEmpty);

    // All that hold its first cartridge down, or have room for it.
    RULE(Condition, canConnect, toBeSaid);
    // Else its own weight draws it off the tray.
    RULE(Condition, isHeldThere, toBeSaid);

    // Filled again it lies in its box. False when it was full already.
    bool ReloadAll();
    void onGameStart() override;
    void OnCollision(const Contact&) override {}

protected:
    void describe(Legs& legs) override;
    void runOut() override;
    const std::vector<Object*>& currentLine() const override;
};

// The one cartridge between belt and chamber: the carrier draws it out of the belt, and it drops onto the
// tray. From there the carrier takes it forward, or a hand takes it out through the open top.
class pkmBulletInserter : public DetailFixed, public CartridgeSource {
public:
    enum State { onTray, drawn, gone };

    FIELD(Object*, Bounds0);  // out of its link,
    FIELD(Object*, Bounds1);  // down onto the tray,
    FIELD(Object*, Bounds3);  // and out of the weapon
    FIELD(pkmBelt*, belt);
    PART(pkmSlide*, slide, "boltCarrier");
    PART(BulletPool*, bulletPoolObj, "cases");
    PART(Object*, OutDirectionPoint, "topPort");
    FIELD(Curve, drawing, kShare);  // how far it is out of its link, by the travel of the carrier
    FIELD(float, dropsAt, kShare);  // ... and where that lets it drop

    RULE(Question, isTrayShut, toBeSaid);  // enough for the carrier to take it along
    RULE(Question, isShut, toBeSaid);      // cover and tray are closed over it

    const CartridgeSource* supply() const override { return this; }
    bool isInPlace() const override { return isTrayShut(); }
    int count() const override { return state == onTray ? 1 : 0; }
    void take() override { way().take(gone); }
    void giveBack() override { way().take(onTray); }

    std::string stateName(int itsState) const override;
    // The belt stays on the tray: under the cover, by a cartridge in the claw, or behind the drawn carrier.
    bool holdsBelt() const;
    // How far it lifts the pusher in the cover, which then presses it down on the tray: from 0 to 1.
    float lifts() const;

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override { beginOn(gone); }
    void afterOnUpdate() override;

private:
    static constexpr int dropping = gone + 1;
    bool meetsClaw() const;  // the first cartridge on the belt
    void throwOut();
};

// The belt comes in and goes out under its two doors. A cartridge that is drawn out lifts its pusher.
class pkmCover : public FeedCover {
public:
    PART(DetailController*, lockObj, "coverLatch");
    PART(DetailController*, bulletPusherObj, "cartridgePusher");
    PART(DetailController*, doorInObj, "beltDoor");
    PART(DetailController*, doorOutObj, "linkDoor");
    FIELD(pkmBelt*, belt);
    FIELD(pkmBulletInserter*, loadedCartridge);

protected:
    void afterOnUpdate() override;
};

// The feed lever, which swings as the carrier goes back, and the pawls: the lower one pushes the belt on and
// ducks under it on its way back, the upper one holds it meanwhile.
class pkmPawls : public DetailFixed {
public:
    PART(pkmSlide*, slide, "boltCarrier");
    FIELD(pkmBelt*, belt);
    PART(DetailController*, pawlDownObj, "feedPawl");
    PART(DetailController*, pawlUpObj, "holdingPawl");

protected:
    void afterOnUpdate() override;
};
