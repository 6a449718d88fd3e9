#include "core/game/tutorial_animation_controller.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/footprint.h"
#include "testing/weapon_test.h"
#include "weapons/dp27/game.h"

WEAPON_TEST(dp27, {
                      .weapon = "dp27",
                      .hasLid = true,
                      .reload = "magazine to attached; boltCarrier to onSear",
                      .capacity = 47,
                      .shotsPerPull = 47,
                      .attempts =
                          {
                              {"the barrel out with the carrier closed", GameStartMode::firing, "",
                               "barrelLock to pressed", "not while the carrier must be drawn back"},
                              {"the trigger housing off with its lock in", GameStartMode::firing, "",
                               "triggerHousing to detached", "housingPin must be off"},
                              {"the pin of the housing without that", GameStartMode::attaching, "",
                               "housingPin to attached", "triggerHousing must be in"},
                              {"the carrier out with the housing on", GameStartMode::firing, "",
                               "boltCarrier to detached", "triggerHousing must be off"},
                              {"the bipod off with its clamp on", GameStartMode::firing, "",
                               "bipod to detached", "bipodClamp must be off"},
                              {"the trigger housing off before the pan", GameStartMode::detaching, "",
                               "housingPin to detached; triggerHousing to detached", Attempt::penalised},
                          },
                      .undone = {{3, "barrel to attached", true}},
                  });

namespace {

class Dp27 : public WeaponTest {
protected:
    DP27GameCtrl& gun() { return static_cast<DP27GameCtrl&>(*game); }
};

INSTANTIATE_TEST_SUITE_P(dp27, Dp27, testing::Values(&dp27Hints));

}  // namespace

TEST_P(Dp27, FiresAtItsRate) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("boltCarrier to onSear"), "");
    EXPECT_GT(pullTrigger(60), 3);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 550, 50);
}

TEST_P(Dp27, AMouseThatSlipsOffTheTriggerStopsTheFire) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("boltCarrier to onSear"), "");
    finger->letGoOfAll();
    const DetailController& trigger = *scene->find("trigger")->get<DetailController>();
    Vec2 mouse = Vec2(scene->findOne<Camera>()->toScreen(solidBounds(*trigger.object).centre()));
    input() = Input();
    const auto pass = [&](Vec2 way, int pictures) {
        for (int i = 0; i < pictures; ++i) {
            mouse += way;
            input().mousePosition = mouse;
            scene->step();
            input().endFrame();
        }
    };
    pass(Vec2(0), 2);
    input().left = {.down = true, .held = true};
    pass(Vec2(-3, -1), 25);
    EXPECT_TRUE(trigger.touchedDown);
    input().left = {.up = true};
    pass(Vec2(0), 30);
    EXPECT_FALSE(trigger.touchedDown);
    const int fired = shots();
    EXPECT_GT(fired, 0);
    pass(Vec2(0), 60);
    EXPECT_EQ(shots(), fired);
}

TEST_P(Dp27, ACarrierThatIsClearlyOnItsWayToTheSearGoesThereWhenItIsLetGo) {
    start(GameStartMode::firing);
    for (const auto& [drawn, phase] : {std::pair("50%", OpenBolt::inside), {"75%", OpenBolt::onSear}}) {
        finger->play("boltCarrier to attached " + std::string(drawn));
        finger->wait(60);
        EXPECT_EQ(gun().boltCarrierObj->AttachedPhase, phase) << "drawn back by " << drawn;
    }
}

TEST_P(Dp27, TheGasTubeSetsHowFastItFires) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("boltCarrier to onSear; gasTubeNut to detached"), "");
    ASSERT_TRUE(finger->grab(*gun().gasTubeObj));
    finger->drag({0.2f, 0, 0});
    finger->letGoOfAll();
    EXPECT_LT(gun().gasTubeObj->drive(), 1);
    EXPECT_GT(pullTrigger(60), 1);
    EXPECT_LT(gun().BulletFiredObj->AverageRateOfFire, 450);
}

TEST_P(Dp27, WithoutItsGasTubeTheCarrierStaysForwardAfterAShot) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; boltCarrier to onSear; barrel to detached"), "");
    ASSERT_EQ(finger->play("gasTubeNut to detached; gasTube to detached"), "");
    ASSERT_EQ(finger->play("barrel to attached; magazine to attached"), "");
    EXPECT_EQ(pullTrigger(60), 1);
    EXPECT_TRUE(gun().boltCarrierObj->isOnFirePosition());
}

