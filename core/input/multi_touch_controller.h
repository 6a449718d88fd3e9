// Turns fingers or the mouse into grabs of parts and, while no part is held, into moves of the camera.
#pragma once

#include "engine/platform/input.h"
#include "engine/scene/component.h"

class Camera;
class DetailController;
class GameController;

class MultiTouchController : public Component {
public:
    // What the two finger slots hold; the mouse uses the first. A part that hands its finger on writes here.
    DetailController* touchedDetail_1 = nullptr;
    DetailController* touchedDetail_2 = nullptr;

    void onStart();
    void onUpdate();  // once a frame, before the parts move

private:
    void OnHandheld();
    void OnDesktop();
    void panByTouches();
    void zoomByTouches();
    void touchParts();
    // From the mouse to fingers, or back.
    void changeOver();
    // Those on the scene: one that came down on a button is meant for that alone.
    std::vector<Touch> fingers() const;
    void release(DetailController*& slot);
    // The part under a point of the screen, if it can be touched; the game then begins.
    DetailController* partAt(Vec2 screenPoint, Vec3& hitPoint);
    void grab(DetailController*& slot, DetailController* part, Vec2 screenPoint, Vec3 hitPoint, int finger);
    Vec3 GetTouchToMovePlanePoint(Vec2 screenPoint) const;
    bool isFree() const { return !touchedDetail_1 && !touchedDetail_2; }

    GameController* game = nullptr;
    const Camera* eye = nullptr;
    bool wasByTouch = false;
    int touch1ID = 0;
    int touch2ID = 0;
    Vec2 mouseLastPos{0};  // where the last pan step ended
};
