// The games service: leaderboards, achievements and saved games. It keeps them in a folder, where
// installations that share it see each other's.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct Score {
    std::string player;
    int64_t value = 0;
};

// A saved game as it was when it was opened.
struct SavedGame {
    std::string name;
    int64_t playedSeconds = 0;
    std::string bytes;
};

// Tests put a class of their own in its place where they need a refusal or a failure.
class GamesService {
public:
    using Done = std::function<void(bool success)>;  // may be empty
    using Opened = std::function<void(bool success, const SavedGame& game)>;
    using Read = std::function<void(bool success, const std::optional<std::string>& bytes)>;
    // Shows the scores, best first, and calls `closed` when the user has seen them.
    using Presenter = std::function<void(const std::string& leaderboard, const std::vector<Score>& scores,
                                         std::function<void()> closed)>;

    // The folder and the player that the settings name.
    GamesService();
    GamesService(std::filesystem::path folder, std::string player);
    virtual ~GamesService() = default;

    // Make ready. On the leaderboards named here more is better, and nobody can have more than that; on all
    // others less is better.
    virtual void activate(std::map<std::string, int64_t> mostPoints);
    virtual void signIn(Done done);
    virtual bool isSignedIn() const;
    virtual void signOut();

    // The player's best score stays.
    virtual void reportScore(int64_t score, const std::string& leaderboard, Done done);
    virtual void reportProgress(const std::string& achievement, double percent, Done done);
    virtual void showLeaderboard(const std::string& leaderboard, std::function<void()> closed);
    // Without one, a leaderboard closes as soon as it is shown.
    Presenter presenter;

    // One that is missing opens empty.
    virtual void openSavedGame(const std::string& name, Opened opened);
    virtual void readSavedGame(const SavedGame& game, Read read);
    // Keep one that nobody can read under another name, unless another installation has written since. False
    // when that can't be done; else the next one begins empty.
    virtual bool setAsideSavedGame(const SavedGame& game);
    // When another installation has written since `game` was opened, the longer played one stays; of equals,
    // this one.
    virtual void commitSavedGame(const SavedGame& game, int64_t playedSeconds, const std::string& description,
                                 const std::string& bytes, Done done);

private:
    // Where this player's files are.
    std::filesystem::path ownFolder() const;

    const std::filesystem::path folder;
    const std::string player;
    std::map<std::string, int64_t> most;  // on the boards of points
    bool signedIn = false;
};

std::unique_ptr<GamesService>& gamesService();
