// The test that every weapon has to pass. It is written once; a weapon adds only what its tables can't tell.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "catalogue/game_start.h"

// Something a user may try and that must not simply work.
struct Attempt {
    const char* what;
    GameStartMode mode;
    std::string before;  // moves that go well; see TutorClip
    std::string tried;   // moves of which one must be refused, or that cost a penalty
    // What the refusal tells among other things: which part stands in the way, or what isn't so.
    std::string refusal;
    static constexpr const char* penalised = "";         // it goes, and costs time
    static constexpr const char* costsNothing = "goes";  // it goes, and is no mistake
    bool isPenalised() const { return refusal.empty(); }
};

// What somebody does after so many steps of taking it apart, and what isn't easily led back from.
struct Undone {
    int steps;
    std::string moves;
    bool isRefused = false;    // hands only try it: it must not go
    bool isAttaching = false;  // the steps are those of putting it together
    std::string told = {};     // what the tutorial then says, among other things
};

struct WeaponHints {
    const char* weapon;  // its key
    // Parts by their names.
    const char* trigger = "trigger";
    const char* magazine = "magazine";
    const char* refill = "ammoBox";  // dropped on that, it comes back full; null for what is filled by hand
    bool hasLid = false;             // ... and hides its cartridges where it lies
    std::string frees = {};          // moves without which it doesn't come out
    std::string unload = {};         // ... and those without which a full one doesn't
    // How it is made ready to fire: at first, as its scene says; and after the last shot, with a new magazine
    // or filled by hand.
    std::string load = {};
    std::string reload = "magazine to attached";
    std::string between = {};    // moves after every shot but the last, for a weapon that doesn't load itself
    std::string slideStop = {};  // the lever that then lets the slide close, if one has held it open
    int capacity;                // shots until it is empty
    int refilled = 0;            // ... after `reload`, where that is another number
    int shotsPerPull = 1;        // with the trigger held: 1, or many for a weapon that goes on by itself
    std::string automatic = {};  // moves that then set a selector to automatic fire, if it has one
    int quickShots = 1;          // so many shots of a burst come faster than the others
    std::string safe = {};       // moves that make a loaded weapon safe, if it has a lever for that
    bool stopsByHand = false;    // a hand may take hold of the slide while a shot drives it
    std::string opens = {};      // moves that open an empty one to be filled, where that needs it,
    std::string closes = {};     // ... and those that close it
    std::vector<Attempt> attempts;
    std::vector<Undone> undone = {};
};

// In the weapon's own folder, in <key>_test.cpp:  WEAPON_TEST(pm, {...});
#define WEAPON_TEST(key, ...)                                               \
    static const WeaponHints key##Hints = __VA_ARGS__;                      \
    INSTANTIATE_TEST_SUITE_P(key, WeaponTest, testing::Values(&key##Hints), \
                             [](const auto&) { return std::string(#key); })

#include "testing/weapon_suite.h"
