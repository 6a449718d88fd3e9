/*
 * Plays the part of the main loop without a window: writes the mouse or a finger into input(),
 * lets `widgets` and the scene take a step, and looks at what came of it. Buttons and toggles
 * report to a Notes component through their actions. Places and images are read from the sheets
 * that show() returns.
 */
#include "engine/ui/widgets.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "engine/base/files.h"
#include "engine/platform/input.h"
#include "engine/ui/push_button.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

namespace {

using testing::ElementsAre;

// Writes down what widgets ask for.
class Notes : public Component {
public:
    // The names under which the actions in the tests find these methods.
    Notes() {
        offer("press", &Notes::press);
        offer("change", &Notes::change);
    }
    void press() { heard.push_back("press"); }
    void change(bool isOn) { heard.push_back(isOn ? "on" : "off"); }

    std::vector<std::string> heard;
};

// Each test gets its own scene and widgets. Only input() is shared by the whole program, so the
// constructor sets it back.
class WidgetsTest : public testing::Test {
protected:
    WidgetsTest() {
        input() = Input();
        notes = scene.create("notes")->add<Notes>();
    }

    template <class T>
    T* add(Object* parent, Vec2 at, Vec2 size) {
        Object* object = scene.create("widget", parent);
        object->setLocalPosition(Vec3(at, 0));
        T* widget = object->add<T>();
        widget->size = size;
        return widget;
    }

    // Keeps the main loop's order. wasTaken is noted after the widgets had the pointer and before
    // the scene's step, so it is what the scene would see.
    void step() {
        widgets.takePointer(scene);
        wasTaken = input().pointerTaken;
        scene.step();
        input().endFrame();
    }
    void press(Vec2 at) {
        input().mousePosition = at;
        input().left = {.down = true, .held = true};
        step();
    }
    // Leaves the button as it is, so after press() this is a drag.
    void moveTo(Vec2 at) {
        input().mousePosition = at;
        step();
    }
    void release() {
        input().left = {.up = true};
        step();
    }

