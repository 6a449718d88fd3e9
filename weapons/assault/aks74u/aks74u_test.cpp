/*
 * Describes the carbine to the shared weapon test as data: how to load, fire and reload it, and
 * which moves must fail. The moves are short scripts of a part and the state it is brought to,
 * with a semicolon between moves that follow each other.
 */
#include "testing/weapon_test.h"
#include "weapons/assault/aks74u/game.h"

// An attempt lists its title, the mode, the moves made first, the move under test and the expected
// outcome. The first one mounts the sight, then expects lifting the cover to be refused.
WEAPON_TEST(aks74u, {
                        .weapon = "aks74u",
                        .trigger = "trigger",
                        .magazine = "magazine",
                        .refill = "ammoBox",
                        .load = "selector to single; boltCarrier to attached 100%",
                        .reload = "magazine to attached; boltCarrier to attached 100%",
                        .capacity = 30,
                        .shotsPerPull = 1,
                        .automatic = "selector to automatic",
                        .safe = "selector to safe",
                        .attempts =
                            {
                                {"opening the cover under the sight", GameStartMode::firing,
                                 "opticalSight to attached", "cover to lifted", Attempt::refused},
                                {"the silencer over the booster", GameStartMode::firing, "",
                                 "silencer to attached", Attempt::refused},
                                {"folding the stock against the table", GameStartMode::firing, "",
                                 "stock to folded", Attempt::refused},
                                {"the booster off before the chamber is clear", GameStartMode::detaching, "",
                                 "booster to detached", Attempt::penalised},
                            },
                    });
