/*
 * Runs drawing callbacks on a Cairo surface and turns the result into images of plain RGBA bytes.
 * drawImage makes a new image at each call. drawShared goes through a table of weak pointers first
 * and calls drawImage only when no image of that key is still held. drawWithShadow is for use
 * inside such a callback.
 */
#include "engine/ui/drawing.h"

#include <algorithm>
#include <cmath>
#include <map>

SharedImage drawImage(int width, int height, const std::function<void(cairo_t*)>& draw) {
    auto image = std::make_shared<Image>(width, height);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo_t* pen = cairo_create(surface);
    draw(pen);
    cairo_destroy(pen);
    // Pending drawing has to reach memory before the pixels are read directly.
    cairo_surface_flush(surface);

    const uint8_t* row = cairo_image_surface_get_data(surface);
    // The stride counts bytes and may include padding, so rows are stepped by it, while the
    // image's own rows are packed.
    const int stride = cairo_image_surface_get_stride(surface);
    uint8_t* to = image->pixels.data();
    for (int y = 0; y < height; ++y, row += stride) {
        const auto* pixel = reinterpret_cast<const uint32_t*>(row);
        for (int x = 0; x < width; ++x, to += 4) {
            const uint32_t value = pixel[x];
            const uint32_t alpha = value >> 24;
            // Skipping clear pixels also avoids dividing by zero below.
            if (alpha == 0) continue;
            // Cairo keeps colours multiplied by alpha.
            to[0] = static_cast<uint8_t>(((value >> 16 & 255) * 255 + alpha / 2) / alpha);
            // Half of alpha is added to round to the nearest: 64 at alpha 128 gives (16320 + 64) /
            // 128 = 128.
            to[1] = static_cast<uint8_t>(((value >> 8 & 255) * 255 + alpha / 2) / alpha);
            to[2] = static_cast<uint8_t>(((value & 255) * 255 + alpha / 2) / alpha);
            to[3] = static_cast<uint8_t>(alpha);
        }
    }
    cairo_surface_destroy(surface);
    return image;
}

// A hit returns without calling `draw` or comparing sizes, so width and height belong in the key
// too.
SharedImage drawShared(const DrawingKey& key, int width, int height,
                       const std::function<void(cairo_t*)>& draw) {
    static std::map<DrawingKey, std::weak_ptr<const Image>> known;
    const auto found = known.find(key);
    if (found != known.end()) {
        // lock() takes a share in one step, so the image can't vanish between the test and the
        // return.
        if (SharedImage held = found->second.lock()) return held;
    }
    SharedImage image = drawImage(width, height, draw);
    // Dead entries go whenever something new is drawn, which keeps the table from growing with
    // every key ever used.
    std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
    known[key] = image;
    return image;
}

const SharedImage& whitePixel() {
    static const SharedImage pixel = drawImage(1, 1, [](cairo_t* pen) {
        setColour(pen, Vec4(1));
        cairo_paint(pen);
    });
    return pixel;
}

void setColour(cairo_t* to, Vec4 colour) {
    cairo_set_source_rgba(to, colour.r, colour.g, colour.b, colour.a);
}

void drawWithShadow(cairo_t* pen, float shadow, const std::function<void()>& draw) {
    if (shadow == 0) return draw();
    cairo_push_group(pen);
    draw();
    cairo_pattern_t* drawn = cairo_pop_group(pen);
    // Shifted by whole pixels, which is many times faster.
    setColour(pen, Vec4(0, 0, 0, 0.3f));
    for (int direction = 0; direction < 8; ++direction) {
        // With a shadow of 1.5, straight copies move by 2 pixels and diagonal ones by 1 each way.
        const double angle = direction * M_PI / 4;
        cairo_save(pen);
        cairo_translate(pen, std::round(shadow * std::cos(angle)), std::round(shadow * std::sin(angle)));
        cairo_mask(pen, drawn);
        cairo_restore(pen);
    }
    // The drawing itself comes last, so it covers the dark copies.
    cairo_set_source(pen, drawn);
    cairo_paint(pen);
    cairo_pattern_destroy(drawn);
}
