#include "engine/services/games.h"

#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "engine/base/files.h"
#include "engine/base/settings.h"
#include "engine/services/answers.h"
#include "engine/services/shared_json.h"

namespace fs = std::filesystem;
using Json = nlohmann::json;

namespace {

constexpr const char* kScores = "scores.json";
constexpr const char* kAchievements = "achievements.json";

fs::path chooseFolder() {
    const std::string folder = setting("gamesServiceFolder");
    return folder.empty() ? userFolder() / "games" : fs::path(folder);
}

std::string choosePlayer() {
    const std::string name = setting("playerName");
    if (!name.empty()) return name;
    const passwd* account = ::getpwuid(::getuid());
    return account ? account->pw_name : "player";
}

// Others who read the file find the old text or the new one, never half of it.
bool replaceFile(const fs::path& file, const std::string& text) {
    const fs::path fresh = file.string() + ".new" + std::to_string(::getpid());
    std::ofstream out(fresh, std::ios::binary);
    out << text;
    out.close();
    std::error_code failed;
    if (out) fs::rename(fresh, file, failed);
    const bool replaced = out && !failed;
    if (!replaced) fs::remove(fresh, failed);
    return replaced;
}

// Others write into the folder too: what can't be understood counts as not there.
Json readObject(const std::string& text) {
    Json object = parseSharedJson<Json>(text);
    return object.is_object() ? object : Json::object();
}

std::optional<int64_t> findNumber(const Json& object, const std::string& name) {
    const auto found = object.find(name);
    if (found == object.end() || !found->is_number()) return std::nullopt;
    return found->get<int64_t>();
}

bool keepBest(const fs::path& file, const std::string& name, int64_t value, bool moreIsBetter) {
    std::error_code unknown;
    const auto text = readFile(file);
    if (!text && fs::exists(file, unknown)) return false;
    const Json there = parseSharedJson<Json>(text.value_or(""));
    // Else all that it held would be lost.
    if (text && !text->empty() && !there.is_object() && !setAside(file)) return false;
    Json all = there.is_object() ? there : Json::object();
    const auto kept = findNumber(all, name);
    if (kept && (moreIsBetter ? *kept >= value : *kept <= value)) return true;
    all[name] = value;
    return replaceFile(file, all.dump(1));
}

// The first line of a saved game's file tells about it, the rest is the game. Nothing when it can't be read.
std::optional<SavedGame> loadGame(const fs::path& file, const std::string& name) {
    std::error_code unknown;
    if (!fs::exists(file, unknown) && !unknown) return SavedGame{name, 0, ""};
    const auto text = readFile(file);
    if (!text) return std::nullopt;
    const size_t start = text->find('\n') + 1;
    const Json about = readObject(text->substr(0, start));
    return SavedGame{name, findNumber(about, "playedSeconds").value_or(0), text->substr(start)};
}

void answer(const GamesService::Done& done, bool success) {
    if (done) answerLater([done, success] { done(success); });
}

}  // namespace

GamesService::GamesService() : GamesService(chooseFolder(), choosePlayer()) {}

GamesService::GamesService(fs::path sharedFolder, std::string playerName)
    : folder(std::move(sharedFolder)), player(std::move(playerName)) {}

void GamesService::activate(std::vector<std::string> moreIsBetter) {
    boardsOfPoints = std::move(moreIsBetter);
}

void GamesService::signIn(Done done) {
    std::error_code failed;
    fs::create_directories(folder / player, failed);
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
    const bool success = signedIn && !leaderboard.empty() &&
                         keepBest(folder / player / kScores, leaderboard, score, hasPoints(leaderboard));
    answer(done, success);
}

void GamesService::reportProgress(const std::string& achievement, double percent, Done done) {
    const bool success = signedIn && keepBest(folder / player / kAchievements, achievement,
                                              static_cast<int64_t>(percent), true);
    answer(done, success);
}

void GamesService::showLeaderboard(const std::string& leaderboard, std::function<void()> closed) {
    const auto closedLater = [closed] { answerLater(closed); };
    if (!presenter) return closedLater();
    std::vector<Score> scores;
    std::error_code failed;
    for (const auto& entry : fs::directory_iterator(folder, failed)) {
        const Json all = readObject(readFile(entry.path() / kScores).value_or(""));
        if (const auto value = findNumber(all, leaderboard))
            scores.push_back({entry.path().filename().string(), *value});
    }
    std::sort(scores.begin(), scores.end(),
              [points = hasPoints(leaderboard)](const Score& a, const Score& b) {
                  if (a.value == b.value) return a.player < b.player;
                  return points ? a.value > b.value : a.value < b.value;
              });
    presenter(leaderboard, scores, closedLater);
}

void GamesService::openSavedGame(const std::string& name, Opened opened) {
    // Read as late as can be: others may be writing it.
    answerLater([opened, name, file = folder / player / name, mayOpen = signedIn] {
        const auto game = mayOpen ? loadGame(file, name) : std::nullopt;
        opened(game.has_value(), game.value_or(SavedGame{}));
    });
}

void GamesService::readSavedGame(const SavedGame& game, Read read) {
    answerLater([read, bytes = game.bytes] { read(true, bytes); });
}

bool GamesService::setAsideSavedGame(const SavedGame& game) {
    const fs::path file = folder / player / game.name;
    const auto present = loadGame(file, game.name);
    return present && (present->bytes != game.bytes || setAside(file));
}

void GamesService::commitSavedGame(const SavedGame& game, int64_t playedSeconds,
                                   const std::string& description, const std::string& bytes, Done done) {
    const fs::path file = folder / player / game.name;
    const auto present = signedIn ? loadGame(file, game.name) : std::nullopt;
    bool success = present.has_value();
    if (success && (present->bytes == game.bytes || present->playedSeconds <= playedSeconds)) {
        const Json about = {{"playedSeconds", playedSeconds}, {"description", description}};
        success = replaceFile(file, about.dump() + "\n" + bytes);
    }
    answer(done, success);
}

bool GamesService::hasPoints(const std::string& leaderboard) const {
    return std::find(boardsOfPoints.begin(), boardsOfPoints.end(), leaderboard) != boardsOfPoints.end();
}

std::unique_ptr<GamesService>& gamesService() {
    static auto service = std::make_unique<GamesService>();
    return service;
}
