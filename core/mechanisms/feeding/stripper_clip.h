// A strip with a row of cartridges. It is set into its guide over the magazine, and the row pushed out of it.
#pragma once

#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/parts/detail_detachable.h"

// It fills the magazine that is in.
class StripperClip : public DetailDetachable {
public:
    enum Phase { seated };

    StripperClip() { needsColliders(2); }  // its own, and that of its cartridges

    FIELD(Object*, AttachedBounds);  // from its seat in the guide up to where it is set in
    // From the top down, and one more that is never seen: the first place in the magazine.
    FIELD(std::vector<Object*>, bullets);
    FIELD(float, p_to_add, 0.9f, kShare);   // pushed on by that share of a cartridge, the lowest one passes
    FIELD(float, restShift, 0.0f, kShare);  // how far the row stays pushed after that
    FIELD(FeedingEmmiter*, cartridge);
    // Shares its guide. When one of the two leaves that, the other one comes back full if it is empty.
    FIELD(StripperClip*, twin, nullptr);
    FIELD(Object*, reloadObject, nullptr);  // fills an empty one that is dropped on it,
    FIELD(bool, isToppedUp, false);         // or also one that is not full
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundReload);
    FIELD(const Clip*, soundAddToMag);

    int ammo_size = 0;

    // The weapon is open, and its guide free. A `LoadingPort` that knows the clip says so by itself.
    RULE(Condition, goesIn);
    // The closing bolt throws out an empty one.
    RULE(Question, thrownOutWhen, never);

    int capacity() const { return static_cast<int>(bullets.size()) - 1; }
    bool isEmpty() const { return ammo_size == 0; }
    bool isIn() const { return AttachedPhase == seated; }
    bool passesPushOn() const override { return isIn(); }

    void created() override;
    void onAllAttach() override { onAllDetach(); }
    void onGameStart() override;
    void OnCollision(const Contact& contact) override;
    // One that lies about and is not full comes back full to where it lay at first.
    void refill();

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override { load(capacity()); }
    void onDetach() override;
    void afterOnUpdate() override;

private:
    bool isToFill() const { return !isIn() && !touchedDown && ammo_size < capacity(); }
    void load(int count);
    void push();
    void layOut();

    std::vector<Vec3> places;
    std::vector<Quat> turns;
    float shift = 0;  // of the row, in cartridges
};
