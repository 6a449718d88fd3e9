// The link to the games service: leaderboards, achievements, and results saved for all the user's devices.
#pragma once

#include <optional>
#include <string>

class ScoreSyncCtrl {
public:
    // The last sync ended well. The menu shows its results and clears this.
    static inline bool syncComplete = false;
    // How the sync goes on, until the menu has shown it.
    static inline std::optional<std::string> syncStatus;

    // Sign in, if the user was signed in before.
    static void Init();

    // Below, `resultType` is a leaderboard: "a", "d" or "da" for the best time with the current weapon in
    // assembling, disassembling or both, "o" for the overall points.

    // Show a leaderboard. If the user has to sign in first, this returns false and it shows after that.
    static bool showLeaderBoards(const std::string& resultType);
    // Report the value and all achievements. Then show the leaderboard, or else sync.
    static void trySendLeaderboards(bool showLeaderboard, const std::string& resultType);

    // Bring together the results of this device and the saved ones, for both. A sync that is asked for while
    // another one runs follows it.
    static void TrySyncGame();

private:
    static void onLeaderboardLoadComplete(bool success, const std::string& resultType);
    static void TrySendAchieves();
};
