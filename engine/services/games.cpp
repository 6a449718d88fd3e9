#include "engine/services/games.h"

#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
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

// Others write into the folder too: nobody has to wait for a file of theirs, or to find room for it.
std::optional<std::string> readSharedFile(const fs::path& file) {
    return readFile(file, kLongestSharedJson + 1);
}

// ... and what can't be understood counts as not there.
Json readObject(const std::string& text) {
    Json object = parseSharedJson<Json>(text);
    return object.is_object() ? object : Json::object();
}

// A whole number from 1 on: no game gives another one.
std::optional<int64_t> findNumber(const Json& object, const std::string& name) {
    const auto found = object.find(name);
    if (found == object.end() || !found->is_number_integer()) return std::nullopt;
    const bool isTooLarge = found->is_number_unsigned() && found->get<uint64_t>() > INT64_MAX;
    return isTooLarge || found->get<int64_t>() < 1 ? std::nullopt : std::optional(found->get<int64_t>());
}

// A player may be called as no file can be, or as one that lies elsewhere: "AC/DC", "..". What a name can't
// hold there is written as %2F.
constexpr const char* kHexDigits = "0123456789ABCDEF";
bool isEscape(std::string_view text, size_t at) {
    const auto isDigit = [&](size_t i) {
        return i < text.size() && std::strchr(kHexDigits, text[i]) && text[i];
    };
    return text[at] == '%' && isDigit(at + 1) && isDigit(at + 2);
}
std::string toFileName(std::string_view player) {
    const bool isFolderItself = player == "." || player == "..";
    std::string name;
    for (size_t i = 0; i < player.size(); ++i) {
        const auto c = static_cast<unsigned char>(player[i]);
        const bool isPlain = c >= ' ' && c != '/' && !isFolderItself && !isEscape(player, i);
        if (isPlain)
            name += player[i];
        else
            name += {'%', kHexDigits[c / 16], kHexDigits[c % 16]};
    }
    return name;
}
std::string toPlayer(std::string_view fileName) {
    std::string player;
    for (size_t i = 0; i < fileName.size(); ++i) {
        const bool isWritten = isEscape(fileName, i);
        player += isWritten
                      ? static_cast<char>(std::stoi(std::string(fileName.substr(i + 1, 2)), nullptr, 16))
                      : fileName[i];
        if (isWritten) i += 2;
    }
    return player;
}

// With `most`, more is better, and what is above that nobody has: a version of the program that allowed for
// more may have left it there. False when it couldn't be kept.
bool keepBest(const fs::path& file, const std::string& name, int64_t value, std::optional<int64_t> most) {
    const FolderLock others(file.parent_path());
    if (!others.isOurs()) return false;
    std::error_code unknown;
    const auto text = readSharedFile(file);
    if (!text && fs::exists(file, unknown)) return false;
    const Json there = parseSharedJson<Json>(text.value_or(""));
    // Else all that it held would be lost.
    if (text && !text->empty() && !there.is_object() && !setAside(file)) return false;
    Json all = there.is_object() ? there : Json::object();
    const auto kept = findNumber(all, name);
    if (most) value = std::min(value, *most);
    if (kept && (most ? *kept >= value && *kept <= *most : *kept <= value)) return true;
    all[name] = value;
    return replaceFile(file, all.dump(1));
}

// The first line of a saved game's file tells about it, the rest is the game. Nothing when it can't be read.
std::optional<SavedGame> loadGame(const fs::path& file, const std::string& name) {
    std::error_code unknown;
    if (!fs::exists(file, unknown) && !unknown) return SavedGame{name, 0, ""};
    const auto text = readSharedFile(file);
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

void GamesService::activate(std::map<std::string, int64_t> mostPoints) {
    most = std::move(mostPoints);
}

fs::path GamesService::ownFolder() const {
    return folder / toFileName(player);
}

void GamesService::signIn(Done done) {
    std::error_code failed;
    fs::create_directories(ownFolder(), failed);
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
    const auto board = most.find(leaderboard);
    const bool success = signedIn && !leaderboard.empty() &&
                         keepBest(ownFolder() / kScores, leaderboard, score,
                                  board == most.end() ? std::nullopt : std::optional(board->second));
    answer(done, success);
}

void GamesService::reportProgress(const std::string& achievement, double percent, Done done) {
    const bool success =
        signedIn && keepBest(ownFolder() / kAchievements, achievement, static_cast<int64_t>(percent), 100);
    answer(done, success);
}

void GamesService::showLeaderboard(const std::string& leaderboard, std::function<void()> closed) {
    const auto closedLater = [closed] { answerLater(closed); };
    if (!presenter) return closedLater();
    std::vector<Score> scores;
    std::error_code failed;
    const auto board = most.find(leaderboard);
    const bool isPoints = board != most.end();
    for (const auto& entry : fs::directory_iterator(folder, failed)) {
        const Json all = readObject(readSharedFile(entry.path() / kScores).value_or(""));
        const auto value = findNumber(all, leaderboard);
        if (value && !(isPoints && *value > board->second))
            scores.push_back({toPlayer(entry.path().filename().string()), *value});
    }
    std::sort(scores.begin(), scores.end(), [isPoints](const Score& a, const Score& b) {
        if (a.value == b.value) return a.player < b.player;
        return isPoints ? a.value > b.value : a.value < b.value;
    });
    presenter(leaderboard, scores, closedLater);
}

void GamesService::openSavedGame(const std::string& name, Opened opened) {
    // Read as late as can be: others may be writing it. They wait while `opened` adds to it.
    answerLater([opened, name, file = ownFolder() / name, mayOpen = signedIn] {
        const FolderLock others(file.parent_path());
        const auto game = mayOpen ? loadGame(file, name) : std::nullopt;
        opened(game.has_value(), game.value_or(SavedGame{}));
    });
}

void GamesService::readSavedGame(const SavedGame& game, Read read) {
    answerLater([read, bytes = game.bytes] { read(true, bytes); });
}

bool GamesService::setAsideSavedGame(const SavedGame& game) {
    const fs::path file = ownFolder() / game.name;
    const auto present = loadGame(file, game.name);
    return present && (present->bytes != game.bytes || setAside(file));
}

void GamesService::commitSavedGame(const SavedGame& game, int64_t playedSeconds,
                                   const std::string& description, const std::string& bytes, Done done) {
    const fs::path file = ownFolder() / game.name;
    const auto present = signedIn ? loadGame(file, game.name) : std::nullopt;
    bool success = present.has_value();
    if (success && (present->bytes == game.bytes || present->playedSeconds <= playedSeconds)) {
        const Json about = {{"playedSeconds", playedSeconds}, {"description", description}};
        success = replaceFile(file, about.dump() + "\n" + bytes);
    }
    answer(done, success);
}

std::unique_ptr<GamesService>& gamesService() {
    static auto service = std::make_unique<GamesService>();
    return service;
}
