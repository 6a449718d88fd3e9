/*
 * Two parts, slide and stop, are put into states directly, and a list of three steps is asked what
 * it makes of them. The fixture builds that list anew for each test, so a test may change it.
 * Within one test the states carry over: what holds() sets stays until it is set again.
 */
#include "core/game/steps.h"

#include <gtest/gtest.h>

#include "core/parts/detail_fixed.h"
#include "engine/scene/scene.h"

namespace {

class StepsTest : public testing::Test {
protected:
    Scene scene;
    DetailFixed* slide = scene.create("slide")->add<DetailFixed>();
    DetailFixed* stop = scene.create("stop")->add<DetailFixed>();
    const std::vector<Condition> assembled = {is(slide, 0), is(stop, 0)};
    // Steps keeps a reference to the vector it is given, so assembled has to be declared before it
    // and live as long.
    Steps steps{"_dis", assembled};

    StepsTest() {
        steps.step("stop out").by(is(stop, 1));
        steps.step("slide off")
            .by({is(slide, 2), is(stop, 3)})
            .wants({{[this] { return isQuiet; }, "it must be quiet"}});
        steps.step("done").by(is(slide, 3)).wants({any(stop)});
    }
    bool holds(int step, int slideState, int stopState) {
        slide->state = slideState;
        stop->state = stopState;
        return steps.holds(step);
    }
    bool isQuiet = true;
};

}  // namespace

TEST_F(StepsTest, WhatAStepLeavesIsWantedByTheNextOnes) {
    struct Case {
        int step, slide, stop;
        bool isRight;
    };
    // Step 1 says nothing of the slide, which must therefore still be at 0 as in assembled: slide
    // 1 fails. Step 3 takes any stop, so 0 is right there although step 2 leaves it at 3.
    for (const Case& c : {Case{1, 0, 1, true}, Case{1, 1, 1, false}, Case{2, 2, 3, true},
                          Case{2, 2, 1, false}, Case{3, 3, 0, true}, Case{3, 2, 3, false}}) {
        EXPECT_EQ(holds(c.step, c.slide, c.stop), c.isRight) << c.step << ' ' << c.slide << ' ' << c.stop;
    }
    isQuiet = false;
    EXPECT_FALSE(holds(2, 2, 3));
    EXPECT_TRUE(holds(3, 3, 0)) << "what code tells is asked in its own step alone";
    EXPECT_FALSE(holds(1, 1, 0));
    EXPECT_EQ(steps.refusal(1), "; slide must be '0'; stop must be '1'");
}

TEST_F(StepsTest, OfSeveralPartsTheLastOneCompletesAStep) {
    slide->state = 2;
    EXPECT_TRUE(steps.completedBy(*slide, 0).empty());
    stop->state = 3;
    EXPECT_EQ(steps.completedBy(*stop, 0), std::vector<int>{2});
    EXPECT_TRUE(steps.completedBy(*stop, 3).empty()) << "it was there before";
}

TEST_F(StepsTest, AnAttemptCountsWhateverElseIsMissing) {
    steps.also("slide off").triedBy(!is(stop, 0));
    stop->state = 5;
    EXPECT_EQ(steps.completedBy(*stop, 0), std::vector<int>{2});
    EXPECT_TRUE(steps.completedBy(*stop, 4).empty()) << "only once";
}

TEST_F(StepsTest, AFormOfAWeaponChangesThem) {
    steps.before("slide off", "cover off").by(is(stop, 2));
    steps.leaveOut("done");
    EXPECT_EQ(steps.count(), 3);
    // The added step is number 2 now, and "slide off" has become number 3.
    EXPECT_TRUE(holds(2, 0, 2));
    EXPECT_TRUE(holds(3, 2, 3));
}
