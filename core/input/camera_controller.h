// The camera over the table: panned and zoomed by fingers or mouse, or steered by tilting the device.
#pragma once

#include <optional>
#include <vector>

#include "engine/base/maths.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"

// Sits on a rig that moves over the table; the camera is a child of it and zooms along its own depth. A game
// begins as near as all that it needs is in the picture, whatever the shape of the window. From then on only
// the user moves it.
class CameraController : public Component {
public:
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

    // A game begins with all that in the picture; from farther away if the user has zoomed so.
    void begin(std::vector<Box> needed);
    // Whether that is in the picture now, behind widgets or between them.
    bool isInPicture(const Box& thing) const { return isSeen(thing, {Vec3(0), Vec3(1)}); }
    // ... between them.
    bool isInTheOpen(const Box& thing) const { return isSeen(thing, openPart()); }
    // All on the table has gone round that line, to the other side: what was in the picture still is. The
    // weapon now takes this room: it may lie higher on that side, and so look larger.
    void turnOver(float middle, std::vector<Box> weapon);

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
    // Where the rig stands in what carries it, how near the camera is, and what it looks at, from left to
    // right.
    struct View {
        Vec3 rig{0};
        float depth = 0;
        float middle = 0;
    };
    // From where all that has to be shown is seen.
    View viewOfAll();
    void findStart();
    void take(const View& view);
    // The part of the window between the widgets: 0 to 1 across it.
    Box openPart() const;
    Box seenOnScreen(const Box& thing) const;
    bool isSeen(const Box& thing, const Box& part) const;
    // The user moves it: another window shows as much of the table then.
    void takeOver();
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
    View scene;            // as the scene has it
    View start;            // from which the user's own pans and zooms go
    bool isUsers = false;  // the user has moved it since the game began
    // How the user has left it, and in what window. In another one as much of the table is seen.
    struct Chosen {
        float start;  // the depth from which the zoom went
        float depth;
        Vec2 between;
    };
    std::optional<Chosen> chosen;
    Vec2 between{0};          // so much is seen between the widgets of what is one unit away
    std::vector<Box> shown;   // what has to be in the picture when the game begins
    std::vector<Box> turned;  // and the weapon, once it has been turned over
    float smallest = 1;       // the smallest part that a finger can take
    float farthest = 0;
    float nearest = 0;
    Vec2 startedIn{0};  // the window for which the start was found
};
