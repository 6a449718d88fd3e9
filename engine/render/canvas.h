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
    // there, with so many samples for each pixel (0: one), until `end`. A picture of another size begins
    // empty.
    void begin(glm::ivec2 size, const Area& area, int samples);
    // Whether what is drawn with samples finds the depth of the whole picture, not only that of its area.
    bool hasAllDepth() const { return withoutDepth.isEmpty(); }
    // What was drawn in the area has left another depth there.
    void spoilDepth() { withoutDepth.add(open); }
    // The samples become pixels of the picture. It is bound for whoever wants to draw over it, or read it.
    void end();
    // Copy it into a window of that size, and draw there from now on.
    void show(glm::ivec2 window) const;

    // Of the picture; zero before the first.
    glm::ivec2 size() const { return kept; }

private:
    struct Target {
        GLuint frame = 0;
        GLuint buffers[2] = {};
        glm::ivec3 size{0};  // with the samples

        bool fit(glm::ivec3 newSize);  // true when it begins empty
        void clear();
    };

    Target picture;
    Target sampled;
    glm::ivec2 kept{0};
    Area open;
    bool isSampled = false;
    Area withoutDepth;  // where `sampled` doesn't hold what is shown
};
