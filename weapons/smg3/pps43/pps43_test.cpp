/*
 * Gives the shared weapon test what it needs to play the PPS-43: the names of its parts, the moves
 * that load it, and wrong moves with the answer expected to each.
 */
#include "testing/weapon_test.h"
#include "weapons/smg3/pps43/game.h"

// Capacity and shots for each pull are both 35, so one pull must empty the magazine. Two attempts
// must be refused by the rules of the parts; the third breaks only the order of the steps and
// costs a penalty.
WEAPON_TEST(pps43, {
                       .weapon = "pps43",
                       .trigger = "trigger",
                       .magazine = "magazine",
                       .refill = "ammoBox",
                       .load = "bolt to onSear",
                       .reload = "magazine to attached; bolt to onSear",
                       .capacity = 35,
                       .shotsPerPull = 35,
                       .attempts =
                           {
                               {"lifting the bolt out of the closed receiver", GameStartMode::firing, "",
                                "bolt to detached", Attempt::refused},
                               {"the spring out with the bolt on it", GameStartMode::firing, "lower to open",
                                "recoilSpring to detached", Attempt::refused},
                               {"cocking the bolt before the magazine is out", GameStartMode::detaching, "",
                                "bolt to onSear", Attempt::penalised},
                           },
                   });
