// The cartridges in a magazine, in one column or in two, and the follower under them.
#pragma once

#include <vector>

#include "core/parts/detail_controller.h"

// The scene draws the cartridges as they lie in a full magazine, from the top down, and beyond them one more
// for each column: those only show how far the stack can be pressed down, and are never seen.
class CartridgeSet : public DetailController {
public:
    FIELD(std::vector<Object*>, bullets);
    FIELD(int, columns, 2);
    FIELD(Object*, FollowerObj, nullptr);  // drawn as it stands in an empty magazine

    int ammo_size = 0;

    int capacity() const { return static_cast<int>(bullets.size()) - columns; }
    bool isFull() const { return ammo_size >= capacity(); }

    void created() override;  // full
    void Reload(int ammoSize);
    // False when it was full already.
    bool ReloadAll();
    // One cartridge more comes on top, and presses the others down; when one is taken they rise after it.
    void AddOne();
    void RemoveOne();
    // In every pass: how far the weapon presses the stack down, in cartridges.
    void press(float depth);

private:
    struct Place {
        Vec3 position;
        Quat turn;
    };
    // So many cartridges below the top, in the set's own space.
    Place place(float depth, float column) const;
    void layOut();

    std::vector<Place> places;
    Place followerPlace{};
    float p = 0;  // how far the stack is pressed down now
};
