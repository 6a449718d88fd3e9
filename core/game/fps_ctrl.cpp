#include "core/game/fps_ctrl.h"

#include <algorithm>

#include "catalogue/prefs_controller.h"

COMPONENT(FPSCtrl);

namespace {

constexpr float kMostChange = 4;  // in a second
constexpr int kHighestShown = 60;

}  // namespace

void FPSCtrl::addFrame(float frameTime) {
    if (frameTime > 0) FPS = moveTowards(FPS, 1 / frameTime, frameTime * kMostChange);
}

void FPSCtrl::sceneStart() {
    textFPS = object->get<Text>();
    textFPS->enabled = PrefsController::showFPS;
    lastFrame = std::chrono::steady_clock::now();
}

void FPSCtrl::frameUpdate() {
    if (!PrefsController::showFPS) return;
    const auto now = std::chrono::steady_clock::now();
    addFrame(std::chrono::duration<float>(now - lastFrame).count());
    lastFrame = now;
}

void FPSCtrl::physicsUpdate() {
    if (!PrefsController::showFPS) return;
    textFPS->text = std::to_string(std::min(static_cast<int>(FPS) + 1, kHighestShown));
}
