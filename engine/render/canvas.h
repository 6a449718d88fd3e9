// The picture that the window shows, kept with its size so that parts of it can be drawn anew.
#pragma once

#include <epoxy/gl.h>

#include "engine/render/area.h"

class Canvas {
public:
    Canvas() = default;
    ~Canvas();
    Canvas(const Canvas&) = delete;

    // Clear that area, which may be empty, of a picture of this size. All that is drawn from now on goes
    // there, with so many samples for each pixel (0: one). A picture of another size begins empty.
    void begin(glm::ivec2 size, const Area& area, int samples);
    // Draw all of a picture of the window's size straight into that, and keep none of it.
    void beginInWindow(glm::ivec2 size);
    // What is drawn from now on, in that area, lies over the rest, which is kept without it where that can
    // be.
    void beginOver(const Area& area);
    // Whether all that was drawn there before `beginOver` is kept as it is shown, with its depth.
    bool keeps(const Area& area) const { return lost.within(area).isEmpty(); }
    // In that area the samples become pixels of the picture. It is bound for whoever wants to draw over it,
    // or read it.
    void end(const Area& area);
    // Copy it into a window of that size, if it isn't there yet, and draw there from now on.
    void show(glm::ivec2 size) const;

    // Of the picture; zero when none is kept.
    glm::ivec2 size() const { return kept; }

private:
    struct Target {
        GLuint frame = 0;
        GLuint buffers[2] = {};
        glm::ivec3 size{0};  // with the samples

        bool fit(glm::ivec3 newSize);  // true when it begins empty
        void clear();
        void open(const Area& area) const;  // to draw there
        void wipe(const Area& area) const;  // ... on empty ground
    };

    Target picture;
    Target sampled;
    Target over;  // the same with what lies over it
    Target window;
    const Target* drawn = &picture;  // last
    glm::ivec2 kept{0};
    Area lost;  // where `sampled` doesn't hold what is shown
};
