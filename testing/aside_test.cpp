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
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(30);
        // Spins instead of sleeping, because tryAside does not wait for a thread in state S. A
        // copy made too early would keep the flag at true and say so.
        while (std::chrono::steady_clock::now() < end) {
        }
        isAtWork = false;
    });
    EXPECT_EQ(tryAside([&] { return std::string(isAtWork ? "copied too early" : ""); }), "");
}

}  // namespace
