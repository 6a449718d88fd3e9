// The menu's pictures of the weapons, drawn by the program from their scenes. They are kept among the user's
// files until the program or any of its data changes.
#pragma once

#include <functional>

#include "catalogue/prefs_controller.h"
#include "engine/render/renderer.h"
#include "engine/ui/drawing.h"

class WeaponModels;
struct WeaponModel;

// Draws a frame beside the screen. The program sets it; without it there are no pictures.
inline std::function<Image(const Frame& frame, int width, int height)> drawAside;

// The weapon from its side, as large as it fits.
Image drawIcon(const WeaponModel& model, int width, int height);
// A sheet of paper with the parts of the weapon of that key, laid out and named.
Image drawDrawing(const WeaponModel& model, const std::string& weapon);

// The weapon as a small picture. Null until it is there: ask again in each frame for as long as it is wanted.
// Without pixels when the scene has nothing to show.
SharedImage weaponIcon(PrefsController::CurrentWeapon weapon, WeaponModels& models);

// Have the weapon's drawing, its parts laid out and named, lie where the drawing viewer looks for it. One
// that isn't there yet takes a few seconds.
bool isDrawingReady(PrefsController::CurrentWeapon weapon);
void prepareDrawing(PrefsController::CurrentWeapon weapon, WeaponModels& models);
