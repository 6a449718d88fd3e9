// The room that things take on the table, seen from above. By it they are laid beside one another.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/base/four.h"
#include "engine/scene/object.h"

// The box around what is solid on an object and goes with it for good; what has a body of its own is another
// thing. Empty when nothing is solid.
Box ownBounds(const Object& object);
// Around all that is solid on it, exactly: a tilted thing would else hover over the table.
Box snugBounds(const Object& object);

// A pin on its end, which would stay so on the table.
bool standsOnEnd(const Object& object);

class Footprint {
public:
    Footprint() = default;
    // Of all that is solid on the object and below it. What `isOther` picks out lies there by itself.
    explicit Footprint(const Object& object, const std::function<bool(const Object&)>& isOther = {});

    bool isEmpty() const { return pieces.empty(); }
    // Its lowest and highest x and z.
    Vec2 low() const { return {-reach(kLeft), -reach(kNear)}; }
    Vec2 high() const { return {reach(kRightwards), reach(kAway)}; }
    Vec2 middle() const { return (low() + high()) / 2.0f; }
    // At least so far apart are the two, once this one has been moved by that way; below 0 they overlap.
    float gapTo(const Footprint& other, Vec2 moved = Vec2(0)) const;
    // Whether the other one, moved by that way, lies in a narrow ring of this one: it gets out nowhere.
    bool isAround(const Footprint& other, Vec2 moved) const;

private:
    // How far a convex piece reaches in directions that are spread evenly over the table, four at a time.
    static constexpr size_t kDirections = 16;
    static constexpr size_t kRightwards = 0, kAway = 4, kLeft = 8, kNear = 12;
    using Piece = std::array<Four, kDirections / 4>;

    static Vec2 direction(size_t index);
    static float gapBetween(const Piece& mine, const Piece& its, const Piece& shift);
    float reach(size_t direction) const { return whole[direction / 4][direction % 4]; }
    void add(const Object& object, const std::function<bool(const Object&)>& isOther);

    std::vector<Piece> pieces;
    Piece whole{};
};

// The shortest way by which a thing comes to lie within these limits and beside all others, that far from
// them. When there is no such place it comes to lie where it is over them least. Ways that don't suit are
// left out.
Vec2 wayToFreePlace(const Footprint& thing, const std::vector<Footprint>& others, Vec2 low, Vec2 high,
                    float gap, const std::function<bool(Vec2)>& suits = {});
