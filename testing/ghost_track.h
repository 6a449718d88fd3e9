// What the tutorial's ghosts show in one round of their clip, to be held against what the parts then do.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/game/clip.h"
#include "engine/base/maths.h"

class GameController;

class GhostTrack {
public:
    // Watch the running clip from its begin to its end. The game stands still meanwhile. Who wants to see
    // more of it may look at each picture.
    explicit GhostTrack(
        GameController& game, const std::function<void()>& look = [] {});

    struct Pose {
        Vec3 place{0};
        Quat turn = kNoRotation;
    };
    // The part that is led first, and where its ghost is seen until another one is led. Without a part when
    // nothing moves.
    struct Way {
        DetailController* part = nullptr;
        std::vector<Pose> poses;
    };
    Way firstWay() const;

    // After the clip has been done, and all has come to rest: which ghost has led astray. Empty when all have
    // ended where their parts are now, and have gone there but once for each time that the clip asks for it.
    std::string mistakes(const TutorClip& clip) const;

private:
    using Picture = std::map<DetailController*, Pose>;  // as each part is seen, by its ghost if it has one

    static Picture take(GameController& game);
    DetailController* ledIn(size_t picture) const;
    std::string mistakeOf(DetailController& part, int mostArrivals) const;

    std::vector<Picture> pictures;
};
