// Watches a weapon's mechanism as it works, and picks the moments that tell most of it: as many as fit on a
// sheet.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/scene/scene.h"

class Moments {
public:
    explicit Moments(const Scene& itsScene) : scene(itsScene), frame(*scene.find("frame")) {}

    // After each step of the game.
    void watch();

    // By the number of the step, counted from 0: what is to be said of it. They are those at which a
    // cartridge goes on and a shot is fired, and between them so many that about the same happens from each
    // to the next: a sear's whole way counts as much as a slide's.
    std::map<size_t, std::string> choose(size_t count) const;
    // What is to be seen in all of them, along the frame's axes: a cartridge's way, and what leads from the
    // trigger to the blow.
    Box works() const;

private:
    struct Pose {
        Vec3 place{0};  // millimetres
        Quat turn{1, 0, 0, 0};
    };
    struct Step {
        std::map<const Object*, Pose> parts;  // those on the weapon
        std::string cartridge;
        int shots = 0;
    };
    static float way(const Pose& from, const Pose& to);
    // How far parts have gone between two steps, as shares of their whole ways.
    std::map<const Object*, float> moved(const Step& from, const Step& to) const;
    std::string describe(size_t before, size_t now) const;

    const Scene& scene;
    const Object& frame;
    std::vector<Step> steps;
    std::map<const Object*, Pose> firstPoses;
    std::map<const Object*, float> wholeWays;
    Box cartridgesWay;  // along the frame's axes
};
