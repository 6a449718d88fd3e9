// How cartridges come from the magazine into the chamber and out again.
#pragma once

#include "core/parts/part_of.h"
#include "weapons/pistols1/blowback/row_magazine.h"

class BlowbackGame;

// Carries the stack of cartridges up as they are used. The magazine starts and moves it.
class BlowbackFollower : public PartOf<BlowbackGame, DetailController> {
public:
    BlowbackFollower() { needs({"moveBoundsObj"}); }  // from its place in an empty magazine down

    FIELD(Object*, ZaderjkaPusherPoint);  // where it presses on the slide stop when the magazine is empty
    FIELD(std::vector<Object*>, bulletPositions);  // its place for each number of cartridges, from none up
    FIELD(Object*, podavatelPositions);            // carries the stack
    FIELD(Object*, podavatelPositionsPushedUp);
    FIELD(Object*, podavatelPositionsPushedDown);
    FIELD(float, riseSpeed, 15);  // units for each second

    bool pushedDownByZatvor = false;  // the slide holds the stack down

    bool isMovedByGame() const override { return false; }
    void onStart() override;
    void onUpdate() override;

    void moveByBullets(int count);
    void moveByZaderjka();
};

class BlowbackMagazine : public PartOf<BlowbackGame, RowMagazine> {
public:
    FIELD(BlowbackFollower*, objPodavatel);
    FIELD(Object*, ZatvorBulletPusherPoint);  // of the slide: holds the stack down

    void onStart() override;
    void onUpdate() override;

    // The stack rises only once the slide has gone back behind it.
    void checkPodavatelPushed();

protected:
    BulletEmmiter& chamber() override;
    void takeBackCartridge() override;
    void onMovedInGrip() override;
    void onLatch() override;
};

// The catch at the heel of the grip: kicks when the magazine passes.
class BlowbackCatch : public DetailController {
public:
    FIELD(const Clip*, soundClick);

    void onAllDetach() override;
    void onAllAttach() override;
    void onUpdate() override;

    void PushOnce();
};

class BlowbackEmmiter : public PartOf<BlowbackGame, BulletEmmiter> {
public:
    void onUpdate() override;
    void Fire() override;
    void Emmit() override;
    void OnMagazin() override;
    void OnZatvor() override;
};
