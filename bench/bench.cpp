// How fast it is: ./play is not timed by any test, this program tells. Needs a display; Xvfb serves.
#include <benchmark/benchmark.h>

#include <fstream>

#include "catalogue/game_start.h"
#include "core/game/game_controller.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "engine/scene/view.h"
#include "engine/ui/widgets.h"

namespace {

std::unique_ptr<Scene> load() {
    Report report;
    return loadScene(sceneFile("pm_game"), report);
}

void loadingAScene(benchmark::State& state) {
    load();  // the first time also draws the shapes
    for (auto _ : state)
        benchmark::DoNotOptimize(load());
}
BENCHMARK(loadingAScene)->Unit(benchmark::kMillisecond);

void oneStepOfTheGame(benchmark::State& state) {
    MainMenuState::gameStartMode = static_cast<GameStartMode>(state.range(0));
    const auto scene = load();
    for (int i = 0; i < 120; ++i)
        scene->step();
    for (auto _ : state)
        scene->step();
}
BENCHMARK(oneStepOfTheGame)
    ->Arg(static_cast<int>(GameStartMode::firing))
    ->Arg(static_cast<int>(GameStartMode::attaching))
    ->Unit(benchmark::kMicrosecond);

void oneFrameInTheWindow(benchmark::State& state) {
    Window window({"Armourer"});
    Renderer renderer;
    Widgets widgets([&](const Image* image) { renderer.release(image); });
    SceneView view;
    window.pollEvents();
    const auto scene = load();
    for (auto _ : state) {
        scene->step();
        Frame frame = view.look(*scene);
        frame.sheets = widgets.show(*scene);
        renderer.draw(frame, static_cast<int>(input().screen.x), static_cast<int>(input().screen.y));
        window.present();
    }
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);) {
        if (line.starts_with("VmRSS")) state.counters["MB"] = std::stod(line.substr(6)) / 1024;
    }
    state.counters["per second"] =
        benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
}
BENCHMARK(oneFrameInTheWindow)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace

BENCHMARK_MAIN();
