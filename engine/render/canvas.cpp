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
    glDeleteRenderbuffers(2, buffers);
    *this = Target();
}

Canvas::~Canvas() {
    picture.clear();
    sampled.clear();
}

void Canvas::begin(glm::ivec2 size, const Area& area, int samples) {
    kept = size;
    open = area.isEmpty() ? Area{glm::ivec2(0), glm::ivec2(0)} : area;
    isSampled = samples > 0;
    picture.fit({size, 0});
    if (isSampled && sampled.fit({size, samples})) withoutDepth = {glm::ivec2(0), size};
    if (!isSampled) withoutDepth.add(open);
    if (isSampled && open.contains(withoutDepth)) withoutDepth = Area();
    glBindFramebuffer(GL_FRAMEBUFFER, isSampled ? sampled.frame : picture.frame);
    glViewport(0, 0, size.x, size.y);
    glScissor(open.from.x, open.from.y, open.to.x - open.from.x, open.to.y - open.from.y);
    glEnable(GL_SCISSOR_TEST);
    glDepthMask(GL_TRUE);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Canvas::end() {
    glDisable(GL_SCISSOR_TEST);
    if (isSampled) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, sampled.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, picture.frame);
        const auto [from, to] = open;
        glBlitFramebuffer(from.x, from.y, to.x, to.y, from.x, from.y, to.x, to.y, GL_COLOR_BUFFER_BIT,
                          GL_NEAREST);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, picture.frame);
}

void Canvas::show(glm::ivec2 window) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, kept.x, kept.y, 0, 0, window.x, window.y, GL_COLOR_BUFFER_BIT,
                      window == kept ? GL_NEAREST : GL_LINEAR);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, window.x, window.y);
}
