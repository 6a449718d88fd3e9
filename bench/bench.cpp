// How fast it is: ./play is not timed by any test, this program tells. Needs no display.
//
//   build/play/bench pkm ak74m    those weapons; without a word, the lightest and the heaviest
#include <benchmark/benchmark.h>

#include <ctime>
#include <fstream>
#include <string>
#include <utility>
#include <vector>

#include "catalogue/game_start.h"
#include "core/game/game_controller.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "engine/scene/view.h"
#include "engine/ui/widgets.h"

namespace {

std::unique_ptr<Scene> load(const std::string& weapon) {
    Report report;
    return loadScene(sceneFile(weapon + "_game"), report);
}

void loadingAScene(benchmark::State& state, const std::string& weapon) {
    load(weapon);  // the first time also draws the shapes
    for (auto _ : state)
        benchmark::DoNotOptimize(load(weapon));
}

void oneStepOfTheGame(benchmark::State& state, const std::string& weapon, GameStartMode mode) {
    MainMenuState::gameStartMode = mode;
    const auto scene = load(weapon);
    for (int i = 0; i < 600; ++i)  // until all lies still
        scene->step();
    for (auto _ : state)
        scene->step();
}

void onePicture(benchmark::State& state, const std::string& weapon) {
    static Window window({.title = "Armourer", .isUnseen = true});
    Renderer renderer;
    Widgets widgets([&](const Image* image) { renderer.release(image); });
    SceneView view;
    window.pollEvents();
    MainMenuState::gameStartMode = GameStartMode::firing;
    const auto scene = load(weapon);
    const std::clock_t before = std::clock();
    for (auto _ : state) {
        scene->step();
        Frame frame = view.look(*scene);
        frame.sheets = widgets.show(*scene);
        renderer.draw(frame, static_cast<int>(input().screen.x), static_cast<int>(input().screen.y));
        window.present();
    }
    // Where there is no graphics card, all processors draw.
    state.counters["processor ms"] = 1e3 * static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC /
                                     static_cast<double>(state.iterations());
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);) {
        if (line.starts_with("VmRSS")) state.counters["MB"] = std::stod(line.substr(6)) / 1024;
    }
    state.counters["per second"] =
        benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
}

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    std::vector<std::string> weapons(argv + 1, argv + argc);
    if (weapons.empty()) weapons = {"pm", "bar1918a2"};
    for (const std::string& weapon : weapons) {
        const auto add = [&](const char* what, auto... how) {
            return benchmark::RegisterBenchmark((weapon + ", " + what).c_str(), how..., weapon);
        };
        add("loading its scene", loadingAScene)->Unit(benchmark::kMillisecond);
        for (const auto& [what, mode] : {std::pair{"a step, assembled", GameStartMode::firing},
                                         std::pair{"a step, in parts", GameStartMode::attaching}}) {
            benchmark::RegisterBenchmark((weapon + ", " + what).c_str(), oneStepOfTheGame, weapon, mode)
                ->Unit(benchmark::kMicrosecond);
        }
        add("a picture", onePicture)->Unit(benchmark::kMillisecond)->UseRealTime();
    }
    benchmark::RunSpecifiedBenchmarks();
}
