/*
 * Checks the cartridge stack by counting active bullets and comparing local positions after
 * loading, taking and pressing. The fixture builds a full set of four; two of the tests build sets
 * of their own, one whose columns close up and a drum. Sixty calls of press(0) let a stack come to
 * rest before its resting places are compared.
 */
#include "core/mechanisms/feeding/cartridge_set.h"

#include <gtest/gtest.h>

#include "engine/scene/scene.h"

namespace {

// Six cartridges in two columns, of which four can be loaded, in a magazine that lies on its side.
class CartridgeSetTest : public testing::Test {
protected:
    Scene scene;
    Object* magazine = scene.create("magazine");
    CartridgeSet* set = scene.create("cartridges", magazine)->add<CartridgeSet>();

    CartridgeSetTest() {
        magazine->setLocalEuler({0, 0, 90});
        for (int i = 0; i < 6; ++i) {
            Object* bullet = scene.create("bullet", set->object);
            bullet->setLocalPosition({0, i % 2 ? 0.1f : -0.1f, -0.1f * static_cast<float>(i)});
            set->bullets.push_back(bullet);
        }
        // It comes last, because it records the places from `bullets` and then fills the set.
        set->created();
    }
    int shown() const {
        return static_cast<int>(std::count_if(set->bullets.begin(), set->bullets.end(),
                                              [](const Object* bullet) { return bullet->activeSelf(); }));
    }
};

}  // namespace

TEST_F(CartridgeSetTest, ShowsAsManyAsItHolds) {
    struct Case {
        int loaded, held;
    };
    // Six drawn less one for each of two columns make four, so 100 is cut down to 4, and -1 is
    // raised to 0.
    for (const Case& c : {Case{100, 4}, Case{3, 3}, Case{0, 0}, Case{-1, 0}}) {
        set->Reload(c.loaded);
        EXPECT_EQ(set->ammo_size, c.held);
        EXPECT_EQ(shown(), c.held);
    }
    set->Reload(1);
    EXPECT_TRUE(set->ReloadAll());
    EXPECT_FALSE(set->ReloadAll());
}

TEST_F(CartridgeSetTest, CartridgesRiseOnTheirOwnSide) {
    set->Reload(4);
    const Vec3 third = set->bullets[2]->localPosition();
    set->RemoveOne();
    // One place less by the count and a `p` of 1 cancel out, before any press().
    EXPECT_TRUE(same(set->bullets[2]->localPosition(), third)) << "it jumps when one is taken";
    for (int pass = 0; pass < 60; ++pass)
        set->press(0);
    EXPECT_TRUE(set->isTopOnLeft());
    EXPECT_TRUE(same(set->bullets[1]->localPosition(), {0, 0.1f, 0}));
    // Sides alternate upward from the last, number 5 at 0.1. Number 2 is three away, an odd
    // number, so it rises at -0.1.
    EXPECT_TRUE(same(set->bullets[2]->localPosition(), {0, -0.1f, -0.1f}));
}

TEST_F(CartridgeSetTest, TwoColumnsMayCloseUpToOne) {
    CartridgeSet* closing = scene.create("closing")->add<CartridgeSet>();
    for (const Vec3 place : {Vec3(0, 0, 0), Vec3(0, 0.05f, -0.1f), Vec3(0, -0.1f, -0.2f),
                             Vec3(0, 0.1f, -0.3f), Vec3(0, -0.1f, -0.4f)}) {
        Object* bullet = scene.create("bullet", closing->object);
        bullet->setLocalPosition(place);
        closing->bullets.push_back(bullet);
    }
    closing->created();
    closing->RemoveOne();
    for (int pass = 0; pass < 60; ++pass)
        closing->press(0);
    // Place 0 lies on the middle, and the last place 0.1 from it: the columns count as closed up.
    EXPECT_FALSE(closing->isTopOnLeft());
    EXPECT_TRUE(same(closing->bullets[1]->localPosition(), {0, 0, 0}));
    // Place 1 is drawn at 0.05, but cartridge 2 has side -1, which makes -0.05.
    EXPECT_TRUE(same(closing->bullets[2]->localPosition(), {0, -0.05f, -0.1f})) << "it stays on its side";
}

TEST_F(CartridgeSetTest, TheSecondRowOfADrumWaitsForTheFirst) {
    CartridgeSet* drum = scene.create("drum")->add<CartridgeSet>();
    drum->columns = 1;
    const auto add = [&](std::vector<Object*>& row, Vec3 place) {
        row.push_back(scene.create("bullet", drum->object));
        row.back()->setLocalPosition(place);
    };
    for (const float z : {0.0f, -1.0f, -2.0f, -3.0f})  // three cartridges
        add(drum->bullets, {0, 0, z});
    for (const float z : {-2.0f, -3.0f, -4.0f})  // two
        add(drum->secondRow, {0, 1, z});
    drum->wheels = {scene.create("wheel", drum->object)};
    drum->wheelTurn = {9, 0, 0};
    drum->created();
    ASSERT_EQ(drum->ammo_size, 5);

    // The first one taken leaves the second row at its own place; the next two bring it to places
    // 1 and 0 of the first row.
    for (const Vec3 place : {Vec3(0, 1, -2), Vec3(0, 0, -1), Vec3(0, 0, 0)}) {
        drum->RemoveOne();
        for (int pass = 0; pass < 60; ++pass)
            drum->press(0);
        EXPECT_TRUE(same(drum->secondRow[0]->localPosition(), place)) << drum->ammo_size << " are left";
    }
    // Three taken at 9 degrees each, with `p` back at 0.
    EXPECT_NEAR(drum->wheels[0]->localEuler().x, 27, 0.01f);
}
