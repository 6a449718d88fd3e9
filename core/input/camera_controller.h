// The camera over the table: panned and zoomed by fingers or mouse, or steered by tilting the device.
#pragma once

#include "engine/base/maths.h"
#include "engine/scene/component.h"

// Sits on a rig that moves over the table; the camera is a child of it and zooms along its own depth.
class CameraController : public Component {
public:
    FIELD(Object*, moveBoundsObj);  // its collider's box keeps the rig
    FIELD(Object*, Camera);
    FIELD(float, min_zoom, -4);  // the farthest and the nearest depth
    FIELD(float, max_zoom, -1.5f);

    void sceneStart() override;
    void frameUpdate() override;

    // Back to where the scene began; the depth stays.
    void ResetPosition();
    // Pan by the way of a finger on the screen. The rig glides on for a moment.
    void MoveSpeed(Vec3 screenDelta);
    // A pinch: how far apart the fingers are when it begins, and as it goes on.
    void StartZoom(Vec2 fingersApart);
    void Zoom(Vec2 fingersApart);
    // The wheel, in every frame, also when it stands still.
    void Zoom(float wheel);
    // 0 at the farthest depth, 1 at the nearest.
    float getZoomPercent() const;

private:
    void keepInBounds();
    void setDepth(float depth);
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
};
