#include "engine/store/store.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <bit>
#include <csignal>
#include <fstream>
#include <limits>

#include "engine/base/files.h"

namespace fs = std::filesystem;

class StoreTest : public testing::Test {
protected:
    const fs::path folder = fs::path(testing::TempDir()) / ("armourer-store-" + std::to_string(::getpid()));
    const fs::path file = folder / "preferences.db";

    void SetUp() override { fs::create_directories(folder); }
    void TearDown() override { fs::remove_all(folder); }
};

TEST_F(StoreTest, ValuesComeBackAsTheyWereWritten) {
    using Limits = std::numeric_limits<float>;
    const float floats[] = {0.35f, 12.345f, -0.0f, Limits::denorm_min(), Limits::max(), Limits::infinity()};
    {
        Store store(file);
        for (size_t i = 0; i < std::size(floats); ++i)
            store.setFloat("float" + std::to_string(i), floats[i]);
        store.setInt("least", std::numeric_limits<int>::min());
        store.setText("name", "ППШ \"41\"");
        store.setText("empty", "");
    }
    const Store store(file);
    for (size_t i = 0; i < std::size(floats); ++i) {
        const float back = store.getFloat("float" + std::to_string(i));
        EXPECT_EQ(std::bit_cast<uint32_t>(back), std::bit_cast<uint32_t>(floats[i])) << floats[i];
    }
    EXPECT_EQ(store.getInt("least"), std::numeric_limits<int>::min());
    EXPECT_EQ(store.getText("name"), "ППШ \"41\"");
    EXPECT_TRUE(store.has("empty"));
    EXPECT_FALSE(store.has("Name"));
}

TEST_F(StoreTest, LastKindUnderAKeyCounts) {
    Store store(file);
    store.setText("key", "ak");
    EXPECT_EQ(store.getInt("key"), 0);
    store.setInt("key", 7);
    EXPECT_EQ(store.getFloat("key"), 7);
    store.setFloat("key", 2.5f);
    EXPECT_EQ(store.getText("key"), "2.5");
    EXPECT_EQ(store.getInt("key"), 2);
}

TEST_F(StoreTest, KilledProgramLosesNothingItHadWritten) {
    int written[2];
    ASSERT_EQ(::pipe(written), 0);
    const pid_t child = ::fork();
    if (child == 0) {
        Store store(file);
        for (int i = 0;; ++i) {
            store.setInt(std::to_string(i % 1000), i);
            if (::write(written[1], &i, sizeof i) != sizeof i) ::_exit(1);
        }
    }
    ::close(written[1]);
    int last = -1;
    while (last < 500 && ::read(written[0], &last, sizeof last) == sizeof last) {
    }
    ::kill(child, SIGKILL);
    while (::read(written[0], &last, sizeof last) == sizeof last) {
    }
    ::close(written[0]);
    ::waitpid(child, nullptr, 0);

    ASSERT_GE(last, 500);
    const Store store(file);
    for (int i = std::max(0, last - 999); i <= last; ++i) {
        // The write after the last one told of may have come through too.
        const int value = store.getInt(std::to_string(i % 1000));
        EXPECT_TRUE(value == i || value == last + 1) << i << " reads " << value;
    }
}

TEST_F(StoreTest, DamagedFileIsSetAsideAndKept) {
    for (const bool halfGood : {false, true}) {
        fs::remove_all(folder);
        fs::create_directories(folder);
        if (halfGood) {
            {
                Store store(file);
                for (int i = 0; i < 1000; ++i)
                    store.setInt("key" + std::to_string(i), i);
            }
            std::fstream(file, std::ios::in | std::ios::out).seekp(4096) << std::string(3000, '#');
        } else {
            std::ofstream(file) << "This is no store." << std::string(5000, ' ');
        }
        const auto damaged = readFile(file);

        for (const int value : {1, 2}) {
            Store store(file);
            EXPECT_EQ(store.has("key1"), value == 2);
            store.setInt("key1", value);
            EXPECT_EQ(store.getInt("key1"), value);
        }
        EXPECT_TRUE(readFile(file.string() + ".damaged") == damaged);
    }
}

TEST_F(StoreTest, WorksWithoutAFile) {
    Store store(folder / "missing" / "preferences.db");
    store.setInt("key", 3);
    EXPECT_EQ(store.getInt("key"), 3);
}
