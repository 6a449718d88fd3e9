#include "core/parts/legs.h"
#include "core/parts/root_detail.h"
#include "engine/scene/collider.h"
#include "testing/rounds.h"
#include "testing/weapon_test.h"
#include "weapons/m1909/game.h"

namespace {

const std::string kEmpty = "ejectorRod to pressed";

}  // namespace

WEAPON_TEST(m1909, {
                       .weapon = "m1909",
                       .refill = nullptr,
                       .reload = "latch to pressed; " + kEmpty + fillChambers(6) + "; crane to closed",
                       .capacity = 6,
                       .opens = "latch to pressed; crane to open",
                       .closes = "crane to closed",
                       .attempts =
                           {
                               {"the crane without its latch", GameStartMode::firing, "", "crane to open",
                                "sidePlate must be off"},
                               {"the crane off with its lock in", GameStartMode::detaching,
                                "latch to pressed", "crane to detached", "craneLock must be off"},
                               {"a grip with its screw in", GameStartMode::detaching, "",
                                "leftGrip to detached", "gripScrew must be off"},
                               {"the grips before the round", GameStartMode::detaching,
                                "gripScrew to detached; leftGrip to detached", "rightGrip to detached",
                                Attempt::penalised},
                               {"a shot before it is taken apart", GameStartMode::detaching, "",
                                "trigger to pulled", Attempt::penalised},
                           },
                       .undone = {{
                           .steps = 2,
                           .moves = "craneLock to detached",
                           .told = "</color>Draw the cylinder off",
                       }},
                   });

namespace {

class M1909 : public WeaponTest {
protected:
    M1909GameCtrl& revolver() { return static_cast<M1909GameCtrl&>(*game); }
    int crane() { return revolver().craneObj->AttachedPhase; }
    std::vector<Round*> findRounds() {
        std::vector<Round*> all;
        for (const auto& object : scene->objects()) {
            auto* round = object->get<Round>();
            if (round && object->isActive() && !round->isFired()) all.push_back(round);
        }
        return all;
    }
    int roundsInAll() {
        int all = 0;
        for (const auto& object : scene->objects())
            all += object->isActive() && object->get<Round>();
        return all;
    }
};

INSTANTIATE_TEST_SUITE_P(m1909, M1909, testing::Values(&m1909Hints));

}  // namespace

TEST_P(M1909, AThumbCocksItAndEitherWayTheNextChamberIsFired) {
    start(GameStartMode::firing);
    for (int shot = 1; shot <= 6; ++shot) {
        if (shot % 2) {
            ASSERT_EQ(finger->play("hammer to cocked"), "");
        }
        EXPECT_EQ(pullTrigger(45), 1) << "shot " << shot;
    }
    EXPECT_EQ(rounds(), 0);
}

TEST_P(M1909, NoRoundIsLostWhereCasesAndLiveOnesAreMixed) {
    start(GameStartMode::firing);
    for (int shot = 0; shot < 3; ++shot)
        EXPECT_EQ(pullTrigger(45), 1);
    ASSERT_EQ(finger->play("latch to pressed; " + kEmpty), "");
    EXPECT_EQ(rounds(), 0);
    EXPECT_EQ(countCases(*scene), 3);
    EXPECT_EQ(roundsInAll(), 12);
    ASSERT_EQ(finger->play("round7 to chamber0 100%; round8 to chamber1 100%; round8 to chamber1 50%"), "");
    EXPECT_FALSE(revolver().cylinderObj->areRoundsSeated());
    // The one that sticks out stops the crane, and slides home.
    ASSERT_EQ(finger->play("crane to closed"), "");
    EXPECT_TRUE(revolver().cylinderObj->areRoundsSeated());
    EXPECT_EQ(rounds(), 2);
    EXPECT_EQ(roundsInAll(), 12);
    int fired = 0;
    for (int pull = 0; pull < 6; ++pull)
        fired += pullTrigger(45);
    EXPECT_EQ(fired, 2);
}

