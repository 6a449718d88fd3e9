/*
 * Runs one table of three steps through four states of two variables, which it reads through
 * pointers, so setting them is enough to ask again.
 */
#include "core/game/step_table.h"

#include <gtest/gtest.h>

TEST(StepTable, ARowSaysWhatIsWantedOfEachThing) {
    int slide = 0, stop = 0;
    const StepTable steps({&slide, &stop}, {{StepTable::any, 2},
                                            {StepTable::allBut(-1), StepTable::any},
                                            {StepTable::either(0, 3), StepTable::either(1, 2)}});
    struct Case {
        int slide, stop;
        bool first, second, third;
    };
    // With {-1, 2} the second step fails on allBut(-1), and the third because -1 is neither 0 nor
    // 3.
    for (const Case& c : {Case{0, 2, true, true, true}, Case{-1, 2, true, false, false},
                          Case{3, 1, false, true, true}, Case{3, 0, false, true, false}}) {
        slide = c.slide;
        stop = c.stop;
        EXPECT_EQ(steps.holds(1), c.first) << slide << ' ' << stop;
        EXPECT_EQ(steps.holds(2), c.second) << slide << ' ' << stop;
        EXPECT_EQ(steps.holds(3), c.third) << slide << ' ' << stop;
    }
    EXPECT_FALSE(steps.holds(4));
}
