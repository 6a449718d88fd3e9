// Turns fingers or the mouse into grabs of parts and, while no part is held, into moves of the camera.
#pragma once

#include "engine/platform/input.h"
#include "engine/scene/component.h"
#include "engine/scene/sight.h"

class Camera;
class DetailController;
class GameController;

class MultiTouchController : public Component {
public:
    // What the two finger slots hold; the mouse uses the first. A part that hands its finger on writes here.
    DetailController* touchedDetail_1 = nullptr;
    DetailController* touchedDetail_2 = nullptr;

    // A part, and where a finger takes hold of it.
    struct Hold {
        DetailController* part = nullptr;
        Vec3 point{0};
    };
    // What is seen exactly there; the frame, which can't be moved, only when nothing else is.
    Hold seenAt(Vec2 screenPoint) const;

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
    Hold drawnAlong(const Ray& ray) const;
    Hold feltAlong(const Ray& ray) const;
    bool hasMoreRoom(const DetailController& part, const DetailController& other) const;
    // What a finger takes hold of that comes down there.
    Hold feel(Vec2 screenPoint) const;
    // Take hold of it; the game then begins.
    void grab(DetailController*& slot, Vec2 screenPoint, int finger);
    Vec3 GetTouchToMovePlanePoint(Vec2 screenPoint) const;
    bool isFree() const { return !touchedDetail_1 && !touchedDetail_2; }

    GameController* game = nullptr;
    const Camera* eye = nullptr;
    std::unique_ptr<Sight> sight;
    bool wasByTouch = false;
    int touch1ID = 0;
    int touch2ID = 0;
    Vec2 mouseLastPos{0};  // where the last pan step ended
};