TEST_P(Dp27, TheSleeveTurnedFullyHomeStaysShut) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("springSleeve to open; springSleeve to attached"), "");
    finger->wait(60);
    EXPECT_EQ(gun().boltCarrierFixator->AttachedPhase, dp27BoltCarrierFixator::shut);
    EXPECT_EQ(gun().boltCarrierFixator->object->localEuler(), gun().boltCarrierFixator->fromAngle);
}

TEST_P(Dp27, WithoutItsHousingNothingHoldsTheCarrierBack) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; boltCarrier to onSear; housingPin to detached; "
                           "triggerHousing to detached"),
              "");
    finger->wait(30);
    EXPECT_TRUE(gun().boltCarrierObj->isOnFirePosition());
}

TEST_P(Dp27, WithoutItsBarrelARoundFallsOut) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("magazine to detached; boltCarrier to onSear; barrel to detached; "
                           "magazine to attached"),
              "");
    EXPECT_EQ(pullTrigger(60), 0);
    EXPECT_EQ(gun().magazineObj->MagazineBulletsObj->ammo_size, 46);
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::emmited);
}

TEST_P(Dp27, TheBoltTakesTheNextCartridgeWhereThatHasComeDownToIt) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("boltCarrier to onSear"), "");
    finger->wait(30);
    const float scale = scene->scale;
    const Vec3 next = gun().magazineObj->MagazineBulletsObj->bullets.front()->position();
    const Vec3 taken = gun().BulletEmmiterObj->RightMagazinBounds->position();
    EXPECT_LT(glm::distance(next, taken) * scale, 2) << "millimetres";
}

TEST_P(Dp27, AShotThrowsTheCarrierOutOfTheOpenReceiver) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("housingPin to detached; triggerHousing to detached; springSleeve to open"), "");
    ASSERT_TRUE(finger->grab(*gun().boltCarrierObj));
    finger->drag({-0.5f, 0, 0});
    finger->drag({0.5f, 0, 0});  // led home by hand it fires as well
    finger->wait(90);
    EXPECT_FALSE(gun().boltCarrierObj->touchedDown);
    finger->letGoOfAll();
    EXPECT_EQ(gun().magazineObj->count(), 46);
    EXPECT_EQ(gun().boltCarrierObj->AttachedPhase, dp27BoltCarrier::loose);
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::emmited) << "it has drawn the case out";
    ASSERT_EQ(finger->play("magazine to detached; boltCarrier to attached 0%; springSleeve to attached; "
                           "triggerHousing to attached; "
                           "housingPin to attached; magazine to attached; boltCarrier to onSear"),
              "")
        << whereParts();
    EXPECT_GT(pullTrigger(30), 1);
}

TEST_P(Dp27, TheBoltStaysLockedWhileItsCarrierBeginsToMove) {
    start(GameStartMode::firing);
    const Vec3 locked = gun().boltObj->object->position();
    const Vec3 pin = gun().firepinObj->object->position();
    ASSERT_TRUE(finger->grab(*gun().boltCarrierObj));
    finger->drag({-0.01f, 0, 0});
    finger->wait(2);
    const auto hasMoved = [](const DetailController* part, Vec3 from) {
        return glm::distance(part->object->position(), from);
    };
    const float carrier = hasMoved(gun().boltCarrierObj, gun().boltCarrierObj->AttachedBounds->position());
    EXPECT_GT(carrier, 0);
    EXPECT_LT(hasMoved(gun().boltObj, locked), 0.5f * carrier);
    EXPECT_NEAR(hasMoved(gun().firepinObj, pin), carrier, 1e-4f) << "the pin goes with the carrier";
}

TEST_P(Dp27, EitherFlapBringsBothOntoTheBolt) {
    for (const bool isLeft : {true, false}) {
        start(GameStartMode::attaching);
        ASSERT_EQ(finger->play("firingPin to attached"), "");
        LockingFlap& flap = isLeft ? *gun().boltLockerLObj : *gun().boltLockerRObj;
        const Vec3 way = flap.AttachedBounds->position() - flap.object->position();
        ASSERT_TRUE(finger->grab(flap));
        finger->drag({way.x, 0, way.z + 0.4f});
        finger->drag({0, 0, -0.4f});  // onto the bolt from behind
        finger->letGoOfAll();
        EXPECT_EQ(flap.AttachedPhase, LockingFlap::inside) << isLeft;
        EXPECT_EQ(flap.other->AttachedPhase, LockingFlap::inside) << isLeft;
    }
}

