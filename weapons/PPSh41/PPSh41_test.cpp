/*
 * Checks the submachine gun against its table of hints and then, in tests of its own, how bolt,
 * hinged receiver, safety, selector and drum depend on one another. The tests drive the game
 * through the finger, by moves written as text or by raw drags, and let time pass with wait before
 * they read a state, since springs go on moving parts after they are let go. Where play is called
 * without a check of its answer, only the place that the part ends up in matters.
 */
#include "core/game/tutorial_animation_controller.h"
#include "testing/weapon_test.h"
#include "weapons/PPSh41/game.h"

// The receiver counts as in only while it is closed. That is why moves that need it open are
// refused with "upper must not be in", though it stays on the gun.
WEAPON_TEST(PPSh41, {
                        .weapon = "PPSh41",
                        .reload = "magazine to attached; bolt to onSear",
                        .capacity = 71,
                        .automatic = "selector to automatic",
                        .safe = "safety to on",
                        .attempts =
                            {
                                {"lifting the bolt out of the closed receiver", GameStartMode::firing, "",
                                 "bolt to detached", "upper must not be in"},
                                {"the spring out with the bolt on it", GameStartMode::firing, "upper to open",
                                 "recoilSpring to detached", "bolt must be off"},
                                {"the spring in under the bolt", GameStartMode::attaching,
                                 "bolt to uncovered", "recoilSpring to attached", "bolt must be off"},
                                {"the spring into the closed receiver", GameStartMode::attaching,
                                 "upper to closed", "recoilSpring to attached", "upper must not be in"},
                                {"cocking the bolt before the drum is out", GameStartMode::detaching, "",
                                 "bolt to onSear", Attempt::penalised},
                            },
                    });

namespace {

class Ppsh41 : public WeaponTest {
protected:
    // The cast is unchecked; it holds because this suite is instantiated with PPSh41Hints alone.
    PPSh41GameCtrl& gun() { return static_cast<PPSh41GameCtrl&>(*game); }
    FireSelector& selector() { return *scene->find("selector")->get<FireSelector>(); }
    CartridgeSet& drum() { return *gun().magazineObj->MagazineBulletsObj; }
};

INSTANTIATE_TEST_SUITE_P(PPSh41, Ppsh41, testing::Values(&PPSh41Hints));

}  // namespace

TEST_P(Ppsh41, FiresNineHundredRoundsAMinute) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear"), "");
    // More than ten shots are asked for first, so that the average below rests on a real burst; it
    // may then lie between 850 and 950.
    EXPECT_GT(pullTrigger(60), 10);
    EXPECT_NEAR(gun().BulletFiredObj->AverageRateOfFire, 900, 50);
}

TEST_P(Ppsh41, OnSingleTheTriggerHasToBeLetBackFarEnough) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("selector to single; bolt to onSear"), "");
    struct Case {
        float letBack;  // as a share of its way
        int shots;
    };
    // The cases share one game, so the shots add up. The first pull fires shot 1, letting the
    // trigger back by 0.6 and pulling again adds none, and letting it back by 0.95 brings shot 2.
    for (const Case& c : {Case{0, 1}, Case{0.6f, 1}, Case{0.95f, 2}}) {
        finger->turn(*gun().triggerObj, c.letBack);
        finger->turn(*gun().triggerObj, 0);
        finger->wait(30);
        EXPECT_EQ(gun().BulletFiredObj->FireCount, c.shots) << "let back by " << c.letBack;
    }
}

TEST_P(Ppsh41, TheSafetyNeedsANotch) {
    start(GameStartMode::firing);
    // The game bars the safety while it is off and the bolt is inside; on the sear the bolt stands
    // at a notch, and the same move goes through.
    EXPECT_NE(finger->play("safety to on"), "") << "with the bolt at home";
    ASSERT_EQ(finger->play("bolt to onSear; safety to on"), "");
    finger->play("bolt to onSear 100%");
    EXPECT_LT(gun().boltObj->getOpenPercent(), 0.9f) << "it holds the bolt";
    EXPECT_EQ(pullTrigger(30), 0);
    ASSERT_EQ(finger->play("safety to off"), "");
    // Nothing cocks the bolt between the two pulls, so these shots also show that the pull on safe
    // left it on the sear.
    EXPECT_GT(pullTrigger(30), 0);
}

TEST_P(Ppsh41, ACockedBoltWaitsInTheOpenReceiverToBeLetForward) {
    start(GameStartMode::detaching);
    ASSERT_EQ(finger->play("bolt to onSear; upper to open"), "");
    // Opening the receiver doesn't free the bolt by itself: it is free only while the receiver is
    // open and a hand holds it. So it must still be on the sear after the wait, and come out once
    // play takes hold of it.
    finger->wait(60);
    EXPECT_EQ(gun().boltObj->AttachedPhase, LiftedBolt::onSear);
    EXPECT_EQ(finger->play("bolt to detached"), "");
}

TEST_P(Ppsh41, ABoltThatIsLetGoTooEarlyFallsBackIntoTheReceiver) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("upper to open"), "");
    // The point of no return lies between 70% and 80% of the lift: let go at 70% the bolt drops
    // back in, let go at 80% it stays out as loose.
    finger->play("bolt to lifting 70%");
    finger->wait(60);
    EXPECT_TRUE(gun().boltObj->isInside() || gun().boltObj->AttachedPhase == LiftedBolt::uncovered);
    finger->play("bolt to lifting 80%");
    finger->wait(60);
    EXPECT_EQ(gun().boltObj->AttachedPhase, LiftedBolt::loose);
}

