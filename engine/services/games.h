// The games service: leaderboards, achievements and saved games of one player. It keeps them in a folder.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct Score {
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
    // Shows the player's best score, if there is one, and calls `closed` when the user has seen it.
    using Presenter = std::function<void(const std::string& leaderboard, const std::vector<Score>& scores,
                                         std::function<void()> closed)>;

    // In the folder that the settings name.
    GamesService();
    explicit GamesService(std::filesystem::path playersFolder);
    virtual ~GamesService() = default;

    // Make ready. On that leaderboard more is better, on all others less.
    virtual void activate(const std::string& leaderboardOfPoints);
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
    const std::filesystem::path folder;
    std::string pointsLeaderboard;
    bool signedIn = false;
};

std::unique_ptr<GamesService>& gamesService();
