/*
 * Tries the services on a real folder, with the program's own adverts and settings. As answers
 * wait for `pollServices`, the tests make a call, poll, and then look at what has come. Two
 * `GamesService` objects on one folder play two installations of the same player. The screen, the
 * rewarded video and the settings are shared by the whole process, so a test that changes them
 * puts them back before it ends.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>

#include "engine/base/files.h"
#include "engine/base/settings.h"
#include "engine/services/adverts.h"
#include "engine/services/answers.h"
#include "engine/services/games.h"
#include "engine/services/phone.h"

namespace fs = std::filesystem;
using testing::ElementsAre;

class ServicesTest : public testing::Test {
protected:
    // The process id keeps test runs at the same time out of each other's folder.
    const fs::path folder =
        fs::path(testing::TempDir()) / ("armourer-services-" + std::to_string(::getpid()));

    void SetUp() override { fs::create_directories(folder); }
    void TearDown() override { fs::remove_all(folder); }

    // The empty handler is allowed, and signing in counts at once, without a poll. "points"
    // becomes the board where more is better. A failed ASSERT leaves only this helper, not the
    // test that called it.
    void signIn(GamesService& service) {
        service.activate("points");
        service.signIn({});
        ASSERT_TRUE(service.isSignedIn());
    }

    std::vector<int64_t> present(GamesService& service, const std::string& leaderboard) {
        std::vector<int64_t> values;
        bool closed = false;
        // The presenter stays in the service but refers to locals of this call, so leaderboards
        // have to be shown through this helper, which sets a new one each time.
        service.presenter = [&](const std::string&, const std::vector<Score>& scores, auto close) {
            for (const Score& score : scores)
                values.push_back(score.value);
            close();
            // Closing has been asked for, but its answer must wait for the poll.
            EXPECT_FALSE(closed);
        };
        service.showLeaderboard(leaderboard, [&] { closed = true; });
        pollServices();
        EXPECT_TRUE(closed);
        return values;
    }

    SavedGame open(GamesService& service) {
        SavedGame opened;
        service.openSavedGame("results", [&](bool success, const SavedGame& game) {
            EXPECT_TRUE(success);
            opened = game;
        });
        // The handler runs in here, while `opened` still exists.
        pollServices();
        return opened;
    }

    bool commit(GamesService& service, const SavedGame& game, int64_t played, const std::string& bytes) {
        bool committed = false;
        // The line break in the description must not end the first line of the file early, or the
        // rest of it would be taken for the game.
        service.commitSavedGame(game, played, "Two\nlines", bytes,
                                [&](bool success) { committed = success; });
        pollServices();
        return committed;
    }
};

TEST_F(ServicesTest, AnswersComeWithTheNextPoll) {
    std::vector<int> calls;
    answerLater([&] {
        calls.push_back(1);
        // Asked for during a poll, so it lands in the next round: 3 comes after 2 although it was
        // queued by 1.
        answerLater([&] { calls.push_back(3); });
    });
    answerLater([&] { calls.push_back(2); });
    EXPECT_THAT(calls, ElementsAre());
    pollServices();
    EXPECT_THAT(calls, ElementsAre(1, 2));
    pollServices();
    EXPECT_THAT(calls, ElementsAre(1, 2, 3));
}

TEST_F(ServicesTest, LeaderboardsKeepTheBest) {
    GamesService home(folder), work(folder);
    signIn(home);
    signIn(work);
    // On "time" 15000 gives way to 12345 and the two later reports are worse. On "points" 12345 is
    // refused, 20000 taken, and the last 15000 refused.
    for (const char* board : {"time", "points"}) {
        home.reportScore(15000, board, {});
        work.reportScore(12345, board, {});
        home.reportScore(20000, board, {});
        work.reportScore(15000, board, {});
    }
    EXPECT_THAT(present(home, "time"), ElementsAre(12345));
    EXPECT_THAT(present(home, "points"), ElementsAre(20000));
    // A board without a report has no score at all, rather than a 0.
    EXPECT_THAT(present(home, "other"), ElementsAre());
}

TEST_F(ServicesTest, WhatTwoProgramsReportAtOnceIsAllKept) {
    constexpr int kEach = 40;
    const auto report = [this](const std::string& program) {
        GamesService service(folder);
        signIn(service);
        for (int i = 0; i < kEach; ++i) {
            service.reportScore(1000, program + std::to_string(i), [](bool success) {
                // A failed check in the child wouldn't reach the parent, so the exit code carries
                // it.
                if (!success) ::_exit(1);
            });
            pollServices();
        }
    };
    // Two real processes, since the lock has to work between programs. Each reports 40 names of
    // its own, and any list written from an old copy would lose some.
    const pid_t other = ::fork();
    if (other == 0) {
        // The child has to leave right after this, or it would go on with the remaining tests and
        // remove the folder under the parent.
        report("other");
        ::_exit(0);
    }
    report("one");
    // Not 0 to begin with, so that a failed wait isn't taken for a good end.
    int ended = -1;
    ::waitpid(other, &ended, 0);
    EXPECT_EQ(ended, 0);
    const std::string kept = readFile(folder / "scores.json").value();
    // Each entry has one colon and no name contains any, so 80 of them mean that nothing was lost.
    EXPECT_EQ(std::ranges::count(kept, ':'), 2 * kEach);
}

TEST_F(ServicesTest, ADamagedListIsSetAsideBeforeItIsBegunAnew) {
    GamesService anna(folder);
    signIn(anna);
    // The closing brace is missing, so the text starts well but can't be parsed.
    const std::string damaged = R"({"time":12345,"points":7)";
    for (const char* name : {"scores.json", "achievements.json"}) {
        const fs::path file = folder / name;
        // The second round damages the new list again, and the first copy must survive beside the
        // second.
        for (const char* aside : {".damaged", ".damaged2"}) {
            std::ofstream(file) << damaged;
            anna.reportScore(20000, "time", {});
            anna.reportProgress("medal", 100, {});
            EXPECT_EQ(readFile(file.string() + aside), damaged);
        }
    }
    // The damaged text held the better time 12345, but nothing is picked out of it: the new list
    // knows only what was reported since.
    EXPECT_THAT(present(anna, "time"), ElementsAre(20000));
}

TEST_F(ServicesTest, AListThatCantBeReadIsSetAsideToo) {
    GamesService anna(folder);
    signIn(anna);
    ASSERT_EQ(::mkfifo((folder / "scores.json").c_str(), 0600), 0);  // not even root reads that
    anna.reportScore(20000, "time", {});
    EXPECT_TRUE(fs::is_fifo(folder / "scores.json.damaged"));
    EXPECT_THAT(present(anna, "time"), ElementsAre(20000));
}

TEST_F(ServicesTest, SavedGamesFollowThePlayer) {
    // The length has to be given, as the text would otherwise end at its zero byte. The bytes
    // start with what looks like a first line of JSON and end with one that is no UTF-8, so the
    // game must come back untouched by either.
    const std::string bytes("{}\n\0\xff", 5);
    GamesService home(folder), work(folder);
    signIn(home);
    signIn(work);
    const SavedGame before = open(home);
    EXPECT_EQ(before.bytes, "");
    EXPECT_TRUE(commit(home, before, 0, bytes));
    EXPECT_EQ(open(work).bytes, bytes);

    // Both go on from here: the longer played game wins, and of equals the later.
    const SavedGame common = open(home);
    EXPECT_TRUE(commit(home, common, 60, "long"));
    // The file now holds "long" with 60 seconds, so these 5 lose. That is a success all the same:
    // the player's game is kept.
    EXPECT_TRUE(commit(work, common, 5, "short"));
    EXPECT_EQ(open(work).bytes, "long");
    // It still starts from `common`, whose bytes are no longer in the file, so the played time
    // decides, and 60 against 60 goes to the newcomer.
    EXPECT_TRUE(commit(work, common, 60, "later"));
    EXPECT_EQ(open(home).bytes, "later");
}

TEST_F(ServicesTest, NothingIsKeptWithoutSignInOrFolder) {
    std::ofstream(folder / "file") << "in the way";
    // The second service has a plain file where its folder should be, so it can't sign in.
    GamesService signedOut(folder), homeless(folder / "file");
    // Signed in first, so that signing out is the only reason for the refusals that follow.
    signIn(signedOut);
    signedOut.signOut();
    for (GamesService* service : {&signedOut, &homeless}) {
        std::vector<bool> answers;
        const auto note = [&](bool success) { answers.push_back(success); };
        // Only the homeless one notes its sign-in, which gives it five answers and the other four.
        if (service == &homeless) service->signIn(note);
        service->reportScore(1, "time", note);
        service->reportProgress("medal", 100, note);
        service->openSavedGame("results", [&](bool success, const SavedGame&) { note(success); });
        service->commitSavedGame({"results", 0, ""}, 0, "", "{}", note);
        EXPECT_THAT(answers, ElementsAre());
        pollServices();
        EXPECT_THAT(answers, testing::Each(false));
        // `Each` is content with an empty list, so the number of answers has to be checked as
        // well.
        EXPECT_GE(answers.size(), 4u);
    }
}

TEST_F(ServicesTest, DamagedAdvertsAreToldAndLeftOut) {
    const auto file = std::filesystem::path(testing::TempDir()) / ("adverts-" + std::to_string(::getpid()));
    // Three mistakes: a title that is a list, a unit that is no map, and a unit with Russian texts
    // only.
    std::ofstream(file) << "good:\n  en: {title: A, text: B}\n  ru: {title: [], text: B}\nbare: 5\n"
                           "foreign:\n  ru: {title: A, text: B}\n";
    Report report;
    const Adverts adverts = readAdverts(file, report);
    std::filesystem::remove(file);
    ASSERT_EQ(adverts.size(), 1u);
    // The Russian text was dropped for its title, so the English one steps in.
    EXPECT_EQ(adverts.at("good").in("ru").title, "A");
    const std::string name = file.string();
    EXPECT_EQ(report.toText(), name + ":3: good: ru: wants a title and a text\n" + name +
                                   ":4: bare: wants at least the English texts: en\n" + name +
                                   ":5: foreign: wants at least the English texts: en\n");
}

TEST_F(ServicesTest, BannerShowsWhenLoadedAndOpens) {
    std::vector<std::string> events;
    auto banner = std::make_shared<Banner>(setting("bannerAdvertUnit"), BannerSize::adaptive);
    banner->onLoaded = [&] { events.push_back("loaded"); };
    banner->onOpening = [&] { events.push_back("opening"); };
    banner->load();
    // Loading is only asked for so far; the poll looks the advert up and shows the banner.
    EXPECT_EQ(shownBanner(), nullptr);
    pollServices();
    ASSERT_EQ(shownBanner(), banner.get());
    EXPECT_NE(banner->advert->in("ru").title, banner->advert->in("en").title);
    // There are no Swedish texts, so the English ones serve.
    EXPECT_EQ(banner->advert->in("sv").title, banner->advert->in("en").title);

    banner->open();
    // The page is there before the poll; only `onOpening` waits for it.
    EXPECT_EQ(shownPage(), banner->advert);
    closePage();
    EXPECT_EQ(shownPage(), nullptr);
    pollServices();
    EXPECT_THAT(events, ElementsAre("loaded", "opening"));

    banner->hide();
    EXPECT_EQ(shownBanner(), nullptr);
    // Shown again first, as otherwise the check after the reset would pass even if the destructor
    // did nothing.
    banner->show();
    banner.reset();
    EXPECT_EQ(shownBanner(), nullptr);
}

TEST_F(ServicesTest, BannerThatFailsMayBeReplacedAtOnce) {
    auto banner = std::make_shared<Banner>("unknown", BannerSize::adaptive);
    banner->onFailed = [&](const std::string& why) {
        EXPECT_THAT(why, testing::HasSubstr("unknown"));
        // This drops the last owner outside of the banner whose handler is running, and only the
        // pointer held in `load` keeps that handler alive to its end.
        banner = std::make_shared<Banner>(setting("bannerAdvertUnit"), BannerSize::standard);
        banner->load();
    };
    banner->load();
    pollServices();
    // The new banner was asked for during the first poll, so its answer takes a second one.
    pollServices();
    ASSERT_EQ(shownBanner(), banner.get());
    EXPECT_EQ(banner->size, BannerSize::standard);
}

TEST_F(ServicesTest, InterstitialOutlivesItsObject) {
    auto interstitial = std::make_unique<Interstitial>(setting("interstitialAdvertUnit"));
    EXPECT_FALSE(interstitial->isLoaded());
    interstitial->load();
    ASSERT_TRUE(interstitial->isLoaded());
    interstitial->show();
    interstitial.reset();
    // The page points to the advert, which belongs to the static map and not to the object that
    // showed it.
    EXPECT_NE(shownPage(), nullptr);
    closePage();
}

TEST_F(ServicesTest, RewardComesWithTheVideoThoughNobodyClosesIt) {
    std::vector<std::string> events;
    rewardedVideo().onLoaded = [&] { events.push_back("loaded"); };
    rewardedVideo().onRewarded = [&] { events.push_back("rewarded"); };
    rewardedVideo().onClosed = [&] { events.push_back("closed"); };
    rewardedVideo().load(setting("rewardedAdvertUnit"));
    pollServices();
    rewardedVideo().show();
    pollServices();
    EXPECT_THAT(events, ElementsAre("loaded", "rewarded"));
    // Showing has used the advert up, though the page is still open.
    EXPECT_FALSE(rewardedVideo().isLoaded());
    closePage();
    pollServices();
    EXPECT_THAT(events, ElementsAre("loaded", "rewarded", "closed"));
    // The video lives as long as the program, and its handlers refer to `events`, which ends here.
    rewardedVideo() = {};
}

TEST_F(ServicesTest, PhoneAnswersAsTheSettingsSay) {
    ::setenv("ARMOURER_HOME", folder.c_str(), 1);
    const std::string storage = "android.permission.READ_EXTERNAL_STORAGE";
    const struct {
        const char* permission;
        // What is answered before a request and after it: only "ask" changes.
        bool before, after;
    } cases[] = {{"granted", true, true}, {"ask", false, true}, {"denied", false, false}};
    for (const auto& [permission, before, after] : cases) {
        // The temporary stream closes at the end of this statement, so the whole file is there
        // when the settings are read.
        std::ofstream(folder / "settings.yaml")
            << "storagePermission: " << permission << "\nexpansionFolder: " << folder.string();
        readSettings();
        // A new one for each case, as it would remember a request made in the case before.
        PhoneBridge phone;
        EXPECT_EQ(phone.isPermissionGranted(storage), before) << permission;
        std::vector<bool> answers;
        phone.requestPermission(
            storage, [&] { answers.push_back(true); }, [&] { answers.push_back(false); });
        pollServices();
        EXPECT_THAT(answers, ElementsAre(after)) << permission;
        EXPECT_EQ(phone.isPermissionGranted(storage), after) << permission;
    }

    const PhoneBridge phone;
    EXPECT_EQ(phone.expansionFolder(), folder);
    // Right at the start and the end, but of another package.
    std::ofstream(folder / "main.7.somebody.else.obb");
    EXPECT_EQ(phone.mainExpansionFile(), std::nullopt);
    const fs::path file = folder / ("main.7." + setting("packageId") + ".obb");
    // With round brackets this would declare a variable called `file` instead of creating the
    // file.
    std::ofstream{file};
    EXPECT_EQ(phone.mainExpansionFile(), file);

    ::unsetenv("ARMOURER_HOME");
    // Read once more without the variable, so that the tests after this one don't get the settings
    // from a folder that is about to go.
    readSettings();
    EXPECT_EQ(phone.expansionFolder(), std::nullopt);
}
