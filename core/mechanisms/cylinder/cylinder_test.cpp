// A cylinder without a weapon: a lever raises its hand.
#include "core/mechanisms/cylinder/cylinder.h"

#include "testing/block.h"

namespace {

constexpr const char* kCylinder = R"(
  lever: {class: DetailController, at: [60, 0], toAngle: [0, 50, 0]}
  rack: {at: [0, -80]}
  firstPlace: {on: rack, at: [0, -80]}
  secondPlace: {on: rack, at: [20, -80]}
  muzzle: {at: [-90, 34]}
  flash: {class: [FlameEmmiter, AudioSource], on: muzzle, soundDefault: shotPistol}
  bullet:
    class: BulletFired
    at: [-40, 34]
    moveBoundsObj: {at: [-40, 34], on: frame, to: [-300, 34]}
    flamePosition: muzzle
    FlameEmmiterObj: flash
  cylinder:
    class: Cylinder
    at: [0, 20]
    openingTurn: 3
    handDriver: lever
    curveOnHand: [[0.05, 0], [0.6, 1]]
    BulletFiredObj: bullet
    shakerObj: weapon
    soundNext: cylinderClick
    soundNext2: cylinderClick
    soundNext3: cylinderClick
    soundRespawn: reload
    shape: {material: steel, rod: 40, x: -20..20, at: [0, 20]}
  round:
    class: [Round, BulletShell, ModelView, AudioSource]
    on: cylinder
    at: [20, 34]
    mass: 0.1
    chambers: {count: 6, ring: {at: [0, 20], about: x, turn: 60}, on: cylinder, at: [60, 34], to: [20, 34], zone: 14}
    soundIn: click
    soundSeated: click
    soundOut: click
    bulletMesh: {material: brass, rod: 10, x: -30..0}
    shellMesh: {material: brass, rod: 10, x: -20..0}
    audioFallDownShell: caseFall
    audioFallDownBullet: cartridgeFall
    colliders:
      - {capsule: [[-5, 34], [15, 34]], radius: 5}
      - {sphere: 5, at: [25, 34]}
)";

class CylinderTest : public BlockTest {
protected:
    void SetUp() override {
        BlockTest::SetUp();
        start(kCylinder);
    }
    Cylinder& cylinder() { return part<Cylinder>("cylinder"); }
    // Raise the hand so far, or let it down, in so many steps.
    void raise(float to, int steps) {
        auto& lever = part<DetailController>("lever");
        const float from = raised;
        for (int i = 1; i <= steps; ++i) {
            raised = glm::mix(from, to, static_cast<float>(i) / static_cast<float>(steps));
            lever.setFromToAnglePercentRotation(1, raised);
            finger->wait();
        }
    }

    float raised = 0;
};

}  // namespace

TEST_F(CylinderTest, AWholePullBringsTheNextChamberAndAHalfOneNone) {
    int chambers = 0;
    text->scene->setSeed(3);
    for (int pull = 0; pull < 200; ++pull) {
        const bool isWhole = text->scene->randomBetween(0, 1) < 0.5f;
        const float to =
            isWhole ? text->scene->randomBetween(0.61f, 1) : text->scene->randomBetween(0, 0.55f);
        raise(to, static_cast<int>(text->scene->randomBetween(1, 12)));
        chambers += isWhole;
        if (isWhole) {
            ASSERT_EQ(cylinder().chamber(), chambers % 6) << "as the hammer falls in pull " << pull;
        }
        raise(0, static_cast<int>(text->scene->randomBetween(1, 12)));
        finger->wait(6);  // it falls back to its stop
        ASSERT_EQ(cylinder().chamber(), chambers % 6) << "after pull " << pull << " to " << to;
    }
}

TEST_F(CylinderTest, ABlowFiresTheRoundBeforeTheBarrelOnce) {
    const auto& bullet = part<BulletFired>("bullet");
    raise(1, 5);
    cylinder().takeBlow();
    EXPECT_TRUE(cylinder().roundIn(1)->isFired());
    EXPECT_FALSE(cylinder().roundIn(0)->isFired());
    cylinder().takeBlow();
    EXPECT_EQ(bullet.FireCount, 1);
}

TEST_F(CylinderTest, ABlowFiresNoRoundThatIsStillOnItsWay) {
    raise(0.5f, 5);
    cylinder().takeBlow();
    EXPECT_TRUE(cylinder().roundIn(0)->isFired());
    EXPECT_FALSE(cylinder().roundIn(1)->isFired());
}

TEST_F(CylinderTest, ASpinComesToRestAndTheClosedCylinderStandsAtAChamber) {
    bool isShut = false;
    cylinder().isClosed = [&] { return isShut; };
    cylinder().open();
    finger->wait(300);
    isShut = true;
    cylinder().close();
    finger->wait();
    EXPECT_EQ(cylinder().chamber(), 3);
    raise(1, 10);
    EXPECT_EQ(cylinder().chamber(), 4);
}

TEST_F(CylinderTest, CasesAreLiveRoundsAgainOnceThereAreEnoughOfThem) {
    cylinder().spentToRenew = 2;
    const auto ready = [this] {
        std::vector<Round*> all;
        for (const auto& object : text->scene->objects()) {
            auto* round = object->get<Round>();
            const bool isLoose = round && object->isActive() && !round->isInCylinder();
            if (isLoose && !round->isFired()) all.push_back(round);
        }
        return all;
    };
    ASSERT_EQ(ready().size(), 2u);
    ready()[0]->fire();
    cylinder().renewRounds();
    ASSERT_EQ(ready().size(), 1u);
    ready()[0]->fire();
    cylinder().renewRounds();
    EXPECT_EQ(ready().size(), 2u);
}
