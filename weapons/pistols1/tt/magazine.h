// How cartridges come from the magazine into the chamber and out again.
#pragma once

#include "core/parts/part_of.h"
#include "weapons/pistols1/blowback/row_magazine.h"

class ttGameCtrl;

// Carries the stack of cartridges up as they are used, and lifts the slide stop after the last one. The
// magazine starts and moves it.
class ttFollower : public PartOf<ttGameCtrl, DetailController> {
public:
    ttFollower() { needs({"moveBoundsObj"}); }

    FIELD(Object*, SlideStopPusherPoint);          // of the slide stop: what it lifts
    FIELD(std::vector<Object*>, bulletPositions);  // its place for each number of cartridges, from none up
    FIELD(Object*, followerPositions);             // carries the stack
    FIELD(Object*, followerPositionsPushedUp);
    FIELD(Object*, followerPositionsPushedDownWithBullets);
    FIELD(Object*, followerPositionsPushedDownWithoutBullets);
    FIELD(Object*, pushedBySlidePoint);  // of the slide; in that zone it presses the stack down
    FIELD(Collider*, PushedBySlideZone);

    bool isMovedByGame() const override { return false; }
    void Reload(int count) { put(placeFor(count)); }
    void moveByBullets(int count);
    void moveBySlideStop();
    // In every pass: the slide presses the stack down, or lets it rise.
    void moveStack(int count);

private:
    Vec3 placeFor(int count) const { return bulletPositions[static_cast<size_t>(count)]->position(); }
    void put(Vec3 place);
};

class ttMagazine : public PartOf<ttGameCtrl, RowMagazine> {
public:
    FIELD(ttFollower*, followerObj);

    void onStart() override;
    void onAllDetach() override;
    void onGameStart() override;
    void onUpdate() override;

    // The catch lets it out.
    void Push();
    // The top cartridge is on its way into the chamber, but not yet gone.
    void hideUpperBullet() { bullets[static_cast<size_t>(ammo_size) - 1]->setActive(false); }

protected:
    BulletEmmiter& chamber() override;
    void takeBackCartridge() override;
    void onMovedInGrip() override;
    void onLatch() override;
};

// The button behind the trigger. Its bounds lead into the frame.
class ttMagazineLock : public PartOf<ttGameCtrl, DetailController> {
public:
    ttMagazineLock() { needs({"moveBoundsObj"}); }

    void onAllAttach() override {}
    void onUpdate() override;

    // It gives way to the magazine.
    void PushOnce() { setInCurrentBoundsPercentPosition(1); }
};

// The cartridge rises on the lips only once the slide is behind it, and its nose is led into the chamber.
class ttBulletEmmiter : public PartOf<ttGameCtrl, BulletEmmiter> {
public:
    ttBulletEmmiter() { needs({"magazinBounds"}); }

    // Where its nose points: a path, along which it goes with a point of the slide.
    FIELD(DetailController*, bulletDirectionPoint);
    FIELD(Object*, bulletDirectionPointStart);

    void onUpdate() override;
    void Fire() override;
    void Unload() override;
    void Emmit() override;
    void OnMagazin() override;
    void OnZatvor() override;
};
