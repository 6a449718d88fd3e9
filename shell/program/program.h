// The running program: a window in which one scene follows the other.
#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "engine/platform/window.h"
#include "engine/scene/view.h"
#include "engine/ui/widgets.h"

class Program {
public:
    // Throws std::runtime_error when there is no display, and with all mistakes of a scene that has some.
    explicit Program(const std::string& firstScene);
    ~Program();

    // Take in what the user did, let the scene go on to the present moment, and show it. False once the
    // window was closed.
    bool goOn();

    Scene& scene() { return *running; }

private:
    using Clock = std::chrono::steady_clock;

    void open(const std::string& name);
    void step();
    void draw();

    Window window;
    Renderer renderer;
    Widgets widgets;
    SceneView view;
    std::unique_ptr<Scene> running;
    Clock::time_point reached = Clock::now();  // by the scene's steps
    bool hasBegun = false;                     // the scene: before its first step there is nothing to show
    bool hadFocus = true;
    bool filledScreen = false;
    int samples = 0;
    int syncInterval = 0;
};
