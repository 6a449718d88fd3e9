// How fast it is: ./play is not timed by any test, this program tells. Needs no display.
//
//   build/play/bench pkm ak74m    those weapons; without a word, the lightest and the heaviest
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <chrono>
#include <cmath>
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

// Processor time and time by the clock, of all that was done while it ran.
class Stopwatch {
public:
    template <class Work>
    void time(Work work) {
        const std::clock_t before = std::clock();
        const auto begin = std::chrono::steady_clock::now();
        work();
        glFinish();
        seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
        processor += static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
        ++times;
    }
    void tell(benchmark::State& state, const std::string& what) const {
        // Where there is no graphics card, all processors draw.
        state.counters[what + ", processor ms"] = 1e3 * processor / times;
        state.counters[what + ", a second"] = times / seconds;
    }

private:
    double seconds = 0;
    double processor = 0;
    int times = 0;
};

// By turns, so that all suffer alike from what else the machine does: whole pictures, and what the window
// shows while the trigger moves, and while the camera does.
void pictures(benchmark::State& state, const std::string& weapon) {
    static Window window({.title = "Armourer", .isUnseen = true});
    struct Way {
        const char* what;
        Renderer renderer = {};
        Stopwatch watch = {};
    } whole{"whole"}, ofPart{"a part moves"}, ofCamera{"the camera moves"};
    SceneView view;
    window.pollEvents();
    const int width = static_cast<int>(input().screen.x);
    const int height = static_cast<int>(input().screen.y);
    MainMenuState::gameStartMode = GameStartMode::firing;
    const auto scene = load(weapon);
    for (int i = 0; i < 60; ++i)
        scene->step();
    Object& trigger = *scene->find("trigger");
    const Quat atRest = trigger.localRotation();
    int count = 0;
    const auto drawAll = [&](bool isTimed) {
        ++count;
        const float swing = std::sin(0.2f * static_cast<float>(count));
        trigger.setLocalRotation(atRest * aroundAxis(kUp, 5 * swing));
        Frame frame = view.look(*scene);
        const auto draw = [&](Way& way, auto how) {
            if (isTimed) return way.watch.time([&] { how(way.renderer); });
            how(way.renderer);
        };
        draw(whole, [&](Renderer& with) { with.draw(frame, width, height); });
        draw(ofPart, [&](Renderer& with) { with.update(frame, width, height); });
        frame.eye.position.x += 0.2f * swing;
        draw(ofCamera, [&](Renderer& with) { with.update(frame, width, height); });
    };
    for (int i = 0; i < 20; ++i)  // until it is known what is hidden, and all is drawn finely
        drawAll(false);
    for (auto _ : state)
        drawAll(true);
    for (const Way* way : {&whole, &ofPart, &ofCamera})
        way->watch.tell(state, way->what);
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);) {
        if (line.starts_with("VmRSS")) state.counters["MB"] = std::stod(line.substr(6)) / 1024;
    }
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
        add("pictures", pictures)->Unit(benchmark::kMillisecond)->UseRealTime();
    }
    benchmark::RunSpecifiedBenchmarks();
}
