/*
 * Records what the score code asks of the games service and compares it, in order, with what each
 * test expects. The fixture puts a NotingService behind gamesService() and keeps a pointer to it;
 * the tests set best times, call ScoreSyncCtrl and read the notes. Answers come through
 * answerLater, so whatever depends on one is looked at after settle().
 */
#include <gmock/gmock.h>

#include "catalogue/score_sync_ctrl.h"
#include "catalogue/user_fixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Notes what it is asked for.
class NotingService : public GamesService {
public:
    using GamesService::GamesService;

    std::vector<std::string> notes;
    bool refusesSignIn = false;

    void signIn(Done done) override {
        if (refusesSignIn)
            answerLater([done] { done(false); });
        else
            GamesService::signIn(done);
    }
    // The callback is dropped, so a test can't wait for the answer to a score or to an
    // achievement.
    void reportScore(int64_t score, const std::string& leaderboard, Done) override {
        notes.push_back("score " + std::to_string(score) + " " + leaderboard);
    }
    void reportProgress(const std::string& achievement, double, Done) override {
        notes.push_back("achievement " + achievement);
    }
    void showLeaderboard(const std::string& leaderboard, std::function<void()> closed) override {
        notes.push_back("show " + leaderboard);
        answerLater(closed);
    }
    void openSavedGame(const std::string& name, Opened opened) override {
        notes.push_back("open " + name);
        // Tells the caller that there is no saved game to work with, so a sync leaves just its
        // note.
        answerLater([opened] { opened(false, {}); });
    }
};

}  // namespace

class ReportsTest : public UserTest {
protected:
    // Owned by gamesService() after SetUp; valid as long as that service isn't replaced.
    NotingService* service = nullptr;

    void SetUp() override {
        UserTest::SetUp();
        auto noting = std::make_unique<NotingService>(folder / "games/anna");
        // Taken before the move, which leaves `noting` null.
        service = noting.get();
        gamesService() = std::move(noting);
    }
    void signIn() {
        service->signIn([](bool) {});
        // Set by hand, since the callback above ignores the answer.
        Prefs::GPGLoggedIn = true;
    }
    const std::string& overall = Prefs::GooglePlayAchieveIds.OverallPointsId;
};

TEST_F(ReportsTest, NewBestTimeIsReportedInMilliseconds) {
    Prefs::WeaponPrefs& ak = Prefs::GetCurrWeaponPrefs();
    // 0.251 seconds have to arrive as the whole number 251.
    ak.trySetResult(0.251f, Prefs::disassembling);
    ScoreSyncCtrl::trySendLeaderboards(false, "d");
    EXPECT_THAT(service->notes, IsEmpty());

    signIn();
    ScoreSyncCtrl::trySendLeaderboards(false, "d");
    EXPECT_THAT(service->notes,
                ElementsAre("score 251 " + ak.GooglePlayIDs.disassemblingID, "open synced_results"));
}

TEST_F(ReportsTest, WeaponWithoutLeaderboardsIsOnlySynced) {
    signIn();
    Prefs::currentWeapon = Prefs::vector;
    Prefs::GetCurrWeaponPrefs().trySetResult(10, Prefs::assembling);
    // Asking to see the leaderboard makes no difference where the weapon has none: no "show" is
    // noted in either round.
    for (const bool shows : {false, true}) {
        service->notes.clear();
        ScoreSyncCtrl::trySendLeaderboards(shows, "a");
        EXPECT_THAT(service->notes, ElementsAre("open synced_results"));
        settle();
    }
}

TEST_F(ReportsTest, AllThatWasReachedIsReportedEachTime) {
    signIn();
    for (const auto mode : Prefs::kResultTypes)
        Prefs::GetCurrWeaponPrefs(Prefs::ak74m).trySetResult(28, mode);
    // 14 seconds beat the 28 set above in two modes; the third keeps 28.
    Prefs::GetCurrWeaponPrefs(Prefs::ak74m).trySetResult(14, Prefs::assembling);
    Prefs::GetCurrWeaponPrefs(Prefs::ak74m).trySetResult(14, Prefs::disassembling);
    AchievementsCtrl::UnlockAchieve(AchievementsCtrl::isShared);
    settle();
    // Drops what the unlocking has noted, so that the list below comes from a single call.
    service->notes.clear();

    ScoreSyncCtrl::trySendLeaderboards(true, "o");
    settle();
    // The sum is 3392, so the note expected below starts with "score 3392".
    const int points = 1071 + 1000 + 1071 + 150 + 100;
    const Prefs::AchieveIds& ids = Prefs::GooglePlayAchieveIds;
    EXPECT_THAT(
        service->notes,
        ElementsAre("achievement " + ids.isShared,
                    "achievement " + Prefs::GetCurrWeaponPrefs(Prefs::ak74m).GooglePlayIDs.allGoldAchieveId,
                    "achievement " + ids.aks74Gold, "score " + std::to_string(points) + " " + overall,
                    "show " + overall, "open synced_results"));
}

TEST_F(ReportsTest, LeaderboardShowsOnceTheUserHasSignedIn) {
    service->refusesSignIn = true;
    EXPECT_FALSE(ScoreSyncCtrl::showLeaderBoards("o"));
    settle();
    EXPECT_FALSE(Prefs::GPGLoggedIn);
    EXPECT_THAT(service->notes, IsEmpty());

    service->refusesSignIn = false;
    // Still false, as the answer to the sign-in is yet to come; the board opens during settle().
    EXPECT_FALSE(ScoreSyncCtrl::showLeaderBoards("o"));
    settle();
    EXPECT_EQ(preferences().getInt("GPGLoggedIn"), 1);
    EXPECT_TRUE(ScoreSyncCtrl::showLeaderBoards("o"));
    settle();
    // The first pair belongs to the call that had to sign in, the second to the one that returned
    // true.
    EXPECT_THAT(service->notes, ElementsAre("show " + overall, "open synced_results", "show " + overall,
                                            "open synced_results"));

    // The next start signs in again, or forgets.
    service->refusesSignIn = true;
    ScoreSyncCtrl::Init();
    settle();
    EXPECT_EQ(preferences().getInt("GPGLoggedIn"), 0);
}
