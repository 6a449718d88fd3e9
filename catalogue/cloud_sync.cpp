// Keeps the results of this device and the saved game "synced_results" the same. One pass: look whether the
// saved game can be read, then open it for writing, add the own results to what is there by now, write it,
// and take over what it holds.
#include <ctime>
#include <utility>

#include "catalogue/i18n_controller.h"
#include "catalogue/score_sync_ctrl.h"
#include "catalogue/synced_results.h"
#include "engine/services/games.h"

namespace {

constexpr const char* SAVED_DATA_FILENAME = "synced_results";

bool isPassRunning = false;
bool isNextPassWanted = false;
SyncedResults jsonObj_cloud;
SyncedResults jsonObj_local;  // with what was read first

void endPass(const std::string& status) {
    ScoreSyncCtrl::syncStatus = status;
    isPassRunning = false;
    if (std::exchange(isNextPassWanted, false)) ScoreSyncCtrl::TrySyncGame();
}

void OnSavedGameWritten(bool success) {
    if (!success) return endPass("on save: " + i18nController::syncStatusError);
    takeResults(jsonObj_cloud);
    ScoreSyncCtrl::syncComplete = true;
    endPass(i18nController::syncStatusComplete);
}

std::string localTime() {
    const std::time_t now = std::time(nullptr);
    char text[64] = "";
    std::strftime(text, sizeof text, "%c", std::localtime(&now));
    return text;
}

void OnSavedGameOpenedForSave(bool success, const SavedGame& game) {
    if (!success) return endPass(i18nController::syncStatusError + "save status not Success");
    // Another device may have written since the saved game was read.
    const std::optional<SyncedResults> saved = readResults(game.bytes);
    if (!saved && !game.bytes.empty() && !gamesService()->setAsideSavedGame(game))
        return endPass(i18nController::syncStatusError);
    jsonObj_cloud = saved.value_or(SyncedResults::object());
    addResults(jsonObj_cloud, jsonObj_local);
    addResults(jsonObj_cloud, ownResults());  // there may be better ones since
    ScoreSyncCtrl::syncStatus = i18nController::syncStatusSaving;
    gamesService()->commitSavedGame(game, 0, "Saved game at " + localTime(), jsonObj_cloud.dump(),
                                    OnSavedGameWritten);
}

void OnSavedGameDataSync(bool success, const std::optional<std::string>& bytes) {
    if (!success) return endPass(i18nController::syncStatusError + " load status not Success");
    if (!bytes) return endPass(i18nController::syncStatusError + " load data == null");
    const std::optional<SyncedResults> saved = readResults(*bytes);
    jsonObj_local = ownResults();
    if (saved) addResults(jsonObj_local, *saved);
    ScoreSyncCtrl::syncStatus = saved ? i18nController::syncStatusLoading : i18nController::syncStatusError;
    gamesService()->openSavedGame(SAVED_DATA_FILENAME, OnSavedGameOpenedForSave);
}

void OnSavedGameOpenedForSync(bool success, const SavedGame& game) {
    if (!success) return endPass(i18nController::syncStatusError + ": open for load failed");
    gamesService()->readSavedGame(game, OnSavedGameDataSync);
}

}  // namespace

void ScoreSyncCtrl::TrySyncGame() {
    if (!gamesService()->isSignedIn()) return;
    if (isPassRunning) {
        isNextPassWanted = true;
        return;
    }
    isPassRunning = true;
    gamesService()->openSavedGame(SAVED_DATA_FILENAME, OnSavedGameOpenedForSync);
    syncStatus = "...";
}
