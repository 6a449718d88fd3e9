/*
 * Runs whole passes of the sync against a games service that keeps its saved games in a folder,
 * with "home" and "work" as two devices of one user. A pass makes four calls, each answered later:
 * open, read, open again, commit. The tests therefore start a pass and then let the answers come
 * in, either all at once with settle or one by one with pollServices. Some put a service of their
 * own in place, which counts, disturbs or fails these calls.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "catalogue/score_sync_ctrl.h"
#include "catalogue/synced_results.h"
#include "catalogue/user_fixture.h"
#include "engine/base/files.h"

using testing::ElementsAre;
using testing::HasSubstr;

class SyncTest : public UserTest {
protected:
    // syncComplete outlives a change of device, so it is cleared here; otherwise it could still be
    // true from an earlier pass.
    void startSignedInOn(const std::string& device) {
        startOn(device);
        gamesService()->signIn({});
        ScoreSyncCtrl::syncComplete = false;
    }
    // TrySyncGame only begins the pass; its answers arrive while settle runs.
    void sync() {
        ScoreSyncCtrl::TrySyncGame();
        settle();
    }

    // The answer writes into a local variable, so settle has to run before the return.
    std::string saved() {
        std::string bytes;
        gamesService()->openSavedGame("synced_results",
                                      [&](bool, const SavedGame& game) { bytes = game.bytes; });
        settle();
        return bytes;
    }
    // Writes the bytes just as they are, so that tests can also put damaged text there.
    void save(const std::string& bytes) {
        gamesService()->commitSavedGame({"synced_results", 0, saved()}, 0, "", bytes, {});
        settle();
    }

    // A 0 stands for no time in that mode.
    void setTimes(Prefs::CurrentWeapon weapon, float a, float d, float da) {
        Prefs::WeaponPrefs& entry = Prefs::GetCurrWeaponPrefs(weapon);
        entry.trySetResult(a, Prefs::assembling);
        entry.trySetResult(d, Prefs::disassembling);
        entry.trySetResult(da, Prefs::disassembling_assembling);
    }
    std::vector<float> times(Prefs::CurrentWeapon weapon) {
        const Prefs::Result& best = Prefs::GetCurrWeaponPrefs(weapon).result;
        return {best.assembling, best.disassembling, best.disassembling_assembling};
    }
};

// Of 10, 0, 12.345 at home and 12, 9.5, 12.346 at work, both must end with 10, 9.5, 12.345: the
// smaller time wins, a 0 loses to any time, and a single millisecond decides the last one.
TEST_F(SyncTest, BothDevicesGetTheBestOfBothWhicheverStarts) {
    for (const bool homeStarts : {true, false}) {
        // The second order has to begin without the results of the first.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        const std::vector<std::string> devices =
            homeStarts ? std::vector<std::string>{"home", "work"} : std::vector<std::string>{"work", "home"};
        // The first device needs a second turn, as the other's results weren't saved yet at its
        // first.
        for (const std::string& device : {devices[0], devices[1], devices[0]}) {
            startSignedInOn(device);
            if (device == "home") {
                setTimes(Prefs::pm, 10, 0, 12.345f);
                setTimes(Prefs::ak, 30, 0, 0);
                AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isShared);
            } else {
                setTimes(Prefs::pm, 12, 9.5f, 12.346f);
                AchievementsCtrl::UnlockAchieve(AchievementsCtrl::JamedM4A1);
            }
            sync();
            EXPECT_TRUE(ScoreSyncCtrl::syncComplete);
            EXPECT_EQ(ScoreSyncCtrl::syncStatus, i18nController::syncStatusComplete);
        }
        for (const std::string& device : devices) {
            // No pass is run here, so the values must come from what the device itself has stored.
            startOn(device);
            EXPECT_THAT(times(Prefs::pm), ElementsAre(10, 9.5f, 12.345f)) << device;
            EXPECT_THAT(times(Prefs::ak), ElementsAre(30, 0, 0)) << device;
            EXPECT_TRUE(AchievementsCtrl::getAchieve(AchievementsCtrl::isShared).isUnlocked) << device;
            EXPECT_TRUE(AchievementsCtrl::getAchieve(AchievementsCtrl::JamedM4A1).isUnlocked) << device;
            EXPECT_FALSE(AchievementsCtrl::getAchieve(AchievementsCtrl::isAds).isUnlocked) << device;
        }
        gamesService()->signIn({});
        EXPECT_THAT(saved(), testing::StartsWith(R"({"rpg7":[0,0,0],"pkm":[0,0,0],)"));
        EXPECT_THAT(saved(), HasSubstr(R"("pm":[10,9.5,12.345],)"));
        // The list begins with JamedM4A1 and isShared and ends with isMarket, which is not the
        // order of the enum.
        EXPECT_THAT(saved(), testing::EndsWith(R"("achieves":[true,true,false,false,false]})"));
    }
}

// Each value is judged alone. For the pm 8.5 beats the own 9, and "x" gives way to the own 7. For
// the mg42 -1 and null count as no time, while 41 beats 50. For the tt 1e99 is dropped, but 2 and
// 3 are taken. The short list of achievements still unlocks its first one.
TEST_F(SyncTest, DamagedEntriesTakeNothingElseAlong) {
    startSignedInOn("home");
    save(
        R"({"newer":{"a":[1]},"ak":"?","pm":[8.5,"x"],"mg42":[-1,null,41],"tt":[1e99,2,3,4],"achieves":[true]})");
    setTimes(Prefs::ak, 20, 0, 0);
    setTimes(Prefs::pm, 9, 7, 0);
    setTimes(Prefs::mg42, 33, 0, 50);
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isMarket);
    sync();
    EXPECT_THAT(times(Prefs::ak), ElementsAre(20, 0, 0));
    EXPECT_THAT(times(Prefs::pm), ElementsAre(8.5f, 7, 0));
    EXPECT_THAT(times(Prefs::mg42), ElementsAre(33, 0, 41));
    EXPECT_THAT(times(Prefs::tt), ElementsAre(0, 2, 3));
    EXPECT_TRUE(AchievementsCtrl::getAchieve(AchievementsCtrl::JamedM4A1).isUnlocked);
    // What this program doesn't know stays: the entry "newer" and the fourth number of the tt.
    // Entries keep their places, and weapons that were missing are added behind them.
    EXPECT_THAT(saved(),
                testing::StartsWith(
                    R"({"newer":{"a":[1]},"ak":[20,0,0],"pm":[8.5,7,0],"mg42":[33,0,41],"tt":[0,2,3,4],)"
                    R"("achieves":[true,false,false,false,true],"rpg7":[0,0,0],)"));
}

// A new account has nothing to read, which is told on the way.
TEST_F(SyncTest, TheFirstPassSavesAllThereIs) {
    startSignedInOn("home");
    setTimes(Prefs::pm, 9, 7, 0);
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isMarket);
    // UnlockAchieve has already started a pass of its own. It has to end before its saved game is
    // removed, or it would write it again.
    settle();
    std::filesystem::remove(folder / "games/anna/synced_results");
    std::vector<std::string> statuses;
    ScoreSyncCtrl::TrySyncGame();
    // Looks before each poll, so the fifth look sees the state after the four answers of a pass. A
    // status that lasts is noted once. The error comes from the empty read, and the pass goes on
    // after it.
    for (int i = 0; i < 5; ++i) {
        if (statuses.empty() || statuses.back() != ScoreSyncCtrl::syncStatus)
            statuses.push_back(*ScoreSyncCtrl::syncStatus);
        pollServices();
    }
    EXPECT_THAT(statuses, ElementsAre("...", i18nController::syncStatusError,
                                      i18nController::syncStatusSaving, i18nController::syncStatusComplete));
    EXPECT_THAT(saved(), HasSubstr(R"("pm":[9,7,0],)"));
    EXPECT_THAT(saved(), testing::EndsWith(R"("achieves":[false,false,false,false,true]})"));
}

// A saved game with times but no list of achievements doesn't get one added, unlike an empty one
// in the test before.
TEST_F(SyncTest, WhereOnlyTimesAreSavedAchievementsStayOut) {
    startSignedInOn("home");
    save(R"({"pm":[8.5,0,0]})");
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isMarket);
    sync();
    EXPECT_THAT(times(Prefs::pm), ElementsAre(8.5f, 0, 0));
    EXPECT_THAT(saved(), testing::Not(HasSubstr("achieves")));
}

TEST_F(SyncTest, AfterDamageTheSavedGameGivesBackItsResultsAtOnce) {
    startSignedInOn("home");
    Prefs::GPGLoggedIn = true;
    Prefs::saveCurrent();
    preferences().secure();
    // This copy knows that the user was signed in, but none of the times, which are set only
    // afterwards.
    const std::string oldCopy = readFile(folder / "home.copy").value();
    setTimes(Prefs::pm, 9, 7, 0);
    sync();
    // With the old copy the sign-in is still known; with an empty one even that is lost, and
    // signing in is tried because values are missing.
    for (const std::string& copy : {oldCopy, std::string()}) {
        // Turns to other preferences first, so that the files of "home" aren't the open ones while
        // they are overwritten.
        openPreferences(":memory:");
        std::ofstream(folder / "home") << "";
        std::ofstream(folder / "home.copy") << copy;
        startOn("home");
        // Nothing here calls sync: the start alone has to bring the times back.
        EXPECT_THAT(times(Prefs::pm), ElementsAre(9, 7, 0));
        EXPECT_EQ(preferences().takeTrouble(), Trouble::damage);
    }
}

TEST_F(SyncTest, ASavedGameThatCantBeReadIsSetAsideAndBegunAnew) {
    startSignedInOn("home");
    setTimes(Prefs::pm, 9, 7, 0);
    // Text cut short, a list in place of an object, a weapon with an object in place of its times,
    // and bytes that are not UTF-8. Each spoils the saved game as a whole, so even a readable 8.5
    // isn't taken.
    for (const std::string& damaged : {std::string(R"({"pm":[8.5,6,)"), std::string(R"([1,2,3])"),
                                       std::string(R"({"pm":{"best":8.5}})"), std::string("\xff\xfe")}) {
        save(damaged);
        ScoreSyncCtrl::syncComplete = false;
        std::vector<std::string> statuses;
        ScoreSyncCtrl::TrySyncGame();
        for (int i = 0; i < 5; ++i) {
            pollServices();
            statuses.push_back(*ScoreSyncCtrl::syncStatus);
        }
        EXPECT_THAT(statuses, testing::Contains(i18nController::syncStatusError));
        EXPECT_EQ(statuses.back(), i18nController::syncStatusComplete);
        EXPECT_TRUE(ScoreSyncCtrl::syncComplete);
        EXPECT_THAT(saved(), HasSubstr(R"("pm":[9,7,0])"));
        EXPECT_THAT(times(Prefs::pm), ElementsAre(9, 7, 0));
        const auto aside = folder / "games/anna/synced_results.damaged";
        // Only the end is compared, as the file may hold something before the damaged bytes.
        EXPECT_THAT(readFile(aside).value_or(""), testing::EndsWith('\n' + damaged));
        // Otherwise the next round could find the file of this one.
        std::filesystem::remove(aside);
    }
}

TEST_F(SyncTest, PassesRunOneAtATime) {
    // Counts the passes that have begun and not yet ended.
    class CountingService : public GamesService {
    public:
        using GamesService::GamesService;
        int opened = 0;
        int committed = 0;
        void openSavedGame(const std::string& name, Opened done) override {
            // A pass opens twice and commits once. The second open gives 2 - 0 = 2, and the first
            // of the next pass 3 - 2 = 1. A pass begun in between would reach 3.
            EXPECT_LE(++opened - 2 * committed, 2);
            GamesService::openSavedGame(name, done);
        }
        void commitSavedGame(const SavedGame& game, int64_t played, const std::string& description,
                             const std::string& bytes, Done done) override {
            ++committed;
            GamesService::commitSavedGame(game, played, description, bytes, done);
        }
    };
    auto counting = std::make_unique<CountingService>(folder / "games/anna");
    CountingService& service = *counting;
    gamesService() = std::move(counting);
    service.signIn({});
    setTimes(Prefs::pm, 9, 0, 0);
    // One poll is too short for a pass, so later calls meet a running one and are only noted for
    // the next.
    for (int i = 0; i < 5; ++i) {
        ScoreSyncCtrl::TrySyncGame();
        pollServices();
    }
    // A better time set while a pass may be running must still reach the saved game.
    setTimes(Prefs::pm, 8, 0, 0);
    ScoreSyncCtrl::TrySyncGame();
    settle();
    EXPECT_EQ(service.opened, 2 * service.committed);
    EXPECT_THAT(saved(), HasSubstr(R"("pm":[8,0,0])"));
}

TEST_F(SyncTest, WhatAnotherDeviceWritesMeanwhileStays) {
    // Another device writes each time just before the saved game is opened.
    class BusyService : public GamesService {
    public:
        using GamesService::GamesService;
        std::vector<std::string> written;
        // Takes from the end of the list: [5,0,7] is written before the first open, [0,6,9] before
        // the second. The latter replaces the former, so the 5 and the 7 survive only through what
        // the pass has read. Once the list is empty, it opens like any other.
        void openSavedGame(const std::string& name, Opened done) override {
            if (!written.empty()) {
                commitSavedGame({name, 0, ""}, 0, "", written.back(), {});
                written.pop_back();
            }
            GamesService::openSavedGame(name, done);
        }
    };
    auto busy = std::make_unique<BusyService>(folder / "games/anna");
    busy->written = {R"({"pm":[0,6,9],"ak":[0,0,30]})", R"({"pm":[5,0,7]})"};
    gamesService() = std::move(busy);
    gamesService()->signIn({});
    setTimes(Prefs::pm, 8, 8, 8);
    sync();
    EXPECT_THAT(saved(), HasSubstr(R"("pm":[5,6,7])"));
    EXPECT_THAT(times(Prefs::pm), ElementsAre(5, 6, 7));
    EXPECT_THAT(times(Prefs::ak), ElementsAre(0, 0, 30));
}

TEST_F(SyncTest, FailureEndsThePassAndIsTold) {
    // Fails at one of the calls of a pass, counted from 1.
    class FailingService : public GamesService {
    public:
        using GamesService::GamesService;
        // Counts down with each call and fails at 0. Starting from 0 it goes below at once, so the
        // save before the loop meets no failure.
        int failsAt = 0;
        void openSavedGame(const std::string& name, Opened done) override {
            if (--failsAt == 0) return answerLater([done] { done(false, {}); });
            GamesService::openSavedGame(name, done);
        }
        void readSavedGame(const SavedGame& game, Read done) override {
            if (--failsAt == 0) return answerLater([done] { done(false, {}); });
            GamesService::readSavedGame(game, done);
        }
        void commitSavedGame(const SavedGame& game, int64_t played, const std::string& description,
                             const std::string& bytes, Done done) override {
            if (--failsAt == 0) return answerLater([done] { done(false); });
            GamesService::commitSavedGame(game, played, description, bytes, done);
        }
    };
    auto failing = std::make_unique<FailingService>(folder / "games/anna");
    FailingService& service = *failing;
    gamesService() = std::move(failing);
    service.signIn({});
    const std::string error = i18nController::syncStatusError;
    const std::string statuses[] = {error + ": open for load failed", error + " load status not Success",
                                    error + "save status not Success", "on save: " + error,
                                    i18nController::syncStatusComplete};
    save(R"({"pm":[8.5,0,0]})");
    ScoreSyncCtrl::syncComplete = false;
    // Calls 1 to 4 are open, read, open and commit. The fifth never comes within a pass, so the
    // last round succeeds.
    for (int call = 1; call <= 5; ++call) {
        service.failsAt = call;
        sync();
        // The 8.5 has been read by the time the third or fourth call fails, yet it is taken over
        // only after the commit.
        EXPECT_EQ(times(Prefs::pm)[0], call == 5 ? 8.5f : 0) << "what isn't saved isn't taken either";
        EXPECT_EQ(ScoreSyncCtrl::syncStatus, statuses[call - 1]);
        EXPECT_EQ(ScoreSyncCtrl::syncComplete, call == 5);
    }
}

TEST_F(SyncTest, FinishedRoundReachesLeaderboardAndSavedGame) {
    startSignedInOn("home");
    Prefs::GPGLoggedIn = true;
    // The report takes its time from the current weapon.
    Prefs::currentWeapon = Prefs::pm;
    Prefs::WeaponPrefs& pm = Prefs::GetCurrWeaponPrefs();
    EXPECT_TRUE(pm.trySetResult(9.346f, Prefs::disassembling));
    // With false no leaderboard is shown, so the pass starts directly and not after a board.
    ScoreSyncCtrl::trySendLeaderboards(false, "d");
    settle();
    std::vector<Score> scores;
    // Catches the scores that would be shown.
    gamesService()->presenter = [&](const std::string&, const std::vector<Score>& shown, auto) {
        scores = shown;
    };
    gamesService()->showLeaderboard(pm.GooglePlayIDs.disassemblingID, {});
    ASSERT_EQ(scores.size(), 1u);
    EXPECT_EQ(scores[0].value, 9346);
    EXPECT_THAT(saved(), HasSubstr(R"("pm":[0,9.346,0])"));
}
