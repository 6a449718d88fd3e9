// Where parts come to lie that a hand lays or throws down.
#include "core/parts/table_view.h"
#include "engine/scene/footprint.h"
#include "testing/small_game.h"

namespace {

class LaidDown : public GameTest {};

}  // namespace

TEST_F(LaidDown, APartThatGlidesAwayUnderAFingerComesDownWhenThatLeaves) {
    begin(GameStartMode::attaching);
    Object& cap = *game->cap->object;
    for (int glided = 2; glided < 30; glided += 3) {
        press(solidBounds(cap).centre());
        for (const float z : {-0.9f, 0.0f}) {
            point({-0.6f, 0, z});
            step(30);
        }
        game->cap->onTouchUp();  // over the lever
        step(glided);
        release();
        step(90);
        EXPECT_NEAR(solidBounds(cap).min.y, 0, 0.02f) << "after " << glided << " steps";
    }
}

// It would come to lie on the weapon, which is now where it was going.
TEST_F(LaidDown, APartThatGlidesLiesBesideTheWeaponOnceThatIsTurnedOver) {
    for (const int glided : {1, 4, 7}) {
        begin(GameStartMode::attaching);
        const Object& cap = *game->cap->object;
        const auto isOther = [&](const Object& other) { return &other == &cap; };
        press(solidBounds(cap).centre());
        for (const float z : {-0.9f, 0.0f}) {  // over the lever
            point({-0.6f, 0, z});
            step(30);
        }
        release();
        step(glided);
        const auto* body = cap.get<RigidBody>();
        ASSERT_TRUE(body && body->isKinematic()) << "it doesn't glide";
        game->FlipRootDetail();
        for (int i = 0; i < 30; ++i) {
            EXPECT_GE(Footprint(*game->rootDetail->object, isOther).gapTo(Footprint(cap)), 0)
                << "turned over after " << glided << " steps, " << i << " steps ago";
            step();
        }
    }
}

TEST_F(LaidDown, ALoosePartThatIsOnlyClickedOnStaysWhereItLies) {
    begin(GameStartMode::attaching);
    Object& cap = *game->cap->object;
    const Object& frame = *game->rootDetail->object;
    const auto gap = [&] {
        return Footprint(frame, [&](const Object& other) { return &other == &cap; }).gapTo(Footprint(cap));
    };
    const Vec3 direction = frame.position() - cap.position();
    for (int i = 0; i < 1000 && gap() > 0.015f; ++i)
        cap.setPosition(cap.position() + Vec3(direction.x, 0, direction.z) * 0.001f);
    ASSERT_GT(gap(), 0);
    ASSERT_LT(gap(), 0.02f);  // closer than a hand lays it down
    step(30);
    const Vec3 lain = cap.position();
    press(solidBounds(cap).centre());
    step(3);
    release();
    step(60);
    EXPECT_LT(glm::distance(cap.position(), lain), 0.01f);
}

TEST_F(LaidDown, APartThatIsClickedOnWhileItFallsComesDown) {
    begin(GameStartMode::attaching);
    step(30);
    Object& cap = *game->cap->object;
    cap.setPosition(cap.position() + kUp * 0.4f);
    step(8);
    press(solidBounds(cap).centre());
    ASSERT_TRUE(game->cap->touchedDown);
    release();
    step(90);
    EXPECT_NEAR(solidBounds(cap).min.y, 0, 0.03f);
}

// High in a hand it is seen farther from the middle of the picture than the place right below it.
TEST_F(LaidDown, APartStaysWhereItIsSeenWhenAHandLetsItGo) {
    constexpr float kHardly = 4;  // pixels
    begin(GameStartMode::attaching);
    const DetailController& cap = *game->cap;
    const auto seen = [&] { return Vec2(eye->toScreen(cap.heldAt())); };
    for (const Vec3 place : {Vec3(1.2f, 0, -0.4f), Vec3(-0.7f, 0, -0.5f), Vec3(0.6f, 0, -0.5f)}) {
        press(solidBounds(*cap.object).centre());
        point(place);
        step(30);
        ASSERT_GT(snugBounds(*cap.object).min.y, 0.1f);
        const Vec2 letGoAt = seen();
        release();
        step(90);
        EXPECT_LT(glm::distance(seen(), letGoAt), kHardly) << "at " << place.x << ", " << place.z;
        EXPECT_NEAR(snugBounds(*cap.object).min.y, 0, 0.01f);
    }
}

// ... also right at the picture's edges, whole and beside what widgets cover.
TEST_F(LaidDown, APartStaysNearThePicturesEdgeWhereAHandLetsItGo) {
    const struct Case {
        GameStartMode mode;
        Vec2 at;         // 0 to 1 across the picture
        float farthest;  // pixels from there
    } cases[] = {{GameStartMode::attaching, {0.5f, 0.97f}, 50},
                 {GameStartMode::attaching, {0.98f, 0.5f}, 75},
                 {GameStartMode::attaching, {0.02f, 0.03f}, 100},
                 {GameStartMode::attaching, {0.03f, 0.93f}, 125},        // there is a button
                 {GameStartMode::tutorial_attach, {0.5f, 0.97f}, 150}};  // ... and the text
    std::string block = std::string(kBlock) + kTutorial;
    const std::string large = "[20..50, -15..15, 20]";
    block.replace(block.find(large), large.size(), "[20..34, -7..7, 14]");
    for (const Case& c : cases) {
        begin(c.mode, block);
        step(30);
        const Object& cap = *game->cap->object;
        press(solidBounds(cap).centre());
        ASSERT_TRUE(game->cap->touchedDown);
        const Vec2 place = c.at * input().screen;
        const Vec2 before = Vec2(0.9f, c.at.y < 0.5f ? 0.1f : 0.8f) * input().screen;  // round the weapon
        for (const Vec2 there : {before, place}) {
            input().mousePosition = there;
            step(60);
        }
        release();
        step(30);
        const Vec2 lies(eye->toScreen(solidBounds(cap).centre()));
        EXPECT_LT(glm::distance(lies, place), c.farthest) << "at " << place.x << ", " << place.y;
        EXPECT_TRUE(TableView(*game).shows(solidBounds(cap))) << "at " << place.x << ", " << place.y;
    }
}

TEST_F(LaidDown, AThinPartThatIsThrownDownIsLiftedOutOfTheTable) {
    std::string block = kBlock;
    const std::string thick = "[20..50, -15..15, 20]";
    block.replace(block.find(thick), thick.size(), "[20..85, -11..11, 5]");
    begin(GameStartMode::attaching, block);
    const Object& cap = *game->cap->object;
    for (const Vec3 place :
         {Vec3(1, 0, -0.6f), Vec3(0.9f, 0, 0.7f), Vec3(-0.6f, 0, 0.8f), Vec3(-0.6f, 0, 0)}) {
        press(solidBounds(cap).centre());
        point(place);
        step(30);
        release();
        step(90);
        EXPECT_GT(snugBounds(cap).min.y, -0.007f) << "at " << place.x << ", " << place.z;
    }
}
