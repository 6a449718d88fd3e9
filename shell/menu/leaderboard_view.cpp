/*
 * Hands the games service a presenter that fills and opens the panel with a title and the first
 * score of the list. The service's callback for the closing is kept until CloseLeaderboard, which
 * the panel's button can reach by name, hides the panel and calls it.
 */
#include "shell/menu/leaderboard_view.h"

#include <algorithm>
#include <utility>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "engine/base/text.h"
#include "engine/scene/scene.h"

COMPONENT(LeaderboardView);

namespace {

// Entries of the string table.
constexpr size_t kAssembling = 8, kDisassembling = 9, kBoth = 10, kOverall = 41, kNoResults = 14;

// An id that belongs to none of the current weapon's three modes gets the title of the overall
// points. Line breaks within the mode's name become spaces, as the title has its own break after
// the weapon.
std::string titleOf(const std::string& leaderboard) {
    const PrefsController::ScoreIDs& ids = PrefsController::GetCurrWeaponPrefs().GooglePlayIDs;
    const std::pair<const std::string&, size_t> modes[] = {
        {ids.assemblingID, kAssembling}, {ids.disassemblingID, kDisassembling}, {ids.dis_assID, kBoth}};
    for (const auto& [id, entry] : modes) {
        if (id != leaderboard) continue;
        std::string mode = i18nController::GetEntry(entry);
        std::ranges::replace(mode, '\n', ' ');
        return i18nController::GetWeaponPrefs(PrefsController::currentWeapon, 0) + "\n" + mode;
    }
    return i18nController::GetEntry(kOverall);
}

std::string asText(const std::string& leaderboard, const Score& score) {
    if (leaderboard == PrefsController::GooglePlayAchieveIds.OverallPointsId)
        return std::to_string(score.value) + i18nController::achievePlusPoints;
    // Times come in thousandths of a second: 12500 is shown as 12.5.
    return toText(static_cast<float>(score.value) / 1000) + i18nController::achievePlusSeconds;
}

}  // namespace

LeaderboardView::LeaderboardView() {
    offer("CloseLeaderboard", &LeaderboardView::CloseLeaderboard);
}

LeaderboardView::~LeaderboardView() {
    // The presenter holds this object's address, and the service may outlive the scene.
    gamesService()->presenter = {};
}

void LeaderboardView::sceneStart() {
    gamesService()->presenter = [this](const std::string& leaderboard, const std::vector<Score>& scores,
                                       std::function<void()> whenClosed) {
        closed = std::move(whenClosed);
        txtLeaderboard->text = titleOf(leaderboard);
        txtScore->text =
            scores.empty() ? i18nController::GetEntry(kNoResults) : asText(leaderboard, scores.front());
        objLeaderboard->setActive(true);
    };
}

void LeaderboardView::CloseLeaderboard() {
    objLeaderboard->setActive(false);
    // Emptied before the call, so a second closing tells nobody, and the callback may open another
    // leaderboard without its own callback being lost.
    if (const auto tell = std::exchange(closed, {})) tell();
}
