/*
 * Puts the plain Stechkin through the shared weapon test by means of a table. Moves are written as
 * text, "part to position", with semicolons between moves made one after another. The attempts at
 * the end are moves that must not simply succeed: each has a start mode, preparing moves that may
 * be empty, the move itself and the expected outcome.
 */
#include "testing/weapon_test.h"

WEAPON_TEST(aps, {
                     .weapon = "aps",
                     .trigger = "trigger",
                     .magazine = "magazine",
                     .refill = "ammoBox",
                     .load = "safety to single; slide to attached_zaderzka",
                     .reload = "magazine to attached",
                     .slideStop = "slideStop",
                     .capacity = 20,
                     .shotsPerPull = 1,
                     .automatic = "safety to multi",
                     .safe = "safety to hold",
                     .attempts =
                         {
                             {"the slide with the selector on safe", GameStartMode::detaching, "",
                              "slide to attached", Attempt::refused},
                             {"opening the guard under a hammer that is down", GameStartMode::firing,
                              "safety to single", "guard to open", Attempt::refused},
                             {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                              "safety to single; slide to attached_zaderzka", Attempt::penalised},
                         },
                 });
