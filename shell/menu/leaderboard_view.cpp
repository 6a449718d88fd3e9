#include "shell/menu/leaderboard_view.h"

#include <algorithm>
#include <utility>

#include "catalogue/i18n_controller.h"
#include "catalogue/prefs_controller.h"
#include "engine/base/text.h"
#include "engine/scene/scene.h"

COMPONENT(LeaderboardRow);
COMPONENT(LeaderboardView);

namespace {

constexpr int kMostShown = 10;
// Entries of the string table.
constexpr size_t kAssembling = 8, kDisassembling = 9, kBoth = 10, kOverall = 41;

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

}  // namespace

LeaderboardView::LeaderboardView() {
    offer("CloseLeaderboard", &LeaderboardView::CloseLeaderboard);
}

LeaderboardView::~LeaderboardView() {
    gamesService()->presenter = {};
}

void LeaderboardView::sceneStart() {
    objLeaderboard->setActive(false);
    Object* pattern = leaderboardRow->object;
    for (int i = 0; i < kMostShown; ++i)
        rows.push_back(object->scene().copy(*pattern, pattern->parent())->get<LeaderboardRow>());
    pattern->setActive(false);
    gamesService()->presenter = [this](const std::string& leaderboard, const std::vector<Score>& scores,
                                       std::function<void()> whenClosed) {
        closed = std::move(whenClosed);
        show(leaderboard, scores);
    };
}

void LeaderboardView::show(const std::string& leaderboard, const std::vector<Score>& scores) {
    const bool isPoints = leaderboard == PrefsController::GooglePlayAchieveIds.OverallPointsId;
    txtLeaderboard->text = titleOf(leaderboard);
    txtNoResults->setActive(scores.empty());
    for (size_t i = 0; i < rows.size(); ++i) {
        rows[i]->object->setActive(i < scores.size());
        if (i >= scores.size()) continue;
        const int64_t value = scores[i].value;
        rows[i]->txtRank->text = std::to_string(i + 1) + ".";
        rows[i]->txtPlayer->text = scores[i].player;
        rows[i]->txtScore->text =
            isPoints ? std::to_string(value) + i18nController::achievePlusPoints
                     : toText(static_cast<float>(value) / 1000) + i18nController::achievePlusSeconds;
    }
    objLeaderboard->setActive(true);
}

void LeaderboardView::CloseLeaderboard() {
    objLeaderboard->setActive(false);
    if (const auto tell = std::exchange(closed, {})) tell();
}
