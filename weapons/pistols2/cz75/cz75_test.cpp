/*
 * Describes the CZ 75 to the shared weapon tests and runs two shared suites with it; it has no
 * test bodies of its own.
 */
#include "weapons/common/moving_barrel_test.h"
#include "weapons/pistols2/cz75/game.h"

// The attempts cover the order of work: the slide needs its barrel before it goes on, the slide
// stop goes in after the slide and has to come out before it, and a safety that is on keeps the
// stop in.
WEAPON_TEST(cz75, {
                      .weapon = "cz75",
                      .trigger = "trigger",
                      .magazine = "magazine",
                      .refill = "ammoBox",
                      .load = "slide to attached 100%",
                      .reload = "magazine to attached",
                      .slideStop = "slideStop",
                      .capacity = 16,
                      .shotsPerPull = 1,
                      .safe = "safety to safe",
                      .attempts =
                          {
                              {"the slide with its pin in", GameStartMode::firing, "", "slide to detached",
                               Attempt::refused},
                              {"the pin with the safety on", GameStartMode::firing, "safety to safe",
                               "slideStop to detached", Attempt::refused},
                              {"the slide without its barrel", GameStartMode::attaching, "",
                               "slide to attached", Attempt::refused},
                              {"the slide stop before the slide", GameStartMode::attaching, "",
                               "slideStop to lowered", Attempt::refused},
                              {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                               "", "slide to attached 100%", Attempt::penalised},
                          },
                  });

// Both suites take the same hints, so a change to the table above alters what each of them runs.
INSTANTIATE_TEST_SUITE_P(cz75, MovingBarrelTest, testing::Values(&cz75Hints));
INSTANTIATE_TEST_SUITE_P(cz75, SlideOnPinTest, testing::Values(&cz75Hints));
