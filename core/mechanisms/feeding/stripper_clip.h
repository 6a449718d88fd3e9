// A strip with a row of cartridges. It is set into its guide over the magazine, and the row pushed out of it.
#pragma once

#include "core/mechanisms/feeding/loading_port.h"

class StripperClip : public DetailDetachable {
public:
    enum Phase { seated };

    StripperClip() { needsColliders(2); }  // its own, and that of its cartridges

    FIELD(Object*, AttachedBounds);  // from its seat in the guide up to where it is set in
    FIELD(Object*, DetachedBounds);
    // From the top down, and one more that is never seen: the first place in the magazine.
    FIELD(std::vector<Object*>, bullets);
    FIELD(float, p_to_add, 0.9f);   // pushed on by that share of a cartridge, the lowest one passes
    FIELD(float, restShift, 0.0f);  // how far the row stays pushed after that
    FIELD(LoadingPort*, port);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundReload);
    FIELD(const Clip*, soundAddToMag);

    int ammo_size = 0;

    int capacity() const { return static_cast<int>(bullets.size()) - 1; }
    bool isEmpty() const { return ammo_size == 0; }
    bool isIn() const { return AttachedPhase == seated; }

    void created() override;
    // It lies on the table when a game begins.
    void onAllAttach() override { onAllDetach(); }
    // One that lies about and is not full comes back full.
    void refill();

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override { load(capacity()); }
    void afterOnUpdate() override;

private:
    void load(int count);
    void push();
    void layOut();

    std::vector<Vec3> places;
    std::vector<Quat> turns;
    float shift = 0;  // of the row, in cartridges
};
