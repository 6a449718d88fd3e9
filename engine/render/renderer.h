// Draws one frame of a scene and the flat pictures over it, with OpenGL ES 3.
#pragma once

#include <memory>
#include <span>

#include "engine/base/image.h"
#include "engine/base/mesh.h"
#include "engine/render/material.h"

// One mesh in one place.
struct Drawable {
    const Mesh* mesh = nullptr;
    const Material* material = nullptr;
    Mat4 toWorld{1};
    bool castsShadow = true;
    const void* owner = nullptr;  // whose it is: tells it from others of the same mesh
    float tint = 0;               // -1 to 1: tells see-through things apart that lie in each other

    bool operator==(const Drawable&) const = default;
};

// A soft round spot that faces the camera and adds its light to what is behind it: flames, sparks, smoke.
struct Spark {
    Vec3 position{0};
    float size = 0.1f;
    Vec4 colour{1};

    bool operator==(const Spark&) const = default;
};

// A picture on the screen, in pixels from the bottom left. Its texture is kept until the picture changes.
struct Sheet {
    const Image* image = nullptr;
    int version = 0;  // raised by the owner when the pixels change
    Vec2 centre{0};
    Vec2 size{0};
    float degrees = 0;  // turned about the centre, counter-clockwise
    Vec4 tint{1};
    Vec4 clip{0};  // left, bottom, width, height; no clipping when the width is 0

    bool operator==(const Sheet&) const = default;
};

struct Eye {
    Vec3 position{0};
    Quat rotation = kNoRotation;  // looks along its forward axis
    float fieldOfView = 45;       // degrees, top to bottom
    float nearest = 0.05f;
    float farthest = 60;

    bool operator==(const Eye&) const = default;
};

struct Frame {
    Eye eye;
    Vec3 lightDirection{0.45f, -1, -0.5f};  // where the light shines to
    Vec3 flash{0};                          // a light of the moment (a shot): where it is
    float flashPower = 0;
    Vec3 flashColour{1, 0.72f, 0.4f};
    const Material* sky = nullptr;
    std::span<const Drawable> drawables;
    std::span<const Spark> sparks;
    std::span<const Sheet> sheets;  // drawn in order, the last on top
};

class Renderer {
public:
    // Needs a current OpenGL ES context, whose window has a depth buffer.
    Renderer();
    ~Renderer();

    // Whether a graphics card draws, or the processor in place of one.
    bool isDrawnByCard() const;
    // Samples for each pixel: 0, 2, 4, 8, or the most the driver has.
    void setSamples(int samples);
    // Bring the window's picture up to date. Only what has changed since the last call is drawn, and all of
    // it once more with smooth edges after the eye has moved. False when there is nothing new to present.
    bool update(const Frame& frame, int width, int height);
    // The window lost its picture: the next update brings it back.
    void showAgain();
    // Draw all of it anew.
    void draw(const Frame& frame, int width, int height);
    // The frame just drawn, read back; before the window presents it.
    Image capture() const;
    // A frame that is not for the screen, drawn with more care. Where there is nothing, and no sky, it is
    // clear.
    Image drawPicture(const Frame& frame, int width, int height);
    // Forget what was kept for a picture that is about to go away.
    void release(const Image* image);

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};
