// The cartridges in a magazine, and the follower under them: in one column, in two, in two that close up to
// one at the top, or one behind the other in a ring or a spiral.
#pragma once

#include <vector>

#include "core/parts/detail_controller.h"

// The scene draws the cartridges as they lie in a full magazine, from the top down, and beyond them one more
// for each column: those only show how far the stack can be pressed down, and are never seen. Each cartridge
// that is taken moves the others on by one place.
class CartridgeSet : public DetailController {
public:
    FIELD(std::vector<Object*>, bullets);
    FIELD(int, columns, 2, Range{1});
    FIELD(int, inFile, 0, kFrom0);  // at so many places on top both columns come by one behind the other
    // The second row of a drum, drawn as the first. It stands still until that is down to one cartridge, and
    // then follows over its first two places.
    FIELD(std::vector<Object*>, secondRow, std::vector<Object*>());
    FIELD(std::vector<Object*>, wheels, std::vector<Object*>());  // turn on with each cartridge taken,
    FIELD(Vec3, wheelTurn, 0.0f);                                 // by that angle,
    FIELD(Vec3, pocketTurn, 0.0f);                                // and by that one more after each pocket
    static constexpr int pocket = 5;                              // of so many cartridges
    FIELD(Object*, FollowerObj, nullptr);                         // drawn as it stands in an empty magazine
    // The weapon's feed lips, if they lie below those of the magazine: its top cartridge comes down to them.
    FIELD(Object*, lips, nullptr);

    int ammo_size = 0;

    // Whether the top cartridge lies in the second of two columns that both reach the lips.
    bool isTopOnLeft() const;
    int capacity() const { return firstRowCapacity() + secondRowCapacity(); }
    int room() const { return capacity() - ammo_size; }
    bool isFull() const { return room() <= 0; }

    bool isMovedByGame() const override { return false; }
    void created() override;  // full
    void check(const Complaint& report) override;
    void Reload(int ammoSize);
    // False when it was full already.
    bool ReloadAll();
    // One cartridge more comes on top, and presses the others down; when one is taken they rise after it.
    void AddOne();
    void RemoveOne();
    // In every pass: how far the weapon presses the stack down, in cartridges. Below 0 it stands out. Where
    // nothing is in its way the top cartridge comes down to the weapon's lips.
    void press(float depth, bool isWayToLipsFree = false);
    // From one cartridge to the next.
    float spacing() const { return glm::distance(places[0].position, places[1].position); }
    // From one place up to the next, in the set's own space.
    Vec3 rise() const;

private:
    struct Place {
        Vec3 position;
        Quat turn;
    };
    // So many cartridges below the top, in the set's own space; `side` is 1 or -1 for the two columns, and 0
    // for what lies between them.
    Place place(float depth, float side) const;
    // The place of that cartridge of the second row, or of the follower behind the last one.
    Place placeInSecondRow(int cartridge) const;
    static Place between(const std::vector<Place>& row, float depth);
    int firstRowCapacity() const { return static_cast<int>(bullets.size()) - columns; }
    int secondRowCapacity() const { return secondRow.empty() ? 0 : static_cast<int>(secondRow.size()) - 1; }
    // How far the columns stand from the middle at that place, and on which side the cartridge of a full
    // magazine lies there.
    float offset(size_t place) const { return columns == 2 ? places[place].position.y - middle : 0; }
    float sideOf(int cartridge) const;
    Quat wheelAngle() const;
    void layOut();

    std::vector<Place> places;
    std::vector<Place> secondPlaces;  // the first row's first two, and its own
    std::vector<Quat> wheelsAtFirst;
    Place followerPlace{};
    float middle = 0;  // of two columns, across
    float p = 0;       // how far the stack is pressed down now,
    float onLips = 0;  // and how far its top cartridge has come to the weapon's lips
};
