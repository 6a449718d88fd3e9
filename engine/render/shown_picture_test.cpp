#include "engine/render/shown_picture.h"

#include <gtest/gtest.h>

#include <functional>
#include <utility>

TEST(ShownPicture, ChangesOnlyWithWhatIsSeen) {
    std::vector<Drawable> things(2);
    std::vector<Spark> sparks(1);
    std::vector<Sheet> sheets(1);
    Frame frame;
    Vec2 screen(1280, 720);
    ShownPicture picture;
    const auto changes = [&] {
        frame.drawables = things;
        frame.sparks = sparks;
        frame.sheets = sheets;
        return picture.changesTo(frame, screen);
    };
    EXPECT_TRUE(changes()) << "nothing was shown before";
    EXPECT_FALSE(changes());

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
        EXPECT_TRUE(changes()) << what;
        EXPECT_FALSE(changes()) << "after " << what;
    }
}