TEST_P(Dp27, WhoHasPutOnTheOtherFlapNeedNotTakeItOffAgain) {
    start(GameStartMode::tutorial_attach);
    ASSERT_EQ(finger->play("bipod to attached 0%; bipodClamp to attached; gasTube to attached; "
                           "gasTubeNut to attached; flashHider to attached; springSleeve to open; "
                           "recoilSpring to attached; piston to attached; firingPin to attached; "
                           "leftFlap to attached; bolt to attached"),
              "");
    ASSERT_TRUE(finger->grab(*gun().boltCarrierObj));
    finger->drag({0.1f, 0, -0.9f});  // into the receiver, though not all the way forward
    finger->letGoOfAll();
    finger->wait(120);
    ASSERT_FALSE(gun().boltCarrierObj->isOff());
    ASSERT_FALSE(gun().boltCarrierObj->isClosed());
    EXPECT_TRUE(game->tutor_animation->wants(*gun().boltCarrierObj));
}

TEST_P(Dp27, ABipodLetGoPastHalfOfItsWayFallsOff) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bipodClamp to detached; bipod to attached 40%"), "");
    finger->wait(60);
    EXPECT_EQ(gun().bipodObj->AttachedPhase, RailPart::inside);
    ASSERT_EQ(finger->play("bipod to attached 60%"), "");
    finger->wait(60);
    EXPECT_EQ(gun().bipodObj->AttachedPhase, RailPart::loose);
}

TEST_P(Dp27, TheSpringPushesASleeveLeftHalfWayHome) {
    start(GameStartMode::attaching);
    ASSERT_EQ(finger->play("springSleeve to sliding 50%; recoilSpring to attached"), "");
    finger->wait(10);
    EXPECT_EQ(gun().boltCarrierFixator->AttachedPhase, dp27BoltCarrierFixator::open);
}

TEST_P(Dp27, ALatchHoldsItsFoldedLegsTogether) {
    start(GameStartMode::firing);
    const auto isShut = [this] { return gun().fixatorObj->state == dp27BipodClasp::shut; };
    finger->wait(60);
    EXPECT_FALSE(isShut()) << "nobody has folded them yet";
    ASSERT_EQ(finger->play("rightLeg to spread; leftLeg to spread; rightLeg to folded"), "");
    finger->wait(60);
    EXPECT_FALSE(isShut());
    ASSERT_EQ(finger->play("leftLeg to folded"), "");
    finger->wait(60);
    EXPECT_TRUE(isShut());
    ASSERT_TRUE(finger->grab(*gun().bipodRObj));
    finger->wait();
    EXPECT_FALSE(isShut());
}

TEST_P(Dp27, LiesLowUntilALegIsSpreadBelowIt) {
    constexpr float kLow = 0.05f;
    start(GameStartMode::firing);
    const auto lowest = [&] { return snugBounds(*gun().rootDetail->object).min.y; };
    const float lying = gun().rootDetail->object->position().y;
    EXPECT_NEAR(lowest(), 0, kLow);
    ASSERT_EQ(finger->play("leftLeg to spread"), "");
    finger->wait(60);
    EXPECT_GT(gun().rootDetail->object->position().y, lying + kLow);
    EXPECT_NEAR(lowest(), 0, kLow);
    ASSERT_EQ(finger->play("leftLeg to folded"), "");
    finger->wait(60);
    EXPECT_NEAR(gun().rootDetail->object->position().y, lying, kLow);
}

TEST_P(Dp27, ALooseBipodHangsTogether) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("leftLeg to spread; bipodClamp to detached; bipod to detached"), "");
    finger->wait(90);
    for (const FoldingLeg* leg : {gun().bipodLObj, gun().bipodRObj})
        EXPECT_EQ(leg->object->localEuler(), leg->fromAngle);
}

TEST_P(Dp27, TheStrapOpensForTheBipodToComeOff) {
    start(GameStartMode::firing);
    EXPECT_EQ(gun().upperObj->state, dp27BipodClasp::shut);
    ASSERT_EQ(finger->play("bipodClamp to detached; bipod to detached"), "");
    EXPECT_EQ(gun().upperObj->state, dp27BipodClasp::open);
    ASSERT_EQ(finger->play("bipod to attached 0%"), "");
    finger->wait(60);
    EXPECT_EQ(gun().upperObj->state, dp27BipodClasp::shut);
}
