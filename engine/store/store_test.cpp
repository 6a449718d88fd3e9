/*
 * Puts a Store through what its file may suffer: killed programs, wrong bytes, a lost log, a full
 * disk, a folder that turns up late. The usual path is to fill a store and let it close, which
 * takes its log into the file and leaves a copy beside it, then to spoil the bytes from outside
 * and open a new Store on them. A second program is played by a forked child or by a second Store
 * on the same file.
 */
#include "engine/store/store.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <bit>
#include <csignal>
#include <fstream>
#include <limits>
#include <memory>
#include <thread>

#include "engine/base/files.h"

namespace fs = std::filesystem;

class StoreTest : public testing::Test {
protected:
    // The process id keeps test programs that run at once apart. Tests within one program share
    // the path, so TearDown has to clear it: a copy left behind would bring its values into the
    // next test's store.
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
        // Compares bits, since == takes -0.0 and 0.0 for the same. The values are stored as
        // doubles, which hold a float exactly.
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
    // Forked before the parent opens a Store, as a SQLite connection must not be carried over a
    // fork.
    const pid_t child = ::fork();
    if (child == 0) {
        Store store(file);
        for (int i = 0;; ++i) {
            store.setInt(std::to_string(i % 1000), i);
            // Told only once setInt has returned, so a number that comes through the pipe stands
            // for a finished write.
            if (::write(written[1], &i, sizeof i) != sizeof i) ::_exit(1);
        }
    }
    ::close(written[1]);
    int last = -1;
    while (last < 500 && ::read(written[0], &last, sizeof last) == sizeof last) {
    }
    ::kill(child, SIGKILL);
    // Empties the pipe, so that last is the final number told. The loop can end because the parent
    // has closed its own writing end, and the child's goes with the child.
    while (::read(written[0], &last, sizeof last) == sizeof last) {
    }
    ::close(written[0]);
    ::waitpid(child, nullptr, 0);

    ASSERT_GE(last, 500);
    const Store store(file);
    // Keys repeat after 1000 numbers, so only the last 1000 can still be there. With last = 1200
    // these are 201 to 1200, and an untold write of 1201 would replace the 201 under key "201".
    for (int i = std::max(0, last - 999); i <= last; ++i) {
        // The write after the last one told of may have come through too.
        const int value = store.getInt(std::to_string(i % 1000));
        EXPECT_TRUE(value == i || value == last + 1) << i << " reads " << value;
    }
}

TEST_F(StoreTest, OfTwoProgramsTheBetterValueStays) {
    Store one(file);
    Store other(file);
    // With Keep::least a value that is there stays if it is above 0 and not greater than the
    // offered one: 5 stays against 20, 30 gives way, and so do 0 and -3, which aren't above 0.
    const struct {
        float there, offered, stays;
    } cases[] = {{5, 20, 5}, {30, 20, 20}, {20, 20, 20}, {0, 20, 20}, {-3, 20, 20}};
    for (const auto& [there, offered, stays] : cases) {
        one.setFloat("best", there);
        other.setFloat("best", offered, Keep::least);
        EXPECT_EQ(one.getFloat("best"), stays) << there;
    }
    other.setText("name", "ak", Keep::first);
    one.setText("name", "pm", Keep::first);
    EXPECT_EQ(other.getText("name"), "ak");
}

TEST_F(StoreTest, DamageTakesOnlyWhatItHits) {
    constexpr int kCount = 1000;
    constexpr int kInAPage = 270;
    {
        Store store(file);
        // Stored as i + 1, so that no value is 0 and a key that is gone, which reads as 0, counts
        // as lost.
        for (int i = 0; i < kCount; ++i)
            store.setInt("key" + std::to_string(i), i + 1);
    }
    const std::string whole = readFile(file).value();
    // The length of one value, the kind of a page, half of a page; and a file that is no store at all.
    const struct {
        size_t at;
        std::string damage;
        int mostLost;
    } cases[] = {{3 * 4096 - 20, "\xff\xff", 3},
                 {2 * 4096, "\x07", kInAPage},
                 {2 * 4096 + 2000, std::string(2000, '#'), kInAPage},
                 {0, std::string(whole.size(), ' '), kCount}};
    for (const auto& [at, damage, mostLost] : cases) {
        SCOPED_TRACE(at);
        // Takes the copy away too, so that what comes back was read from the damaged file itself.
        fs::remove_all(folder);
        fs::create_directories(folder);
        std::string damaged = whole;
        damaged.replace(at, damage.size(), damage);
        std::ofstream(file, std::ios::binary) << damaged;
        {
            Store store(file);
            int lost = 0;
            for (int i = 0; i < kCount; ++i)
                lost += store.getInt("key" + std::to_string(i)) != i + 1;
            EXPECT_LE(lost, mostLost);
            store.setInt("new", 1);
        }
        EXPECT_EQ(Store(file).getInt("new"), 1);
        EXPECT_TRUE(readFile(file.string() + ".damaged") == damaged);
        EXPECT_FALSE(fs::exists(file.string() + ".damaged2")) << "the new one is whole";
    }
}

