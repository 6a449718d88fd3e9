#include "engine/render/shown_picture.h"

#include <gtest/gtest.h>

#include <functional>
#include <utility>

namespace {

struct ShownPictureTest : testing::Test {
    std::vector<Drawable> things = std::vector<Drawable>(2);
    std::vector<Spark> sparks = std::vector<Spark>(1);
    std::vector<Sheet> sheets = std::vector<Sheet>(1);
    Frame frame;
    Vec2 screen{1280, 720};
    ShownPicture picture;

    Redraw turn(bool wasIncomplete = false) {
        frame.drawables = things;
        frame.sparks = sparks;
        frame.sheets = sheets;
        return picture.turnTo(frame, screen, wasIncomplete);
    }
    // What is drawn over some steps in which nothing changes.
    std::vector<Redraw> rest() {
        std::vector<Redraw> drawn;
        for (int step = 0; step < 30; ++step) {
            if (const Redraw now = turn(); now != Redraw::no) drawn.push_back(now);
        }
        return drawn;
    }
};

}  // namespace

TEST_F(ShownPictureTest, IsDrawnAgainOnlyWhenItChanges) {
    EXPECT_EQ(turn(), Redraw::quickly) << "nothing was shown before";
    EXPECT_EQ(turn(), Redraw::no);
    EXPECT_EQ(turn(true), Redraw::quickly) << "a lid was opened";
    things[1].toWorld[3].x += 0.00001f;
    EXPECT_EQ(turn(), Redraw::no) << "nobody sees that";

    const std::vector<std::pair<const char*, std::function<void()>>> moves = {
        {"a thing moves", [&] { things[1].toWorld[3].x += 0.001f; }},
        {"a thing goes", [&] { things.pop_back(); }},
        {"a spark fades", [&] { sparks[0].colour.w = 0.5f; }},
        {"a text changes", [&] { ++sheets[0].version; }},
        {"the camera turns", [&] { frame.eye.rotation = aroundAxis(kUp, 1); }},
        {"a shot flashes", [&] { frame.flashPower = 1; }},
        {"the window grows", [&] { screen.x += 1; }},
        {"the window was covered", [&] { picture.forget(); }},
    };
    for (const auto& [what, move] : moves) {
        move();
        EXPECT_EQ(turn(), Redraw::quickly) << what;
        EXPECT_EQ(turn(), Redraw::no) << "after " << what;
    }
}

TEST_F(ShownPictureTest, IsDrawnFinelyOnceNothingMoves) {
    turn();
    EXPECT_EQ(rest(), std::vector{Redraw::finely});
    ++sheets[0].version;
    EXPECT_EQ(rest(), std::vector{Redraw::sheets}) << "a clock goes on over a scene that rests";
    EXPECT_EQ(turn(true), Redraw::finely);
    things.pop_back();
    EXPECT_EQ(turn(), Redraw::quickly);
    EXPECT_EQ(rest(), std::vector{Redraw::finely});
}