TEST_P(M1909, SixRoundsDroppedAtOneSpotOfTheCylinderAllGoIn) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("latch to pressed; " + kEmpty), "");
    Cylinder& cylinder = *revolver().cylinderObj;
    const Vec3 spot = solidBounds(*cylinder.object).centre();
    for (int inIt = 1; inIt <= 6; ++inIt) {
        const auto all = findRounds();
        const auto ready = std::ranges::find_if(all, [](const Round* each) { return !each->isInCylinder(); });
        ASSERT_NE(ready, all.end());
        ASSERT_TRUE(finger->grab(**ready));
        for (int look = 0; look < 3 && (*ready)->touchedDown; ++look)
            finger->drag(finger->seenOver(**ready, spot) - solidBounds(*(*ready)->object).centre());
        finger->letGo();
        finger->wait(60);
        EXPECT_EQ(rounds(), inIt);
        EXPECT_TRUE(cylinder.areRoundsSeated()) << inIt;
    }
}

TEST_P(M1909, TurnedOverWithItsCylinderOpenNothingSinksIntoTheTable) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("latch to pressed"), "");
    game->FlipRootDetail();
    finger->wait(60);
    EXPECT_GT(solidBounds(*revolver().cylinderObj->object).min.y, -0.01f);
    ASSERT_EQ(finger->play("crane to closed"), "");
    finger->wait(60);
    EXPECT_LT(solidBounds(*revolver().rootDetail->object).min.y, 0.05f) << "it lies on the table again";
}

TEST_P(M1909, IsWonWithTheScrewsOfItsSidePlateExchanged) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play(
                  "sidePlate to attached; frontPlateScrew to hole1; rearPlateScrew to hole0; crane to open; "
                  "craneLock to attached; crane to closed; leftGrip to attached; rightGrip to attached; "
                  "gripScrew to attached"),
              "");
    EXPECT_EQ(game->gameState, GameController::win);
    EXPECT_EQ(game->penalty, 0);
}

TEST_P(M1909, TheOpenCylinderCanBePushedHome) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("latch to pressed"), "");
    finger->wait(60);
    ASSERT_TRUE(finger->grab(*revolver().cylinderObj));
    finger->drag({0, 0, 0.6f});
    EXPECT_EQ(crane(), HingedReceiver::closed);
}

TEST_P(M1909, WithoutItsSidePlateAPushOnTheCylinderOpensIt) {
    for (const bool isPlateOff : {false, true}) {
        start(GameStartMode::firing);
        if (isPlateOff) {
            ASSERT_EQ(finger->play("frontPlateScrew to detached; rearPlateScrew to detached; "
                                   "sidePlate to detached"),
                      "");
        }
        ASSERT_TRUE(finger->grab(*revolver().cylinderObj));
        finger->drag({0, 0, -0.3f});
        finger->letGo();
        EXPECT_EQ(crane(), isPlateOff ? HingedReceiver::open : HingedReceiver::closed);
    }
}

TEST_P(M1909, LetGoHalfWayTheCylinderGoesOnAsTheHandLedItLast) {
    for (const auto& [back, wanted] :
         {std::pair(0.0f, HingedReceiver::open), {0.15f, HingedReceiver::closed}}) {
        start(GameStartMode::firing);
        ASSERT_EQ(finger->play("frontPlateScrew to detached; rearPlateScrew to detached; "
                               "sidePlate to detached"),
                  "");
        ASSERT_TRUE(finger->grab(*revolver().cylinderObj));
        finger->drag({0, 0, -0.25f});
        finger->drag({0, 0, back});
        EXPECT_EQ(crane(), HingedReceiver::open);
        finger->letGo();
        finger->wait(60);
        EXPECT_EQ(crane(), wanted) << "led back by " << back;
    }
}

TEST_P(M1909, TheCraneCanBeDrawnOffByTheCylinder) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("craneLock to detached; latch to pressed"), "");
    finger->wait(60);
    ASSERT_TRUE(finger->grab(*revolver().cylinderObj));
    finger->drag({-0.9f, 0, 0});
    EXPECT_EQ(crane(), DetailDetachable::loose);
}

TEST_P(M1909, AHammerThatSlipsFromTheThumbFiresNothing) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->turn(*revolver().hammerObj, 0.3f), "");
    finger->letGo();
    finger->wait(60);
    EXPECT_TRUE(revolver().hammerObj->isDown());
    EXPECT_LT(revolver().triggerObj->triggeredPercent, 0.01f);
    EXPECT_EQ(shots(), 0);
}

TEST_P(M1909, SwungHomeWithTheHammerCockedItFires) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("latch to pressed; hammer to cocked; crane to closed"), "");
    finger->letGoOfAll();
    finger->wait(30);
    EXPECT_EQ(pullTrigger(20), 1);
    EXPECT_EQ(pullTrigger(60), 1) << "and turns on to the next round";
}