// As long as it lives, nothing can be written into a file.
class FullDisk {
public:
    FullDisk() {
        // Going over the limit raises SIGXFSZ, which would end the program. When it is ignored,
        // the write fails with an error instead, and that reaches the store.
        std::signal(SIGXFSZ, SIG_IGN);
        ::getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit drops. A process without privileges couldn't raise the hard one
        // again, and the destructor has to restore what was there.
        const rlimit none{0, before.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() { ::setrlimit(RLIMIT_FSIZE, &before); }

private:
    rlimit before{};
};

// A wrong byte may lie where nothing tells that it is wrong: in a key.
TEST_F(StoreTest, WhatOneWrongByteTakesComesBackFromTheCopy) {
    const auto nameOf = [](int i) { return "weapon" + std::to_string(i); };
    constexpr int kResults = 60;
    {
        Store store(file);
        for (int i = 0; i < kResults; ++i)
            store.setFloat(nameOf(i), static_cast<float>(i));
        store.secure();
    }
    const fs::path sound = folder / "sound";
    const auto size = static_cast<long>(fs::file_size(file));
    fs::copy_file(file, sound);
    int lost = 0;
    for (long place = 100; place < size; place += 211) {
        fs::copy_file(sound, file, fs::copy_options::overwrite_existing);
        std::fstream damaged(file, std::ios::in | std::ios::out | std::ios::binary);
        damaged.seekg(place);
        const char was = static_cast<char>(damaged.get());
        // Reading has moved the position on by one, and a file stream needs a seek between reading
        // and writing.
        damaged.seekp(place);
        // Flips the lowest bit: a 'w' becomes a 'v', which would turn weapon7 into a readable key
        // of another name.
        damaged.put(static_cast<char>(was ^ 1));
        damaged.close();
        Store store(file);
        store.secure();
        for (int i = 0; i < kResults; ++i)
            lost += !store.has(nameOf(i));
    }
    EXPECT_EQ(lost, 0);
}

// The first hundred bytes tell how all others are to be read, and whether they may be written.
TEST_F(StoreTest, AWrongByteInTheHeadOfTheFileCostsNothing) {
    {
        Store store(file);
        store.setFloat("best", 5);
        store.setText("language", "en");
    }
    const std::string sound = readFile(file).value();
    const fs::path copy = file.string() + ".copy";
    const std::string soundCopy = readFile(copy).value();
    // The name of its kind, the size of a page, who may write and read it, the number of pages, its format
    // and how its texts are written.
    for (const size_t place : {0, 16, 18, 19, 20, 31, 47, 59}) {
        SCOPED_TRACE(place);
        fs::remove_all(folder);
        fs::create_directories(folder);
        std::string damaged = sound;
        damaged[place] = static_cast<char>(damaged[place] ^ 15);
        std::ofstream(file, std::ios::binary) << damaged;
        std::ofstream(copy, std::ios::binary) << soundCopy;
        {
            Store store(file);
            store.secure();
            EXPECT_EQ(store.getFloat("best"), 5);
            EXPECT_EQ(store.getText("language"), "en");
            store.setFloat("best", 4, Keep::least);
            EXPECT_EQ(store.takeTrouble(), Trouble::damage);
            // takeTrouble tells damage before a refused write, so a refusal of the 4 would show up
            // in this second call.
            EXPECT_EQ(store.takeTrouble(), Trouble::none) << "it isn't written";
        }
        EXPECT_EQ(Store(file).getFloat("best"), 4);
    }
}

TEST_F(StoreTest, DamageIsToldOnceAndTheCopyMakesUpForIt) {
    const fs::path copy = file.string() + ".copy";
    const std::string garbage(20000, '#');
    const struct {
        const char* file;
        const char* copy;
        bool isTold, isLost;
    } cases[] = {{"", nullptr, true, false},        {garbage.c_str(), nullptr, true, false},
                 {nullptr, "", false, false},       {"", "", true, true},
                 {garbage.c_str(), "", true, true}, {"", garbage.c_str(), true, true}};
    for (const auto& [inFile, inCopy, isTold, isLost] : cases) {
        fs::remove_all(folder);
        fs::create_directories(folder);
        EXPECT_EQ(Store(file).takeTrouble(), Trouble::none) << "it is new";
        Store(file).setInt("best", 5);
        if (inFile) std::ofstream(file) << inFile;
        if (inCopy) std::ofstream(copy) << inCopy;
        Store store(file);
        store.secure();
        EXPECT_EQ(store.getInt("best"), isLost ? 0 : 5);
        EXPECT_EQ(store.hasLostValues(), isLost);
        EXPECT_EQ(store.takeTrouble(), isTold ? Trouble::damage : Trouble::none);
        EXPECT_EQ(store.takeTrouble(), Trouble::none) << "told twice";
    }
}

TEST_F(StoreTest, AFileThatNoGameHasFilledIsNew) {
    std::ofstream{file};
    Store store(file);
    store.secure();
    EXPECT_EQ(store.takeTrouble(), Trouble::none);
}

TEST_F(StoreTest, WhatWasInALostLogComesBackFromTheCopy) {
    { Store(file).setFloat("best", 20); }
    const pid_t child = ::fork();
    if (child == 0) {
        Store store(file);
        // The 5 goes into the log, and secure then puts it into the copy. As the child leaves
        // without closing the store, the file itself still holds 20.
        store.setFloat("best", 5, Keep::least);
        store.secure();
        ::_exit(0);  // before the log is taken into the file
    }
    ::waitpid(child, nullptr, 0);
    ASSERT_TRUE(fs::remove(file.string() + "-wal"));
    Store store(file);
    EXPECT_EQ(store.getFloat("best"), 20) << "the file alone";
    // The file counts one write fewer than the copy, so takeFromCopy sees that a log was lost and
    // lets the copy's 5 replace the 20.
    store.secure();
    EXPECT_EQ(store.getFloat("best"), 5);
    EXPECT_EQ(store.takeTrouble(), Trouble::damage);

    // The copy of another file has nothing to say.
    fs::create_directories(folder / "other");
    // Six writes bring this copy's count to 5 past its start, while the file's is 1 past its own.
    // From a common start the copy would seem 4 writes ahead, and its 25 would win. Random starts
    // put the two far apart.
    for (const float best : {30, 29, 28, 27, 26, 25})
        Store(folder / "other/preferences.db").setFloat("best", best);
    fs::copy_file(folder / "other/preferences.db.copy", file.string() + ".copy",
                  fs::copy_options::overwrite_existing);
    store.secure();
    EXPECT_EQ(store.getFloat("best"), 5);
}

TEST_F(StoreTest, WhoCopiesWaitsForAnotherProgramThatDoes) {
    Store one(file), other(file);
    one.setInt("best", 1);
    auto busy = std::make_unique<FolderLock>(folder);
    std::thread copying([&] { one.secure(); });
    // Gives the thread time to reach the lock. The 2 is then written while it waits, as a write to
    // an open, sound file takes no folder lock. A copy made before the wait would hold 1.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    other.setInt("best", 2);
    busy.reset();
    copying.join();
    EXPECT_EQ(Store(file.string() + ".copy").getInt("best"), 2);
}

TEST_F(StoreTest, ProgramGoesOnInTheFileThatAnotherHasBegunAnew) {
    Store running(file);
    running.setFloat("old", 1);
    running.secure();
    std::ofstream(file) << std::string(20000, '#');
    {
        Store other(file);
        other.secure();
        EXPECT_EQ(other.getFloat("old"), 1);
        // This store still has the file open that was set aside. Its flush notices that the file
        // has moved, and connects to the new one before it writes.
        running.setFloat("new", 2);
        EXPECT_EQ(other.getFloat("new"), 2);
    }
    EXPECT_EQ(running.getFloat("old"), 1);
}

TEST_F(StoreTest, FullDiskHidesNothingAndLosesNothing) {
    Store(file).setInt("old", 1);
    for (const bool fromTheStart : {true, false}) {
        for (const bool writesLater : {true, false}) {
            SCOPED_TRACE(std::to_string(fromTheStart) + std::to_string(writesLater));
            const std::string fresh = "new" + std::to_string(fromTheStart) + std::to_string(writesLater);
            auto full = fromTheStart ? std::make_unique<FullDisk>() : nullptr;
            auto store = std::make_unique<Store>(file);
            if (!full) full = std::make_unique<FullDisk>();
            store->setInt(fresh, 2);
            // The results are held in variables until the limit is lifted: a failing check prints,
            // and that would fail too if the output goes to a file.
            const Trouble refused = store->takeTrouble();
            store->setInt("more", 3);
            const Trouble refusedAgain = store->takeTrouble();
            const int old = store->getInt("old");
            full.reset();
            EXPECT_EQ(refused, Trouble::disk);
            EXPECT_EQ(refusedAgain, Trouble::none) << "told twice";
            EXPECT_EQ(old, 1);
            EXPECT_EQ(store->getInt(fresh), 2);
            if (writesLater)
                store->setInt("more", 4);
            else
                store.reset();
            EXPECT_EQ(Store(file).getInt(fresh), 2);
        }
    }
}

TEST_F(StoreTest, FileThatCanBeReachedOnlyLaterKeepsItsValues) {
    fs::create_directories(folder / "elsewhere");
    Store(folder / "elsewhere/preferences.db").setFloat("best", 5);
    Store store(folder / "mounted/preferences.db");
    store.setFloat("best", 0, Keep::first);
    // The 0 that waits isn't above 0, so 20 takes its place in memory and brings its own rule,
    // Keep::least, along.
    store.setFloat("best", 20, Keep::least);
    EXPECT_EQ(store.getFloat("best"), 20);
    fs::rename(folder / "elsewhere", folder / "mounted");
    // A write under another key is enough: flush connects again and sends off all that waits.
    // There the 20 meets the file's 5 under Keep::least, and the 5 stays.
    store.setInt("other", 1);
    EXPECT_EQ(store.getFloat("best"), 5);
}

TEST_F(StoreTest, WorksWithoutAFile) {
    Store store(folder / "missing" / "preferences.db");
    store.setInt("key", 3);
    EXPECT_EQ(store.getInt("key"), 3);
}
