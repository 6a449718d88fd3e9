/*
 * Keeps a player's scores, achievements and saved games as files in a folder that several running
 * programs may share. The two lists are JSON objects of names and whole numbers, and `keepBest`
 * reads, compares and replaces them under a lock. A saved game is compared with the bytes it had
 * when it was opened, which shows whether somebody else has written since. `signIn` has to succeed
 * first, or reports, opening and commits answer false. Reports and commits do their work at once
 * and only the answer waits for the next poll; opening a game waits as a whole.
 */
#include "engine/services/games.h"

#include <pwd.h>
#include <unistd.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/base/files.h"
#include "engine/base/settings.h"
#include "engine/services/answers.h"

namespace fs = std::filesystem;
using Json = nlohmann::json;

namespace {

constexpr const char* kScores = "scores.json";
constexpr const char* kAchievements = "achievements.json";

// The account's own folder. Several accounts may share the one that the settings name.
fs::path chooseFolder() {
    const std::string folder = setting("gamesServiceFolder");
    const passwd* account = ::getpwuid(::getuid());
    // A user id without an account entry gives null, and then the folder is called "player".
    return (folder.empty() ? userFolder() / "games" : fs::path(folder)) /
           (account ? account->pw_name : "player");
}

// Others who read the file find the old text or the new one, never half of it.
bool replaceFile(const fs::path& file, const std::string& text) {
    // The process id keeps two programs from writing the same new file. It lies beside the old one
    // because a rename replaces in one go only within a file system.
    const fs::path fresh = file.string() + ".new" + std::to_string(::getpid());
    std::ofstream out(fresh, std::ios::binary);
    out << text;
    // Closing writes out what is still buffered, so a full disk may show only here, and `out` is
    // tested after it.
    out.close();
    std::error_code failed;
    if (out) fs::rename(fresh, file, failed);
    const bool replaced = out && !failed;
    if (!replaced) fs::remove(fresh, failed);
    return replaced;
}

// 0 when there is none.
int64_t numberIn(const Json& object, const std::string& name) {
    // On anything but an object `find` gives the end, so unreadable JSON counts as 0 as well.
    const auto found = object.find(name);
    return found != object.end() && found->is_number_integer() ? found->get<int64_t>() : 0;
}

// What can't be understood is no object.
Json readJson(const std::string& text) {
    // With false as the last argument broken text throws nothing and gives a discarded value.
    return Json::parse(text, nullptr, false);
}

// False when it couldn't be kept.
bool keepBest(const fs::path& file, const std::string& name, int64_t value, bool isMoreBetter) {
    // Held from reading to replacing. Otherwise two programs could start from the same list, and
    // the later one would wipe out the entry of the earlier.
    const FolderLock others(file.parent_path());
    if (!others.isOurs()) return false;
    std::error_code unknown;
    // Only a file that is surely absent starts an empty list. When even that can't be told, the
    // text counts as unreadable and the file is set aside.
    const bool isMissing = !fs::exists(file, unknown) && !unknown;
    Json all = readJson(isMissing ? "{}" : readFile(file).value_or(""));
    if (!all.is_object()) {
        // Else all that it held would be lost.
        if (!setAside(file)) return false;
        all = Json::object();
    }
    const int64_t kept = numberIn(all, name);
    // A 0 means no entry, and must not win where less is better. With 12345 kept, a report of
    // 15000 changes nothing on a board of times but replaces it on the board of points. A worse
    // value is still a success.
    if (kept > 0 && (isMoreBetter ? kept >= value : kept <= value)) return true;
    all[name] = value;
    return replaceFile(file, all.dump(1));
}

// The first line of a saved game's file tells about it, the rest is the game. Nothing when it can't be read.
std::optional<SavedGame> loadGame(const fs::path& file, const std::string& name) {
    std::error_code unknown;
    if (!fs::exists(file, unknown) && !unknown) return SavedGame{name, 0, ""};
    const auto text = readFile(file);
    if (!text) return std::nullopt;
    // Without a line break `find` gives npos, and npos + 1 is 0: the first line is then empty, the
    // played time 0, and the whole text is the game.
    const size_t start = text->find('\n') + 1;
    return SavedGame{name, numberIn(readJson(text->substr(0, start)), "playedSeconds"), text->substr(start)};
}

void answer(const GamesService::Done& done, bool success) {
    if (done) answerLater([done, success] { done(success); });
}

}  // namespace

