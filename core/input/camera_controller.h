// The camera over the table: panned and zoomed by fingers or mouse, or steered by tilting the device.
#pragma once

#include "engine/base/maths.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"

// Sits on a rig that moves over the table; the camera is a child of it and zooms along its own depth. A game
// begins with all in sight that bears the tag "shown", whatever the shape of the window.
class CameraController : public Component {
public:
    static constexpr const char* kShown = "shown";

    FIELD(Collider*, moveBoundsObj);  // its box keeps the rig
    FIELD(Object*, Camera);
    // The farthest and the nearest depth, unless the window wants it farther or a small part nearer.
    static constexpr float min_zoom = -4;
    static constexpr float max_zoom = -1.5f;
    // How much of the window's left, top, right and bottom edge widgets take; units of the canvas.
    FIELD(Vec4, widgetEdges, Vec4(0));

    void created() override;
    void sceneStart() override;
    void frameUpdate() override;

    // Back to where the game began; the depth stays.
    void ResetPosition();
    // Pan by the way of a finger on the screen. The rig glides on for a moment.
    void MoveSpeed(Vec3 screenDelta);
    // A pinch: how far apart the fingers are when it begins, and as it goes on.
    void StartZoom(Vec2 fingersApart);
    void Zoom(Vec2 fingersApart);
    // The wheel, in every frame, also when it stands still.
    void Zoom(float wheel);
    // After fingers have zoomed: the wheel goes on from here.
    void KeepZoom();
    // 0 at the farthest depth, 1 at the nearest.
    float getZoomPercent() const;

private:
    void addShown();
    void findStart();
    Box seenOnScreen() const;
    // Width and height of what is seen so far away.
    Vec2 pictureAt(float away) const;
    void keepInBounds();
    void setDepth(float depth);
    void placeCamera(float depth);
    float depth() const { return Camera->localPosition().z; }
    Quat towardsCentre() const;
    void tilt();
    void glide();

    float moveDirection = 1;
    float current_zoom_dif = 0;  // what the wheel has added to the first depth
    Vec3 vCamMoveSpeed{0};       // pixels in each frame, over the ground
    Vec2 vTouchDiffStart{0};
    float zoomBeforeZooming = 0;
    float FloorSizeCoeff = 1;
    Vec3 startPosition{0};
    float startDepth = 0;

    Vec3 scenePosition{0};  // as the scene has it
    float sceneDepth = 0;
    Box shown;           // around the weapon, whole and taken apart, and what lies beside it
    float smallest = 1;  // the smallest part that a finger can take
    float farthest = 0;
    float nearest = 0;
    Vec2 startedIn{0};  // the window for which the start was found
};
