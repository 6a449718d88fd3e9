// The camera over the table: panned and zoomed by fingers or mouse, or steered by tilting the device.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "engine/base/maths.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"

// Sits on a rig that moves over the table; the camera is a child of it and zooms along its own depth. A game
// begins as near as all that it needs is in the picture, whatever the shape of the window; when it needs more
// room the camera draws back by itself, unless the user has moved it.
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

    // A game begins with that in the picture; from farther away if the user has zoomed so.
    void begin(const std::vector<Box>& needed);
    // That has to be in the picture as well, from now on: where it isn't, the camera glides back for it. What
    // else was shown since the game began need be no more where all is seen much larger without that.
    void show(const std::vector<Box>& needed);
    // All that is in the picture now, behind widgets or between them.
    bool isInPicture(const Box& things) const { return isSeen(things, {Vec3(0), Vec3(1)}); }
    // ... between them.
    bool isInTheOpen(const Box& things) const { return isSeen(things, openPart()); }
    // Where that is seen now which was seen there as the camera began to glide by itself: last, and right
    // before that. None for a hand that has had time to see that: it means what is there now.
    std::vector<Vec2> nowSeenAt(Vec2 screenPoint) const;
    // A thing there is to be taken now. Where the user has moved the picture away from it the camera glides
    // to where all is seen.
    void comeBackFor(Vec3 place);
    // All on the table has gone round that line, to the other side: what was in the picture still is.
    void turnOver(float middle);
    // Fingers hold something: the camera glides no further, that would move under them.
    void standStill() { drawn = 1; }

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
    void glideTo(const View& view);
    void goOn();
    void take(const View& view);
    // The part of the window between the widgets: 0 to 1 across it.
    Box openPart() const;
    Box seenOnScreen(const Box& things) const;
    bool isSeen(const Box& things, const Box& part) const;
    // The user moves it: from now on nobody else does.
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
    View scene;                                     // as the scene has it
    View start;                                     // from which the user's own pans and zooms go
    View leaving;                                   // it glides from there ...
    View wanted;                                    // ... to there
    float drawn = 1;                                // so much of that way is done
    std::vector<std::pair<Vec3, Quat>> eyesBefore;  // the camera's places and turns as the last ones began
    int sinceGlide = 1000;                          // frames
    bool isUsers = false;                           // the user has moved it since the game began
    // How the user has left it, and in what window. In another one as much of the table is seen.
    struct Chosen {
        float start;  // the depth from which the zoom went
        float depth;
        Vec2 between;
    };
    std::optional<Chosen> chosen;
    Vec2 between{0};     // so much is seen between the widgets of what is one unit away
    Box shown;           // what has to be in the picture
    Box first;           // ... when the game began
    float smallest = 1;  // the smallest part that a finger can take
    float farthest = 0;
    float nearest = 0;
    Vec2 startedIn{0};  // the window for which the start was found
};
