#include "weapons/common/moving_barrel_test.h"
#include "weapons/cz75/game.h"

WEAPON_TEST(cz75, {
                      .weapon = "cz75",
                      .slideStop = "slideStop",
                      .capacity = 16,
                      .safe = "safety to safe",
                      .attempts =
                          {
                              {"the slide with its pin in", GameStartMode::firing, "", "slide to detached",
                               "slideStop must be off"},
                              {"the pin with the safety on", GameStartMode::firing, "safety to safe",
                               "slideStop to detached", "the slide must stand at its mark"},
                              {"the slide without its barrel", GameStartMode::attaching, "",
                               "slide to attached", "barrel must be in"},
                              {"the slide stop before the slide", GameStartMode::attaching, "",
                               "slideStop to lowered", "the slide must stand near its mark"},
                              {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                               "", "slide to attached 100%", Attempt::penalised},
                          },
                  });

INSTANTIATE_TEST_SUITE_P(cz75, MovingBarrelTest, testing::Values(&cz75Hints));
INSTANTIATE_TEST_SUITE_P(cz75, LoadedBarrelTest, testing::Values(&cz75Hints));
INSTANTIATE_TEST_SUITE_P(cz75, SlideOnPinTest, testing::Values(&cz75Hints));

class Cz75 : public MovingBarrelTest {};
INSTANTIATE_TEST_SUITE_P(cz75, Cz75, testing::Values(&cz75Hints));

// What other weapons say of their slide stops, tried on this one.
TEST_P(Cz75, WhatLiftsAndLowersTheSlideStopIsForTheWeaponToSay) {
    constexpr const char* kEmptied = "slide to attached 100%; slide to attached 100%";
    const std::string raisedByHand = "slide to attached 100% held; slideStop to raised";
    const struct {
        const char* what;
        std::function<void(SlideStop&)> said;
        GameStartMode mode;
        std::string moves;
        std::string lastMove;
        bool isOpen;
    } cases[] = {
        {"the follower lifts it", {}, GameStartMode::detaching, kEmptied, "", true},
        {"no follower reaches it", [](SlideStop& stop) { stop.goesWithFollower = false; },
         GameStartMode::detaching, kEmptied, "", false},
        {"the slide keeps it up", {}, GameStartMode::detaching, kEmptied, "magazine to detached", true},
        {"the slide can't keep it up", [](SlideStop& stop) { stop.dropsUnderSlide = true; },
         GameStartMode::detaching, kEmptied, "magazine to detached", false},
        {"a finger lowers it", {}, GameStartMode::detaching, kEmptied, "slideStop to lowered", false},
        {"no finger lowers it", [](SlideStop& stop) { stop.goesDownByHand = false; },
         GameStartMode::detaching, kEmptied, "slideStop to lowered", true},
        {"a finger raises it", {}, GameStartMode::firing, "", raisedByHand, true},
        {"no finger raises it", [](SlideStop& stop) { stop.raisedByHandWhen = never; }, GameStartMode::firing,
         "", raisedByHand, false},
        {"a finger lowers it with no spring in the slide",
         [](SlideStop& stop) { static_cast<RailSlide*>(stop.slide)->sprungWhen = never; },
         GameStartMode::firing, raisedByHand, "slideStop to lowered; slide to attached 0%", false},
    };
    for (const auto& [what, said, mode, moves, lastMove, isOpen] : cases) {
        SCOPED_TRACE(what);
        start(mode);
        if (said) said(*pistol().slideStopObj);
        ASSERT_EQ(finger->play(moves), "");
        finger->play(lastMove);  // it may be refused
        finger->letGoOfAll();
        finger->wait(60);
        EXPECT_EQ(pistol().slideObj->getOpenPercent() > 0.5f, isOpen);
    }
}
