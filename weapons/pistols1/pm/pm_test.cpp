#include "testing/weapon_test.h"

WEAPON_TEST(pm, {
                    .weapon = "pm",
                    .trigger = "trigger",
                    .magazine = "magazine",
                    .refill = "ammoBox",
                    .load = "safety to single; slide to attached_zaderzka",
                    .reload = "magazine to attached; slide to attached_zaderzka 50%",
                    .capacity = 8,
                    .shotsPerPull = 1,
                    .attempts =
                        {
                            {"the slide with the safety on", GameStartMode::detaching, "",
                             "slide to attached", Attempt::refused},
                            {"lifting the slide with the guard closed", GameStartMode::firing,
                             "safety to single", "slide to preattached_move", Attempt::refused},
                            {"clearing the chamber before the magazine is out", GameStartMode::detaching, "",
                             "safety to single; slide to attached_zaderzka", Attempt::penalised},
                        },
                });
