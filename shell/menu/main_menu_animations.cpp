/*
 * Shows the chosen weapon and turns it. ChangeAnimation only notes the choice and puts the carrier
 * outside; frameUpdate then asks for the model until it is loaded, builds it, and lets the carrier
 * slide in. The pointer sets two turns, one about each axis, which are applied in every frame, so
 * the weapon spins on after it is let go.
 */
#include "shell/menu/main_menu_animations.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/model_view.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"
#include "shell/menu/weapon_models.h"

COMPONENT(MainMenuAnimations);

namespace {

constexpr float kReach = 60;       // the camera stands far off in a tall window
constexpr float kSlideSpeed = 15;  // units a second
constexpr float kFastest = 5;      // while the user holds the weapon
constexpr float kFastestAlone = 1;

struct Pointer {
    Vec2 position{0};
    Button button;
};

// The mouse, or the first finger.
Pointer readPointer() {
    const Input& in = input();
    for (const Touch& touch : in.touches) {
        const bool isOver = touch.phase == Touch::ended || touch.phase == Touch::cancelled;
        if (touch.fingerId == 0) return {touch.position, {touch.phase == Touch::began, !isOver, isOver}};
    }
    return {in.mousePosition, in.left};
}

// Goes a frame's share of the way towards the full turn. As spin leaves w alone, a larger x or z
// means a faster turn.
Quat turned(Quat rotation, Vec4 by) {
    return nlerpClamped(rotation, rotation * Quat(by.w, by.x, by.y, by.z), kFrameTime);
}

}  // namespace

void MainMenuAnimations::sceneStart() {
    models = object->scene().findOne<WeaponModels>();
}

// Choosing the same weapon again must not restart the slide. The old model is kept until
// showLoaded has the new one.
void MainMenuAnimations::ChangeAnimation(PrefsController::CurrentWeapon w) {
    if (selected_weapon == PrefsController::nameOf(w)) return;
    selected_weapon = PrefsController::nameOf(w);
    wanted = w;
    isShown = false;
    rootObj->object->setPosition(rootObj->moveBoundsObj->child(0)->position());
}

void MainMenuAnimations::showLoaded() {
    const WeaponModel* model = models->find(wanted);
    // Not loaded yet: frameUpdate tries again in the next frame.
    if (!model) return;
    isShown = true;
    if (animationObj) object->scene().destroy(animationObj);
    animationObj = object->scene().create(selected_weapon, object);
    const Vec3 size = model->bounds.size();
    // The smaller ratio keeps both sides within the room: for a room of 8 by 3 and a weapon 4 wide
    // and 1 high, it is 2, not 3.
    const float scale = std::min(room.x / size.x, room.y / size.z);
    for (const WeaponModel::Piece& piece : model->pieces) {
        if (!piece.isInIcon) continue;  // it would reach under the panels
        Object* shown = object->scene().create(piece.part, animationObj);
        // Measured from the middle of the bounds, so that the weapon turns about its own centre.
        shown->setLocalPosition(piece.position - model->bounds.centre());
        shown->setLocalRotation(piece.rotation);
        shown->add<ModelView>()->model = piece.model;
    }
    animationObj->setLocalPosition(Vec3(0));
    animationObj->setLocalRotation(kNoRotation);
    animationObj->setLocalScale(Vec3(scale));
}

// Only the stronger direction counts, and the other turn is stopped. With most at 5, a move of
// (30, -4) gives z = -5 and x = 0; a pointer held still stops both.
void MainMenuAnimations::spin(float most) {
    const bool isSideways = std::abs(mouseDeltaPos.x) > std::abs(mouseDeltaPos.y);
    deltaQuaternionH.z = isSideways ? std::clamp(-mouseDeltaPos.x, -most, most) : 0;
    deltaQuaternionV.x = isSideways ? 0 : std::clamp(mouseDeltaPos.y, -most, most);
}

void MainMenuAnimations::takePointer() {
    const Pointer pointer = readPointer();
    // A press that a widget has taken is left alone. Otherwise the ray decides once, at the press,
    // and the drag then goes on even if the pointer leaves the collider.
    if (pointer.button.down && !input().pointerTaken) {
        const Ray ray = object->scene().findOne<Camera>()->rayThrough(pointer.position);
        const RayHit hit = object->scene().physics().cast(ray, kReach);
        canRotate = hit.collider && hit.collider->object == object;
        mouseLastPos = pointer.position;
    }
    if (!canRotate) return;
    if (pointer.button.held) {
        // A drag across the whole screen is 360 degrees; on a width of 1920, 16 pixels are 3.
        // Height is divided by the width too, so both directions feel the same.
        mouseDeltaPos = (pointer.position - mouseLastPos) / input().screen.x * 360.0f;
        mouseLastPos = pointer.position;
        spin(kFastest);
    }
    if (pointer.button.up) {
        canRotate = false;
        // Uses the last move made while held, now under the lower limit, as the speed of the spin
        // that remains.
        spin(kFastestAlone);
    }
}

void MainMenuAnimations::frameUpdate() {
    if (!isShown && !selected_weapon.empty()) showLoaded();
    takePointer();
    object->setLocalRotation(turned(object->localRotation(), deltaQuaternionV));
    HRotationDummy->setLocalRotation(turned(HRotationDummy->localRotation(), deltaQuaternionH));
    Object& carrier = *rootObj->object;
    // It waits outside until the weapon is there.
    if (isShown && !same(carrier.position(), rootObj->moveBoundsObj->position()))
        rootObj->springMove(Vec3(-kSlideSpeed * kFrameTime, 0, 0), carrier.localEuler());
}
