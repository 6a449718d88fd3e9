// A copy of the process to try something in.
#include "testing/aside.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

namespace {

TEST(TryAside, WaitsForThreadsThatMayHoldALock) {
    std::atomic<bool> isAtWork = true;
    std::jthread other([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
        isAtWork = false;
    });
    EXPECT_EQ(tryAside([&] { return std::string(isAtWork ? "copied too early" : ""); }), "");
}

}  // namespace
