// What every weapon with a tube magazine has to pass, beside the common test. In its <key>_test.cpp:
//   INSTANTIATE_TEST_SUITE_P(mossberg500, TubeTest, testing::Values(&mossberg500Hints));
#pragma once

#include "core/mechanisms/feeding/tube_magazine.h"
#include "testing/hurried_hand.h"
#include "testing/weapon_test.h"

class TubeTest : public WeaponTest {
protected:
    TubeMagazine& tube() { return *scene->findOne<TubeMagazine>(); }
    TubePort& port() { return *scene->findOne<TubePort>(); }
    ShellLifter& lifter() { return *scene->findOne<ShellLifter>(); }
    FeedingEmmiter& cartridge() { return *scene->findOne<FeedingEmmiter>(); }

    // Every live shell that there is: on the table, in the hand and in the weapon.
    int countShells() const;
    LooseCartridge* lying(bool isFired);
    // One is pushed a little way into the port; the finger stays on it.
    std::string pushOneIn();
    // The one in the hand goes to the edge of the table.
    void layDown();
};

GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(TubeTest);

inline int TubeTest::countShells() const {
    int count = rounds();
    for (const BulletShell* shell : scene->findOne<CartridgePool>()->shells())
        count += shell->object->isActive() && !shell->isBulletFired;
    return count;
}

inline LooseCartridge* TubeTest::lying(bool isFired) {
    for (const BulletShell* shell : scene->findOne<CartridgePool>()->shells()) {
        if (shell->object->isActive() && shell->isBulletFired == isFired)
            return shell->object->get<LooseCartridge>();
    }
    return nullptr;
}

inline std::string TubeTest::pushOneIn() {
    return finger->bring({lying(false), LooseCartridge::loaded, -1, true});
}

inline void TubeTest::layDown() {
    for (const BulletShell* shell : scene->findOne<CartridgePool>()->shells()) {
        auto& loose = *shell->object->get<DetailController>();
        if (loose.touchedDown) finger->carry(loose, {0, 0, 1});
    }
    finger->letGoOfAll();
    finger->wait(30);
}

TEST_P(TubeTest, LosesNoShellAndMakesNone) {
    start(GameStartMode::firing);
    const int all = countShells();
    const int full = tube().ammo_size;
    ASSERT_EQ(finger->play(hints().load), "");
    EXPECT_EQ(countShells(), all) << "after the first was chambered";
    ASSERT_EQ(tube().ammo_size, full - 1);

    ASSERT_EQ(pushOneIn(), "");
    EXPECT_NE(port().state, TubePort::idle);
    EXPECT_EQ(countShells(), all) << "with one half in";
    finger->letGoOfAll();
    finger->wait(120);
    EXPECT_EQ(port().state, TubePort::idle) << "it goes the rest by itself";
    EXPECT_TRUE(tube().isFull());
    EXPECT_EQ(countShells(), all);
    EXPECT_NE(finger->play(std::string(port().object->name) + " loaded 1 times"), "") << "it is full";
    finger->letGoOfAll();
    finger->wait(120);
    EXPECT_TRUE(tube().isFull());
    EXPECT_EQ(countShells(), all);

    if (port().way().route(TubePort::idle, TubePort::inPort).empty()) return;
    // Draw the first one out again.
    ASSERT_EQ(finger->bring({&port(), TubePort::inPort, -1, true}), "");
    EXPECT_EQ(countShells(), all) << "with one on its way out";
    finger->letGoOfAll();
    finger->wait(120);
    EXPECT_EQ(tube().ammo_size, full - 1);
    EXPECT_EQ(countShells(), all);
}

TEST_P(TubeTest, LoadedOneByOneTheTableNeverRunsOutOfShells) {
    start(GameStartMode::firing);
    tube().Reload(0);
    cartridge().Unload();
    if (lifter().state == ShellLifter::empty) lifter().giveBack();
    for (const BulletShell* shell : scene->findOne<CartridgePool>()->shells())
        shell->object->setActive(false);
    ASSERT_EQ(finger->play(hints().load), "");
    EXPECT_EQ(cartridge().state, BulletEmmiter::zatvor);
    EXPECT_TRUE(lying(false));
}

// As when pictures come slowly, and what the hand has done meanwhile comes at once.
TEST_P(TubeTest, ClicksThatComeAtOnceWaitUntilTheNextShellIsUp) {
    constexpr int kClicks = 3;
    start(GameStartMode::firing);
    ASSERT_EQ(finger->play(hints().load), "");
    ASSERT_TRUE(finger->grab(*scene->find(hints().trigger)->get<DetailController>()));
    finger->clickOn(kClicks, 1, 1);
    EXPECT_EQ(shots(), hints().between.empty() ? 1 + kClicks : 1);
}
