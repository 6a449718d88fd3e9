/*
 * Checks the one-argument toText with whole, negative and rounded numbers: 123.45678 keeps seven
 * digits, as "123.4568".
 */
#include "engine/base/text.h"

#include <gtest/gtest.h>

TEST(Text, NumbersAreShort) {
    const std::pair<float, const char*> cases[] = {
        {0, "0"},       {14, "14"}, {13.346f, "13.346"}, {0.1f + 0.2f, "0.3"}, {123.45678f, "123.4568"},
        {-0.5f, "-0.5"}};
    for (const auto& [number, text] : cases)
        EXPECT_EQ(toText(number), text);
}
