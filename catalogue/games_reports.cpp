// Signs in to the games service, and reports best times, points and achievements there.
#include <cmath>
#include <iostream>

#include "catalogue/achievements_ctrl.h"
#include "catalogue/score_sync_ctrl.h"
#include "engine/services/games.h"
#include "engine/store/store.h"

namespace {

// An empty leaderboard means that the weapon isn't ranked; its achievements are still reported.
struct Standing {
    std::string leaderboard;
    int64_t score = 0;  // 0: nothing to report
};

// "a", "d" and "da" pick a best time of the current weapon, "o" the overall points, which don't
// depend on it. A time of 9.346 seconds becomes 9346. Another word gives nothing.
std::optional<Standing> standingIn(const std::string& resultType) {
    // As whole as a stored time is: cutting off could take a millisecond away.
    const auto milliseconds = [](float time) { return static_cast<int64_t>(std::lround(time * 1000)); };
    const PrefsController::WeaponPrefs& weapon = PrefsController::GetCurrWeaponPrefs();
    const PrefsController::ScoreIDs& ids = weapon.GooglePlayIDs;
    const PrefsController::Result& result = weapon.result;
    if (resultType == "a") return Standing{ids.assemblingID, milliseconds(result.assembling)};
    if (resultType == "d") return Standing{ids.disassemblingID, milliseconds(result.disassembling)};
    if (resultType == "da") return Standing{ids.dis_assID, milliseconds(result.disassembling_assembling)};
    if (resultType == "o") {
        return Standing{PrefsController::GooglePlayAchieveIds.OverallPointsId,
                        PrefsController::OverallPts + AchievementsCtrl::getUnlockedPoints()};
    }
    return std::nullopt;
}

// Saved at once, since the next start signs in by itself only if this was true.
void setLoggedIn(bool isLoggedIn) {
    PrefsController::GPGLoggedIn = isLoggedIn;
    PrefsController::saveCurrent();
}

}  // namespace

// Signs in unasked only if the user was signed in last time or values were lost.
void ScoreSyncCtrl::Init() {
    gamesService()->activate(PrefsController::GooglePlayAchieveIds.OverallPointsId);
    // What damage has taken from the preferences the saved game may hold. Without a copy of them nobody knows
    // whether the user was signed in.
    const bool isToRestore = preferences().wasDamaged();
    if (!PrefsController::GPGLoggedIn && !preferences().hasLostValues()) return;
    gamesService()->signIn([isToRestore](bool success) {
        std::clog << (success ? "Authentication successful\n" : "Authentication failed\n");
        // Saves only on a change. This has to come before the pass below, which does nothing by
        // itself if the sign-in failed.
        if (success != PrefsController::GPGLoggedIn) setLoggedIn(success);
        if (isToRestore) TrySyncGame();
    });
}

// True if the user was signed in and the report went out at once. Otherwise the sign-in comes
// first, and its answer carries on with the same resultType.
bool ScoreSyncCtrl::showLeaderBoards(const std::string& resultType) {
    if (gamesService()->isSignedIn() && PrefsController::GPGLoggedIn) {
        onLeaderboardLoadComplete(true, resultType);
        return true;
    }
    gamesService()->signIn([resultType](bool success) { onLeaderboardLoadComplete(success, resultType); });
    return false;
}

// The flag has to be set first, since trySendLeaderboards turns back while it is false. A failed
// sign-in is noted too, so the next start won't try by itself unless values are lost.
void ScoreSyncCtrl::onLeaderboardLoadComplete(bool success, const std::string& resultType) {
    setLoggedIn(success);
    if (success) trySendLeaderboards(true, resultType);
}

// Sends the achievements, then the score, and ends with a pass of the sync. With an unknown
// resultType none of this happens.
void ScoreSyncCtrl::trySendLeaderboards(bool showLeaderboard, const std::string& resultType) {
    if (!gamesService()->isSignedIn() || !PrefsController::GPGLoggedIn) return;
    const std::optional<Standing> standing = standingIn(resultType);
    if (!standing) return;
    TrySendAchieves();
    // The newer weapons have no leaderboards.
    const bool isRanked = !standing->leaderboard.empty();
    // A score of 0 would be a time nobody has reached, so it isn't sent, but the board can still
    // be shown.
    if (isRanked && standing->score > 0)
        gamesService()->reportScore(standing->score, standing->leaderboard, {});
    // Here the pass waits for the leaderboard's answer; without a board it starts right away.
    if (isRanked && showLeaderboard)
        gamesService()->showLeaderboard(standing->leaderboard, TrySyncGame);
    else
        TrySyncGame();
}

// Reports all that is unlocked each time, as nothing is noted about what was sent before. A report
// lost while offline is thus made up for by a later one.
void ScoreSyncCtrl::TrySendAchieves() {
    const auto report = [](const std::string& achievement) {
        gamesService()->reportProgress(achievement, 100, {});
    };
    const PrefsController::AchieveIds& ids = PrefsController::GooglePlayAchieveIds;
    const std::pair<AchievementsCtrl::AchieveTypes, const std::string&> general[] = {
        {AchievementsCtrl::is100Launches, ids.is100Launches}, {AchievementsCtrl::isAds, ids.isAds},
        {AchievementsCtrl::isMarket, ids.isMarket},           {AchievementsCtrl::JamedM4A1, ids.JamedM4A1},
        {AchievementsCtrl::isShared, ids.isShared},
    };
    for (const auto& [type, id] : general) {
        if (AchievementsCtrl::getAchieve(type).isUnlocked) report(id);
    }
    // Goes by the gold itself, so it doesn't matter whether CheckGoldAchieves has run yet.
    for (const auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        if (entry.isAllGold) report(entry.GooglePlayIDs.allGoldAchieveId);
    }
    // Gold with the ak74m reports this second achievement besides the weapon's own from the loop
    // above.
    if (PrefsController::GetCurrWeaponPrefs(PrefsController::ak74m).isAllGold) report(ids.aks74Gold);
}