    Scene scene;
    // Declared before `widgets` and so destroyed after it: the destructor of Widgets still calls
    // the function that erases from this set.
    std::set<const Image*> shown;  // and not let go since
    Widgets widgets{[this](const Image* image) { shown.erase(image); }};
    Notes* notes;
    bool wasTaken = false;
};

// At 1280 by 720 a unit is one pixel, and a widget at position 0 without an anchor of its own has
// its middle here.
constexpr Vec2 kMiddle{640, 360};

TEST_F(WidgetsTest, AButtonActsOnceAndKeepsThePressFromTheScene) {
    auto* button = add<PushButton>(nullptr, Vec2(0), Vec2(100, 50));
    button->actions = {{notes, "press", ""}};
    press(kMiddle);
    EXPECT_TRUE(wasTaken);
    EXPECT_TRUE(notes->heard.empty());
    step();
    EXPECT_TRUE(wasTaken);
    release();
    EXPECT_TRUE(wasTaken);
    EXPECT_THAT(notes->heard, ElementsAre("press"));
    step();
    EXPECT_FALSE(wasTaken);

    // The button reaches only 25 up from the middle, so this press falls on the scene.
    press(kMiddle + Vec2(0, 100));
    EXPECT_FALSE(wasTaken);
    moveTo(kMiddle);  // a drag from the scene onto the button belongs to the scene
    EXPECT_FALSE(wasTaken);
    release();
    press(kMiddle);
    // Let go outside the button, the press ends without a click.
    moveTo(kMiddle + Vec2(0, 100));
    release();
    // An inactive object isn't laid out, so the same point now belongs to the scene.
    button->object->setActive(false);
    press(kMiddle);
    EXPECT_FALSE(wasTaken);
    release();
    EXPECT_EQ(notes->heard.size(), 1u);
}

TEST_F(WidgetsTest, TheFirstFingerPressesLikeTheMouse) {
    add<PushButton>(nullptr, Vec2(0), Vec2(100, 50))->actions = {{notes, "press", ""}};
    input().touches = {{.fingerId = 0, .position = kMiddle}};
    step();
    EXPECT_TRUE(wasTaken);
    // The finger ends where it began, on the button, which makes it a click.
    input().touches[0].phase = Touch::ended;
    step();
    EXPECT_THAT(notes->heard, ElementsAre("press"));
}

TEST_F(WidgetsTest, WhatLiesInFrontGetsThePress) {
    add<PushButton>(nullptr, Vec2(0), Vec2(100, 50))->actions = {{notes, "press", ""}};
    // A size of 0 fills what surrounds it, and being added last it lies in front of the button.
    auto* panel = add<Rect>(nullptr, Vec2(0), Vec2(0));
    press(kMiddle);
    release();
    EXPECT_EQ(notes->heard.size(), 1u);  // a panel without a box lets it through
    panel->box = "shade";
    press(kMiddle);
    EXPECT_TRUE(wasTaken);
    release();
    EXPECT_EQ(notes->heard.size(), 1u);
}

TEST_F(WidgetsTest, AToggleTellsOfEveryChangeWhoeverMakesIt) {
    auto* toggle = add<Toggle>(nullptr, Vec2(0), Vec2(100, 50));
    toggle->actions = {{notes, "change", ""}, {notes, "press", ""}};
    toggle->setOn(true);
    // Changes nothing, so nothing is told a second time.
    toggle->setOn(true);
    EXPECT_THAT(notes->heard, ElementsAre("on", "press"));
    press(kMiddle);
    release();
    EXPECT_FALSE(toggle->isOn());
    EXPECT_THAT(notes->heard, ElementsAre("on", "press", "off", "press"));
}

TEST_F(WidgetsTest, OneToggleOfAGroupIsOn) {
    Object* group = scene.create("group");
    group->add<ToggleGroup>();
    Toggle* toggles[3];
    for (int i = 0; i < 3; ++i) {
        // 60 apart and 50 high, so they don't overlap and kMiddle meets only the first.
        toggles[i] = add<Toggle>(group, Vec2(0, 60 * i), Vec2(100, 50));
        toggles[i]->actions = {{notes, "change", ""}};
    }
    toggles[1]->setOn(true);
    toggles[0]->setOn(true);
    // The toggle that has to give way tells of it before the new one tells that it is on.
    EXPECT_THAT(notes->heard, ElementsAre("on", "off", "on"));
    EXPECT_FALSE(toggles[1]->isOn());
    press(kMiddle);  // the one that is on
    release();
    // Neither a press nor a call can leave the group with none on, and neither is told as a
    // change.
    toggles[0]->setOn(false);
    EXPECT_TRUE(toggles[0]->isOn());
    EXPECT_EQ(notes->heard.size(), 3u);
}

TEST_F(WidgetsTest, ASliderKeepsToItsStepsAndTellsOfEveryChange) {
    auto* slider = add<Slider>(nullptr, Vec2(0), Vec2(324, 32));
    slider->highest = 3;
    slider->step = 1;
    std::vector<float> heard;
    slider->onChange([&](float value) { heard.push_back(value); });
    // Above the highest value, so it becomes 3.
    slider->setValue(7);
    // 60 left of the middle of 324 is a little under a third of the way, which in whole steps from
    // 0 to 3 gives 1.
    press(kMiddle + Vec2(-60, 0));
    moveTo(kMiddle + Vec2(-400, 300));  // the pointer may leave it
    release();
    EXPECT_THAT(heard, ElementsAre(3, 1, 0));
}

TEST_F(WidgetsTest, DraggingAListScrollsItWithinItsEnds) {
    auto* view = add<ScrollView>(nullptr, Vec2(0), Vec2(200, 200));
    auto* list = add<Rect>(view->object, Vec2(0), Vec2(200, 500));
    list->anchor = "top";
    add<PushButton>(list->object, Vec2(0), Vec2(200, 500))->actions = {{notes, "press", ""}};
    press(kMiddle);
    // 20 is more than the 10 that start scrolling, so it counts in full, and the 70 of the next
    // move bring the list to 90.
    moveTo(kMiddle + Vec2(0, 20));
    moveTo(kMiddle + Vec2(0, 90));
    EXPECT_FLOAT_EQ(list->object->localPosition().y, 90);
    moveTo(kMiddle + Vec2(0, 700));
    // A list of 500 in a view of 200 has 300 to scroll, however far the pointer goes.
    EXPECT_FLOAT_EQ(list->object->localPosition().y, 300);
    release();
    // Scrolling took the press away from the button.
    EXPECT_TRUE(notes->heard.empty());
    list->size.y = 260;  // fewer entries
    step();
    // 260 in 200 leaves 60, and the view moves the list back without being touched.
    EXPECT_FLOAT_EQ(list->object->localPosition().y, 60);
    // What the view cuts off can't be pressed.
    press(kMiddle + Vec2(0, 110));
    EXPECT_FALSE(wasTaken);
}

TEST_F(WidgetsTest, PlacesFollowTheWindow) {
    struct Case {
        const char* anchor;
        Vec2 at, size;
        Vec4 wide, upright;  // left, bottom, width, height in pixels
    };
    // A size of 0 or less is what is left of the surroundings: -32 in 1280 gives 1248. Upright a
    // unit is 0.75 pixels, so the canvas is 960 wide and the same widget gets (960 - 32) * 0.75 =
    // 696.
    const Case cases[] = {
        {"top right", {-16, -16}, {200, 48}, {1064, 656, 200, 48}, {558, 1232, 150, 36}},
        {"bottom", {0, 8}, {-32, 64}, {16, 8, 1248, 64}, {12, 6, 696, 48}},
        {"center", {0, 0}, {0, 0}, {0, 0, 1280, 720}, {0, 0, 720, 1280}},
    };
    for (const Case& one : cases) {
        auto* rect = add<Rect>(nullptr, one.at, one.size);
        rect->anchor = one.anchor;
        rect->box = "shade";
        for (const Vec2 screen : {Vec2(1280, 720), Vec2(720, 1280)}) {
            input().screen = screen;
            // The newest widget lies in front, so the last sheet is its box, though those of
            // earlier cases are still there.
            const Sheet sheet = widgets.show(scene).back();
            const Vec4 place(sheet.centre - sheet.size / 2.0f, sheet.size);
            EXPECT_EQ(place, screen.x > screen.y ? one.wide : one.upright) << one.anchor;
        }
    }
}

TEST_F(WidgetsTest, PicturesOfARunningNumberAreLetGo) {
    auto* timer = add<Text>(nullptr, Vec2(0), Vec2(200, 50));
    for (int i = 0; i < 400; ++i) {
        timer->text = std::to_string(i);
        shown.insert(widgets.show(scene).back().image);
    }
    // After 400 pictures those from 280 to 400 are kept, which is 121 images if each picture had
    // its own.
    EXPECT_LT(shown.size(), 130u);
}

TEST(Pictures, AllCanBeRead) {
    for (const auto& file : std::filesystem::directory_iterator(programFile("data/ui/pictures"))) {
        const Picture* picture = findPicture(file.path().stem().string());
        ASSERT_TRUE(picture) << file.path();
        EXPECT_GT(picture->size.x * picture->size.y, 0) << file.path();
    }
    EXPECT_EQ(findPicture("no-such-picture"), nullptr);
}

}  // namespace
