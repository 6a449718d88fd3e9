// A cartridge belt: it lies on the feed tray, and the rest of it hangs out of the weapon. The scene draws its
// links with their cartridges in a row, as they lie on the tray, and the lines of points along which they
// hang:
//
//   belt:
//     class: Belt
//     links: {count: 100, at: [430, 26], step: [0, 0, 14.5], angle: [0, 90, 0], shape: beltLink}
//     line: [{at: [430, 26], on: frame}, {at: [430, 26, 45], on: frame}, ...]   # from the first cartridge
//     looseLine: [{at: [430, 0, 60]}, ...]                                      # off the weapon
//     feeder: boltCarrier
//
// The cartridge names it as what it is fed from (`magazine: belt`); what else draws cartridges out of it
// calls `take`. Where a line comes back over itself its layers lie a link apart, or more.
#pragma once

#include "core/firing/bullet_pool.h"
#include "core/mechanisms/feeding/cartridge_source.h"
#include "core/mechanisms/followers/chain.h"
#include "core/parts/detail_detachable.h"

class Belt : public DetailDetachable, public CartridgeSource {
public:
    enum Phase { onTray };  // in others, a weapon's own, it lies along its line from the beginning

    FIELD(Object*, AttachedBounds);  // from its place on the tray to where it comes off
    FIELD(std::vector<Object*>, links);
    FIELD(std::vector<Object*>, line);
    // With the weapon turned over. Of two colliders the second one then stands for the first.
    FIELD(std::vector<Object*>, turnedLine, std::vector<Object*>());
    FIELD(std::vector<Object*>, looseLine);
    // A belt that stays in one piece: its empty links, drawn in a row as the others, and their line from the
    // first cartridge on.
    FIELD(std::vector<Object*>, emptyLinks, std::vector<Object*>());
    FIELD(std::vector<Object*>, emptyLine, std::vector<Object*>());
    FIELD(std::vector<Object*>, turnedEmptyLine, std::vector<Object*>());
    FIELD(BulletPool*, linkPool, nullptr);  // throws out the links of one that falls apart

    // What moves it on, and where that stands for the weapon being closed, 0, and open, 1.
    PART(DetailController*, feeder, "boltCarrier");
    FIELD(Curve, feed, Curve({{0, 0}, {1, 1}}), kShare);
    // So much of the way from link to link it goes as the weapon closes.
    FIELD(float, movedClosing, 0.5f, kShare);

    FIELD(int, loadedToStrip, 20, kFrom0);  // cartridges on it when the weapon is to be taken apart
    FIELD(bool, refillsItself, true);       // in a game of firing, when it is empty
    FIELD(Object*, reloadObject);           // fills one that is dropped on it
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundReload);

    int ammo_size = 0;

    int capacity() const { return static_cast<int>(links.size()); }
    void Reload(int ammoSize);

    // Whether it hangs on the weapon, with all that it holds.
    bool hangsOn() const { return object->isActive() && !isOff(); }
    // How far its first cartridge still has to come, in links.
    float awaited() const { return missing; }
    bool hangsBeside() const override { return true; }
    const CartridgeSource* supply() const override { return this; }
    bool isInPlace() const override;
    int count() const override { return ammo_size; }
    void take() override;
    void giveBack() override;

    void created() override;
    void check(const Complaint& report) override;
    // There is none where the weapon begins in parts.
    void onGameStart() override;
    void OnCollision(const Contact& contact) override;
    void physicsUpdate() override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { comeToRest(); }
    void afterOnAllDetach() override { comeToRest(); }
    void afterOnUpdate() override;
    // The last cartridge has been fed: it leaves the weapon.
    virtual void runOut();
    // The line on which it hangs now.
    virtual const std::vector<Object*>& currentLine() const;

private:
    // How the links lie depends on these.
    struct Hang {
        const std::vector<Object*>* line = nullptr;
        float begin = 0;  // of the first link with a cartridge, along the line
        int loaded = 0;
        int empty = 0;
        bool isUpsideDown = false;
        bool operator==(const Hang&) const = default;
    };

    void comeToRest();
    Vec3 middleOfEmptyLinks() const;
    void moveOn();
    Hang hang() const;
    void layOut();
    // So many of a row as there are places; the others are hidden.
    void lay(const std::vector<Object*>& row, std::span<const LaidLink> places, Vec3 drawnWay);
    bool isTurnedOver() const;
    float opened() const { return feed.at(feeder->travelled()); }

    Vec3 drawnStep{0};  // from link to link, as the belt itself sees it
    Quat drawnTurn = kNoRotation;
    Hang laid;
    float missing = 0;          // so far is the first cartridge from its place on the tray, in links
    bool hasClosed = false;     // the weapon, since the last cartridge was taken
    bool hasEmptyLink = false;  // on the tray
    bool isReloadOnDetach = false;
};
