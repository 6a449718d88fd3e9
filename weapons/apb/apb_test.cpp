/*
 * Plays the silenced pistol through a simulated finger, with moves written as text, and checks
 * phases, penalties and the end of the game. The hints feed the shared weapon tests; the tests
 * below cover what the silencer adds: being shot off, being carried on the stock, and going there
 * and back by dragging.
 */
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/legs.h"
#include "testing/weapon_test.h"
#include "weapons/apb/game.h"

// An attempt names what is tried, the start mode, the moves that lead up to it, the move itself
// and what must come of it. A text is the reason for a refusal, such as that of the slide's rear
// stop; penalised means that the move works but comes out of order.
WEAPON_TEST(apb, {
                     .weapon = "apb",
                     .slideStop = "slideStop",
                     .capacity = 20,
                     .automatic = "safety to automatic",
                     .safe = "safety to safe",
                     .attempts =
                         {
                             {"taking the slide off with the silencer on", GameStartMode::firing,
                              "safety to single; slide to attached 100%; guard to opened",
                              "slide to detached", "not while the silencer is on the barrel"},
                             {"the tube from under a slide without its spring", GameStartMode::attaching,
                              "tube to attached; slide to attached", "tube to detached", "slide must be off"},
                             {"the stock before the silencer", GameStartMode::detaching,
                              "magazine to detached; safety to single; slide to attached 100%",
                              "stock to detached", Attempt::penalised},
                         },
                     .undone = {{
                         .steps = 3,
                         .moves = "silencer to priklad_attach",
                         .told = "First remove: Silencer",
                     }},
                 });

class ApbTest : public WeaponTest {};
INSTANTIATE_TEST_SUITE_P(apb, ApbTest, testing::Values(&apbHints));

TEST_P(ApbTest, AShotThrowsOffASilencerThatIsNotLocked) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("magazine to detached; safety to single; silencer to preattached"), "");
    const Legs& silencer = scene->find("silencer")->get<DetailController>()->way();
    EXPECT_EQ(silencer.current().name, "preattached");
    EXPECT_EQ(pullTrigger(20), 1);
    // The loose leg gets no name of its own in describe(), and goes by "detached".
    EXPECT_EQ(silencer.current().name, "detached");
    // It came off before the chamber was cleared, and that was cleared by the shot: two wrong steps. What is
    // left to do still leads to the end.
    EXPECT_EQ(game->penalty, 1);
    EXPECT_EQ(game->progress_step, 3);
    const auto clips = game->tutor_animation->detachingClips();
    // Three steps are done, so clips 0 to 2 are passed over and play resumes at the fourth.
    for (size_t i = 3; i < clips.size(); ++i)
        ASSERT_EQ(finger->play(clips[i]), "");
    // Still 1: the rest of the way adds no further penalty.
    EXPECT_EQ(game->penalty, 1);
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(ApbTest, TheSilencerCanBeCarriedOnTheStock) {
    start(GameStartMode::attaching);
    const auto clips = game->tutor_animation->attachingClips();
    for (const TutorClip& clip : clips) {
        // The silencer's clip is known by its name alone, so this text must change with the
        // tutorial's. The game takes either place as on, hence no penalty.
        const bool isSilencer = clip.name == "apb_ass6";
        ASSERT_EQ(isSilencer ? finger->play("silencer to priklad_attach") : finger->play(clip), "");
    }
    EXPECT_EQ(game->penalty, 0);
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(ApbTest, OneDragTakesTheSilencerFromTheBarrelToTheStock) {
    start(GameStartMode::firing);
    APB_glushak& silencer = *static_cast<APBGameController&>(*game).objGlushak;
    ASSERT_TRUE(finger->grab(silencer));
    finger->drag({-0.8f, 0, 0});
    finger->drag({0, 0, -1.2f});  // past the barrel
    // Worked out only now, as the silencer has already been moved and is still held.
    const Vec3 seat = finger->seenOver(silencer, silencer.prikladBounds->position());
    // It starts 0.6 and 0.5 short of the seat; the next drag of 0.7 and 0.6 carries it 0.1 past on
    // both axes, giving the push along X and Z that the stock's leg asks for.
    finger->carry(silencer, seat - Vec3(0.6f, 0, 0.5f));  // it goes on to the rear and up
    finger->drag({0.7f, 0, 0.6f});
    EXPECT_EQ(silencer.AttachedPhase, APB_glushak::priklad_rotate);
}

TEST_P(ApbTest, TheSilencerComesOutOfTheStockStraightAside) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("stock to detached; silencer to priklad_attach"), "");
    DetailController& silencer = *scene->find("silencer")->get<DetailController>();
    ASSERT_TRUE(finger->grab(silencer));
    finger->drag({0, 0, -0.3f});
    // Only leaving the fixed place is asked for; how far it gets beyond that is left open.
    EXPECT_NE(silencer.way().current().name, "priklad_attach");
}
