#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/rpg7/game.h"

WEAPON_TEST(
    rpg7,
    {
        .weapon = "rpg7",
        .refill = nullptr,
        .reload = "tail to attached; grenade to turning; grenade to attached; hammer to cocked",
        .capacity = 1,
        .safe = "safety to on",
        .closes = "tail to attached; grenade to turning; grenade to attached",
        .attempts =
            {
                {"opening the grip with its pin in", GameStartMode::detaching, "", "grip to detached",
                 "gripPin must be off"},
                {"a screw out under the tube", GameStartMode::detaching, "", "screw0 to detached",
                 "grip must be off"},
                {"the plate off with a screw in", GameStartMode::detaching,
                 "gripPin to detached; grip to detached; screw0 to detached; screw1 to detached; screw2 "
                 "to detached",
                 "plate to detached", "screw3 must be off"},
                {"the cap off the fuze with its key in", GameStartMode::firing, "", "cap to detached",
                 "key must be off"},
                {"a grenade without its tail", GameStartMode::firing, "grenade to detached; tail to detached",
                 "grenade to turning", "tail must be in"},
                {"the striker out after a screw of the plate", GameStartMode::detaching,
                 "gripPin to detached; grip to detached; screw0 to detached", "strikerCover to detached",
                 Attempt::penalised},
            },
    });

namespace {

class Rpg7 : public WeaponTest {
protected:
    rpg7GameCtrl& launcher() { return static_cast<rpg7GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(rpg7, Rpg7, testing::Values(&rpg7Hints));

}  // namespace

TEST_P(Rpg7, LaunchesNothingUnlessAllIsInItsPlace) {
    const struct {
        const char* what;
        std::string before;
    } cases[] = {
        {"the grenade isn't turned home", "grenade to detached; grenade to turning; hammer to cocked"},
        {"it is out", "grenade to detached; hammer to cocked"},
        {"the striker is out",
         "gripPin to detached; grip to detached; strikerCover to detached; grip to attached; gripPin to "
         "attached; "
         "hammer to cocked"},
        {"the hammer was let down by hand",
         "hammer to cocked held; trigger to pulled held; hammer to down; trigger to released"},
    };
    for (const auto& [what, before] : cases) {
        SCOPED_TRACE(what);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play(before), "");
        EXPECT_EQ(pullTrigger(60), 0);
        EXPECT_FALSE(launcher().pg7vlObj->isFlying());
    }
}

TEST_P(Rpg7, ScrewsInEachOthersHolesWin) {
    start(GameStartMode::attaching);
    ASSERT_EQ(
        finger->play("plate to attached; screw0 to hole2; screw1 to hole3; screw2 to hole0; screw3 to hole1; "
                     "strikerCover to attached; grip to attached; gripPin to attached"),
        "");
    finger->waitForRest();
    EXPECT_EQ(game->penalty, 0);
    EXPECT_EQ(game->gameState, GameController::win);
}

TEST_P(Rpg7, AfterALaunchANewGrenadeLiesBesideItsTail) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("key to detached; cap to detached; hammer to cocked"), "");
    EXPECT_EQ(pullTrigger(90), 1);
    EXPECT_TRUE(off(launcher().pg7vlObj)());
    EXPECT_TRUE(off(launcher().pg7tailObj)());
    EXPECT_TRUE(in(launcher().pg7capObj)());
    EXPECT_TRUE(in(launcher().pg7keyObj)());
    EXPECT_FALSE(launcher().pg7vlObj->firedCaseObj->object->isActive());
    finger->wait(60);
    expectAllInReach();
}

TEST_P(Rpg7, TheFiredCaseRidesOutWithTheGrenadeAndStaysBehindIt) {
    for (int slowed = 0; slowed < 3; ++slowed) {
        SCOPED_TRACE(slowed);
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("hammer to cocked"), "");
        for (int i = 0; i < slowed; ++i)
            game->ToggleTimeScale();
        rpg7pg7& grenade = *launcher().pg7vlObj;
        const rpg7pg7shellFired& firedCase = *grenade.firedCaseObj;
        const Vec3 out = DetailController::alongPath(firedCase.AttachedBounds);
        ASSERT_EQ(finger->play("trigger to pulled held"), "");
        for (int i = 0; i < 60 && !grenade.isFlying(); ++i)
            finger->wait(1);
        bool hasLeft = false;
        for (; grenade.isFlying(); finger->wait(1)) {
            const float behind = glm::dot(grenade.object->position() - firedCase.object->position(), out);
            hasLeft |= firedCase.isOff();
            ASSERT_GT(behind, -1e-3f);
            ASSERT_TRUE(hasLeft || behind < 1e-3f) << behind;
        }
        EXPECT_TRUE(hasLeft);
        finger->letGoOfAll();
    }
}

TEST_P(Rpg7, TheTriggerClicksAlsoAgainstTheSafety) {
    for (const char* safety : {"safety to off", "safety to on"}) {
        SCOPED_TRACE(safety);
        start(GameStartMode::firing);
        finger->play(safety);
        int clicks = 0;
        onClipPlayed = [&](const Clip& clip, float, float) { clicks += clip.name == "triggerClick"; };
        pullTrigger(30);
        onClipPlayed = nullptr;
        EXPECT_EQ(clicks, 2) << "pulled, and let go";
    }
}

TEST_P(Rpg7, WhoPushesTheSeatedGrenadeFurtherInIsNotShownItsWayOut) {
    start(GameStartMode::firing);
    DetailController& grenade = *launcher().pg7vlObj;
    const Leg& seat = grenade.way().current();
    ASSERT_TRUE(finger->grab(grenade));
    finger->drag(grenade.way().spot(seat, 0).position - grenade.way().spot(seat, 1).position);
    finger->letGoOfAll();
    finger->wait(90);
    for (const ClipMove* move : game->tutor_animation->shown())
        EXPECT_NE(move->part, &grenade);
}
