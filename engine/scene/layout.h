// Finds places on the table for the parts of a weapon, as an armourer lays them out: in lines around it, each
// near to where it belongs. All places are x and z.
#pragma once

#include <vector>

#include "engine/base/maths.h"

class Layout {
public:
    // Everything is turned over about this place, so there has to be as much room to its right as to its
    // left.
    explicit Layout(Vec2 weaponPlace) : pivot(weaponPlace) {}

    // Something lies there already.
    void occupy(Vec2 low, Vec2 high);
    // A place for the middle of a thing that belongs at `home`; it is occupied from now on.
    Vec2 findPlace(Vec2 size, Vec2 home);
    // How far to move it all to bring it to the middle of the table, as it is and turned over.
    Vec2 wayToMiddle() const;

private:
    struct Area {
        Vec2 low, high;
        Vec2 middle() const { return (low + high) / 2.0f; }
    };
    float sizeWith(const Area& area) const;
    bool isFree(const Area& area) const;

    Vec2 pivot;
    std::vector<Area> taken;
};
