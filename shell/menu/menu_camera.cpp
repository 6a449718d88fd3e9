#include "shell/menu/menu_camera.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/ui/rect.h"

COMPONENT(MenuCamera);

namespace {

constexpr float kGlide = 0.12f;  // of the way that is left, in each frame

}  // namespace

void MenuCamera::frameUpdate() {
    const auto place =
        std::ranges::find_if(places, [](const Rect* rect) { return rect->object->isActive(); });
    if (place == places.end()) return;
    const Vec2 extent = (*place)->extent();
    const Vec2 middle = anchorNamed((*place)->anchor).value_or(Vec2(0)) * (canvasSize() - extent) +
                        Vec2((*place)->object->localPosition());
    const float scale =
        std::min(extent.x / room.x, extent.y / room.y);  // units of the canvas to one of the scene
    if (scale <= 0) return;
    const float half = std::tan(glm::radians(object->get<Camera>()->fieldOfView / 2));
    const float away = canvasSize().y / 2 / half / scale;
    const Vec3 goal = target->position() - object->forward() * away - object->right() * (middle.x / scale) -
                      object->up() * (middle.y / scale);
    // At the start, and with the window, it jumps.
    const bool jumps = !isPlaced || screen != input().screen;
    object->setPosition(jumps ? goal : blend(object->position(), goal, kGlide));
    isPlaced = true;
    screen = input().screen;
}
