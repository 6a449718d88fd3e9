// The chosen weapon in the main menu: it slides in, turns in the light, and spins on when the user pushes it.
#pragma once

#include <string>

#include "catalogue/prefs_controller.h"
#include "core/parts/detail_controller.h"

class WeaponModels;

// On the object that carries the model; its collider is what the user takes hold of.
class MainMenuAnimations : public Component {
public:
    FIELD(Object*, HRotationDummy);     // carries the turn about the upright axis, its own z
    FIELD(DetailController*, rootObj);  // slides in, from the end of its bounds to their start
    // The turns of each frame, not of unit length: input sets the z of the one and the x of the other.
    FIELD(Vec4, deltaQuaternionH, Vec4(0, 0, 1, 1));
    FIELD(Vec4, deltaQuaternionV, Vec4(0, 0, 0, 1));
    // The width and height that every weapon fills.
    FIELD(Vec2, room);

    // Show that weapon, once it has been loaded.
    void ChangeAnimation(PrefsController::CurrentWeapon w);

    void sceneStart() override;
    void frameUpdate() override;

private:
    void showLoaded();
    void takePointer();
    void spin(float most);

    WeaponModels* models = nullptr;
    PrefsController::CurrentWeapon wanted{};
    std::string selected_weapon;
    Object* animationObj = nullptr;
    bool isShown = false;
    bool canRotate = false;
    Vec2 mouseLastPos{0};
    Vec2 mouseDeltaPos{0};  // degrees
};
