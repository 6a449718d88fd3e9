// The magazine with its follower and catch, and the cartridge that travels from it into the chamber.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/parts/part_of.h"
#include "core/parts/stateful_part.h"

class PMGameController;

// Carries the stack of cartridges up as they are used. The magazine starts and moves it.
class PM_podavatel : public PartOf<PMGameController, DetailController> {
public:
    PM_podavatel() { needs({"moveBoundsObj"}); }

    FIELD(Object*, ZaderjkaPusherPoint);  // where it presses on the slide stop when the magazine is empty
    FIELD(std::vector<Object*>, bulletPositions);  // its place for each number of cartridges, from none up
    FIELD(Object*, podavatelPositions);            // carries the stack
    FIELD(Object*, podavatelPositionsPushedUp);
    FIELD(Object*, podavatelPositionsPushedDown);

    bool pushedDownByZatvor = false;  // the slide holds the stack down

    void onStart() override;
    void onUpdate() override;

    void moveByBullets(int count);
    void moveByZaderjka();
};

// Its z axis points into the grip.
class PM_magazin : public PartOf<PMGameController, StatefulPart> {
public:
    enum State {
        detached,
        attached_move,  // in the grip, not latched
        attached
    };

    FIELD(Object*, detachedBounds);
    FIELD(Object*, predetachedBounds);  // from where it leaves the grip up to the catch
    FIELD(Object*, attachedBounds);     // from the catch to its seat
    FIELD(int, MAX_AMMO, 8);
    FIELD(const Clip*, soundClipIn1);
    FIELD(const Clip*, soundClipIn2);
    FIELD(const Clip*, soundClipOut1);
    FIELD(const Clip*, soundClipOut2);
    FIELD(const Clip*, soundReload);
    FIELD(Object*, respawnPoint);  // where a refilled magazine lies
    FIELD(Object*, reloadObject);  // refills a magazine that is dropped on it
    FIELD(PM_podavatel*, objPodavatel);
    FIELD(std::vector<Object*>, bullets);     // the first ones are shown, as many as it holds
    FIELD(Object*, ZatvorBulletPusherPoint);  // of the slide: holds the stack down

    int ammo_size = 0;
    bool isReloadOnDetach = true;

    void OnCollision(const Contact& contact) override;
    void onStart() override;
    void onAllDetach() override;
    void onAllAttach() override;
    void onUpdate() override;

    void reloadBullets(int count);
    void addOneBullet() { reloadBullets(ammo_size + 1); }
    void removeOneBullet() { reloadBullets(ammo_size - 1); }
    // The stack rises only once the slide has gone back behind it.
    void checkPodavatelPushed();

protected:
    void describe(Legs& legs) override;
    void changeLeg(const Leg& next) override;

private:
    void placeFollower();
};

// The catch at the heel of the grip: kicks when the magazine passes.
class PM_zashelka : public DetailController {
public:
    FIELD(const Clip*, soundClick);

    void onAllDetach() override;
    void onAllAttach() override;
    void onUpdate() override;

    void PushOnce();
};

class PM_BulletEmmiter : public PartOf<PMGameController, BulletEmmiter> {
public:
    void onUpdate() override;
    void Fire() override;
    void Emmit() override;
    void OnMagazin() override;
    void OnZatvor() override;
};
