/*
 * Tests the window through SDL's own event queue: the helpers push events as the system would,
 * `pollEvents` takes them in, and the checks read `input()`. That global and the process's
 * environment outlive a test, so the fixture sets both before it makes its window. Most tests
 * queue more than one frame can show and check that it is handed out over the next frames, in
 * order.
 */
#include "engine/platform/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/platform/input.h"

// Keeps the graphics driver loaded to the end: the leak checker takes what an unloaded library held for lost.
extern "C" int dlclose(void*) noexcept {
    return 0;
}

namespace {

class WindowTest : public testing::Test {
protected:
    void SetUp() override {
        // Has to come before the window is made, since SDL picks its driver when video starts; the
        // 1 replaces a value already set.
        SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
        input() = Input();
        window = std::make_unique<Window>(WindowOptions{"test", 400, 200});
        nextFrame();
    }
    void nextFrame() {
        input().endFrame();
        window->pollEvents();
    }
    // Only queues the event; `input()` changes at the next poll. SDL counts `y` from the top, so
    // 50 in a window 200 high becomes 150.
    void click(bool down, int x, int y) {
        SDL_Event event{};
        event.button.type = down ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        event.button.y = y;
        SDL_PushEvent(&event);
    }
    void moveMouse(int x, int y) {
        SDL_Event event{};
        event.motion.type = SDL_MOUSEMOTION;
        event.motion.x = x;
        event.motion.y = y;
        SDL_PushEvent(&event);
    }
    // `x` and `y` are parts of the window, from 0 to 1: (0.25, 0.5) of 400 by 200 is pixel (100,
    // 100).
    void finger(Uint32 type, SDL_FingerID id, float x, float y) {
        SDL_Event event{};
        event.tfinger.type = type;
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        SDL_PushEvent(&event);
    }

    std::unique_ptr<Window> window;
};

}  // namespace

TEST_F(WindowTest, F11FillsTheScreenAndMakesItAWindowAgain) {
    const auto fillsScreen = [] {
        // `Window` doesn't hand out its SDL window, so it is found through the current GL context.
        // Desktop full screen has this bit set too.
        return SDL_GetWindowFlags(SDL_GL_GetCurrentWindow()) & SDL_WINDOW_FULLSCREEN;
    };
    for (const bool isFilling : {true, false}) {
        SDL_Event event{};
        event.key.type = SDL_KEYDOWN;
        event.key.keysym.sym = SDLK_F11;
        SDL_PushEvent(&event);
        nextFrame();
        EXPECT_EQ(fillsScreen() != 0, isFilling);
    }
}

TEST_F(WindowTest, AClickWithinOneFrameIsSeenAsPressAndRelease) {
    click(true, 100, 50);
    click(false, 100, 50);
    moveMouse(300, 50);
    nextFrame();
    EXPECT_TRUE(input().left.down && input().left.held && !input().left.up);
    EXPECT_NEAR(input().mousePosition.x, 100, 1);
    EXPECT_NEAR(input().mousePosition.y, 150, 1);  // counted from the bottom
    // The release gets a frame of its own, or the press would never be seen as held; the motion
    // queued behind it waits too.
    nextFrame();
    EXPECT_TRUE(!input().left.down && !input().left.held && input().left.up);
    EXPECT_NEAR(input().mousePosition.x, 100, 1) << "it is let go where it was pressed";
    nextFrame();
    EXPECT_FALSE(input().left.up);
    EXPECT_NEAR(input().mousePosition.x, 300, 1);
}