GamesService::GamesService() : GamesService(chooseFolder()) {}

GamesService::GamesService(fs::path playersFolder) : folder(std::move(playersFolder)) {}

void GamesService::activate(const std::string& leaderboardOfPoints) {
    pointsLeaderboard = leaderboardOfPoints;
}

void GamesService::signIn(Done done) {
    std::error_code failed;
    // A folder that is already there is no failure, but a file in its place is.
    fs::create_directories(folder, failed);
    signedIn = !failed;
    answer(done, signedIn);
}

bool GamesService::isSignedIn() const {
    return signedIn;
}

void GamesService::signOut() {
    signedIn = false;
}

void GamesService::reportScore(int64_t score, const std::string& leaderboard, Done done) {
    answer(done,
           signedIn && keepBest(folder / kScores, leaderboard, score, leaderboard == pointsLeaderboard));
}

void GamesService::reportProgress(const std::string& achievement, double percent, Done done) {
    // The fraction is cut off, so 99.9 is kept as 99 and not as complete.
    answer(done,
           signedIn && keepBest(folder / kAchievements, achievement, static_cast<int64_t>(percent), true));
}

void GamesService::showLeaderboard(const std::string& leaderboard, std::function<void()> closed) {
    // Even without a presenter `closed` comes with a later poll. It is called unchecked, so unlike
    // a `Done` it must not be empty.
    const auto closedLater = [closed] { answerLater(closed); };
    if (!presenter) return closedLater();
    std::vector<Score> scores;
    // A best of 0 can't be told from none, and shows an empty list.
    if (const int64_t best = numberIn(readJson(readFile(folder / kScores).value_or("{}")), leaderboard))
        scores.push_back({best});
    presenter(leaderboard, scores, closedLater);
}

void GamesService::openSavedGame(const std::string& name, Opened opened) {
    // Read as late as can be: others may be writing it. They wait while `opened` adds to it.
    answerLater([opened, name, file = folder / name, mayOpen = signedIn] {
        const FolderLock others(file.parent_path());
        const auto game = mayOpen ? loadGame(file, name) : std::nullopt;
        opened(game.has_value(), game.value_or(SavedGame{}));
    });
}

void GamesService::readSavedGame(const SavedGame& game, Read read) {
    answerLater([read, bytes = game.bytes] { read(true, bytes); });
}

bool GamesService::setAsideSavedGame(const SavedGame& game) {
    const fs::path file = folder / game.name;
    const auto present = loadGame(file, game.name);
    // Other bytes mean that somebody has written since: that game stays where it is, and the
    // answer is true.
    return present && (present->bytes != game.bytes || setAside(file));
}

void GamesService::commitSavedGame(const SavedGame& game, int64_t playedSeconds,
                                   const std::string& description, const std::string& bytes, Done done) {
    // This takes no lock itself; a commit made inside the handler of `openSavedGame` runs under
    // the one held there.
    const fs::path file = folder / game.name;
    const auto present = signedIn ? loadGame(file, game.name) : std::nullopt;
    bool success = present.has_value();
    // With 60 seconds in the file and other bytes than at opening, a commit of 5 seconds writes
    // nothing and still succeeds, while one of 60 replaces it.
    if (success && (present->bytes == game.bytes || present->playedSeconds <= playedSeconds)) {
        const Json about = {{"playedSeconds", playedSeconds}, {"description", description}};
        // `dump` without an indent stays on one line and escapes line breaks in the description,
        // so the first real one ends the part that `loadGame` reads as JSON.
        success = replaceFile(file, about.dump() + "\n" + bytes);
    }
    answer(done, success);
}

std::unique_ptr<GamesService>& gamesService() {
    static auto service = std::make_unique<GamesService>();
    return service;
}
