#include "shell/menu/leaderboard_view.h"

#include <algorithm>
#include <utility>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "engine/base/text.h"

COMPONENT(LeaderboardView);

namespace {

constexpr size_t kMostShown = 10;
// Entries of the string table.
constexpr size_t kAssembling = 8, kDisassembling = 9, kBoth = 10, kOverall = 41, kNoResults = 101;

std::string titleOf(const std::string& leaderboard) {
    const PrefsController::ScoreIDs& ids = PrefsController::GetCurrWeaponPrefs().GooglePlayIDs;
    const std::pair<const std::string&, size_t> modes[] = {
        {ids.assemblingID, kAssembling}, {ids.disassemblingID, kDisassembling}, {ids.dis_assID, kBoth}};
    for (const auto& [id, entry] : modes) {
        if (id != leaderboard) continue;
        std::string mode = i18nController::i18nStrArray[entry];
        std::ranges::replace(mode, '\n', ' ');
        return i18nController::GetWeaponPrefs(PrefsController::currentWeapon, 0) + "\n" + mode;
    }
    return i18nController::i18nStrArray[kOverall];
}

}  // namespace

LeaderboardView::LeaderboardView() {
    offer("CloseLeaderboard", &LeaderboardView::CloseLeaderboard);
}

LeaderboardView::~LeaderboardView() {
    gamesService()->presenter = {};
}

void LeaderboardView::sceneStart() {
    objLeaderboard->setActive(false);
    gamesService()->presenter = [this](const std::string& leaderboard, const std::vector<Score>& scores,
                                       std::function<void()> whenClosed) {
        closed = std::move(whenClosed);
        show(leaderboard, scores);
    };
}

void LeaderboardView::show(const std::string& leaderboard, const std::vector<Score>& scores) {
    const bool isPoints = leaderboard == PrefsController::GooglePlayAchieveIds.OverallPointsId;
    txtLeaderboard->text = titleOf(leaderboard);
    txtPlayers->text = scores.empty() ? i18nController::i18nStrArray[kNoResults] : "";
    txtScores->text = "";
    for (size_t i = 0; i < std::min(scores.size(), kMostShown); ++i) {
        const auto value = static_cast<float>(scores[i].value);
        txtPlayers->text += std::to_string(i + 1) + ".  " + scores[i].player + "\n";
        txtScores->text += isPoints
                               ? std::to_string(scores[i].value) + i18nController::achievePlusPoints + "\n"
                               : toText(value / 1000) + i18nController::achievePlusSeconds + "\n";
    }
    objLeaderboard->setActive(true);
}

void LeaderboardView::CloseLeaderboard() {
    objLeaderboard->setActive(false);
    if (const auto tell = std::exchange(closed, {})) tell();
}
