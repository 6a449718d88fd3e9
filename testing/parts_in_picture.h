// Where the parts of a weapon are seen, and what a press takes there.
#pragma once

#include <algorithm>
#include <numeric>
#include <optional>
#include <vector>

#include "core/game/game_controller.h"
#include "core/input/multi_touch_controller.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

class PartsInPicture {
public:
    explicit PartsInPicture(Scene& scene)
        : game(*scene.findOne<GameController>()), eye(*scene.findOne<Camera>()), sight(scene.sight()) {}

    // The part that is drawn there; null beside all.
    const DetailController* seenAt(Vec2 point) const {
        const std::vector<Sight::Seen> seen = sight.along(eye.rayThrough(point));
        const Object* thing = seen.empty() ? nullptr : seen.back().object;
        while (thing && !thing->get<DetailController>())
            thing = thing->parent();
        return thing ? thing->get<DetailController>() : nullptr;
    }
    // Points of a grid over the part at which it is seen.
    std::vector<Vec2> placesOf(const DetailController& part, int cells = 10) const {
        constexpr float kEdge = 8;  // pixels
        std::vector<Vec2> places;
        const Box around = sight.boundsOf(*part.object);
        if (around.isEmpty()) return places;
        const Box region = eye.toScreen(around);
        for (int cell = 0; cell < cells * cells; ++cell) {
            const Vec2 share = (Vec2(cell % cells, cell / cells) + 0.5f) / static_cast<float>(cells);
            const Vec2 point = Vec2(region.min) + Vec2(region.size()) * share;
            if (point == glm::clamp(point, Vec2(kEdge), input().screen - kEdge) && seenAt(point) == &part)
                places.push_back(point);
        }
        return places;
    }
    // The one of them that is nearest to their middle: there a hand aims. None where no finger fits on the
    // part.
    std::optional<Vec2> middleOf(const DetailController& part) const {
        constexpr int kCells = 13;
        const std::vector<Vec2> places = placesOf(part, kCells);
        if (places.empty()) return std::nullopt;
        const Vec2 middle =
            std::accumulate(places.begin(), places.end(), Vec2(0)) / static_cast<float>(places.size());
        return *std::ranges::min_element(places, {},
                                         [&](Vec2 place) { return glm::distance(place, middle); });
    }
    const DetailController* takenAt(Vec2 point) const { return game.mtCtrl->takenAt(point).part; }

private:
    const GameController& game;
    const Camera& eye;
    const Sight& sight;
};
