/*
 * Gathers what holds cartridges at the start of the scene, then decides in each late update
 * whether to show the text, and keeps it beside the carton while all of that is empty.
 */
#include "core/game/refill_sign.h"

#include <algorithm>

#include "core/game/game_controller.h"
#include "core/mechanisms/cylinder/cylinder.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"

COMPONENT(RefillSign);

void RefillSign::sceneStart() {
    game = object->scene().findOne<GameController>();
    for (const auto& other : object->scene().objects()) {
        if (const auto* source = other->get<CartridgeSource>()) sources.push_back(source);
        const auto* cylinder = other->get<Cylinder>();
        if (cylinder && cylinder->reloadObject) cylinders.push_back(cylinder);
        const auto* clip = other->get<StripperClip>();
        if (clip && clip->reloadObject && !clip->twin) clips.push_back(clip);  // others fill themselves
    }
}

bool RefillSign::isAllEmpty() const {
    // One that is loaded round by round takes those that lie ready.
    const auto isToBeFilled = [](const Cylinder* one) { return one->isSpent() && !one->nextToFill(); };
    // all_of holds for an empty list, so without the first check the text would show in a scene
    // that has nothing to fill. Clips alone don't count for that.
    return !(sources.empty() && cylinders.empty()) &&
           std::ranges::all_of(sources, &CartridgeSource::isEmpty) &&
           std::ranges::all_of(cylinders, isToBeFilled) && std::ranges::all_of(clips, &StripperClip::isEmpty);
}

void RefillSign::lateUpdate() {
    const bool isGoingOn =
        game->gameState == GameController::waiting_start || game->gameState == GameController::playing;
    const bool isShown = game->isFiringGame() && isGoingOn && carton->isActive() && isAllEmpty();
    text->object->setActive(isShown);
    if (!isShown) return;
    const Box box = carton->get<Collider>()->bounds();
    const Vec3 edge(box.centre().x, box.max.y, box.min.z);
    const Vec2 seen(object->scene().findOne<Camera>()->toScreen(edge));
    // From pixels to canvas units, measured from the middle of the screen. Half the text's height
    // comes off, so that its edge and not its middle lies at the carton's.
    const Vec2 place = (seen - input().screen / 2.0f) / pixelsPerUnit() - Vec2(0, text->size.y / 2);
    // How far the text's middle may go before it leaves the canvas: 800 wide with a text of 200
    // gives 300 to either side. The text must not be larger than the canvas, or the limits would
    // swap.
    const Vec2 room = (canvasSize() - text->size) / 2.0f;
    text->object->setLocalPosition(Vec3(glm::clamp(place, -room, room), 0));
}
