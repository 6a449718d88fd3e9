/*
 * Stands in for the phone's system by looking up a setting at each question, so settings that are
 * read anew count from the next call. The only thing it remembers is whether a permission has been
 * requested.
 */
#include "engine/services/phone.h"

#include "engine/base/settings.h"
#include "engine/services/answers.h"

namespace fs = std::filesystem;

void PhoneBridge::moveTaskToBack() {
    if (minimise) minimise();
}

bool PhoneBridge::isPermissionGranted(const std::string& permission) const {
    const std::string answer = setting("storagePermission");
    return permission == "android.permission.READ_EXTERNAL_STORAGE" &&
           (answer == "granted" || (answer == "ask" && asked));
}

void PhoneBridge::requestPermission(const std::string& permission, std::function<void()> granted,
                                    std::function<void()> denied) {
    // Has to be set before the check below, or "ask" would deny the very request that should grant
    // it.
    asked = true;
    answerLater(isPermissionGranted(permission) ? std::move(granted) : std::move(denied));
}

bool PhoneBridge::hasExpansionLocator() const {
    return isSettingOn("expansionLocator");
}

std::optional<fs::path> PhoneBridge::expansionFolder() const {
    const fs::path folder = setting("expansionFolder");
    std::error_code unreachable;
    // A folder that is missing or can't be reached gives nothing instead of an exception.
    return fs::is_directory(folder, unreachable) ? std::optional(folder) : std::nullopt;
}

std::optional<fs::path> PhoneBridge::mainExpansionFile() const {
    const auto folder = expansionFolder();
    if (!folder) return std::nullopt;
    // With a package `a.b` this finds `main.7.a.b.obb`; what stands between the two ends isn't
    // checked. Of several the first in the folder's own order is taken.
    const std::string end = "." + setting("packageId") + ".obb";
    std::error_code unreadable;
    for (const auto& entry : fs::directory_iterator(*folder, unreadable)) {
        const std::string name = entry.path().filename().string();
        if (name.starts_with("main.") && name.ends_with(end)) return entry.path();
    }
    return std::nullopt;
}

std::unique_ptr<PhoneBridge>& phoneBridge() {
    static auto bridge = std::make_unique<PhoneBridge>();
    return bridge;
}