// On a slow machine a whole drag may fall into one frame.
TEST_F(WindowTest, ADragWithinOneFrameIsSeenAsPressMotionAndRelease) {
    click(true, 100, 50);
    moveMouse(200, 50);
    moveMouse(300, 50);
    click(false, 300, 50);
    finger(SDL_FINGERDOWN, 7001, 0.25f, 0.5f);
    finger(SDL_FINGERMOTION, 7001, 0.75f, 0.5f);
    finger(SDL_FINGERUP, 7001, 0.75f, 0.5f);
    nextFrame();
    EXPECT_TRUE(input().left.down);
    EXPECT_NEAR(input().mousePosition.x, 100, 1);
    // Both motions are taken in together, so 200 is never seen.
    nextFrame();
    EXPECT_TRUE(input().left.held);
    EXPECT_NEAR(input().mousePosition.x, 300, 1);
    nextFrame();
    EXPECT_TRUE(input().left.up);
    ASSERT_EQ(input().touches.size(), 1u);
    EXPECT_EQ(input().touches[0].position, Vec2(100, 100));
    nextFrame();
    EXPECT_EQ(input().touches[0].phase, Touch::moved);
    EXPECT_EQ(input().touches[0].position, Vec2(300, 100));
    nextFrame();
    EXPECT_EQ(input().touches[0].phase, Touch::ended);
}

// What is let go while another program has it, nobody tells.
TEST_F(WindowTest, AButtonIsUpOnceTheWindowHasLostTheFocus) {
    click(true, 100, 50);
    SDL_Event event{};
    event.window.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    SDL_PushEvent(&event);
    nextFrame();
    EXPECT_TRUE(input().left.down);
    nextFrame();
    EXPECT_TRUE(!input().left.held && input().left.up && input().left.cancelled);
    nextFrame();
    EXPECT_FALSE(input().left.up || input().left.cancelled);
}

// A motion may also fall into several steps that are made up for: then it moves evenly.
TEST_F(WindowTest, AMotionIsSpreadOverTheStepsThatAreLeft) {
    click(true, 0, 50);
    nextFrame();
    for (int i = 1; i <= 7; ++i)
        moveMouse(10 * i, 50);
    click(false, 70, 50);
    // Seven motions over three steps: the first three reach 30, two of the four that are left
    // reach 50, the last two reach 70.
    const int seen[] = {30, 50, 70};
    for (int step = 0; step < 3; ++step) {
        input().endFrame();
        window->pollEvents(3 - step);
        EXPECT_NEAR(input().mousePosition.x, seen[step], 1);
        EXPECT_TRUE(input().left.held);
    }
    nextFrame();
    EXPECT_TRUE(input().left.up);
}

TEST_F(WindowTest, FingersKeepTheirNumberFromTouchToRelease) {
    finger(SDL_FINGERDOWN, 7001, 0.25f, 0.5f);
    finger(SDL_FINGERDOWN, 7002, 0.5f, 0.5f);
    nextFrame();
    ASSERT_EQ(input().touches.size(), 2u);
    EXPECT_EQ(input().touches[0].phase, Touch::began);
    EXPECT_EQ(input().touches[1].fingerId, 1);

    finger(SDL_FINGERUP, 7001, 0.25f, 0.5f);
    finger(SDL_FINGERMOTION, 7002, 0.75f, 0.25f);
    nextFrame();
    EXPECT_EQ(input().touches[0].phase, Touch::ended);
    EXPECT_EQ(input().touches[1].phase, Touch::moved);
    // 0.75 of 400 is 300; 0.25 of 200 from the top is 150 from the bottom. It was at (200, 100)
    // before.
    EXPECT_EQ(input().touches[1].position, Vec2(300, 150));
    EXPECT_EQ(input().touches[1].delta, Vec2(100, 50));

    finger(SDL_FINGERDOWN, 7003, 0, 0);
    nextFrame();
    ASSERT_EQ(input().touches.size(), 2u);
    // The ended touch has left the list, so the older finger comes first but is still number 1;
    // the new one gets 0, which is free again.
    EXPECT_EQ(input().touches[0].fingerId, 1);
    EXPECT_EQ(input().touches[0].phase, Touch::stationary);
    EXPECT_EQ(input().touches[1].fingerId, 0);
}

TEST(Window, SaysSoWhenThereIsNoDisplay) {
    // The fixture's driver setting stays in the environment after its tests, so it has to go as
    // well as the displays.
    for (const char* variable : {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"})
        unsetenv(variable);
    EXPECT_THROW(Window({"test", 400, 200}), std::runtime_error);
}
