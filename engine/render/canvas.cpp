/*
 * Keeps the picture in framebuffers of its own, so that a frame can redraw a part and leave the
 * rest. A frame runs from `begin` through an optional `beginOver` to `end`, which turns samples
 * into pixels of `picture`; `show` then copies that to the window. `drawn` remembers which target
 * the later steps have to read, and `lost` where `sampled` has fallen behind what is shown.
 */
#include "engine/render/canvas.h"

bool Canvas::Target::fit(glm::ivec3 newSize) {
    if (newSize == size) return false;
    clear();
    size = newSize;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glGenRenderbuffers(2, buffers);
    const auto attach = [&](GLuint buffer, GLenum format, GLenum place) {
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, size.z, format, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    attach(buffers[0], GL_RGBA8, GL_COLOR_ATTACHMENT0);
    attach(buffers[1], GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    return true;
}

void Canvas::Target::clear() {
    glDeleteFramebuffers(1, &frame);
    // Back to size zero, so that the next `fit` makes new buffers. GL ignores the name 0, so a
    // target that was never fitted can be cleared too.
    glDeleteRenderbuffers(2, buffers);
    *this = Target();
}

void Canvas::Target::open(const Area& area) const {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(0, 0, size.x, size.y);
    // An empty area may hold INT_MAX and INT_MIN, whose difference overflows; a scissor of no size
    // lets nothing be drawn.
    const glm::ivec2 from = area.isEmpty() ? glm::ivec2(0) : area.from;
    const glm::ivec2 to = area.isEmpty() ? glm::ivec2(0) : area.to;
    glScissor(from.x, from.y, to.x - from.x, to.y - from.y);
    glEnable(GL_SCISSOR_TEST);
}

void Canvas::Target::wipe(const Area& area) const {
    open(area);
    // `glClear` leaves depth alone while the mask is off, as it is after see-through things were
    // drawn.
    glDepthMask(GL_TRUE);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

Canvas::~Canvas() {
    for (Target* target : {&picture, &sampled, &over})
        target->clear();
}

void Canvas::begin(glm::ivec2 size, const Area& area, int samples) {
    kept = size;
    picture.fit({size, 0});
    if (samples > 0) {
        if (sampled.fit({size, samples})) lost = {glm::ivec2(0), size};
        // Only a wipe that covers all of `lost` makes `sampled` whole again; after a smaller one
        // the rectangle stays as it was.
        if (area.contains(lost)) lost = Area();
    } else {
        lost.add(area);
    }
    drawn = samples > 0 ? &sampled : &picture;
    drawn->wipe(area);
}

void Canvas::beginInWindow(glm::ivec2 size) {
    const Area all{glm::ivec2(0), size};
    kept = glm::ivec2(0);
    lost.add(all);
    window.size = {size, 0};
    drawn = &window;
    drawn->wipe(all);
}

void Canvas::beginOver(const Area& area) {
    static const bool canCopy = epoxy_gl_version() >= 32;
    if (area.isEmpty()) return;
    // With a copy, depth included, see-through things go into `over` and `sampled` stays without
    // them. Otherwise they are drawn into the same target, and the area counts as lost.
    if (drawn == &sampled && canCopy) {
        over.fit(sampled.size);
        const glm::ivec2 size = area.to - area.from;
        for (int i = 0; i < 2; ++i)
            glCopyImageSubData(sampled.buffers[i], GL_RENDERBUFFER, 0, area.from.x, area.from.y, 0,
                               over.buffers[i], GL_RENDERBUFFER, 0, area.from.x, area.from.y, 0, size.x,
                               size.y, 1);
        drawn = &over;
    } else {
        lost.add(area);
    }
    drawn->open(area);
}

void Canvas::end(const Area& area) {
    // A blit obeys the scissor too, so the last area opened could cut it short.
    glDisable(GL_SCISSOR_TEST);
    if ((drawn == &sampled || drawn == &over) && !area.isEmpty()) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, drawn->frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, picture.frame);
        const auto [from, to] = area;
        glBlitFramebuffer(from.x, from.y, to.x, to.y, from.x, from.y, to.x, to.y, GL_COLOR_BUFFER_BIT,
                          GL_NEAREST);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, picture.frame);
}

void Canvas::show(glm::ivec2 size) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    if (drawn != &window)
        glBlitFramebuffer(0, 0, kept.x, kept.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT,
                          size == kept ? GL_NEAREST : GL_LINEAR);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, size.x, size.y);
}
