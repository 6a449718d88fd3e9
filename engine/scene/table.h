// Brings a weapon onto the table: its frame, and its parts as they lie when it has been taken apart.
#pragma once

#include "engine/scene/places.h"

class Table {
public:
    Table(const ValueReader& valueReader, Places& itsPlaces) : values(valueReader), places(itsPlaces) {}

    // All parts, as drawn. What is none may come along.
    void add(Object& object, SceneEntry& entry) { things.push_back({&object, &entry, {}, nullptr}); }
    // The frame lies so high that nothing of the assembled weapon sinks into the table, on whichever side it
    // lies. Each part is told how high that would be for it alone, in fields `holdsUp` and `holdsUpTurned`.
    void layFrame();
    // Each part goes where it says. Those that come off and say nothing are laid out by themselves.
    void strip();

private:
    struct Thing {
        Object* object;
        SceneEntry* entry;
        Vec2 home;                // over the table, on the assembled weapon
        const SceneValue* table;  // where it lies, if that is told
    };
    Thing* frame();
    bool comesOff(const Thing& thing) const;
    void strip(Thing& thing);
    void layOut(const std::vector<Thing*>& parts);
    void findOverlaps() const;
    std::optional<Vec2> placeGiven(const SceneValue* value, float scale) const;

    const ValueReader& values;
    Places& places;
    std::vector<Thing> things;
};
