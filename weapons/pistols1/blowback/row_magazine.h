// A magazine that holds its cartridges itself: a row of objects, of which it shows as many as are left. It is
// pushed into the grip until it latches. Dropped on a box of cartridges it comes back full.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/parts/stateful_part.h"

// Its z axis points into the grip.
class RowMagazine : public StatefulPart {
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
    FIELD(Object*, respawnPoint);          // where a refilled magazine lies
    FIELD(Object*, reloadObject);          // refills a magazine that is dropped on it
    FIELD(std::vector<Object*>, bullets);  // the first ones are shown, as many as it holds

    RowMagazine() { needsColliders(1); }

    int ammo_size = 0;
    bool isReloadOnDetach = true;

    void OnCollision(const Contact& contact) override;
    void onAllDetach() override;
    void onAllAttach() override;

    // To fire, it is full and can be filled again; else it holds one cartridge, and another one is in the
    // chamber of a weapon that is to be taken apart.
    void onGameStart() override;
    virtual void reloadBullets(int count);
    void addOneBullet() { reloadBullets(ammo_size + 1); }
    void removeOneBullet() { reloadBullets(ammo_size - 1); }

protected:
    // It goes in last, and comes out first.
    void describe(Legs& legs) override;
    void changeLeg(const Leg& next) override;

    virtual BulletEmmiter& chamber() = 0;
    // It is released from its seat: a cartridge that waits on its lips goes back into it.
    virtual void takeBackCartridge() = 0;
    // Its place in the grip is another one, which matters to the slide stop.
    virtual void onMovedInGrip() = 0;
    // The catch has clicked over it.
    virtual void onLatch() = 0;
};
