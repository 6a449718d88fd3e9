// What a hand means by the way it goes, and by letting go.
#include "core/mechanisms/takedown/rail_part.h"
#include "testing/block.h"
#include "testing/small_game.h"

namespace {

constexpr const char* kPlug = R"(
  plug:
    class: RailPart
    at: [0, 10]
    mass: 0.1
    points: {seat: [0, 0], out: {at: [60, 0], zone: 20}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [-5..5, 5..15, 5]}
)";

class LegsTest : public BlockTest {};
class LetGo : public GameTest {};

}  // namespace

TEST_F(LegsTest, AHandThatGoesAcrossItsWayMovesNoPart) {
    start(kPlug);
    auto& plug = part<RailPart>("plug");
    const Vec3 out = normalised(DetailController::alongPath(plug.AttachedBounds));
    // At right angles to the way, whatever its direction: the product is out.x * out.z - out.z *
    // out.x, which is zero.
    const Vec3 across{out.z, 0, -out.x};
    ASSERT_TRUE(finger->grab(plug));
    // A little of this drag does go along the way, 0.08 against 0.6 across, and even that must not
    // move the plug.
    finger->drag(across * 0.6f + out * 0.08f);
    EXPECT_LT(plug.way().progress(), 0.05f);
    // Still the same grab, so this shows that a hand that began across isn't shut out for good.
    finger->drag(out * 0.3f);
    EXPECT_GT(plug.way().progress(), 0.2f) << "now it means that";
}

TEST_F(LegsTest, WhatAHandHasPulledOffStaysOffThoughItComesALittleBack) {
    start(kPlug);
    auto& plug = part<RailPart>("plug");
    const Vec3 out = normalised(DetailController::alongPath(plug.AttachedBounds));
    ASSERT_TRUE(finger->grab(plug));
    finger->drag(out * 0.8f);
    // On balance the hand is still 0.6 out. The step back must not count as putting the plug on
    // again.
    finger->drag(out * -0.2f);
    finger->letGoOfAll();
    // Gives whatever might draw it back the time to do so.
    finger->wait(60);
    EXPECT_TRUE(plug.way().current().isLoose);
}

TEST_F(LetGo, ALoosePartIsTakenWhereItIsLaidOnItsPlace) {
    begin(GameStartMode::attaching);
    step(30);
    const TestCap& cap = *game->cap;
    const Vec3 seat = cap.AttachedBounds->position();
    // Moves the mouse from where it is now to the place as seen on the screen, in 30 even moves
    // with a step after each, so the game sees a drag and not one jump.
    const auto carryTo = [&](Vec3 place) {
        const Vec2 from = input().mousePosition;
        const Vec2 to = Vec2(eye->toScreen(place));
        for (int i = 1; i <= 30; ++i) {
            input().mousePosition = glm::mix(from, to, static_cast<float>(i) / 30);
            step();
        }
    };
    press(solidBounds(*cap.object).centre());
    carryTo(seat + Vec3(-0.3f, 0, -0.5f));
    carryTo(seat + Vec3(0.05f, 0, -0.05f));  // against the way in
    // Makes sure that it is still loose before the hand opens: otherwise the end of the test would
    // say nothing about letting go.
    ASSERT_EQ(cap.AttachedPhase, DetailDetachable::loose);
    release();
    // The whole list is compared, so an entry too many fails as well as one that is missing.
    EXPECT_EQ(cap.phasesSeen, std::vector<int>{DetailDetachable::loose});
}

TEST_F(LetGo, APartThatIsDrawnOffAndLetGoAtOnceStaysOff) {
    begin(GameStartMode::detaching);
    const TestCap& cap = *game->cap;
    game->lever->onAllDetach();  // open
    press(solidBounds(*cap.object).centre());
    // At most 60 steps of 6 pixels. If the cap doesn't come off within 360 pixels the loop still
    // ends, and the checks below fail.
    for (int i = 0; i < 60 && !cap.isOff(); ++i) {
        input().mousePosition.x += 6;
        step();
    }
    release();
    // The last moment of the pull was the one in which it came off, so these steps show whether it
    // slips back.
    step(60);
    EXPECT_EQ(cap.phasesSeen, std::vector<int>{0});
    EXPECT_EQ(cap.AttachedPhase, DetailDetachable::loose);
}

