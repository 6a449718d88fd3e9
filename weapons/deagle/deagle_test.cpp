#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/deagle/game.h"

WEAPON_TEST(deagle, {
                        .weapon = "deagle",
                        .slideStop = "slideStop",
                        .capacity = 7,
                        .safe = "safety to safe",
                        .attempts =
                            {
                                {"the barrel with its lever closed", GameStartMode::firing, "",
                                 "barrel to detached", "barrel must not be in"},
                                {"the barrel over a chambered round", GameStartMode::detaching,
                                 "magazine to detached; slideLock to open", "barrel to detached",
                                 "cartridge must not be 'chambered'"},
                                {"the slide under its barrel", GameStartMode::firing, "slideLock to open",
                                 "slide to detached", "barrel must be off"},
                                {"the piston under the recoil spring", GameStartMode::firing,
                                 "slideLock to open; barrel to detached; slide to detached",
                                 "piston to detached", "recoil must be off"},
                                {"the recoil spring before the piston", GameStartMode::attaching, "",
                                 "recoil to attached", "piston must be in"},
                                {"the slide without what lies in it", GameStartMode::attaching, "",
                                 "slide to attached", Attempt::penalised},
                                {"clearing the chamber before the magazine is out", GameStartMode::detaching,
                                 "", "slide to attached 100%", Attempt::penalised},
                                {"the magazine in before the barrel is locked", GameStartMode::attaching,
                                 "piston to attached; recoil to attached; slide to attached; "
                                 "barrel to unlocked",
                                 "magazine to attached", Attempt::penalised},
                            },
                    });

namespace {

class DEagle : public WeaponTest {
protected:
    DEagleGameCtrl& pistol() { return static_cast<DEagleGameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(deagle, DEagle, testing::Values(&deagleHints));

}  // namespace

TEST_P(DEagle, DoesNotFireFromHalfCock) {
    start(GameStartMode::detaching);
    ASSERT_EQ(pistol().hammerObj->CockedState, DoubleActionHammer::onHalfCock);
    EXPECT_EQ(pullTrigger(30), 0);
    EXPECT_EQ(pistol().hammerObj->CockedState, DoubleActionHammer::onHalfCock);
    ASSERT_EQ(finger->turn(*pistol().hammerObj, 1), "");
    finger->letGo();
    EXPECT_EQ(pullTrigger(30), 1);
}

TEST_P(DEagle, ALeverClosedTooEarlyKeepsTheBarrelOut) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("piston to attached; recoil to attached; slide to attached; slideLock to locked; "
                           "barrel to unlocked 100%"),
              "");
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_NE(finger->play("barrel to attached"), "");
    finger->letGoOfAll();
    EXPECT_EQ(pistol().barrelObj->AttachedPhase, DEagleBarrel::unlocked);
    EXPECT_EQ(game->progress_step, 1);
    // Taken hold of, the open lever draws it home.
    ASSERT_EQ(finger->play("slideLock to open; slideLock to locked; magazine to attached"), "");
    EXPECT_EQ(game->gameState, GameController::win);
}

// With the lever shut the barrel would go on, but not home.
TEST_P(DEagle, GhostsOpenALeverShutTooEarlyBeforeTheBarrelGoesOn) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play(game->tutor_animation->attachingClips().front()), "");
    const auto shown = [this] {
        finger->letGoOfAll();
        finger->wait(60);
        const ClipMove& move = *game->tutor_animation->shown().front();
        return move.part->object->name + " to " + move.part->way().at(move.leg)->name;
    };
    EXPECT_EQ(shown(), "barrel to unlocked");
    ASSERT_EQ(finger->play("slideLock to locked"), "");
    EXPECT_EQ(shown(), "slideLock to open");
    ASSERT_EQ(finger->play("slideLock to open"), "");
    EXPECT_EQ(shown(), "barrel to unlocked");
}

TEST_P(DEagle, WithoutABarrelARoundFallsOut) {
    start(GameStartMode::firing);
    ASSERT_EQ(
        finger->play("slideLock to open; barrel to detached; slide to attached 100%; slide to attached"), "");
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_EQ(pistol().BulletEmmiterObj->state, BulletEmmiter::emmited);
    EXPECT_EQ(pistol().magObj->count(), hints().capacity - 1);
}

TEST_P(DEagle, TheEjectorSpringsOutOnceTheCartridgeIsGone) {
    start(GameStartMode::detaching);
    const Object& ejector = *scene->find("ejector");
    const Vec3 pressedIn = ejector.localPosition();
    ASSERT_EQ(finger->play("magazine to detached; slide to attached 100%"), "");
    EXPECT_GT(glm::distance(ejector.localPosition(), pressedIn), 0.01f);
}

// The hand leaves for the carton before the magazine is quite out of the grip.
TEST_P(DEagle, AMagazineGoesWithTheHandThatLeadsItAside) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("slide to attached 100%"), "");
    ASSERT_GT(pullTrigger(45), 0);
    auto& magazine = *scene->find("magazine")->get<DetailController>();
    ASSERT_TRUE(finger->grab(magazine));
    finger->drag({0, 0, -0.4f});
    ASSERT_FALSE(magazine.isOff());
    finger->drag(scene->find("carton")->position() - magazine.object->position());
    finger->letGo();
    finger->wait(60);
    EXPECT_TRUE(magazine.isOff());
    EXPECT_EQ(rounds(), hints().capacity + 1) << "it is not full";
}