TEST_P(Ppsh41, AChamberedCartridgeKeepsTheReceiverShut) {
    start(GameStartMode::firing);
    ASSERT_TRUE(finger->grab(*gun().boltObj));
    // Both drags belong to one grip, so the bolt is led home by hand. The push of 0.5 is longer
    // than the draw of 0.28, which makes sure that it arrives.
    finger->drag({-0.28f, 0, 0});
    finger->drag({0.5f, 0, 0});
    finger->letGo();
    finger->wait(30);
    ASSERT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::zatvor);
    EXPECT_EQ(gun().BulletFiredObj->FireCount, 0) << "led home by hand it doesn't fire";
    // The receiver may only open while no cartridge is in the state zatvor, which was checked just
    // above.
    EXPECT_NE(finger->play("upper to open"), "");
    ASSERT_EQ(finger->play("bolt to onSear"), "");
    int live = 0;
    // Spent cases and inactive objects are left out of the count, and objects without a
    // BulletShell drop out at the null test.
    for (const auto& object : scene->objects()) {
        const auto* shell = object->get<BulletShell>();
        live += shell && object->isActive() && !shell->isBulletFired;
    }
    EXPECT_EQ(live, 1) << "drawn back again, the bolt throws it out";
}

TEST_P(Ppsh41, InTheOpenReceiverItsBoltPushesOutOneCartridge) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear; upper to open"), "");
    EXPECT_EQ(pullTrigger(30), 0);
    // Cartridges are chambered only while the receiver is in, so this one is pushed out instead
    // and the drum goes from 71 to 70.
    EXPECT_EQ(gun().BulletEmmiterObj->state, BulletEmmiter::emmited) << "no barrel stands before it";
    EXPECT_EQ(drum().ammo_size, 70);
    ASSERT_EQ(finger->play("upper to closed; bolt to onSear"), "");
    EXPECT_GT(pullTrigger(30), 0);
}

TEST_P(Ppsh41, TheDrumShowsEachCartridgeInItsOwnPlace) {
    start(GameStartMode::firing);
    ASSERT_EQ(drum().ammo_size, 71);
    constexpr float kThickness = 9.9f;  // millimetres
    for (int left = 71; left >= 0; --left) {
        // Repeated presses let the row settle after a cartridge has been taken, before any
        // distance is measured.
        for (int pass = 0; pass < 60; ++pass)
            drum().press(0);
        std::vector<const Object*> seen;
        for (const auto* row : {&drum().bullets, &drum().secondRow}) {
            for (const Object* cartridge : *row)
                if (cartridge->activeSelf()) seen.push_back(cartridge);
        }
        ASSERT_EQ(static_cast<int>(seen.size()), left);
        // The follower joins after the count, so it is measured against the cartridges without
        // being counted as one. A full drum thus compares 72 bodies in 2556 pairs, an empty one
        // has no pair at all.
        seen.push_back(drum().FollowerObj);
        for (size_t i = 0; i + 1 < seen.size(); ++i) {
            for (size_t j = i + 1; j < seen.size(); ++j) {
                Vec3 apart = seen[j]->localPosition() - seen[i]->localPosition();
                apart.x = 0;  // they lie along the bore
                ASSERT_GT(glm::length(apart) * scene->scale, kThickness)
                    << i << " and " << j << " with " << left << " left";
            }
        }
        drum().RemoveOne();
    }
}

TEST_P(Ppsh41, OneDragTakesTheBoltForwardAndOut) {
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play("bolt to onSear; upper to open"), "");
    // One grip has to last through both drags, since the open receiver gives the bolt free only
    // while it is held.
    ASSERT_TRUE(finger->grab(*gun().boltObj));
    finger->drag({1, 0, 0});  // as far forward as it goes
    finger->drag({0, 0, 0.8f});
    finger->letGo();
    EXPECT_TRUE(gun().boltObj->isOff());
}

TEST_P(Ppsh41, ItsSelectorHeedsAPushAndAClick) {
    start(GameStartMode::firing);
    // A push of 0 stands for a click. The calls build on one another, each starting from the notch
    // in which the last one left the button.
    const auto expect = [&](int place, float push) {
        ASSERT_TRUE(finger->grab(selector()));
        if (push != 0) finger->drag({push, 0, 0});
        finger->letGo();
        finger->wait(30);
        EXPECT_EQ(selector().fireMode(), place) << "pushed by " << push;
    };
    expect(FireSelector::single, -0.2f);
    expect(FireSelector::automatic, 0.2f);
    // A click on automatic puts the button at 0.4 of the slot; that is not beyond 0.5, so its
    // spring takes it on to single. From single it is put at 0.6 and runs to automatic.
    expect(FireSelector::single, 0);
    expect(FireSelector::automatic, 0);
}

// It hangs in its middle: the front goes down as the rear comes up.
TEST_P(Ppsh41, ItsReceiverOpensWhereverOneTakesIt) {
    for (const float share : {0.1f, 0.35f, 0.7f, 0.9f}) {
        SCOPED_TRACE(share);
        start(GameStartMode::firing);
        finger->wait();
        const Box box = solidBounds(*gun().upperObj->object);
        finger->grabAt(*gun().upperObj, box.min + box.size() * Vec3(share, 0.5f, 0.5f));
        // The shares count from the rear: at 0.1 and 0.35 the finger lifts, at 0.7 and 0.9 it
        // presses down, and both turn the receiver the same way.
        finger->drag({0, 0, share < 0.5f ? 0.3f : -0.3f});
        finger->letGo();
        EXPECT_FALSE(in(gun().upperObj)());
    }
}