// Between 0.33 and 0.5 of the way lies the point from which it goes on: released at 0.33 it
// returns to 0, released at 0.5 or 0.85 it comes off.
TEST_F(LetGo, WhatIsLetGoClearlyOnItsWayOutGoesTheRestByItself) {
    struct Case {
        float drawn;  // of its way out
        int phase;
    };
    for (const Case& c :
         {Case{0.33f, 0}, Case{0.5f, DetailDetachable::loose}, Case{0.85f, DetailDetachable::loose}}) {
        begin(GameStartMode::detaching);
        TestCap& cap = *game->cap;
        // also(1) hands out the leg of this cap's own table, so the change has to be made again
        // after each begin(). The free springs it came with are emptied before another is given,
        // so that the outcome doesn't rest on them.
        cap.way().also(1).freeSprings.clear();
        cap.way().also(1).spring(Spring::toStart(2));
        game->lever->onAllDetach();  // open
        press(solidBounds(*cap.object).centre());
        // The phase is asked first, because progress on leg 0 says nothing about how far it is on
        // the way out.
        for (int i = 0; i < 60 && (cap.AttachedPhase == 0 || cap.way().progress() < c.drawn); ++i) {
            input().mousePosition.x += 3;
            step();
        }
        // It has to be let go midway. Had it come off in the hand already, the case would prove
        // nothing.
        ASSERT_EQ(cap.AttachedPhase, 1);
        release();
        step(60);
        EXPECT_EQ(cap.AttachedPhase, c.phase) << c.drawn;
    }
}

// ... and doesn't lie where its way ends: the hand has led it elsewhere.
TEST_F(LetGo, WhatIsLetGoOnItsWayOutLiesWhereTheHandHasLeftIt) {
    constexpr float kHardly = 10;  // pixels
    std::string block = kBlock;
    const std::string large = "[20..50, -15..15, 20]";
    // If kBlock no longer holds that text, find() gives npos and replace() throws, so the test
    // can't go on unnoticed with the large box.
    block.replace(block.find(large), large.size(), "[20..34, -7..7, 14]");
    for (const Vec2 aside : {Vec2(100, 200), Vec2(100, -200)}) {
        begin(GameStartMode::detaching, block);
        const TestCap& cap = *game->cap;
        game->lever->onAllDetach();  // open
        press(solidBounds(*cap.object).centre());
        const Vec2 from = input().mousePosition;
        // Stops at the first step in which the cap has left leg 0, so most of its way out is still
        // to come when the hand goes aside.
        for (int i = 0; i < 60 && cap.AttachedPhase == 0; ++i) {
            input().mousePosition.x += 3;
            step();
        }
        // Measured from where the hand took hold, not from where the pull has got to.
        input().mousePosition = from + aside;
        step();
        release();
        ASSERT_EQ(cap.AttachedPhase, 1) << "it is off already";
        step(90);
        EXPECT_EQ(cap.AttachedPhase, DetailDetachable::loose);
        // Compared on the screen, since the hand's place is known only there.
        EXPECT_LT(glm::distance(Vec2(eye->toScreen(cap.heldAt())), from + aside), kHardly)
            << "led by " << aside.x << ", " << aside.y;
    }
}

// It need not be drawn quite along its way: aslant it comes off by as long a pull.
TEST_F(LetGo, APartThatNothingHoldsComesOffAlsoByAPullAslant) {
    // The first two pulls are about 318 pixels long but go only 160 along the way, which would be
    // too little if that part alone counted. The third is about 197 long and leaves the cap on leg
    // 1.
    const struct Case {
        Vec2 pull;  // pixels, of which 300 would do straight along its way
        int phase;
    } cases[] = {
        {{160, -275}, DetailDetachable::loose}, {{160, 275}, DetailDetachable::loose}, {{100, -170}, 1}};
    std::string block = kBlock;
    // 11 is the length of the text searched for; the two have to be changed together.
    block.replace(block.find("at: [60, 0]"), 11, "at: [40, 0]");
    for (const Case& c : cases) {
        begin(GameStartMode::detaching, block);
        const TestCap& cap = *game->cap;
        game->lever->onAllDetach();  // open
        press(solidBounds(*cap.object).centre());
        const Vec2 from = input().mousePosition;
        for (int i = 1; i <= 40; ++i) {
            input().mousePosition = from + c.pull * (static_cast<float>(i) / 40);
            step();
        }
        // The hand isn't opened in this test: the pull alone has to bring it off.
        step(10);
        EXPECT_EQ(cap.AttachedPhase, c.phase) << "pulled by " << c.pull.x << ", " << c.pull.y;
    }
}
